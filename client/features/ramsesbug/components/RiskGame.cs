using Source.Events.RamsesBug.Network;
using Source.Events.RamsesBug.Scenes;

namespace Source.Events.RamsesBug.Components;

/// <summary>With a part of his chips at stake the player lets other bugs fall, for larger prizes.</summary>
public sealed class RiskGame : Game
{
    private const double FadeTime = 0.5;

    /// <summary>The prizes show when the stake is chosen.</summary>
    public CanvasGroup? prizeHolder;

    /// <summary>What the player has to do: first choose his stake, then set the bugs.</summary>
    public CanvasGroup? setBetPrompt, setBugPrompt;

    public RiskSettings? stake;

    private bool _isConfirming;

    /// <summary>What he has confirmed. By the time the bugs have landed his wallet is another one, and so are the steps.</summary>
    private long _staked;

    protected override void OnCreate()
    {
        base.OnCreate();
        bugBar!.Updated += RefreshPrompt;
        Reset();
        RefreshPrompt();
    }

    private void RefreshPrompt() => playButton!.Hidden = bugBar!.BugPositions.Count < Event.Instance.MinRiskBugs;

    public override void Setup()
    {
        base.Setup();
        scene!.Appearance = RamsesBugScene.Skin.Risk;
        BringControls(true);
        jukebox?.FadeOut("Ramses Intro");
        jukebox?.PlayTrack("Risk Countdown");
    }

    public void ConfirmRiskBet()
    {
        if (_isConfirming) return;
        _isConfirming = stake!.IsConfirmed = true;
        _staked = Event.Instance.RiskBetAmount;
        new SetRiskBetRequest(_staked).Request(_ =>
        {
            if (this.IsAlive()) ShowBugPrompt();
        }, _ =>
        {
            if (!this.IsAlive()) return;
            _isConfirming = stake.IsConfirmed = false;
            scene!.Tell("ramsesbug.stake_failed");
            App.Instance.Session.Reload(true); // perhaps he has other chips than he sees
        });
    }

    private void ShowBugPrompt()
    {
        SetupPrizes(Event.Instance.RiskPrizes);
        prizeHolder!.FadeTo(1, FadeTime);
        PlaySettings("moveDown");
        setBetPrompt!.BlocksInput = false;
        setBetPrompt.FadeTo(0, FadeTime);
        setBugPrompt!.SceneObject.SetActive(true);
        setBugPrompt.FadeTo(1, FadeTime);
        bugBar!.PlaceableBugs = Event.Instance.MinRiskBugs;
        bugBar.Grow();
    }

    public void Play()
    {
        Drop(positions => new PlayRiskRequest(positions));
        jukebox?.FadeOut("Risk Countdown");
    }

    protected override void OnGameFinished() => winOverlay!.ShowWin(WinAmount, _staked);

    public override void Reset()
    {
        base.Reset();
        _isConfirming = stake!.IsConfirmed = false;
        PlaySettings("moveDown", backwards: true);
        Tween.KillAll(prizeHolder!);
        Tween.KillAll(setBetPrompt!);
        Tween.KillAll(setBugPrompt!);
        (prizeHolder!.Alpha, setBetPrompt!.Alpha, setBugPrompt!.Alpha) = (0, 1, 0);
        setBetPrompt.BlocksInput = true;
        setBugPrompt.SceneObject.SetActive(false);
    }

    protected override void OnDestroy() => bugBar?.Updated -= RefreshPrompt;
}

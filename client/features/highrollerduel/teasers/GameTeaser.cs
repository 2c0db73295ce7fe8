using Competitions2;
using Source.Components.SwitchView;
using Source.Events.HighrollerDuel.Components;
using Source.Events.HighrollerDuel.Scenes;

namespace Source.Events.HighrollerDuel.Teasers;

/// <summary>The duel beside a running game, from the bet to the result. What it shows follows the backend's word.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private enum RoundStatus { None, Playing, Finished }

    private const string CountdownTimer = "countdown", ResultTimer = "result";
    private const double BeforeResult = 2, IntroFadeTime = 0.5;
    private const int Bets = 3;

    public SwitchViewManager? viewsManager;
    public BetView? betView;
    public PaidView? paidView;

    /// <summary>While it is connecting, while the next start counts down, and while no duel may begin.</summary>
    public SwitchViewController? connectingView, preparingView, closedView;
    public RaceTrack? raceTrack;
    public GameIntro? gameIntro;
    public TeaserHeader? header;

    private Service.Service _service = null!;
    private RoundStatus _roundStatus;
    private bool _isNewGame, _isGameStarted, _isCountingDown, _isLosing;
    private List<long>? _bets;

    public override void Activate()
    {
        base.Activate();
        _service = Event.Instance.Service!;
        _roundStatus = RoundStatus.None;
        gameIntro!.Clear();
        header!.Clear();
        raceTrack!.Initialize(_service);
        raceTrack.RaceStarted += GameStarted;
        ChipsStack.OnChipsAdded += PlayChip;
        _service.StatusUnknown = StatusUnknown;
        _service.GamePreparing = GamePreparing;
        _service.StatusPending = GamePending;
        _service.GameFinished = GameFinished;
        _service.GameCanceled = () => _roundStatus = RoundStatus.None;
        _service.StatusRunning = GameRunning;
        _service.StatusMatching = GameMatching;
        _service.StatusOptIn = StatusOptIn;
        _service.StatusPaid = StatusPaid;
        _service.Connect(false);
    }

    private static void PlayChip() => Event.PlaySound("chip_fall");

    private void ClearGame()
    {
        _roundStatus = RoundStatus.None;
        this.ClearDelayedActionWithId(CountdownTimer);
        _isCountingDown = false;
        raceTrack!.ClearRace();
        gameIntro!.Clear();
        header!.Clear();
    }

    /// <summary>A new game is on its way: the views take the place of the ring.</summary>
    private void Prepare(SwitchViewController? view)
    {
        (_isNewGame, _isGameStarted) = (true, false);
        ClearGame();
        viewsManager!.SceneObject.SetActive(true);
        if (view is { IsActive: false }) view.Activate(false);
    }

    private void HideViews()
    {
        viewsManager!.DeactivateAllActiveViews(true);
        viewsManager.SceneObject.SetActive(false);
    }

    // ---- before the duel

    private void StatusUnknown(List<long>? bets)
    {
        _bets = bets;
        if (_isLosing) return;
        // Winners are told so. Who was in a duel and is free again has lost it, even if the line was cut at its end.
        if (_roundStatus != RoundStatus.None)
        {
            Lose();
            return;
        }
        // A win that was told again after a cut line may be collected by now.
        this.ClearDelayedActionWithId(ResultTimer);
        if (bets is { Count: >= Bets })
        {
            Log.Print("Activate: BetView", Event.LogTag);
            Prepare(null);
            betView!.Activate(bets, false);
        }
        else Prepare(closedView);
    }

    private void StatusPaid()
    {
        if (paidView!.IsActive) return;
        Log.Print("Activate: PaidView", Event.LogTag);
        Prepare(paidView);
        Event.PlaySound("coin_remove");
    }

    private void GameMatching()
    {
        Log.Print("GameMatching", Event.LogTag);
        Prepare(null);
        paidView!.ActivateNotCancelable();
    }

    private void StatusOptIn()
    {
        Log.Print("Activate: BetView", Event.LogTag);
        Prepare(betView);
    }

    private void GamePreparing(int seconds)
    {
        Prepare(preparingView);
        _isCountingDown = true;
        this.DelayActionWithId(CountdownTimer, Refresh, seconds);
    }

    /// <summary>The countdown is over.</summary>
    private void Refresh()
    {
        preparingView!.Deactivate(false);
        ClearGame();
        raceTrack!.AssignPlayers(false);
        _isGameStarted = false;
        GameStarted();
    }

    // ---- the duel

    private void GameStarted()
    {
        // The two may be known long before they begin.
        if (_isGameStarted || _isCountingDown) return;
        HideViews();
        if (raceTrack is not { User: { Avatar: { } user } player, Opponent: { Avatar: { } opponent } rival }) return;
        _isGameStarted = true;
        if (_isNewGame) gameIntro!.ShowIntro(user, opponent);
        raceTrack.FadeIn(_isNewGame ? IntroFadeTime : 0);
        _isNewGame = false;
        // Whoever is ahead is promised it.
        header!.SetBonusAmount(Math.Max(player.Reward, rival.Reward));
    }

    private void GameRunning()
    {
        // The backend may be a moment ahead of the countdown.
        if (_isCountingDown) Refresh();
        _roundStatus = RoundStatus.Playing;
        HideViews();
        GameStarted();
        _isNewGame = false;
    }

    private void GameFinished()
    {
        _roundStatus = RoundStatus.Finished;
        (_isNewGame, _isGameStarted) = (false, false);
    }

    // ---- the end

    private void GamePending(ClientReward? reward)
    {
        (_roundStatus, _isNewGame, _isGameStarted) = (RoundStatus.None, false, false);
        if (reward == null) return;
        HideViews();
        raceTrack!.GameFinished(reward.Place);
        this.DelayActionWithId(ResultTimer, () => Event.Instance.OpenWinScene(reward.Reward ?? "", reward.Coins ?? ""), BeforeResult);
    }

    private void Lose()
    {
        _isLosing = true;
        LoseScene.UserTapOk += GoOn;
        raceTrack!.GameFinished("2");
        this.DelayActionWithId(ResultTimer, Event.Instance.OpenLoseScene, BeforeResult);
    }

    /// <summary>He has seen that he lost.</summary>
    private void GoOn()
    {
        LoseScene.UserTapOk -= GoOn;
        _isLosing = false;
        ClearGame();
        StatusUnknown(_bets);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        LoseScene.UserTapOk -= GoOn;
        ChipsStack.OnChipsAdded -= PlayChip;
        raceTrack?.RaceStarted -= GameStarted;
        _service?.Reset();
        _service?.Close();
    }
}

/*
 * Mirrors a run in texts, backgrounds, reels and sounds. Answers reach it through SpinBotUpdate,
 * pushes through StatusUpdate. Both go through Follow, which reacts only when a run begins or
 * ends, and then through ShowState, which fills in the numbers for the state that Follow has set.
 * _lastWon keeps the total already accounted for, so that a push can be turned into a single gain.
 */
using Source.Core.L10n;
using Source.Core.Data;
using Source.Features.SpinBot.Network;

namespace Source.Features.SpinBot.Scenes;

/// <summary>The bot in its workshop, where the player starts it, watches it and lets it rest.</summary>
public sealed class SpinBotMainScene : SceneController
{
    public const string Idle3Animation = "slot-idle3", StartAnimation = "slot-idle-start", EndAnimation = "slot-end", WinAnimation = "slot-win";

    private const double FadeTime = 2, TitleFadeTime = 1.5, HintTime = 15;
    private const int Greetings = 2, Hints = 12, WinSounds = 3;

    public SkinableText? walletText, betAmountText, winCountText, stopBtnText;
    public Image? backgroundActive, backgroundInActive;
    public SceneObject? startButton, stopButton, titleHint, titleWon;
    public LocalizedText? hintText, wonText;
    public Figure? reelsAnimations;
    public Jukebox? jukebox;
    public ProgressBar? progress;

    private string? _currentAnimation;
    private bool _isActive, _firstHint = true;
    private long _lastWon;

    private static SpinBotDataController Data => Feature.Instance.DataController!;

    public override void Initialize(SceneParameter parameter)
    {
        if (Data.Config == null) _ = Data.RequestConfig(); // the settings are the next step
        var status = Data.Status;
        _isActive = status.IsActive;
        // What was won before the player came is no new win.
        _lastWon = status.ChipsWon;
        // Set at once, without the fade that Follow uses, since on entering there is no change to
        // show.
        backgroundActive!.Color = backgroundActive.Color.WithAlpha(_isActive ? 1 : 0);
        backgroundInActive!.Color = backgroundInActive.Color.WithAlpha(_isActive ? 0 : 1);
        if (_isActive) BeginRun();
        else StopReels();
        ShowState(status.Bet, status.ChipsWon, status.Spins, status.SpinsRemaining);
        ShowWallet(App.Instance.Data.User);
        this.DelayAction(ShowHint, HintTime, loops: -1, instant: true);
        // A summary still due opens on entering, unless a bot is running. Clearing the flag keeps
        // the next visit from opening it again.
        if (Feature.ShowsSummary && !_isActive)
        {
            Feature.Instance.ShowHistory(false);
            Feature.ShowsSummary = false;
        }
        Feature.Instance.SpinBotUpdate += OnSpinBotUpdated;
        SpinBotParser.StatusUpdate += OnStatusUpdate;
        App.Instance.Data.User.KeepInformed(this, ShowWallet);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Feature.Instance?.SpinBotUpdate -= OnSpinBotUpdated;
        // The event is static and would otherwise go on calling the destroyed scene.
        SpinBotParser.StatusUpdate -= OnStatusUpdate;
    }

    // ---- the controls

    public void ShowSettings()
    {
        Play(StartAnimation, then: () =>
        {
            // Read when the animation ends, not when it starts, so a run begun in the meantime
            // keeps its reels.
            if (!_isActive) StopReels(); // nobody wanted anything of it
        });
        Feature.Instance.ShowSettings();
    }

    public void ShowHelp() => Feature.Instance.ShowHelp();
    public void ShowHistory(bool loadStats) => Feature.Instance.ShowHistory(loadStats);

    /// <summary>
    /// Leaves the display as it is; that changes when an update reports the run as ended.
    /// </summary>
    public Task<bool> StopSpinBot()
    {
        jukebox!.PlayTrack("ww_spin_stop");
        return Data.StopSpinBot();
    }

    // ---- what the backend tells

    private void OnSpinBotUpdated(SpinBotStatus status)
    {
        // Asked before Follow, which overwrites _isActive and would hide that a run has just
        // begun. Without the reset a new run's first 300 chips would be measured against the old
        // run's total.
        if (status.IsActive && !_isActive)
        {
            _lastWon = 0;
            jukebox!.PlayTrack("slot_pling");
        }
        Follow(status.IsActive);
        ShowState(status.Bet, status.ChipsWon, status.Spins, status.SpinsRemaining);
    }

    private void OnStatusUpdate(SpinBotStatusSocket news)
    {
        Log.Print("OnStatusUpdate=" + news.IsActive, Feature.LogTag);
        Follow(news.IsActive);
        // Won is a running total: after 300, a push of 450 announces 150. Follow has to come
        // first, because at the start of a run it sets the title back to the feature's name and
        // would wipe out the gain.
        if (news.IsActive && news.Won > _lastWon)
        {
            PlayWin();
            ShowWonTitle(news.Won - _lastWon);
        }
        _lastWon = news.Won;
        if (!news.IsActive)
        {
            Feature.Instance.ShowHistory(true);
            Feature.ShowsSummary = false;
        }
        // The push carries no bet, so the controller's status supplies it.
        ShowState(Data.Status.Bet, news.Won, news.Spins, news.SpinsRemaining);
    }

    private void Follow(bool isActive)
    {
        // Updates often repeat the state; leaving here keeps them from restarting the fades and
        // the reels.
        if (isActive == _isActive) return;
        _isActive = isActive;
        backgroundActive!.FadeTo(isActive ? 1 : 0, FadeTime);
        backgroundInActive!.FadeTo(isActive ? 0 : 1, FadeTime);
        if (isActive) BeginRun();
        else StopReels();
    }

    private void BeginRun()
    {
        Play(Idle3Animation);
        ShowWonTitle(0);
    }

    private void ShowState(long bet, long won, long done, int? remaining)
    {
        titleHint!.SetActive(!_isActive);
        titleWon!.SetActive(_isActive);
        startButton!.SetActive(!_isActive);
        stopButton!.SetActive(_isActive);
        stopBtnText!.Value = _isActive ? Plain(remaining) : "";
        betAmountText!.Value = _isActive ? Plain(bet) : "0";
        winCountText!.Value = _isActive ? Plain(won) : "0";
        // With 30 spins done and 70 left the bar stands at 0.3. If the rest is unknown or the sum
        // is 0, it stays where it was.
        if (_isActive && remaining is { } left && done + left > 0) progress!.Progress = (float)done / (done + left);
    }

    private static string Plain(long? number) => number?.ToChipString() ?? "";

    private void ShowWallet(UserData user) => walletText!.Value = user.WalletChips.ToChipString();

    private void ShowWonTitle(long amount)
    {
        if (amount == 0) wonText!.TranslationSlug = "spinbot.feature_name";
        else
        {
            wonText!.TranslationSlug = "spinbot.win";
            wonText.SetReplacements(new TextReplacement("amount", amount.ToChipString()));
        }
        if (titleWon!.GetComponent<CanvasGroup>() is not { } group) return;
        // A fade left over from the last title would pull against the new one. ToArray finishes
        // the search before the first Kill.
        foreach (var fade in Tween.Find(group).ToArray()) fade.Kill();
        group.FadeTo(1, TitleFadeTime).OnComplete(() => group.FadeTo(0, TitleFadeTime));
    }

    private void ShowHint()
    {
        // Next excludes its upper bound, so adding 1 gives greetings 1 to 2 and hints 1 to 12.
        // Only the first hint of a visit is a greeting.
        hintText!.TranslationSlug = _firstHint
            ? $"spinbot.header_inactive_greeting{Random.Shared.Next(Greetings) + 1}"
            : $"spinbot.header_inactive{Random.Shared.Next(Hints) + 1}";
        _firstHint = false;
    }

    // ---- the machine

    private void PlayWin()
    {
        // A win during the win animation neither restarts it nor repeats the sounds; its title
        // still appears.
        if (_currentAnimation == WinAnimation) return;
        Play(WinAnimation, then: () => Play(Idle3Animation));
        jukebox!.PlayTrack("big_chip_fall_short1");
        jukebox.PlayTrack("wheel_field1");
        jukebox.PlayTrack($"ww_win{Random.Shared.Next(WinSounds) + 1}");
    }

    private void StopReels()
    {
        Play(EndAnimation);
        _currentAnimation = null;
    }

    private void Play(string animation, Action? then = null)
    {
        _currentAnimation = animation;
        reelsAnimations!.Play(animation, then);
    }
}

/*
 * Brings the ladder to the lobby and into a running game. FeatureTeaser starts a game with the
 * event or shows the teaser in the open one. GameTeaser loads the ladder once for its first values
 * and then lives on the events of Event, until it is destroyed or the event ends.
 */
using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Teasers;

/// <summary>Leads to a game with the ladder beside it.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    /// <summary>
    /// Without a last played game only the feature bar closes.
    /// </summary>
    protected override void ClickedInLobbyScene()
    {
        if (!Event.Instance.IsUnlocked) return;
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
    }

    protected override void ClickedInPlayScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
    }
}

/// <summary>Beside a game: the win that leads up, and how soon the player slips down.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private const double BeforeNextTry = 5;

    public ProgressBar? progress;
    public SkinableText? amount, reward;

    /// <summary>Shows what a step has paid.</summary>
    public Popup? climbed;
    public ChipsStream? chips;
    public Jukebox? jukebox;

    /// <summary>
    /// The handlers are attached before Load, so a step that comes during the request is not
    /// missed.
    /// </summary>
    public override void Activate()
    {
        base.Activate();
        progress!.Progress = 0;
        Event.Instance.Updated += OnUpdated;
        Event.Instance.StageUpTriggered += OnStageUp;
        Event.Instance.StageDownTriggered += OnStageDown;
        Event.Instance.StageDownProgressUpdated += OnProgress;
        Load();
    }

    /// <summary>
    /// Tries again after each failure, and stops once the teaser is gone or the event is over.
    /// </summary>
    private async void Load()
    {
        bool isLoaded = await Event.Instance.SendGetLadderDataRequest();
        if (!this.IsAlive() || !Event.Instance.IsActive) return;
        if (isLoaded) OnProgress(Event.Instance.Data!.Progress);
        else this.DelayAction(Load, BeforeNextTry);
    }

    private void OnStageUp(StageUpResponse step)
    {
        jukebox?.PlayTrack("chipolymp/audio/step");
        reward?.Value = "+" + step.Win.ToChipString(withChipIcon: true);
        climbed?.PopUp();
        if (!App.Instance.Scenes.IsSceneOpen(Event.LadderPath)) chips?.MakeItRain(); // there they fly from the stairs
        // The climb starts afresh, and this also redraws the amount with the new Target.
        OnProgress(0);
    }

    private void OnStageDown() => jukebox?.PlayTrack("chipolymp/audio/fall");

    /// <summary>
    /// Percent to a fraction: 40 fills 0.4 of the bar.
    /// </summary>
    private void OnProgress(float percent)
    {
        progress!.Progress = percent / 100;
        amount?.Value = Event.Instance.Target.ToChipString();
    }

    private void OnUpdated(Event ladder)
    {
        if (!ladder.IsActive) Close();
    }

    public void OnHelpClicked() => App.Instance.Scenes.ShowOverlayScene(Event.InfoPath);
    public void OnShowOverlayClicked() => App.Instance.Scenes.ShowOverlayScene(Event.LadderPath);

    /// <summary>
    /// Event keeps its handlers beyond the life of this teaser; one left on StageUpTriggered would
    /// also hold back the StepNotification. Removing a handler that was never added does no harm.
    /// </summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (Event.Instance is not { } ladder) return;
        ladder.Updated -= OnUpdated;
        ladder.StageUpTriggered -= OnStageUp;
        ladder.StageDownTriggered -= OnStageDown;
        ladder.StageDownProgressUpdated -= OnProgress;
    }
}

using Source.Events.OrvantaLeague.Components;

namespace Source.Events.OrvantaLeague.Teasers;

/// <summary>In the lobby it tells what each place wins; beside a game it opens the board.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.ShowOverlayScene("orvantaleague/scenes/Info");
    }

    protected override void ClickedInPlayScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
    }
}

/// <summary>The board beside a running game.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public SkinableText? clock;
    public Listing? leaderBoard;

    /// <summary>Until the first board has come.</summary>
    public Engine.SceneObject? loader;

    /// <summary>Seconds. The others go on while the player only watches.</summary>
    private const double BetweenBoards = 20;

    public override void Activate()
    {
        base.Activate();
        var league = Event.Instance;
        league.Updated += OnUpdated;
        // The last board shows at once; what has changed since comes on top.
        if (league.BookingGoals != null) OnUpdated(league);
        this.DelayAction(league.Refresh, BetweenBoards, loops: -1, instant: true);
        this.DelayAction(OnTick, 1, loops: -1, instant: true);
    }

    private void OnTick()
    {
        var left = Event.Instance.RoundDuration;
        clock?.Value = left is { } time ? (time > TimeSpan.Zero ? time : TimeSpan.Zero).Formatted(true, true) : "";
    }

    private void OnUpdated(Event league)
    {
        loader?.SetActive(league.Users == null);
        leaderBoard?.UpdateLeaderBoard(league.BookingGoals, league.Users);
        OnTick();
        league.TryBookMilestoneReward();
    }

    public void OnTapInfoButton() => App.Instance.Scenes.ShowOverlayScene("orvantaleague/scenes/Info");

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdated;
    }
}

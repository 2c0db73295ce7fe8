namespace Source.Events.PlusCalendar;

/// <summary>Follows the season, and shows how far the goal of the day is.</summary>
public abstract class SeasonTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        if (ProgressBar != null) countDownContent = null; // there is one place for both
        base.Initialize(teaser);
        Event.Instance.KeepInformed(this, OnUpdate);
        OnUpdate(Event.Instance);
    }

    public virtual void OnUpdate(Event calendar)
    {
        if (calendar.GetCurrentStage() is { } stage) Progress = stage.Progress;
    }
}

/// <summary>Opens the season beside a game.</summary>
public sealed class FeatureTeaser : SeasonTeaser
{
    public override void OnUpdate(Event calendar)
    {
        base.OnUpdate(calendar);
        ProgressBar?.ShowPercent = true;
    }

    protected override void ClickedInLobbyScene()
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
    }

    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}

/// <summary>The bookmark beside a running game.</summary>
public sealed class TabTeaser : SeasonTeaser
{
    public SceneObject? boosterBadge;

    public override void OnUpdate(Event calendar)
    {
        base.OnUpdate(calendar);
        ProgressBar?.SceneObject.SetActive(calendar.GetCurrentStage() != null);
        boosterBadge?.SetActive(calendar.IsBoosted);
        SetBadgeVisibility(calendar.Data?.Stages.Exists(stage => stage.Collectable) == true);
    }
}

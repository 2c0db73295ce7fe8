using Engine;
using Source.Core;
using Source.Core.Teasers;
using Source.Utils;

namespace Source.Events.PlusCalendar;

/// <summary>Shows how far the day's goal is, and opens the season beside a game.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        if (ProgressBar != null) countDownContent = null; // there is one place for both
        base.Initialize(teaser);
        Event.Instance.Updated += OnUpdate;
        OnUpdate(Event.Instance);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdate;
    }

    public void OnUpdate(Event calendar)
    {
        if (calendar.GetCurrentStage() is not { } stage || ProgressBar == null) return;
        Progress = stage.Progress;
        ProgressBar.ShowPercent = true;
    }

    protected override void ClickedInLobbyScene()
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
    }

    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}

/// <summary>The bookmark beside a running game.</summary>
public sealed class TabTeaser : DefaultFeatureTeaser
{
    public SceneObject? boosterBadge;

    public override void Initialize(Teaser teaser)
    {
        if (ProgressBar != null) countDownContent = null; // there is one place for both
        base.Initialize(teaser);
        Event.Instance.Updated += OnUpdate;
        OnUpdate(Event.Instance);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdate;
    }

    public void OnUpdate(Event calendar)
    {
        var stage = calendar.GetCurrentStage();
        if (stage != null) Progress = stage.Progress;
        ProgressBar?.SceneObject.SetActive(stage != null);
        boosterBadge?.SetActive(calendar.IsBoosted);
        SetBadgeVisibility(calendar.Data?.Stages.Exists(open => open.Collectable) == true);
    }
}

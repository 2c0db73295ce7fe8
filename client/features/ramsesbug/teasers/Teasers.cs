namespace Source.Events.RamsesBug.Teasers;

/// <summary>How many bugs the player has of all he can carry. In the lobby it leads to the wall, beside a game to the panel.</summary>
public sealed class Teaser : DefaultFeatureTeaser
{
    public override void Initialize(Core.Teasers.Teaser teaser)
    {
        if (progressBar != null) countDownContent = null; // both have one place
        base.Initialize(teaser);
        Event.Instance.KeepInformed(this, OnUpdated);
        OnUpdated(Event.Instance);
    }

    private void OnUpdated(Event wall)
    {
        SetBadgeVisibility(wall.HasNotification);
        if (wall.MaxBugs > 0) Progress = (float)wall.BugsCollected / wall.MaxBugs;
        ProgressLabel = $"{wall.BugsCollected}/{wall.MaxBugs}";
    }

    protected override void ClickedInLobbyScene()
    {
        if (Event.Instance.IsUnlocked) Event.Instance.OpenGameScene();
    }

    protected override void ClickedInPlayScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
    }
}

/// <summary>Leads to the wall from wherever it is tapped.</summary>
public sealed class BigTeaser : DefaultFeatureTeaser
{
    protected override void Clicked()
    {
        base.Clicked();
        if (Event.Instance.IsUnlocked) Event.Instance.OpenGameScene();
    }
}

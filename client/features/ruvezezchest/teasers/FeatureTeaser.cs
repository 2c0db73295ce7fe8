namespace Source.Features.RuvezezsChest.Teasers;

/// <summary>Shows the chest with as many keys as the player has, and leads to it.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    /// <summary>One for each number of keys, from none to three.</summary>
    public SkinableImage[] images = [];

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        Feature.Instance.KeepInformed(this, OnUpdate);
        OnUpdate(Feature.Instance);
    }

    private void OnUpdate(Feature data)
    {
        int done = data.Chest.CompletedTasksCount;
        SetBadgeVisibility(data.HasNotification);
        foreach (var (count, image) in images.Index()) image.SceneObject.SetActive(count == done);
        Progress = data.Chest.ProgressInPercent.ToFloatPercent();
        ProgressLabel = $"{done}/3";
    }

    protected override void ClickedInLobbyScene()
    {
        if (Feature.Instance.IsUnlocked) Feature.Instance.OpenMainLayer();
    }

    protected override void ClickedInPlayScene()
    {
        if (Feature.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Feature.Instance);
    }
}

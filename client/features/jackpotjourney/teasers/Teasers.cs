namespace Source.Features.JackpotJourney.Teasers;

/// <summary>Shows how many stars the player has, and leads to the maps, or beside a game to its tasks.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature journey)
    {
        SetBadgeVisibility(journey.HasNotification);
        // Without a journey there is nothing to measure, and the stars of the last one count no more.
        bool isUnderWay = journey is { IsUnderWay: true, StarsTotal: > 0 };
        progressBar?.SceneObject.SetActive(isUnderWay);
        if (!isUnderWay) return;
        Progress = (float)journey.StarsCollected / journey.StarsTotal;
        ProgressLabel = $"{journey.StarsCollected}/{journey.StarsTotal}";
    }

    protected override void ClickedInLobbyScene() => Feature.Instance.OpenJourneyMap();

    protected override void ClickedInPlayScene()
    {
        if (!Feature.Instance.IsActive) App.Instance.Scenes.ShowPopupScene(Feature.Help);
        else App.Instance.Scenes.PlayScene?.ShowGameTeaser(Feature.Instance);
    }
}

/// <summary>Takes the player on.</summary>
public sealed class RotationTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => Feature.Instance.ContinueJourney();
}

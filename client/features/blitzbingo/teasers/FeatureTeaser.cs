/*
 * Turns the event's ball count into the teaser's progress, label and badge, once on Initialize and
 * again whenever OnDataUpdate is called. A click in the lobby opens the scene or game that fits
 * the event's state.
 */
namespace Source.Events.BlitzBingo;

/// <summary>Shows how many balls the player has, and leads to wherever he can go on.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        BlitzBingoEvent.Instance.KeepInformed(this, OnDataUpdate);
        OnDataUpdate(BlitzBingoEvent.Instance);
    }

    private void OnDataUpdate(BlitzBingoEvent bingo)
    {
        // The cast keeps the fraction: 3 of 12 gives 0.25, where whole numbers would give 0. With
        // a total of 0 the old Progress stays.
        if (bingo.TotalCollectableBalls > 0) Progress = (float)bingo.CollectedBalls / bingo.TotalCollectableBalls;
        ProgressLabel = $"{bingo.CollectedBalls}/{bingo.TotalCollectableBalls}";
        SetBadgeVisibility(bingo.HasNotification);
    }

    protected override void ClickedInLobbyScene()
    {
        var bingo = BlitzBingoEvent.Instance;
        if (!bingo.IsUnlocked) return;
        if (bingo.CollectableOrStarted) App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/bingo");
        else if (bingo.Status == BlitzBingoEvent.BingoStatus.Playable) App.Instance.Data.Games.LastPlayedGame?.Play(bingo);
        else App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/help");
    }

    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(BlitzBingoEvent.Instance);
}

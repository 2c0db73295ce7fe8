/*
 * Feeds the bar, label and badge of the default teaser from the quest, once at the start and again
 * with each update. A tap leads from the lobby to the board, but from a running game to the game
 * teaser.
 */
using Source.Core.L10n;

namespace Source.Events.TreasureQuest.Teasers;

/// <summary>Shows how many throws the player has, and leads to the board.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        if (progressBar != null) countDownContent = null; // both have one place
        base.Initialize(teaser);
        Event.Instance.KeepInformed(this, OnEventUpdated);
        OnEventUpdated(Event.Instance);
    }

    private void OnEventUpdated(Event quest)
    {
        // Scaled down by 100, so a Progress of 100 is a full bar of 1; missing data counts as 0.
        Progress = (quest.Data?.Progress ?? 0) / 100;
        ProgressLabel = App.Instance.Localization.GetTranslatedText("treasurequest.extra_dice", new TextReplacement("amount", $"{quest.Data?.AmountThrows ?? 0}"));
        SetBadgeVisibility(quest.HasNotification);
    }

    protected override void ClickedInLobbyScene() => Event.Instance.EnterBoard();
    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}

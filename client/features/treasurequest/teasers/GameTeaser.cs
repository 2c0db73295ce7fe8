/*
 * Keeps the dice cup, the bar and the number of throws in step with the quest while the panel is
 * enabled. OnEnable also draws at once, which makes up for updates that came while it was
 * disabled.
 */
using Source.Events.TreasureQuest.Components;

namespace Source.Events.TreasureQuest.Teasers;

/// <summary>The panel beside a running game: its rounds fill the bar, and each full bar is a throw.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public SkinableText? throwAmountTxt;
    public ProgressBar? progression;
    public DiceCup? diceCup;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Event.Instance is not { } quest) return;
        quest.Updated += OnEventUpdated;
        OnEventUpdated(quest);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // The counterpart to OnEnable: without it each new enabling would add one more handler.
        Event.Instance?.Updated -= OnEventUpdated;
    }

    private void OnEventUpdated(Event quest)
    {
        if (quest.Data is not { } game) return;
        diceCup!.Initialize(game.AmountThrows);
        progression!.Progress = game.Progress / 100;
        throwAmountTxt!.Value = $"{game.AmountThrows}";
    }

    public void ToEvent() => Event.Instance.EnterBoard();
    public void OnTapInfo() => Event.Instance.OpenInfoLayer();
}

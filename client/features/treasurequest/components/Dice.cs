namespace Source.Events.TreasureQuest.Components.Animations.ThrowDice;

/// <summary>A die: one to six pips, or a present.</summary>
public sealed class Dice : Component
{
    private const int MostPips = 6;

    public SkinableImage? face;

    /// <param name="value">The pips. One without any shows its present; one that nothing is known of stays as it is.</param>
    public void SetDiceValue(int? value)
    {
        if (value <= 0) SetAsReward();
        else if (value <= MostPips) face!.Address = $"treasurequest/dice/{value}";
    }

    public void SetAsReward() => face!.Address = "treasurequest/dice/0";
}

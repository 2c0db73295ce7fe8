using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components;

/// <summary>A die: one to six pips, or a present.</summary>
public sealed class Dice : Component
{
    private const string Faces = "treasurequest/dice/";
    private const int MostPips = 6;

    public SkinableImage? face;

    public void Show(DiceData? thrown)
    {
        if (thrown is { Number: <= MostPips }) face!.Address = Faces + Math.Max(0, thrown.Number);
    }
}

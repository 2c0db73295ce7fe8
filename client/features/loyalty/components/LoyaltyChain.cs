namespace Source.Features.Loyalty.Components;

/// <summary>The eight stones: those that were reached shine, and the present one is large.</summary>
public sealed class LoyaltyChain : LoyaltyView
{
    private const float Usual = 0.86f, Present = 1.36f;
    private static readonly Color Reached = Color.White, Ahead = new(1, 1, 1, 0.4f), AheadSeat = new(0.56f, 0.65f, 0.72f, 1);

    /// <summary>One for each level, from 1 to 8.</summary>
    public List<LoyaltyStone> stones = [];

    /// <summary>Marks the present level in the table below.</summary>
    public Box? column;

    public override void UpdateUI(Feature feature)
    {
        int level = Feature.Known(feature.Level);
        foreach (var (i, stone) in stones.Index())
        {
            bool isReached = i < level, isPresent = i == level - 1;
            (stone.stone!.Color, stone.seat!.Color) = isReached ? (Reached, Reached) : (Ahead, AheadSeat);
            stone.glow!.SetActive(isPresent);
            stone.Transform.LocalScale = new(isPresent ? Present : Usual);
        }
        column?.SceneObject.SetActive(level > 0);
        if (column != null && level > 0) column.AnchoredPosition = column.AnchoredPosition with { X = stones[level - 1].Box.AnchoredPosition.X };
    }
}

public sealed class LoyaltyStone : Component
{
    public SceneObject? glow;
    public Image? seat, stone;
}

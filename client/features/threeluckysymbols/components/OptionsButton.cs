namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>A card on sale: what it can win, and its price.</summary>
public sealed class OptionsButton : Component
{
    public SkinableText? maxWin, price;

    public void Init(long maxAmount, int jokerPrice)
    {
        maxWin?.Value = maxAmount.ToNarrowChipString();
        price?.Value = jokerPrice.ToString();
    }
}

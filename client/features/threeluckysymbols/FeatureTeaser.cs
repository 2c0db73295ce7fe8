namespace Source.Features.ThreeLuckySymbols;

/// <summary>Opens the card that waits; without one it leads to where cards are sold.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => Feature.Instance.OpenCard();
}

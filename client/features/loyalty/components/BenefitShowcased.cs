namespace Source.Features.Loyalty.Components;

/// <summary>Grey until its turn comes to be shown.</summary>
public sealed class BenefitShowcased : Benefit
{
    public Canvas? canvas;

    /// <summary>Its place above the others.</summary>
    public int RenderOrder { get => canvas!.SortingOrder; set => canvas!.SortingOrder = value; }

    protected override void OnCreate()
    {
        base.OnCreate();
        benefitIcon.FadeToGrey(0);
    }

    public void Colorize() => benefitIcon.FadeFromGrey(1, Ease.OutQuad);
}

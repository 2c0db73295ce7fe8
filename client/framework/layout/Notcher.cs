namespace Source.Components.Layout;

/// <summary>Gives way to the notch of a display, or takes back the room that a layout keeps for one.</summary>
public sealed class Notcher : Component
{
    public enum Modifier { ReduceLayoutMinWidth, ReduceAnchoredPositionX, ReduceOffsetMinX, AddLayoutMinWidth, AddAnchoredPositionX, AddOffsetMinX }

    /// <summary>What layouts reckon with; a device without a notch reports none.</summary>
    private const float NotchWidth = 35;

    public Modifier targetModifier;
    public bool resetRight;

    protected override void OnCreate()
    {
        bool adds = targetModifier >= Modifier.AddLayoutMinWidth;
        if (adds == Device.HasNotch) MoveBy(adds ? NotchWidth : -NotchWidth);
        if (resetRight) Box.SetRight(0);
    }

    private void MoveBy(float width)
    {
        switch (targetModifier)
        {
            case Modifier.ReduceLayoutMinWidth or Modifier.AddLayoutMinWidth:
                if (GetComponent<LayoutElement>() is { } element) element.MinWidth = Math.Max(0, Math.Max(0, element.MinWidth) + width);
                break;
            case Modifier.ReduceAnchoredPositionX or Modifier.AddAnchoredPositionX:
                Box.AnchoredPosition = Box.AnchoredPosition with { X = Box.AnchoredPosition.X + width };
                break;
            default:
                Box.OffsetMin = Box.OffsetMin with { X = Box.OffsetMin.X + width };
                break;
        }
    }
}

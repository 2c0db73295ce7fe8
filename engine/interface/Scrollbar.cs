using System.Numerics;

namespace Engine;

/// <summary>Shows how much of a scroll view's content is visible and where, and moves it when the handle is dragged.</summary>
public class Scrollbar : Component, IDragHandler
{
    private float _grip;

    public ScrollView? View;

    /// <summary>A child of the bar's own box.</summary>
    public Box? Handle;
    public bool Vertical = true;

    /// <summary>The bar's handle is away while everything fits.</summary>
    public bool HideWhenIdle = true;

    private int Axis => Vertical ? 1 : 0;

    protected override void OnLateFrame()
    {
        if (View == null || Handle == null) return;
        float part = View.VisiblePart(Axis), from = Math.Clamp(View.NormalizedPosition[Axis], 0, 1) * (1 - part);
        if (HideWhenIdle) Handle.SceneObject.SetActive(part < 0.999f);
        Vector2 min = Vector2.Zero, max = Vector2.One;
        (min[Axis], max[Axis]) = (from, from + part);
        (Handle.AnchorMin, Handle.AnchorMax, Handle.SizeDelta, Handle.AnchoredPosition) = (min, max, Vector2.Zero, Vector2.Zero);
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        if (View != null && pointer.TryGetPressPlaceIn(Box, out var place)) _grip = place[Axis] / Box.Size[Axis] - View.NormalizedPosition[Axis] * (1 - View.VisiblePart(Axis));
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (View == null || View.VisiblePart(Axis) >= 0.999f || !pointer.TryGetPlaceIn(Box, out var place)) return;
        var position = View.NormalizedPosition;
        position[Axis] = Math.Clamp((place[Axis] / Box.Size[Axis] - _grip) / (1 - View.VisiblePart(Axis)), 0, 1);
        View.NormalizedPosition = position;
    }

    public void OnEndDrag(PointerEvent pointer) { }
}

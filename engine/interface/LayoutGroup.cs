using System.Numerics;

namespace Engine;

/// <summary>Base of the components that arrange their object's active children.</summary>
public abstract class LayoutGroup : LayoutController, ILayoutElement, ILayoutGroup
{
    private readonly LayoutSize[] _wanted = [LayoutSize.None, LayoutSize.None];
    private Edges _padding;
    private TextAnchor _alignment;

    /// <summary>The children that take part, in sibling order; filled before the widths are worked out.</summary>
    protected readonly List<Box> Children = [];

    [Authored] public Edges Padding { get => _padding; set => Set(ref _padding, value); }
    [Authored] public TextAnchor ChildAlignment { get => _alignment; set => Set(ref _alignment, value); }

    public LayoutSize GetLayoutSize(int axis) => _wanted[axis];

    public void CalculateLayoutInputHorizontal()
    {
        Children.Clear();
        foreach (var child in SceneObject.ChildList)
            if (child.ActiveInHierarchy && child.Transform is Box box && child.GetComponent<LayoutElement>() is not { IgnoreLayout: true, Enabled: true })
                Children.Add(box);
        _wanted[0] = Measure(0);
    }

    public void CalculateLayoutInputVertical() => _wanted[1] = Measure(1);

    /// <summary>What the group wants to measure, padding included.</summary>
    protected abstract LayoutSize Measure(int axis);

    protected float LeadingPadding(int axis) => axis == 0 ? _padding.Left : _padding.Top;
    protected float BothPaddings(int axis) => axis == 0 ? _padding.Horizontal : _padding.Vertical;

    /// <summary>0 for left or top, 0.5 for the middle, 1 for right or bottom.</summary>
    protected float AlignmentOn(int axis) => (axis == 0 ? (int)_alignment % 3 : (int)_alignment / 3) * 0.5f;

    /// <summary>Where content of a length begins, counted from the left or the top.</summary>
    protected float StartOffset(int axis, float length) =>
        LeadingPadding(axis) + (Box.Size[axis] - length - BothPaddings(axis)) * AlignmentOn(axis);

    /// <summary>Places a child by its distance from the left or the top, and gives it a length when one is named.</summary>
    protected static void PlaceChild(Box child, int axis, float offset, float? length = null)
    {
        Vector2 min = child.AnchorMin, max = child.AnchorMax, size = child.SizeDelta, position = child.AnchoredPosition;
        float kept = length ?? child.Size[axis];
        min[axis] = max[axis] = axis;
        size[axis] = kept;
        position[axis] = axis == 0 ? offset + kept * child.Pivot.X : -offset - kept * (1 - child.Pivot.Y);
        (child.AnchorMin, child.AnchorMax, child.SizeDelta, child.AnchoredPosition) = (min, max, size, position);
    }
}

/// <summary>Children in a row or a column, each with its own size or sharing the room.</summary>
public abstract class LineLayoutGroup(int line) : LayoutGroup
{
    private float _spacing;
    private bool _controlWidth, _controlHeight, _expandWidth, _expandHeight, _reverse;

    [Authored] public float Spacing { get => _spacing; set => Set(ref _spacing, value); }

    /// <summary>The group sets the children's widths from what they ask for; else they keep their own.</summary>
    [Authored] public bool ControlWidth { get => _controlWidth; set => Set(ref _controlWidth, value); }
    [Authored] public bool ControlHeight { get => _controlHeight; set => Set(ref _controlHeight, value); }

    /// <summary>Room that is left over is shared out even among children that do not ask for it.</summary>
    [Authored] public bool ExpandWidth { get => _expandWidth; set => Set(ref _expandWidth, value); }
    [Authored] public bool ExpandHeight { get => _expandHeight; set => Set(ref _expandHeight, value); }
    [Authored] public bool Reverse { get => _reverse; set => Set(ref _reverse, value); }

    private bool Controls(int axis) => axis == 0 ? _controlWidth : _controlHeight;

    private LayoutSize ChildSize(Box child, int axis)
    {
        var size = Controls(axis) ? Layout.SizeOf(child, axis) : FixedSize(child, axis);
        return (axis == 0 ? _expandWidth : _expandHeight) ? size with { Flexible = Math.Max(size.Flexible, 1) } : size;
    }

    /// <summary>Children that fit themselves to their content do so after they were placed, so their size to come counts.</summary>
    private static LayoutSize FixedSize(Box child, int axis)
    {
        float length = child.SceneObject.GetComponent<ContentSizeFitter>() is { Enabled: true } fitter ? fitter.LengthOn(axis) : child.Size[axis];
        return new LayoutSize(length, length, 0);
    }

    protected override LayoutSize Measure(int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        foreach (var child in Children)
        {
            var size = ChildSize(child, axis);
            if (axis == line) (min, preferred, flexible) = (min + size.Min, preferred + size.Preferred, flexible + size.Flexible);
            else (min, preferred, flexible) = (Math.Max(min, size.Min), Math.Max(preferred, size.Preferred), Math.Max(flexible, size.Flexible));
        }
        float fixedPart = BothPaddings(axis) + (axis == line ? _spacing * Math.Max(0, Children.Count - 1) : 0);
        return new LayoutSize(min + fixedPart, preferred + fixedPart, flexible);
    }

    protected override void Arrange(int axis)
    {
        if (axis == line) ArrangeAlong(axis);
        else ArrangeAcross(axis);
    }

    private void ArrangeAcross(int axis)
    {
        float room = Box.Size[axis] - BothPaddings(axis);
        foreach (var child in Children)
        {
            var size = ChildSize(child, axis);
            float cell = Math.Max(size.Min, size.Flexible > 0 ? room : Math.Min(room, size.Preferred));
            Place(child, axis, StartOffset(axis, cell), cell);
        }
    }

    private void ArrangeAlong(int axis)
    {
        var wanted = GetLayoutSize(axis);
        float room = Box.Size[axis], surplus = room - wanted.Preferred;
        float offset = surplus > 0 && wanted.Flexible == 0 ? StartOffset(axis, wanted.Preferred - BothPaddings(axis)) : LeadingPadding(axis);
        float share = surplus > 0 && wanted.Flexible > 0 ? surplus / wanted.Flexible : 0;
        // With too little room all shrink from the preferred towards the smallest size by the same fraction.
        float fraction = wanted.Preferred > wanted.Min ? Math.Clamp((room - wanted.Min) / (wanted.Preferred - wanted.Min), 0, 1) : 1;
        for (int i = 0; i < Children.Count; i++)
        {
            var child = Children[_reverse ? Children.Count - 1 - i : i];
            var size = ChildSize(child, axis);
            float cell = size.Min + (size.Preferred - size.Min) * fraction + size.Flexible * share;
            Place(child, axis, offset, cell);
            offset += cell + _spacing;
        }
    }

    private void Place(Box child, int axis, float offset, float cell)
    {
        if (Controls(axis)) PlaceChild(child, axis, offset, cell);
        else
        {
            float length = FixedSize(child, axis).Preferred;
            PlaceChild(child, axis, offset + (cell - length) * AlignmentOn(axis), length);
        }
    }
}

/// <summary>Children side by side from left to right.</summary>
public sealed class HorizontalLayoutGroup() : LineLayoutGroup(0);

/// <summary>Children below each other from top to bottom.</summary>
public sealed class VerticalLayoutGroup() : LineLayoutGroup(1);

namespace Engine;

/// <summary>Sizes given by hand for an object in a group; negative ones leave the say to the object's other components.</summary>
public sealed class LayoutElement : LayoutComponent, ILayoutElement
{
    private bool _ignore;
    private float _minWidth = -1, _minHeight = -1, _preferredWidth = -1, _preferredHeight = -1, _flexibleWidth = -1, _flexibleHeight = -1, _maxHeight = -1;

    /// <summary>The group passes over the object and leaves it where it is.</summary>
    [Authored] public bool IgnoreLayout { get => _ignore; set => Set(ref _ignore, value); }
    [Authored] public float MinWidth { get => _minWidth; set => Set(ref _minWidth, value); }
    [Authored] public float MinHeight { get => _minHeight; set => Set(ref _minHeight, value); }
    [Authored] public float PreferredWidth { get => _preferredWidth; set => Set(ref _preferredWidth, value); }
    [Authored] public float PreferredHeight { get => _preferredHeight; set => Set(ref _preferredHeight, value); }

    /// <summary>The object asks for no more than this, however much its other components want: a text that can be endless ends in dots.</summary>
    [Authored] public float MaxHeight { get => _maxHeight; set => Set(ref _maxHeight, value); }

    /// <summary>Share of the room that is left over, relative to the other children's.</summary>
    [Authored] public float FlexibleWidth { get => _flexibleWidth; set => Set(ref _flexibleWidth, value); }
    [Authored] public float FlexibleHeight { get => _flexibleHeight; set => Set(ref _flexibleHeight, value); }

    public int LayoutPriority => 1;

    public LayoutSize GetLayoutSize(int axis) => axis == 0
        ? new LayoutSize(_minWidth, _preferredWidth, _flexibleWidth)
        : new LayoutSize(_minHeight, _preferredHeight, _flexibleHeight, _maxHeight < 0 ? float.PositiveInfinity : _maxHeight);
}

namespace Engine;

public enum FitMode { Unconstrained, MinSize, PreferredSize }

/// <summary>Makes its box as large as its content asks for: a text, or a group and its children.</summary>
public sealed class ContentSizeFitter : LayoutController
{
    private FitMode _horizontal, _vertical;

    [Authored] public FitMode Horizontal { get => _horizontal; set => Set(ref _horizontal, value); }
    [Authored] public FitMode Vertical { get => _vertical; set => Set(ref _vertical, value); }

    protected override void Arrange(int axis)
    {
        if ((axis == 0 ? _horizontal : _vertical) != FitMode.Unconstrained) Box.SetSize(axis, LengthOn(axis));
    }

    /// <summary>How long its box is, or will be once it is arranged.</summary>
    internal float LengthOn(int axis)
    {
        var mode = axis == 0 ? _horizontal : _vertical;
        if (mode == FitMode.Unconstrained) return Box.Size[axis];
        var wanted = Layout.SizeOf(Box, axis);
        return mode == FitMode.MinSize ? wanted.Min : wanted.Preferred;
    }
}

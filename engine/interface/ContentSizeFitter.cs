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
        var mode = axis == 0 ? _horizontal : _vertical;
        if (mode == FitMode.Unconstrained) return;
        var wanted = Layout.SizeOf(Box, axis);
        Box.SetSize(axis, mode == FitMode.MinSize ? wanted.Min : wanted.Preferred);
    }
}

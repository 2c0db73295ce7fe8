/*
 * Works out a box's width or height from its other side, or both from the parent's size, when
 * Arrange runs for an axis (0 width, 1 height). With mode None, or a fit mode without a parent
 * Box, the size stays as it is.
 */
using System.Numerics;

namespace Engine;

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Keeps the proportions (width / height) of its box.</summary>
public class AspectRatioFitter : LayoutController
{
    private AspectMode _mode;
    private float _ratio = 1;

    [Authored] public AspectMode AspectMode { get => _mode; set => Set(ref _mode, value); }
    /// <summary>
    /// The lower limit keeps the divisions in Arrange finite: 0 or a negative ratio becomes 0.001.
    /// </summary>
    [Authored] public float AspectRatio { get => _ratio; set => Set(ref _ratio, Math.Clamp(value, 0.001f, 1000)); }

    protected override void Arrange(int axis)
    {
        switch (_mode)
        {
            case AspectMode.WidthControlsHeight when axis == 1:
                Box.SetSize(1, Box.Size.X / _ratio);
                break;
            case AspectMode.HeightControlsWidth when axis == 0:
                Box.SetSize(0, Box.Size.Y * _ratio);
                break;
            case AspectMode.FitInParent or AspectMode.EnvelopeParent when Box.Parent is Box parent:
                var room = parent.Size;
                // In a 200 x 100 parent with ratio 1, 200 > 100 holds: FitInParent goes by height,
                // giving 100 x 100, and EnvelopeParent by width, giving 200 x 200.
                bool byHeight = room.X > room.Y * _ratio == (_mode == AspectMode.FitInParent);
                // Stretched anchors, so that the box hears when its parent changes.
                (Box.AnchorMin, Box.AnchorMax, Box.AnchoredPosition) = (Vector2.Zero, Vector2.One, Vector2.Zero);
                Box.Size = byHeight ? new Vector2(room.Y * _ratio, room.Y) : new Vector2(room.X, room.X / _ratio);
                break;
        }
    }
}

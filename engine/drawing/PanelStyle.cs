using System.Numerics;

namespace Engine;

/// <summary>What makes a plain box a panel: corners, outline, a second colour and a soft shadow. Lengths are interface units.</summary>
public readonly record struct PanelStyle
{
    public float CornerRadius { get; init; }
    public float OutlineWidth { get; init; }
    public Color OutlineColor { get; init; }

    /// <summary>The colour that the box turns into; clear for none.</summary>
    public Color GradientColor { get; init; }

    /// <summary>Where the second colour lies: 0 up, 90 right, 180 down.</summary>
    public float GradientAngle { get; init; }

    /// <summary>A shadow, or a glow when it is bright and does not move away.</summary>
    public Color ShadowColor { get; init; }
    public Vector2 ShadowOffset { get; init; }
    public float ShadowBlur { get; init; }
    public float ShadowSpread { get; init; }

    internal bool IsRich => OutlineWidth > 0 || GradientColor.A > 0 || ShadowColor.A > 0;
}

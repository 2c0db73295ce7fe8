/*
 * Copies the effect values out of a text material with Of, which TextPicture calls afresh for its
 * area and for drawing; Reach tells it how far to widen the picture so that effects are not cut
 * off.
 */
using System.Numerics;

namespace Engine;

/// <summary>What a text material adds to the letters. Lengths are interface units; clear colours switch a part off.</summary>
internal readonly record struct TextEffects
{
    public float OutlineWidth { get; private init; }
    public Color OutlineColor { get; private init; }
    public Color ShadowColor { get; private init; }
    /// <summary>
    /// Y counts upwards here; drawing turns it round.
    /// </summary>
    public Vector2 Shadow { get; private init; }
    public Color SoftShadowColor { get; private init; }
    public Vector2 SoftShadow { get; private init; }
    /// <summary>
    /// Drawing takes half of it as the blur's sigma, so the 1.5 in Reach covers three sigmas: a
    /// blur of 4 has a sigma of 2 and reaches 6 units.
    /// </summary>
    public float SoftShadowBlur { get; private init; }

    /// <summary>How far anything of it reaches beyond the letters.</summary>
    public float Reach => OutlineWidth
        + Math.Max(ShadowColor.A > 0 ? Furthest(Shadow) : 0, SoftShadowColor.A > 0 ? Furthest(SoftShadow) + SoftShadowBlur * 1.5f : 0);

    public static TextEffects Of(Material material) => new()
    {
        OutlineWidth = material.GetFloat("_OutlineWidth"),
        OutlineColor = material.GetColor("_OutlineColor"),
        ShadowColor = material.GetColor("_ShadowColor"),
        Shadow = new Vector2(material.GetFloat("_ShadowX"), material.GetFloat("_ShadowY")),
        SoftShadowColor = material.GetColor("_SoftShadowColor"),
        SoftShadow = new Vector2(material.GetFloat("_SoftShadowX"), material.GetFloat("_SoftShadowY")),
        SoftShadowBlur = material.GetFloat("_SoftShadowBlur"),
    };

    private static float Furthest(Vector2 offset) => Math.Max(MathF.Abs(offset.X), MathF.Abs(offset.Y));
}

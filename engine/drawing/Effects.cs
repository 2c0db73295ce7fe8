using SkiaSharp;

namespace Engine;

/// <summary>Turns tints and materials into the colour changes they stand for. Equal ones are made once.</summary>
internal static class Effects
{
    private static readonly Dictionary<(SKColor, string?, int), SKColorFilter> Known = [];

    public static SKColorFilter? For(SKColor tint, Material? material)
    {
        var (shader, amount) = material?.Shader switch
        {
            Material.Glow or Material.GlowSoftMask => (Material.Glow, material.GetFloat(Material.GlowIntensity)),
            Material.Greyscale => (Material.Greyscale, material.GetFloat(Material.GreyscaleAmount)),
            _ => (null, 0f),
        };
        int step = (int)(Math.Clamp(amount, 0, 4) * 255);
        if (step == 0) shader = null;
        if (shader == null && tint == SKColors.White) return null;
        if (Known.TryGetValue((tint, shader, step), out var filter)) return filter;
        // Colours on the move leave many behind; those still in use live on in what holds them.
        if (Known.Count > 2000) Known.Clear();
        return Known[(tint, shader, step)] = Make(tint, shader, step / 255f);
    }

    /// <summary>The same for a plain colour.</summary>
    public static Color Tint(Color color, Material? material)
    {
        if (material?.Shader == Material.Greyscale)
        {
            float grey = 0.299f * color.R + 0.587f * color.G + 0.114f * color.B, amount = Math.Clamp(material.GetFloat(Material.GreyscaleAmount), 0, 1);
            return Color.Lerp(color, new Color(grey, grey, grey, color.A), amount);
        }
        if (material?.Shader is not (Material.Glow or Material.GlowSoftMask)) return color;
        float light = Math.Clamp(material.GetFloat(Material.GlowIntensity), 0, 4);
        float Lit(float part) => Math.Min(1, part * (1 + light) + light * 0.3f);
        return new Color(Lit(color.R), Lit(color.G), Lit(color.B), color.A);
    }

    private static SKColorFilter Make(SKColor tint, string? shader, float amount)
    {
        float r = tint.Red / 255f, g = tint.Green / 255f, b = tint.Blue / 255f;
        if (shader == null) return SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        if (shader == Material.Glow)
        {
            // Light makes colours stronger first and white in the end.
            float gain = 1 + amount, lift = amount * 0.3f;
            return SKColorFilter.CreateColorMatrix([r * gain, 0, 0, 0, lift, 0, g * gain, 0, 0, lift, 0, 0, b * gain, 0, lift, 0, 0, 0, 1, 0]);
        }
        float grey = Math.Min(amount, 1), rest = 1 - grey;
        float red = grey * 0.299f * r, green = grey * 0.587f * g, blue = grey * 0.114f * b;
        return SKColorFilter.CreateColorMatrix(
            [red + rest * r, green, blue, 0, 0, red, green + rest * g, blue, 0, 0, red, green, blue + rest * b, 0, 0, 0, 0, 0, 1, 0]);
    }

    /// <summary>The band of light that sweeps over a picture, cut to the picture's shape.</summary>
    public static SKShader? Shine(Material material, SKImage picture, SKRect source, SKRect target, float opacity)
    {
        float intensity = Math.Clamp(material.GetFloat(Material.ShineIntensity), 0, 1) * opacity;
        if (intensity <= 0) return null;
        float radians = material.GetFloat(Material.ShineDirection) * MathF.PI / 180;
        var along = new SKPoint(MathF.Cos(radians), -MathF.Sin(radians));
        float half = (MathF.Abs(target.Width * along.X) + MathF.Abs(target.Height * along.Y)) / 2, reach = half * 0.5f;
        float middle = (half + reach) * (2 * material.GetFloat(Material.ShinePosition) - 1);
        SKPoint At(float distance) => new(target.MidX + along.X * distance, target.MidY + along.Y * distance);
        // A steep front and a long tail show which way the light runs; on the way back they swap.
        float peak = material.GetFloat(Material.ShapeFlip) > 0.5f ? 0.3f : 0.7f;
        var light = SKColors.White.WithAlpha((byte)(intensity * 230));
        using var band = SKShader.CreateLinearGradient(At(middle - reach), At(middle + reach),
            [SKColors.White.WithAlpha(0), light, SKColors.White.WithAlpha(0)], [0, peak, 1], SKShaderTileMode.Clamp);
        using var shape = picture.ToShader(SKShaderTileMode.Decal, SKShaderTileMode.Decal, Skia.Smooth, Skia.Fit(source, target));
        return SKShader.CreateBlend(SKBlendMode.SrcIn, shape, band);
    }
}

namespace Engine;

public enum GradientMode { Single, Horizontal, Vertical, FourCorners }

/// <summary>Colours over the letters of a line, in place of the text's own; the mode tells which of the corners count.</summary>
/// <remarks>A vertical one passes through the text's own colour in the middle, unless that is white.</remarks>
public class TextGradient : EngineObject
{
    public GradientMode colorMode = GradientMode.FourCorners;
    public Color topLeft = Color.White, topRight = Color.White, bottomLeft = Color.White, bottomRight = Color.White;

    public static TextGradient Vertical(Color top, Color bottom) =>
        new() { colorMode = GradientMode.Vertical, topLeft = top, topRight = top, bottomLeft = bottom, bottomRight = bottom };

    public static TextGradient Horizontal(Color left, Color right) =>
        new() { colorMode = GradientMode.Horizontal, topLeft = left, topRight = right, bottomLeft = left, bottomRight = right };

    internal CornerColors Corners => colorMode switch
    {
        GradientMode.Single => new CornerColors(topLeft, topLeft, topLeft, topLeft),
        GradientMode.Horizontal => new CornerColors(topLeft, topRight, topLeft, topRight),
        GradientMode.Vertical => new CornerColors(topLeft, topLeft, bottomLeft, bottomLeft),
        _ => new CornerColors(topLeft, topRight, bottomLeft, bottomRight),
    };
}

internal readonly record struct CornerColors(Color TopLeft, Color TopRight, Color BottomLeft, Color BottomRight);

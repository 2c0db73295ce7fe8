using System.Text.Json;
using Engine;

namespace Source.AssetManagement.Assets;

/// <summary>A colour of the skin, for texts perhaps with a gradient over each letter.</summary>
public class SkinColor : SettingsAsset
{
    public enum ColorMode { Single, HorizontalGradient, VerticalGradient, FourCornersGradient }

    public ColorMode colorMode = ColorMode.FourCornersGradient;
    public Color topLeft = Color.White, topRight = Color.White, bottomLeft = Color.White, bottomRight = Color.White;
    public Color color = Color.White;

    /// <summary>Whether a text that uses this colour also gets the gradient.</summary>
    public bool colorGradient;

    public TextGradient GetGradientClone() => new(topLeft, topRight, bottomLeft, bottomRight);

    /// <summary>Reads what content/colors.xml says: a value, and perhaps the top and bottom of a gradient.</summary>
    internal static SkinColor Read(string name, byte[] json)
    {
        var values = JsonSerializer.Deserialize<Dictionary<string, string>>(json)!;
        Color Value(string key) => Color.TryParse(values.GetValueOrDefault(key), out var color) ? color : throw new FormatException($"{name}: '{values.GetValueOrDefault(key)}' is no colour.");
        var made = new SkinColor { color = Value("value") };
        if (!values.ContainsKey("top")) return made;
        (made.colorGradient, made.colorMode) = (true, ColorMode.VerticalGradient);
        made.topLeft = made.topRight = Value("top");
        made.bottomLeft = made.bottomRight = Value("bottom");
        return made;
    }
}

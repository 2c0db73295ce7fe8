using System.Text.Json;
using Engine;

namespace Source.AssetManagement.Assets;

/// <summary>A colour of the skin, for texts perhaps with a gradient over each letter.</summary>
public class SkinColor : TextGradient
{
    public Color color = Color.White;

    /// <summary>Whether a text that uses this colour also gets the gradient.</summary>
    public bool colorGradient;

    public TextGradient GetGradientClone() =>
        new() { colorMode = colorMode, topLeft = topLeft, topRight = topRight, bottomLeft = bottomLeft, bottomRight = bottomRight };

    /// <summary>Reads what content/colors.xml says: a value, and perhaps the top and bottom of a gradient.</summary>
    internal static SkinColor Read(string name, byte[] json)
    {
        var values = JsonSerializer.Deserialize<Dictionary<string, string>>(json)!;
        Color Value(string key)
        {
            var text = values.GetValueOrDefault(key);
            return Color.TryParse(text, out var color) ? color : throw new FormatException($"{name}: '{text}' is no colour.");
        }
        var made = new SkinColor { color = Value("value") };
        if (!values.ContainsKey("top")) return made;
        // A text multiplies its colour with the gradient, so the colour is taken out here.
        Color Ratio(Color wanted) => new(wanted.R / made.color.R, wanted.G / made.color.G, wanted.B / made.color.B);
        (made.colorGradient, made.colorMode) = (true, GradientMode.Vertical);
        made.topLeft = made.topRight = Ratio(Value("top"));
        made.bottomLeft = made.bottomRight = Ratio(Value("bottom"));
        return made;
    }
}

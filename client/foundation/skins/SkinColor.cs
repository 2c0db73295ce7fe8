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
        var values = PlainJson.ReadTexts(json);
        Color Value(string key)
        {
            var text = values.GetValueOrDefault(key);
            return Color.TryParse(text, out var color) ? color : throw new FormatException($"{name}: '{text}' is no colour.");
        }
        var made = new SkinColor { color = Value("value") };
        if (!values.ContainsKey("top")) return made;
        (made.colorGradient, made.colorMode) = (true, GradientMode.Vertical);
        made.topLeft = made.topRight = Value("top");
        made.bottomLeft = made.bottomRight = Value("bottom");
        return made;
    }
}

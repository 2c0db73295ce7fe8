/*
 * Builds a material for letters from a flat JSON object: it starts from Material.Text, lets each
 * entry set three properties, and throws at the first unknown key or malformed text.
 */
using System.Globalization;

namespace Engine;

/// <summary>Reads the looks of letters as content names them.</summary>
internal static class MaterialFile
{
    public static Material Read(string name, byte[] json)
    {
        var material = new Material(Material.Text) { Name = name };
        foreach (var (key, value) in PlainJson.ReadTexts(json))
        {
            // Both are written as: offset down, blur, colour.
            if (value.Split(' ') is not [var offset, var blur, var colour] || !Color.TryParse(colour, out var color))
                throw new FormatException($"{name}: '{value}' is no {key}.");
            var property = key switch
            {
                "edge" => "_Shadow",
                "shadow" => "_SoftShadow",
                _ => throw new FormatException($"{name}: letters have no '{key}'."),
            };
            // Down is positive in the text but negative in the material: an "edge" of offset 2 and
            // blur 1 gives _ShadowY -2 and _ShadowBlur 1, whatever decimal sign the machine uses.
            material.SetFloat(property + "Y", -float.Parse(offset, CultureInfo.InvariantCulture));
            material.SetFloat(property + "Blur", float.Parse(blur, CultureInfo.InvariantCulture));
            material.SetColor(property + "Color", color);
        }
        return material;
    }
}

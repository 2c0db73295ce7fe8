using System.Text.Json;
using System.Xml;
using System.Xml.Linq;
using Engine;

namespace ContentBuild;

/// <summary>Reads the named colours, fonts and letter materials of a skin from its colors.xml and fonts.xml.</summary>
internal static class Styles
{
    public static IEnumerable<RawAsset> Read(string root, string skin, string fontFolder, ICollection<string> problems)
    {
        foreach (var (element, where) in Elements(Path.Combine(root, "colors.xml"), problems))
            if (element.Name == "color") yield return Values("colors/", "color", element);
            else problems.Add($"{where}: <{element.Name}> is unknown; use color.");

        var fonts = Elements(Path.Combine(root, "fonts.xml"), problems).ToList();
        foreach (var (element, where) in fonts)
            if (element.Name == "material") yield return Values("fonts/materials/", "material", element);
            else if (element.Name != "font") problems.Add($"{where}: <{element.Name}> is unknown; use font or material.");
            else if (Faces(element, where) is { Count: > 0 } faces) yield return new RawAsset(skin, "fonts/" + Name(element), "font", [], FontPack.Write(faces));

        RawAsset Values(string prefix, string kind, XElement element)
        {
            var values = element.Attributes().Where(attribute => attribute.Name != "name").ToDictionary(attribute => attribute.Name.LocalName, attribute => attribute.Value);
            return new RawAsset(skin, prefix + Name(element), kind, [], JsonSerializer.SerializeToUtf8Bytes(values));
        }

        // The font's own file, then that of its fallback, and so on.
        List<byte[]> Faces(XElement? font, string where)
        {
            var files = new List<byte[]>();
            for (var seen = 0; font != null && seen < fonts.Count; seen++)
            {
                var file = Path.Combine(fontFolder, (string?)font.Attribute("file") + ".ttf");
                if (File.Exists(file)) files.Add(File.ReadAllBytes(file));
                else problems.Add($"{where}: there is no font file \"{(string?)font.Attribute("file")}\".");
                var fallback = (string?)font.Attribute("fallback");
                font = fonts.Select(other => other.Element).FirstOrDefault(other => other.Name == "font" && Name(other) == fallback);
                if (font == null && fallback != null) problems.Add($"{where}: there is no font \"{fallback}\".");
            }
            return files;
        }
    }

    private static string Name(XElement element) => (string?)element.Attribute("name") ?? "";

    private static IEnumerable<(XElement Element, string Where)> Elements(string file, ICollection<string> problems)
    {
        if (!File.Exists(file)) return [];
        try
        {
            return XDocument.Load(file, LoadOptions.SetLineInfo).Root!.Elements().Select(element => (element, $"{file}({((IXmlLineInfo)element).LineNumber})")).ToList();
        }
        catch (XmlException broken)
        {
            problems.Add($"{file}: {broken.Message}");
            return [];
        }
    }
}

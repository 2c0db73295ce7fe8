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
            else if (FileOf(element, where) is { } file)
            {
                var pack = FontPack.Write(file, Other(element, "bold", where).FirstOrDefault(), [.. Other(element, "fallback", where)]);
                yield return new RawAsset(skin, "fonts/" + Name(element), "font", [], pack);
            }

        RawAsset Values(string prefix, string kind, XElement element)
        {
            var values = element.Attributes().ToDictionary(attribute => attribute.Name.LocalName, attribute => attribute.Value);
            values.Remove("name");
            return new RawAsset(skin, prefix + Name(element), kind, [], JsonSerializer.SerializeToUtf8Bytes(values));
        }

        byte[]? FileOf(XElement font, string where)
        {
            var file = Path.Combine(fontFolder, (string?)font.Attribute("file") + ".ttf");
            if (File.Exists(file)) return File.ReadAllBytes(file);
            problems.Add($"{where}: there is no font file \"{(string?)font.Attribute("file")}\".");
            return null;
        }

        // The font that an attribute names, the one that this names in turn, and so on.
        IEnumerable<byte[]> Other(XElement font, string attribute, string where)
        {
            for (var steps = 0; (string?)font.Attribute(attribute) is { } name && steps < fonts.Count; steps++)
            {
                var next = fonts.Select(other => other.Element).FirstOrDefault(other => other.Name == "font" && Name(other) == name);
                if (next == null)
                {
                    problems.Add($"{where}: there is no font \"{name}\".");
                    yield break;
                }
                if (FileOf(next, where) is { } file) yield return file;
                font = next;
            }
        }
    }

    private static string Name(XElement element) => (string?)element.Attribute("name") ?? "";

    private static IEnumerable<(XElement Element, string Where)> Elements(string file, ICollection<string> problems)
    {
        if (!File.Exists(file)) return [];
        try
        {
            return XDocument.Load(file, LoadOptions.SetLineInfo).Root!.Elements()
                .Select(element => (element, $"{file}({((IXmlLineInfo)element).LineNumber})")).ToList();
        }
        catch (XmlException broken)
        {
            problems.Add($"{file}: {broken.Message}");
            return [];
        }
    }
}

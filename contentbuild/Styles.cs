/*
 * Turns the elements of a skin's two XML files into raw assets: colours and materials become JSON
 * objects of their attributes, fonts become packs made by FontPack. Read is lazy, so the problems
 * are complete only after its result was enumerated to the end. An unknown element, a missing font
 * file or an unknown font name adds a problem, and reading goes on.
 */
using System.Text.Json;
using System.Xml.Linq;
using Engine;

namespace ContentBuild;

/// <summary>Reads the named colours, fonts and letter materials of a skin from its colors.xml and fonts.xml.</summary>
internal static class Styles
{
    public static IEnumerable<RawAsset> Read(string root, string skin, string fontFolder, ICollection<string> problems)
    {
        foreach (var element in Elements(Path.Combine(root, "colors.xml"), problems))
            if (element.Name == "color") yield return Values("colors/", "color", element);
            else problems.Add($"{element.Place()}: <{element.Name}> is unknown; use color.");

        // Held as a list because a font may refer to one that stands further down.
        var fonts = Elements(Path.Combine(root, "fonts.xml"), problems).ToList();
        foreach (var element in fonts)
            if (element.Name == "material") yield return Values("fonts/materials/", "material", element);
            else if (element.Name != "font") problems.Add($"{element.Place()}: <{element.Name}> is unknown; use font or material.");
            else if (FileOf(element) is { } file)
            {
                // FirstOrDefault stops the lazy walk at the first bold font that has a file, while
                // the fallback chain is followed to its end, nearest first.
                var pack = FontPack.Write(file, Other(element, "bold").FirstOrDefault(), [.. Other(element, "fallback")]);
                yield return new RawAsset(skin, "fonts/" + Name(element), "font", [], pack);
            }

        RawAsset Values(string prefix, string kind, XElement element)
        {
            var values = element.Attributes().ToDictionary(attribute => attribute.Name.LocalName, attribute => attribute.Value);
            values.Remove("name");
            return new RawAsset(skin, prefix + Name(element), kind, [], JsonSerializer.SerializeToUtf8Bytes(values));
        }

        byte[]? FileOf(XElement font)
        {
            var file = Path.Combine(fontFolder, (string?)font.Attribute("file") + ".ttf");
            if (File.Exists(file)) return File.ReadAllBytes(file);
            problems.Add($"{font.Place()}: there is no font file \"{(string?)font.Attribute("file")}\".");
            return null;
        }

        // The font that an attribute names, the one that this names in turn, and so on.
        IEnumerable<byte[]> Other(XElement font, string attribute)
        {
            // The limit ends a circle: if a file holds two fonts that name each other, the walk
            // gives the other font, then the first one again, and stops.
            for (var steps = 0; (string?)font.Attribute(attribute) is { } name && steps < fonts.Count; steps++)
            {
                var next = fonts.Find(other => other.Name == "font" && Name(other) == name);
                if (next == null)
                {
                    problems.Add($"{font.Place()}: there is no font \"{name}\".");
                    yield break;
                }
                // A font whose file is missing is reported and left out, but the chain goes on
                // from it.
                if (FileOf(next) is { } file) yield return file;
                font = next;
            }
        }
    }

    private static string Name(XElement element) => (string?)element.Attribute("name") ?? "";

    /// <summary>
    /// A skin may do without either file: a missing one counts as empty and is no problem.
    /// </summary>
    private static IEnumerable<XElement> Elements(string file, ICollection<string> problems) =>
        File.Exists(file) ? ContentFile.Read(file, problems)?.Elements() ?? [] : [];
}

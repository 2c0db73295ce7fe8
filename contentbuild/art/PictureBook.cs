using System.Globalization;
using System.Xml;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>Finds all pictures of the content tree and applies the settings of its pictures.xml files (see docs/look.md).</summary>
public static class PictureBook
{
    /// <summary>All pictures, sorted by skin, address and sprite name. Mistakes are added to <paramref name="problems"/>, one sentence each.</summary>
    public static IReadOnlyList<Picture> Read(string contentFolder, ICollection<string> problems)
    {
        var skins = Path.Combine(contentFolder, "skins");
        var pictures = ReadSkin(contentFolder, contentFolder, "", [], problems);
        // A skin's version of a picture keeps its size and edges, unless the skin says something else.
        var shared = pictures.Where(picture => picture.Sprite == "").ToDictionary(picture => picture.Address);
        if (Directory.Exists(skins))
            foreach (var folder in Directory.EnumerateDirectories(skins))
                pictures.AddRange(ReadSkin(contentFolder, folder, Path.GetFileName(folder), shared, problems));
        return [.. pictures.OrderBy(p => p.Skin, StringComparer.Ordinal).ThenBy(p => p.Address, StringComparer.Ordinal).ThenBy(p => p.Sprite, StringComparer.Ordinal)];
    }

    private static List<Picture> ReadSkin(string contentFolder, string root, string skin, Dictionary<string, Picture> shared, ICollection<string> problems)
    {
        bool Ours(string file) => skin != "" || !file.StartsWith(Path.Combine(root, "skins") + Path.DirectorySeparatorChar, StringComparison.Ordinal);
        var found = new Dictionary<(string Address, string Sprite), Picture>();

        foreach (var file in Directory.EnumerateFiles(root, "*.svg", SearchOption.AllDirectories).Where(Ours))
        {
            var address = AddressOf(root, file);
            if (address != address.ToLowerInvariant())
                problems.Add($"{file}: addresses are lower case; rename the file.");
            found[(address, "")] = shared.TryGetValue(address, out var general)
                ? general with { Skin = skin, Layers = [new Layer(file)] }
                : new Picture(address, "", skin, SizeOf(file), default, [new Layer(file)], "");
        }

        PictureSettings[] all = [.. Directory.EnumerateFiles(root, "pictures.xml", SearchOption.AllDirectories).Where(Ours)
            .Select(file => new PictureSettings(file, root, contentFolder, skin, found, problems))];
        foreach (var settings in all) settings.Apply();
        foreach (var settings in all) settings.Borrow();
        return [.. found.Values];
    }

    internal static string AddressOf(string root, string path) => Path.ChangeExtension(Path.GetRelativePath(root, path), null).Replace('\\', '/');

    /// <summary>Told by the first element alone: a build in which little changed need not parse all pictures.</summary>
    internal static SKSize SizeOf(string file)
    {
        try
        {
            using var reader = XmlReader.Create(file);
            reader.MoveToContent();
            var box = reader.GetAttribute("viewBox")?.Split(' ') ?? [];
            float Length(string name, int place) => float.Parse(reader.GetAttribute(name) ?? box[place], CultureInfo.InvariantCulture);
            return new SKSize(Length("width", 2), Length("height", 3));
        }
        catch (Exception odd) when (odd is XmlException or FormatException or IndexOutOfRangeException)
        {
            return Vector.Load(file).CullRect.Size;
        }
    }
}

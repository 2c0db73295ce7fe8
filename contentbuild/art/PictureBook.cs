using System.Globalization;
using System.Xml;
using System.Xml.Linq;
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
        var shelves = new List<(string Folder, string Of, string Where)>();

        foreach (var file in Directory.EnumerateFiles(root, "*.svg", SearchOption.AllDirectories).Where(Ours))
        {
            var address = AddressOf(root, file);
            if (address != address.ToLowerInvariant())
                problems.Add($"{file}: addresses are lower case; rename the file.");
            found[(address, "")] = shared.TryGetValue(address, out var general)
                ? general with { Skin = skin, Layers = [new Layer(file)] }
                : new Picture(address, "", skin, SizeOf(file), default, [new Layer(file)], "");
        }

        foreach (var file in Directory.EnumerateFiles(root, "pictures.xml", SearchOption.AllDirectories).Where(Ours))
        {
            var folder = AddressOf(root, Path.GetDirectoryName(file)!);
            string Full(string path) => folder is "" or "." ? path : $"{folder}/{path}";
            if (ContentFile.Read(file, problems) is not { } settings) continue;

            string? Find(string part, string where)
            {
                var places = new[] { Path.GetDirectoryName(file)!, root, contentFolder };
                var found = places.Select(place => Path.Combine(place, part + ".svg")).FirstOrDefault(File.Exists);
                if (found == null)
                    problems.Add($"{where}: there is no vector picture \"{part}\".");
                return found;
            }

            Layer? ReadLayer(XElement element)
            {
                var where = element.Place();
                if (Find((string?)element.Attribute("of") ?? "", where) is not { } layer)
                    return null;
                var at = Numbers((string?)element.Attribute("at") ?? "64 64", where, problems);
                var side = (float?)element.Attribute("size") ?? 128;
                var turn = SKMatrix.CreateRotationDegrees((float?)element.Attribute("turn") ?? 0, at[0], at[^1]);
                return new Layer(layer, SKRect.Create(at[0] - side / 2, at[^1] - side / 2, side, side), turn,
                    (float?)element.Attribute("fade") ?? 1, (bool?)element.Attribute("shadow") ?? false);
            }

            void Apply(XElement element, string address, string sprite, string? size)
            {
                var where = element.Place();
                var picture = found.GetValueOrDefault((address, sprite));
                if ((string?)element.Attribute("of") is { } parts)
                {
                    var layers = parts.Split(' ').Select(part => Find(part, where)).OfType<string>().Select(path => new Layer(path)).ToList();
                    if (layers.Count == 0)
                        return;
                    picture = new Picture(address, sprite, skin, SizeOf(layers[0].File), default, layers, "");
                }
                else if (element.Elements("layer").Any())
                {
                    // Its own size is read below like every picture's.
                    picture = new Picture(address, sprite, skin, new SKSize(128, 128), default, [.. element.Elements("layer").Select(ReadLayer).OfType<Layer>()], "");
                }
                if (picture == null)
                {
                    problems.Add($"{where}: there is no picture \"{address}\".");
                    return;
                }
                var points = Numbers((string?)element.Attribute("size") ?? size, where, problems);
                var cut = Numbers((string?)element.Attribute("cut"), where, problems);
                found[(address, sprite)] = picture with
                {
                    Size = points.Length switch { 0 => picture.Size, 1 => Fit(picture.Size, points[0]), _ => new SKSize(points[0], points[1]) },
                    Cut = cut.Length switch { 0 => picture.Cut, 4 => new SKRect(cut[0], cut[1], cut[2], cut[3]), _ => new SKRect(cut[0], cut[^1], cut[0], cut[^1]) },
                    Badge = (string?)element.Attribute("badge") ?? picture.Badge,
                };
            }

            void Animate(XElement element, string address)
            {
                var where = element.Place();
                var name = (string?)element.Attribute("puppet");
                var puppet = settings.Elements("puppet").FirstOrDefault(puppet => (string?)puppet.Attribute("name") == name);
                var moves = element;
                if ((string?)element.Attribute("figure") is { } figure)
                {
                    name = $"{figure}: {(string?)element.Attribute("clip")}";
                    var template = Path.Combine(contentFolder, figure + ".xml");
                    if (File.Exists(template) && ContentFile.Read(template, problems) is { } drawn)
                        (puppet, moves) = Puppet.OfFigure(drawn, (string?)element.Attribute("clip"));
                }
                if (puppet == null || moves == null)
                {
                    problems.Add($"{where}: there is no puppet \"{name}\".");
                    return;
                }
                foreach (var move in moves.Elements("move").Where(move => puppet.Descendants("part").All(part => Puppet.NameOf(part) != (string?)move.Attribute("part"))))
                    problems.Add($"{move.Place()}: the puppet has no part \"{(string?)move.Attribute("part")}\".");
                var size = (float?)element.Attribute("size") ?? 128;
                var frames = (int?)element.Attribute("frames") ?? 12;
                for (var frame = 0; frame < frames; frame++)
                    found[(address, $"frame_{frame + 1}")] = new Picture(address, $"frame_{frame + 1}", skin, new SKSize(size, size), default,
                        [.. Puppet.Pose(puppet, moves, (float)frame / frames, size, part => Find(part, where))], "");
            }

            foreach (var element in settings.Elements())
            {
                var address = Full((string?)element.Attribute("path") ?? "");
                var size = (string?)element.Attribute("size");
                switch (element.Name.LocalName)
                {
                    case "folder" when (string?)element.Attribute("of") is { } other:
                        shelves.Add((address, other, element.Place()));
                        break;
                    case "folder":
                        foreach (var key in found.Keys.Where(key => key.Address.StartsWith(address.TrimEnd('/') + "/", StringComparison.Ordinal)).ToList())
                            Apply(element, key.Address, key.Sprite, null);
                        break;
                    case "picture":
                        Apply(element, address, "", null);
                        break;
                    case "sheet":
                        if ((bool?)element.Attribute("games") == true) element.Add(Motifs(contentFolder));
                        foreach (var sprite in element.Elements("sprite"))
                            Apply(sprite, address, (string?)sprite.Attribute("name") ?? "", size);
                        break;
                    case "material":
                        foreach (var key in found.Keys.Where(key => key.Address.StartsWith(address.TrimEnd('/') + "/", StringComparison.Ordinal)).ToList())
                            found.Remove(key);
                        break;
                    case "puppet":
                        break;
                    case "animation":
                        Animate(element, address);
                        break;
                    default:
                        problems.Add($"{element.Place()}: <{element.Name.LocalName}> is unknown; use folder, picture, sheet, material, puppet or animation.");
                        break;
                }
            }
        }
        // Last, for the other folder may have pictures that only its settings make.
        foreach (var (folder, other, where) in shelves)
        {
            var lent = found.Values.Where(picture => picture.Address.StartsWith(other + "/", StringComparison.Ordinal)).ToList();
            if (lent.Count == 0) problems.Add($"{where}: there is no folder \"{other}\" with pictures.");
            foreach (var picture in lent.Select(picture => picture with { Address = folder + picture.Address[other.Length..] }))
                found.TryAdd((picture.Address, picture.Sprite), picture);
        }
        return [.. found.Values];
    }

    /// <summary>A sprite for the own symbol of every game; none where there are no games.</summary>
    private static IEnumerable<XElement> Motifs(string contentFolder)
    {
        var games = Path.Combine(contentFolder, "games", "games.json");
        return !File.Exists(games) ? [] : GameArt.ReadCatalogue(games).Select(game => new XElement(
            "sprite", new XAttribute("name", $"{game.Slug}-{game.Motif}"),
            new XAttribute("of", (File.Exists(Path.Combine(contentFolder, "slots", game.Motif + ".svg")) ? "slots/" : "pieces/") + game.Motif)));
    }

    private static string AddressOf(string root, string path) => Path.ChangeExtension(Path.GetRelativePath(root, path), null).Replace('\\', '/');

    /// <summary>Told by the first element alone: a build in which little changed need not parse all pictures.</summary>
    private static SKSize SizeOf(string file)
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

    // One number means the longer side.
    private static SKSize Fit(SKSize size, float longest)
    {
        var scale = longest / Math.Max(size.Width, size.Height);
        return new SKSize(size.Width * scale, size.Height * scale);
    }

    private static float[] Numbers(string? text, string where, ICollection<string> problems)
    {
        var numbers = new List<float>();
        foreach (var part in (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (float.TryParse(part, CultureInfo.InvariantCulture, out var number))
                numbers.Add(number);
            else
                problems.Add($"{where}: \"{part}\" is no number.");
        return [.. numbers];
    }
}

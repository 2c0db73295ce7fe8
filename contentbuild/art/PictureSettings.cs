/*
 * Applies one settings file to the dictionary of pictures that every settings file of the same
 * skin shares. The elements run from top to bottom, so an element sees what earlier ones made,
 * changed or removed. Pictures are immutable records: a change puts a new one under the same key
 * of address and sprite name. Apply must have run for all files of the skin before the first
 * Borrow. Mistakes go to the shared problem list and the work goes on with the next element.
 */
using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>One pictures.xml (see docs/look.md): changes the pictures of its folder, and makes more of them.</summary>
/// <param name="root">The content folder, or the skin's.</param>
/// <param name="pictures">All pictures of the skin.</param>
internal sealed class PictureSettings(string file, string root, string contentFolder, string skin,
    Dictionary<(string Address, string Sprite), Picture> pictures, ICollection<string> problems)
{
    /// <summary>
    /// Null when the file gave no settings; Apply and Borrow then do nothing.
    /// </summary>
    private readonly XElement? _settings = ContentFile.Read(file, problems);
    /// <summary>
    /// Empty for a file directly in the root: the relative path "." loses its dot together with the
    /// extension.
    /// </summary>
    private readonly string _folder = PictureBook.AddressOf(root, Path.GetDirectoryName(file)!);

    public void Apply()
    {
        foreach (var element in _settings?.Elements() ?? [])
        {
            var address = AddressOf(element);
            switch (element.Name.LocalName)
            {
                // Must stand before the plain folder case, which would otherwise take this element
                // too.
                case "folder" when element.Attribute("of") != null:
                    // Its turn comes with Borrow.
                    break;
                case "folder":
                    // Runs over a copied list of keys, because Change writes to the dictionary.
                    foreach (var key in Inside(address)) Change(element, key.Address, key.Sprite);
                    break;
                case "picture":
                    Change(element, address, "");
                    break;
                case "sheet":
                    // The generated sprites join the element in memory before the loop starts, so
                    // they are treated like written ones and take the sheet's size.
                    if ((bool?)element.Attribute("games") == true) element.Add(Motifs());
                    foreach (var sprite in element.Elements("sprite"))
                        Change(sprite, address, (string?)sprite.Attribute("name") ?? "", (string?)element.Attribute("size"));
                    break;
                // Only the pictures go; their vector files stay on disk, where Find still reaches
                // them as parts of other pictures.
                case "material":
                    foreach (var key in Inside(address)) pictures.Remove(key);
                    break;
                // Makes nothing by itself; Animate looks it up by name.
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

    /// <summary>Fills folders with the pictures of others. Those may have some that only their own settings make, so all of them are applied before.</summary>
    public void Borrow()
    {
        foreach (var element in _settings?.Elements("folder") ?? [])
        {
            // The lending folder is counted from the root, not from this file's folder, and is
            // written without a slash at the end.
            if ((string?)element.Attribute("of") is not { } other) continue;
            // Copied to a list, since the loop below adds to the same dictionary.
            var lent = pictures.Values.Where(picture => picture.Address.StartsWith(other + "/", StringComparison.Ordinal)).ToList();
            if (lent.Count == 0) problems.Add($"{element.Place()}: there is no folder \"{other}\" with pictures.");
            // Only the front of the address is exchanged: with path "friends" and of "avatars" in
            // the root's file, "avatars/fox" becomes "friends/fox". TryAdd keeps a picture that
            // the borrowing folder already has.
            foreach (var picture in lent.Select(picture => picture with { Address = AddressOf(element) + picture.Address[other.Length..] }))
                pictures.TryAdd((picture.Address, picture.Sprite), picture);
        }
    }

    private string AddressOf(XElement element) => (_folder == "" ? "" : _folder + "/") + (string?)element.Attribute("path");

    /// <summary>
    /// The closing slash keeps "slots" from matching "slots2/cat". Deeper folders and the sprites
    /// of their sheets count as inside.
    /// </summary>
    private List<(string Address, string Sprite)> Inside(string folder) =>
        [.. pictures.Keys.Where(key => key.Address.StartsWith(folder.TrimEnd('/') + "/", StringComparison.Ordinal))];

    /// <param name="sheetSize">For a sprite that has no size of its own.</param>
    private void Change(XElement element, string address, string sprite, string? sheetSize = null)
    {
        var where = element.Place();
        var picture = pictures.GetValueOrDefault((address, sprite));
        // A picture comes from a list of files, from layer elements, or from what is already
        // there. The first two start afresh, so edges and badge of an earlier picture are lost.
        if ((string?)element.Attribute("of") is { } parts)
        {
            // Files that Find misses are reported there and dropped here. The first one left gives
            // the size; with none left, an earlier picture stays as it was.
            var layers = parts.Split(' ').Select(part => Find(part, where)).OfType<string>().Select(path => new Layer(path)).ToList();
            if (layers.Count == 0) return;
            picture = new Picture(address, sprite, skin, PictureBook.SizeOf(layers[0].File), default, layers, "");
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
        // No number keeps the size, one fits the longer side, two are width and height. A sprite's
        // own size goes before the sheet's.
        var points = Numbers((string?)element.Attribute("size") ?? sheetSize, where);
        // One number serves all four edges. Two are the sides, then top and bottom: "12 8" gives
        // left 12, top 8, right 12, bottom 8.
        var cut = Numbers((string?)element.Attribute("cut"), where);
        pictures[(address, sprite)] = picture with
        {
            Size = points.Length switch { 0 => picture.Size, 1 => Fit(picture.Size, points[0]), _ => new SKSize(points[0], points[1]) },
            Cut = cut.Length switch { 0 => picture.Cut, 4 => new SKRect(cut[0], cut[1], cut[2], cut[3]), _ => new SKRect(cut[0], cut[^1], cut[0], cut[^1]) },
            Badge = (string?)element.Attribute("badge") ?? picture.Badge,
        };
    }

    /// <summary>
    /// Null when the file is missing; the caller leaves such a layer out.
    /// </summary>
    private Layer? ReadLayer(XElement element)
    {
        var where = element.Place();
        if (Find((string?)element.Attribute("of") ?? "", where) is not { } layer) return null;
        // The centre of the layer; a single number serves for both directions.
        var at = Numbers((string?)element.Attribute("at") ?? "64 64", where);
        // With at "32 96" and size 64 the square runs from (0, 64) to (64, 128). The defaults
        // cover 128 by 128 points.
        var side = (float?)element.Attribute("size") ?? 128;
        // Turns round the layer's own centre, so turning does not shift it.
        var turn = SKMatrix.CreateRotationDegrees((float?)element.Attribute("turn") ?? 0, at[0], at[^1]);
        return new Layer(layer, SKRect.Create(at[0] - side / 2, at[^1] - side / 2, side, side), turn,
            (float?)element.Attribute("fade") ?? 1, (bool?)element.Attribute("shadow") ?? false);
    }

    /// <summary>
    /// The moves stand in the element itself for a puppet of this file, or in a named clip when a
    /// figure's template is used.
    /// </summary>
    private void Animate(XElement element, string address)
    {
        var where = element.Place();
        var name = (string?)element.Attribute("puppet");
        var puppet = _settings!.Elements("puppet").FirstOrDefault(puppet => (string?)puppet.Attribute("name") == name);
        var moves = element;
        if ((string?)element.Attribute("figure") is { } figure)
        {
            // From here on the name only serves the message below.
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
        // An unknown part is only reported; the frames are still made, and Pose never looks such a
        // move up.
        foreach (var move in moves.Elements("move").Where(move => puppet.Descendants("part").All(part => Puppet.NameOf(part) != (string?)move.Attribute("part"))))
            problems.Add($"{move.Place()}: the puppet has no part \"{(string?)move.Attribute("part")}\".");
        var size = (float?)element.Attribute("size") ?? 128;
        var frames = (int?)element.Attribute("frames") ?? 12;
        // The way stops short of 1, which would repeat the first frame: 12 frames run from 0 to
        // 11/12. Names count from frame_1.
        for (var frame = 0; frame < frames; frame++)
            pictures[(address, $"frame_{frame + 1}")] = new Picture(address, $"frame_{frame + 1}", skin, new SKSize(size, size), default,
                [.. Puppet.Pose(puppet, moves, (float)frame / frames, size, part => Find(part, where))], "");
    }

    /// <summary>A sprite for the own symbol of every game; none where there are no games.</summary>
    private IEnumerable<XElement> Motifs()
    {
        var games = Path.Combine(contentFolder, "games", "games.json");
        // The slug keeps games with the same motif apart. A motif without a file in slots is
        // looked for in pieces.
        return !File.Exists(games) ? [] : GameArt.ReadCatalogue(games).Select(game => new XElement(
            "sprite", new XAttribute("name", $"{game.Slug}-{game.Motif}"),
            new XAttribute("of", (File.Exists(Path.Combine(contentFolder, "slots", game.Motif + ".svg")) ? "slots/" : "pieces/") + game.Motif)));
    }

    /// <summary>The vector file of a part: beside these settings, in the skin, or in the content that all skins share.</summary>
    private string? Find(string part, string where)
    {
        // The first hit wins, so a skin's own file goes before the shared one of the same name.
        var places = new[] { Path.GetDirectoryName(file)!, root, contentFolder };
        var found = places.Select(place => Path.Combine(place, part + ".svg")).FirstOrDefault(File.Exists);
        if (found == null) problems.Add($"{where}: there is no vector picture \"{part}\".");
        return found;
    }

    // One number means the longer side.
    private static SKSize Fit(SKSize size, float longest)
    {
        // Keeps the proportions: 200 by 100 with 50 becomes 50 by 25.
        var scale = longest / Math.Max(size.Width, size.Height);
        return new SKSize(size.Width * scale, size.Height * scale);
    }

    /// <summary>
    /// Empty for a missing attribute, which callers take as "not given". A bad part is reported and
    /// skipped, so the count can be lower than what was written.
    /// </summary>
    private float[] Numbers(string? text, string where)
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

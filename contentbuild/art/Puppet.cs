using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>A vector file inside a picture.</summary>
/// <param name="File">The file.</param>
/// <param name="Area">Where it lies, in points; empty for the whole picture.</param>
/// <param name="Place">How it is moved and turned, in points.</param>
/// <param name="Opacity">From 0 to 1.</param>
/// <param name="Shadow">Whether it throws a soft shadow.</param>
public readonly record struct Layer(string File, SKRect Area, SKMatrix Place, float Opacity = 1, bool Shadow = false)
{
    public Layer(string file) : this(file, SKRect.Empty, SKMatrix.Identity)
    {
    }
}

/// <summary>A figure joined from parts: parts inside a part move with it.</summary>
internal static class Puppet
{
    /// <summary>The layers of one frame. Every movement runs through its keys once and back to the first, softly.</summary>
    /// <param name="puppet">The element with the parts.</param>
    /// <param name="animation">The element with the movements.</param>
    /// <param name="way">From 0, the first frame, to 1, the first frame again.</param>
    /// <param name="size">The side of the frame in points; parts and movements are measured on a grid of 128.</param>
    /// <param name="find">Finds the file of a part.</param>
    public static IEnumerable<Layer> Pose(XElement puppet, XElement animation, float way, float size, Func<string, string?> find) =>
        Parts(puppet, SKMatrix.CreateScale(size / 128, size / 128), animation.Elements("move").ToDictionary(move => (string?)move.Attribute("part") ?? ""), way, find);

    /// <summary>A part's own name, or else the picture that it shows.</summary>
    public static string NameOf(XElement part) => (string?)part.Attribute("name") ?? (string?)part.Attribute("of") ?? "";

    /// <summary>The parts and a clip of a figure that screens show alive. Its images fill it and turn round their pivots, as parts do.</summary>
    public static (XElement Puppet, XElement? Clip) OfFigure(XElement template, string? clip)
    {
        var puppet = new XElement("puppet", template.Elements().Elements("image").Select(Part));
        return (puppet, template.Descendants("clip").FirstOrDefault(moves => (string?)moves.Attribute("name") == clip));

        static XElement Part(XElement image)
        {
            var pivot = Keys(image, "pivot", [0.5f, 0.5f]);
            return new XElement("part", image.Attribute("name"), new XAttribute("of", (string?)image.Attribute("sprite") ?? ""),
                new XAttribute("pivot", FormattableString.Invariant($"{pivot[0] * 128} {128 - pivot[1] * 128}")), image.Elements("image").Select(Part));
        }
    }

    private static IEnumerable<Layer> Parts(XElement parent, SKMatrix place, Dictionary<string, XElement> moves, float way, Func<string, string?> find)
    {
        foreach (var part in parent.Elements("part"))
        {
            var name = (string?)part.Attribute("of") ?? "";
            var move = moves.GetValueOrDefault(NameOf(part));
            var pivot = Keys(part, "pivot", [64, 64]);
            var here = place
                .PreConcat(SKMatrix.CreateTranslation(Between(Keys(move, "x", [0]), way), Between(Keys(move, "y", [0]), way)))
                .PreConcat(SKMatrix.CreateRotationDegrees(Between(Keys(move, "turn", [0]), way), pivot[0], pivot[1]))
                .PreConcat(SKMatrix.CreateScale(Between(Keys(move, "width", [1]), way), 1, pivot[0], pivot[1]));
            // Parts appear and vanish at once, they never fade.
            var show = Keys(move, "show", [1]);
            if (find(name) is { } file && show[(int)(way * show.Length) % show.Length] > 0)
                yield return new Layer(file, new SKRect(0, 0, 128, 128), here);
            foreach (var inner in Parts(part, here, moves, way, find))
                yield return inner;
        }
    }

    private static float[] Keys(XElement? element, string name, float[] otherwise) =>
        (string?)element?.Attribute(name) is { } text ? [.. text.Split(' ').Select(key => float.Parse(key, CultureInfo.InvariantCulture))] : otherwise;

    private static float Between(float[] keys, float way)
    {
        var at = way * keys.Length;
        var (from, to) = (keys[(int)at % keys.Length], keys[((int)at + 1) % keys.Length]);
        return from + (to - from) * (1 - MathF.Cos((at - (int)at) * MathF.PI)) / 2;
    }
}

using System.Globalization;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>A vector file inside a picture. <paramref name="Place"/> moves it on a grid of 128 that fills the picture.</summary>
public readonly record struct Layer(string File, SKMatrix Place, float Opacity)
{
    public Layer(string file) : this(file, SKMatrix.Identity, 1)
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
    /// <param name="find">Finds the file of a part.</param>
    public static IEnumerable<Layer> Pose(XElement puppet, XElement animation, float way, Func<string, string?> find) =>
        Parts(puppet, SKMatrix.Identity, animation.Elements("move").ToDictionary(move => (string?)move.Attribute("part") ?? ""), way, find);

    private static IEnumerable<Layer> Parts(XElement parent, SKMatrix place, Dictionary<string, XElement> moves, float way, Func<string, string?> find)
    {
        foreach (var part in parent.Elements("part"))
        {
            var name = (string?)part.Attribute("of") ?? "";
            var move = moves.GetValueOrDefault(name);
            var pivot = Keys(part, "pivot", [64, 64]);
            var here = place
                .PreConcat(SKMatrix.CreateTranslation(Between(Keys(move, "x", [0]), way), Between(Keys(move, "y", [0]), way)))
                .PreConcat(SKMatrix.CreateRotationDegrees(Between(Keys(move, "turn", [0]), way), pivot[0], pivot[1]));
            // Parts appear and vanish at once, they never fade.
            var show = Keys(move, "show", [1]);
            if (find(name) is { } file && show[(int)(way * show.Length) % show.Length] > 0)
                yield return new Layer(file, here, 1);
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

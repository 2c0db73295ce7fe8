using System.Collections.Concurrent;
using System.Text;
using Engine;
using SkiaSharp;
using Svg.Skia;

namespace ContentBuild;

/// <summary>Tells by this program's own text which of its parts changed: a new sound draws no picture anew.</summary>
internal static class SourceText
{
    private static readonly ConcurrentDictionary<string, string> Known = [];

    /// <summary>Another version of these may draw differently.</summary>
    public static readonly string Libraries = $"{typeof(SKSvg).Module.ModuleVersionId} {typeof(SKCanvas).Module.ModuleVersionId}";

    /// <param name="files">Relative to this project, without the extension.</param>
    public static string HashOf(params string[] files) => string.Join(' ', files.Select(file => Known.GetOrAdd(file, Hash)));

    private static string Hash(string file)
    {
        using var text = typeof(SourceText).Assembly.GetManifestResourceStream("source/" + file)
            ?? throw new InvalidOperationException($"There is no source file \"{file}\".");
        using var reader = new StreamReader(text);
        return Catalogue.HashOf(Encoding.UTF8.GetBytes(reader.ReadToEnd()));
    }
}

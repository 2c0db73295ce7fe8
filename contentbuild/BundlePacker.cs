using System.Text.Json;
using ContentBuild.Art;
using Engine;
using SkiaSharp;

namespace ContentBuild;

/// <summary>Turns the assets of one folder into a bundle for each resolution. A folder that did not change is not packed again.</summary>
internal sealed class BundlePacker(string bundleFolder, string stampFolder, string fontFolder)
{
    private const int PageSize = 1024, Gap = 2;

    // Another version of this program may pack differently.
    private static readonly string Version = typeof(BundlePacker).Module.ModuleVersionId.ToString();

    private sealed record Stamp(string Inputs, BundleFile[] Files);

    private int _packed;

    public int Packed => _packed;

    /// <param name="onlyResolution">Instead of both.</param>
    public BundleFile[] Pack(string name, IReadOnlyList<RawAsset> sources, int? onlyResolution = null)
    {
        var description = sources.Select(source => $"{source.Address} {source.Kind} {source.Hash}").Prepend(Version);
        var inputs = Catalogue.HashOf(JsonSerializer.SerializeToUtf8Bytes(description));
        var stampPath = Path.Combine(stampFolder, name + ".json");
        if (ReadStamp(stampPath) is { } stamp && stamp.Inputs == inputs && stamp.Files.All(file => file.IsIn(bundleFolder))) return stamp.Files;

        int[] resolutions = onlyResolution is { } one ? [one] : sources.Any(source => source.Pictures.Count > 0) ? [1, 2] : [1];
        var files = resolutions.Select(resolution => Write(name, sources, resolution)).ToArray();
        File.WriteAllText(stampPath, JsonSerializer.Serialize(new Stamp(inputs, files)));
        Interlocked.Increment(ref _packed);
        return files;
    }

    /// <summary>Nothing for one that a broken-off build left behind.</summary>
    private static Stamp? ReadStamp(string path)
    {
        try
        {
            return File.Exists(path) ? JsonSerializer.Deserialize<Stamp>(File.ReadAllText(path)) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private BundleFile Write(string name, IReadOnlyList<RawAsset> sources, int resolution)
    {
        var writer = new Bundle.Writer(resolution);
        foreach (var source in sources.Where(source => source.Pictures.Count == 0))
            writer.Add(new Bundle.Entry(source.Address, source.Kind, writer.Add(source.Bytes)));
        // A sheet has its own pages; single pictures share theirs with the other pictures of their folder.
        string? AtlasOf(RawAsset source) => source.Pictures[0].Sprite != "" ? source.Address : Path.GetDirectoryName(source.Address);
        foreach (var atlas in sources.Where(source => source.Pictures.Count > 0).GroupBy(AtlasOf))
            AddSprites(writer, [.. atlas], resolution);

        var bytes = writer.ToArray();
        var file = new BundleFile($"{name}-{resolution}x-{Convert.ToHexStringLower(bytes.AsSpan(^16))}", bytes.Length);
        File.WriteAllBytes(Path.Combine(bundleFolder, file.Name), bytes);
        return file;
    }

    private void AddSprites(Bundle.Writer writer, IReadOnlyList<RawAsset> sources, int resolution)
    {
        var drawn = sources.SelectMany(source => source.Pictures).AsParallel()
            .Select(picture => (Picture: picture, Bitmap: picture.Draw(resolution, fontFolder)))
            .ToDictionary(pair => pair.Picture, pair => pair.Bitmap);
        var places = new Dictionary<Picture, (Bundle.Slice Page, SKPointI At)>();
        var pages = Arrange(drawn, PageSize * resolution).ToArray();
        var files = pages.AsParallel().AsOrdered().Select(page => Encode(page, drawn)).ToArray();
        foreach (var (page, file) in pages.Zip(files))
        {
            var slice = writer.Add(file);
            foreach (var (picture, at) in page) places[picture] = (slice, at);
        }
        foreach (var source in sources)
            writer.Add(new Bundle.Entry(source.Address, source.Kind, default, [.. source.Pictures.Select(picture =>
            {
                var (page, at) = places[picture];
                var edges = picture.Cut;
                float[]? cut = edges == default ? null : [edges.Left, edges.Top, edges.Right, edges.Bottom];
                return new Bundle.SpriteEntry(picture.Sprite, page, [at.X, at.Y, drawn[picture].Width, drawn[picture].Height], cut);
            })]));
        foreach (var bitmap in drawn.Values) bitmap.Dispose();
    }

    private static byte[] Encode(List<(Picture Picture, SKPointI At)> page, Dictionary<Picture, SKBitmap> drawn)
    {
        int width = page.Max(place => place.At.X + drawn[place.Picture].Width);
        int height = page.Max(place => place.At.Y + drawn[place.Picture].Height);
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Bgra8888));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear(SKColors.Transparent);
            foreach (var (picture, at) in page) canvas.DrawBitmap(drawn[picture], at.X, at.Y, SKSamplingOptions.Default);
        }
        // Of all formats this one is decoded fastest.
        using var pixels = bitmap.PeekPixels();
        using var file = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 6))!;
        return file.ToArray();
    }

    /// <summary>Puts pictures in rows, the highest first. Large ones get pages of their own: nobody loads them by accident.</summary>
    private static IEnumerable<List<(Picture Picture, SKPointI At)>> Arrange(Dictionary<Picture, SKBitmap> pictures, int size)
    {
        var page = new List<(Picture, SKPointI)>();
        int x = 0, y = 0, rowHeight = 0;
        var sorted = pictures.OrderByDescending(pair => pair.Value.Height).ThenByDescending(pair => pair.Value.Width)
            .ThenBy(pair => pair.Key.Address, StringComparer.Ordinal).ThenBy(pair => pair.Key.Sprite, StringComparer.Ordinal);
        foreach (var (picture, bitmap) in sorted)
        {
            if (bitmap.Width > size / 2 || bitmap.Height > size / 2)
            {
                yield return [(picture, default)];
                continue;
            }
            if (x + bitmap.Width > size) (x, y, rowHeight) = (0, y + rowHeight + Gap, 0);
            if (y + bitmap.Height > size)
            {
                yield return page;
                page = [];
                (x, y, rowHeight) = (0, 0, 0);
            }
            page.Add((picture, new SKPointI(x, y)));
            x += bitmap.Width + Gap;
            rowHeight = Math.Max(rowHeight, bitmap.Height);
        }
        if (page.Count > 0) yield return page;
    }
}

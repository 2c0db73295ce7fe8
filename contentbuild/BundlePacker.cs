/*
 * Plan hashes the sources and the version of the tool into an edition, and promises one file for
 * each resolution; packing waits until somebody calls Make on it. Pack then fills one writer,
 * first with the assets that have no pictures, then atlas by atlas with sprites. For each atlas
 * AddSprites draws the pictures, Arrange places them on pages, Encode turns every page into a PNG,
 * and the entries point into those pages. Reading, drawing and encoding run in parallel, but the
 * writer is filled by one thread in a fixed order.
 */
using System.Text;
using ContentBuild.Art;
using Engine;
using SkiaSharp;

namespace ContentBuild;

/// <summary>
/// Turns the assets of one folder into a bundle for each resolution. Its name tells what it is made from: it is known before the
/// bundle is, and a file that is there is never made again.
/// </summary>
internal sealed class BundlePacker(string bundleFolder, string fontFolder)
{
    /// <summary>
    /// The page grows with the resolution, to 2048 pixels at 2, while the gap stays 2 pixels.
    /// </summary>
    private const int PageSize = 1024, Gap = 2;

    // Another version of these may pack or draw differently.
    private static readonly string Version = SourceText.Libraries + SourceText.HashOf("BundlePacker", "art/Picture", "art/Vector") + Encoding.UTF8.GetString(Bundle.Format);

    /// <param name="onlyResolution">Instead of both.</param>
    public PendingFile[] Plan(string name, IReadOnlyList<RawAsset> sources, int? onlyResolution = null)
    {
        var inputs = new StringBuilder(Version);
        // Order counts: the same sources listed differently give another edition.
        foreach (var source in sources) inputs.Append($"\n{source.Address} {source.Kind} {source.Hash}");
        var edition = Catalogue.HashOf(Encoding.UTF8.GetBytes(inputs.ToString()));
        // Without pictures both resolutions would hold the same assets, so one file is enough.
        int[] resolutions = onlyResolution is { } one ? [one] : sources.Any(source => source.Pictures.Count > 0) ? [1, 2] : [1];
        return Array.ConvertAll(resolutions, resolution =>
        {
            var path = Path.Combine(bundleFolder, $"{name}-{resolution}x-{edition}");
            return new PendingFile(path, edition, () => OutputFile.Write(path, Pack(sources, resolution, edition)));
        });
    }

    private byte[] Pack(IReadOnlyList<RawAsset> sources, int resolution, string edition)
    {
        var writer = new Bundle.Writer(resolution, edition);
        var others = sources.Where(source => source.Pictures.Count == 0).ToList();
        // AsOrdered is needed for Zip: otherwise an address could get the bytes of another asset.
        foreach (var (source, bytes) in others.Zip(others.AsParallel().AsOrdered().Select(source => source.Read())))
            writer.Add(new Bundle.Entry(source.Address, source.Kind, writer.Add(bytes)));
        // A sheet has its own pages; single pictures share theirs with the other pictures of their folder.
        string? AtlasOf(RawAsset source) => source.Pictures[0].Sprite != "" ? source.Address : Path.GetDirectoryName(source.Address);
        foreach (var atlas in sources.Where(source => source.Pictures.Count > 0).GroupBy(AtlasOf))
            AddSprites(writer, [.. atlas], resolution);
        return writer.ToArray();
    }

    private void AddSprites(Bundle.Writer writer, IReadOnlyList<RawAsset> sources, int resolution)
    {
        var drawn = sources.SelectMany(source => source.Pictures).AsParallel()
            .Select(picture => (Picture: picture, Bitmap: picture.Draw(resolution, fontFolder)))
            .ToDictionary(pair => pair.Picture, pair => pair.Bitmap);
        var places = new Dictionary<Picture, (Bundle.Slice Page, SKPointI At)>();
        // Arrange is lazy, and the pages are gone through twice, so they are kept in an array.
        var pages = Arrange(drawn, PageSize * resolution).ToArray();
        var files = pages.AsParallel().AsOrdered().Select(page => Encode(page, drawn)).ToArray();
        foreach (var (page, file) in pages.Zip(files))
        {
            var slice = writer.Add(file);
            foreach (var (picture, at) in page) places[picture] = (slice, at);
        }
        // Entries come after all pages, because the sprites of one source may lie on different
        // ones. The entry itself has no bytes, hence the default slice.
        foreach (var source in sources)
            writer.Add(new Bundle.Entry(source.Address, source.Kind, default, [.. source.Pictures.Select(picture =>
            {
                var (page, at) = places[picture];
                var edges = picture.Cut;
                float[]? cut = edges == default ? null : [edges.Left, edges.Top, edges.Right, edges.Bottom];
                return new Bundle.SpriteEntry(picture.Sprite, page, [at.X, at.Y, drawn[picture].Width, drawn[picture].Height], cut);
            })]));
        // Not earlier: the entries above still read the widths and heights.
        foreach (var bitmap in drawn.Values) bitmap.Dispose();
    }

    private static byte[] Encode(List<(Picture Picture, SKPointI At)> page, Dictionary<Picture, SKBitmap> drawn)
    {
        // A page is only as large as its contents: pictures 100 wide at x 0 and 102 make it 202
        // wide. Max needs at least one picture, and Arrange yields no empty page.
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
        // Drawing in parallel fills the dictionary in any order; address and sprite settle ties,
        // so that equal input gives equal pages.
        var sorted = pictures.OrderByDescending(pair => pair.Value.Height).ThenByDescending(pair => pair.Value.Width)
            .ThenBy(pair => pair.Key.Address, StringComparer.Ordinal).ThenBy(pair => pair.Key.Sprite, StringComparer.Ordinal);
        foreach (var (picture, bitmap) in sorted)
        {
            // At size 1024 a side of 513 gets its own page, one of 512 does not. The page being
            // filled goes on afterwards.
            if (bitmap.Width > size / 2 || bitmap.Height > size / 2)
            {
                yield return [(picture, default)];
                continue;
            }
            // With size 1024, pictures of 500x300 and 500x280 lie at x 0 and 502. One 400 wide
            // would then start at 1004 and does not fit, so it begins a row at y 302.
            if (x + bitmap.Width > size) (x, y, rowHeight) = (0, y + rowHeight + Gap, 0);
            // Heights only fall, so this can happen only at the start of a row.
            if (y + bitmap.Height > size)
            {
                yield return page;
                // A new list instead of Clear, since the caller keeps the one just yielded.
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

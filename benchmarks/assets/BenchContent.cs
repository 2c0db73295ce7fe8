/*
 * Draws two pages of pictures, packs them and the caller's screens into one bundle with a
 * catalogue in a temporary folder, and starts the asset system on it. The constructor runs the
 * loop itself and returns once that start is over. The encoded pages stay in memory as well, so
 * that DecodeAlone can decode the same bytes without the asset system, for comparison. Loop, log
 * and storage root belong to the whole process: use one instance at a time, and dispose it.
 */
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Source.Utils;

namespace Benchmarks;

/// <summary>Screens and 200 pictures ("pictures/0" and on) that are already on the device.</summary>
internal sealed class BenchContent : IDisposable
{
    public const int Pictures = 200;
    private const int Side = 96, PerRow = 10, PerPage = 100;

    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-bench-").FullName;
    private readonly string _storageBefore = LocalStorage.Root;
    private readonly List<byte[]> _pages = [];

    public BenchContent(params (string Address, string Xml)[] files)
    {
        MainThread.Claim();
        Loop.Reset();
        LogConsole.WriteToTerminal = false;
        LocalStorage.Root = _folder + "/player";
        new SkinManager { activeSkin = "bench", fallbackSkin = "bench" }.Enable();
        AssetSystem.ShippedFolder = Write(files);
        var start = AssetManager.Initialize(false);
        while (!start.IsCompleted) Loop.RunFrame(0);
        // The task has ended by now; this throws what made the start fail, if anything did.
        start.GetAwaiter().GetResult();
    }

    private string Write((string Address, string Xml)[] files)
    {
        var bundle = new Bundle.Writer(1);
        var entries = new List<Catalogue.AssetEntry>();
        for (int page = 0; page < Pictures / PerPage; page++)
        {
            _pages.Add(Draw(page));
            var slice = bundle.Add(_pages[page]);
            for (int i = 0; i < PerPage; i++)
            {
                var address = $"pictures/{page * PerPage + i}";
                // Left, top, width and height within the page. Picture 123 has i = 23 on page 1,
                // so it starts at 288, 192.
                int[] area = [i % PerRow * Side, i / PerRow * Side, Side, Side];
                bundle.Add(new Bundle.Entry(address, "sprite", default, [new Bundle.SpriteEntry("", slice, area, null)]));
                entries.Add(new Catalogue.AssetEntry(address, "sprite", ["bench"], [0]));
            }
        }
        foreach (var (address, xml) in files)
        {
            var kind = xml.StartsWith("<scene>", StringComparison.Ordinal) ? "scene" : "template";
            bundle.Add(new Bundle.Entry(address, kind, bundle.Add(System.Text.Encoding.UTF8.GetBytes(xml))));
            entries.Add(new Catalogue.AssetEntry(address, kind, ["bench"], [0]));
        }

        var bytes = bundle.ToArray();
        // The edition is read back from the finished bytes, so nothing can be added to the bundle
        // after this.
        var file = new BundleFile($"gallery-1x-{new Bundle(bytes).Edition}", bytes.Length);
        var folder = Directory.CreateDirectory(_folder + "/shipped").FullName;
        File.WriteAllBytes($"{folder}/{file.Name}", bytes);
        File.WriteAllBytes($"{folder}/{Catalogue.FileName}", Catalogue.Write([new BundleInfo("gallery", [file])], entries));
        return folder;
    }

    /// <summary>Shapes and shades as real pictures have them; plain colours would decode too fast.</summary>
    private static byte[] Draw(int seed)
    {
        using var bitmap = new SKBitmap(PerRow * Side, PerPage / PerRow * Side);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        // Seeded with the page's number, so that repeated runs decode the same pictures.
        var chance = new Random(seed);
        SKColor Colour() => new((uint)chance.Next() | 0xFF000000);
        canvas.Clear(SKColors.Transparent);
        for (int i = 0; i < PerPage * 4; i++)
        {
            var middle = new SKPoint((i % PerPage % PerRow + 0.5f) * Side, (i % PerPage / PerRow + 0.5f) * Side);
            // Four rounds over the page give each picture four circles of 46, 36, 27 and 17
            // pixels' radius. The largest comes first, or it would cover the others, and stays
            // within its cell, whose half is 48.
            float radius = Side * (0.48f - i / PerPage * 0.1f);
            paint.Shader = SKShader.CreateRadialGradient(middle, radius, [Colour(), Colour()], SKShaderTileMode.Clamp);
            canvas.DrawCircle(middle, radius, paint);
            paint.Shader.Dispose();
        }
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    public void DecodeAlone()
    {
        foreach (var page in _pages) Texture.Decode(page)!.Dispose();
    }

    public void Dispose()
    {
        Loop.Reset();
        LogConsole.WriteToTerminal = true;
        // Goes back before the folder is deleted, because the bench's root lies inside it.
        LocalStorage.Root = _storageBefore;
        Directory.Delete(_folder, recursive: true);
    }
}

using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Source.Utils;

namespace Benchmarks;

/// <summary>What content promises: screens open about as fast as their pictures decode, and leave nothing behind.</summary>
internal static class AssetCases
{
    private const int Pictures = 200, Side = 96, PerRow = 10, PerPage = 100;

    public static readonly BenchCase[] All =
    [
        new("assets: opening a screen of 200 skinned pictures against decoding them alone", 1.5, OpeningAgainstDecoding),
        new("assets: kilobytes left by 100 openings", 50, LeftOver),
    ];

    private static double OpeningAgainstDecoding()
    {
        using var content = new Content();
        return BenchCase.Ratio(Open, content.DecodeAlone, rounds: 40);
    }

    private static double LeftOver()
    {
        using var content = new Content();
        Open();
        long before = GC.GetTotalMemory(forceFullCollection: true);
        for (int i = 0; i < 100; i++) Open();
        if (SpriteSet.LoadedPages > 0) throw new InvalidOperationException($"{SpriteSet.LoadedPages} pages of pictures are still loaded.");
        return (GC.GetTotalMemory(forceFullCollection: true) - before) / 1024.0;
    }

    /// <summary>Opens the screen, waits until it shows itself, and closes it.</summary>
    private static void Open()
    {
        var load = AssetManager.LoadScene("gallery")!;
        while (load.Scene?.FindAll<AssetPreloader>()[0].ActiveSkinablesPreloaded != true) Loop.RunFrame(0);
        load.Unload();
        Loop.RunFrame(0);
    }

    /// <summary>A content host with one screen and its pictures, already on the device.</summary>
    private sealed class Content : IDisposable
    {
        private readonly string _folder = Directory.CreateTempSubdirectory("pellora-bench-").FullName;
        private readonly string _storageBefore = LocalStorage.Root;
        private readonly List<byte[]> _pages = [];

        public Content()
        {
            MainThread.Claim();
            Loop.Reset();
            LogConsole.WriteToTerminal = false;
            LocalStorage.Root = _folder + "/player";
            new SkinManager { activeSkin = "bench", fallbackSkin = "bench" }.Enable();
            AssetSystem.ShippedFolder = Write();
            var start = AssetManager.Initialize(false);
            while (!start.IsCompleted) Loop.RunFrame(0);
            start.GetAwaiter().GetResult();
        }

        private string Write()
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
                    int[] area = [i % PerRow * Side, i / PerRow * Side, Side, Side];
                    bundle.Add(new Bundle.Entry(address, "sprite", default, [new Bundle.SpriteEntry("", slice, area, null)]));
                    entries.Add(new Catalogue.AssetEntry(address, "sprite", ["bench"], [0]));
                }
            }
            var images = string.Concat(Enumerable.Range(0, Pictures).Select(i => $"<skinableImage address='pictures/{i}' />"));
            var screen = $"<scene><box><AssetPreloader />{images}</box></scene>";
            bundle.Add(new Bundle.Entry("gallery", "scene", bundle.Add(System.Text.Encoding.UTF8.GetBytes(screen))));
            entries.Add(new Catalogue.AssetEntry("gallery", "scene", ["bench"], [0]));

            var bytes = bundle.ToArray();
            var file = new BundleFile($"gallery-1x-{new Bundle(bytes).Digest}", bytes.Length);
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
            var chance = new Random(seed);
            SKColor Colour() => new((uint)chance.Next() | 0xFF000000);
            canvas.Clear(SKColors.Transparent);
            for (int i = 0; i < PerPage * 4; i++)
            {
                var middle = new SKPoint((i % PerPage % PerRow + 0.5f) * Side, (i % PerPage / PerRow + 0.5f) * Side);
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
            LocalStorage.Root = _storageBefore;
            Directory.Delete(_folder, recursive: true);
        }
    }
}

using Engine;
using Source.AssetManagement.Assets;

namespace Benchmarks;

/// <summary>What content promises: screens take hardly more work than the decoding of their pictures, and leave nothing behind.</summary>
internal static class AssetCases
{
    private static readonly string Gallery =
        $"<scene><box><AssetPreloader />{string.Concat(Enumerable.Range(0, BenchContent.Pictures).Select(i => $"<skinableImage address='pictures/{i}' />"))}</box></scene>";

    public static readonly BenchCase[] All =
    [
        new("assets: opening a screen of 200 skinned pictures against decoding them alone", 1.5, OpeningAgainstDecoding),
        new("assets: kilobytes left by 100 openings", 50, LeftOver),
    ];

    private static double OpeningAgainstDecoding()
    {
        using var content = new BenchContent(("gallery", Gallery));
        return BenchCase.Ratio(Open, content.DecodeAlone, rounds: 40, static () => Environment.CpuUsage.TotalTime.TotalMilliseconds);
    }

    private static double LeftOver()
    {
        using var content = new BenchContent(("gallery", Gallery));
        Open();
        // What other threads hold just then is no leftover; what openings leave is there each time.
        return Enumerable.Range(0, 3).Min(_ =>
        {
            long before = GC.GetTotalMemory(forceFullCollection: true);
            for (int i = 0; i < 100; i++) Open();
            if (SpriteSet.LoadedPages > 0) throw new InvalidOperationException($"{SpriteSet.LoadedPages} pages of pictures are still loaded.");
            return (GC.GetTotalMemory(forceFullCollection: true) - before) / 1024.0;
        });
    }

    /// <summary>Opens the screen, waits until it shows itself, and closes it.</summary>
    private static void Open()
    {
        var load = AssetManager.LoadScene("gallery")!;
        Until(() => load.IsDone);
        var preloader = load.Scene!.FindAll<AssetPreloader>()[0];
        Until(() => preloader.ActiveSkinablesPreloaded);
        load.Unload();
        Loop.RunFrame(0);
    }

    private static void Until(Func<bool> condition)
    {
        for (; !condition(); MainThread.WaitForWork(TimeSpan.FromMilliseconds(1))) Loop.RunFrame(0);
    }
}

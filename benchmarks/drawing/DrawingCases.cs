using Engine;
using SkiaSharp;

namespace Benchmarks;

/// <summary>What drawing promises: next to no cost over bare calls, no garbage, and no work for a still picture.</summary>
internal static class DrawingCases
{
    public static readonly BenchCase[] All =
    [
        new("drawing: a busy frame against bare library calls, one thread each", 1.2, FrameAgainstBareCalls),
        new("drawing: bytes allocated by 100 busy frames", 0, AllocatedBytes),
        new("drawing: frames drawn while nothing moves", 0, StillFrames),
    ];

    private static readonly Color Night = new(0.05f, 0.03f, 0.13f), Later = new(0.051f, 0.034f, 0.131f);
    private static ReferenceScreen? _screen;

    private static ReferenceScreen Open(int? threads)
    {
        Display.DrawingThreads = threads;
        Display.Background = Night;
        _screen ??= new ReferenceScreen();
        _screen.Moves = true;
        Display.PresentTo(_screen.Window);
        return _screen;
    }

    /// <summary>Another background each time makes the engine draw every pixel anew, as bare calls do.</summary>
    private static void WholeFrame()
    {
        Display.Background = Display.Background == Night ? Later : Night;
        Redraw.Request();
        Loop.RunFrame(1 / 60.0);
    }

    private static double FrameAgainstBareCalls()
    {
        var screen = Open(threads: 1);
        using var surface = SKSurface.Create(new SKImageInfo(1280, 720, SKColorType.Bgra8888, SKAlphaType.Opaque));
        var bare = screen.BareCalls();
        screen.Moves = false;
        for (int i = 0; i < 4; i++) WholeFrame();
        bare(surface.Canvas);
        using (var pixels = surface.PeekPixels())
            if (Difference(screen.Window.Pixels, pixels.GetPixelSpan()) > 2) throw new InvalidOperationException("The two pictures differ: the comparison would say nothing.");
        screen.Moves = true;
        return BenchCase.Ratio(WholeFrame, () => bare(surface.Canvas));
    }

    private static double Difference(ReadOnlySpan<byte> a, ReadOnlySpan<byte> b)
    {
        long sum = 0;
        for (int i = 0; i < a.Length; i++) sum += Math.Abs(a[i] - b[i]);
        return (double)sum / a.Length;
    }

    private static double AllocatedBytes()
    {
        Open(threads: null);
        // Until every picture has had its turn to be drawn for good.
        for (int i = 0; i < 60; i++) WholeFrame();
        // The runtime itself now and then needs something for one of its threads; what frames need, all of them need.
        return Enumerable.Range(0, 3).Min(_ =>
        {
            long before = GC.GetTotalAllocatedBytes(true);
            for (int i = 0; i < 100; i++) WholeFrame();
            return GC.GetTotalAllocatedBytes(true) - before;
        });
    }

    private static double StillFrames()
    {
        var screen = Open(threads: null);
        screen.Moves = false;
        for (int i = 0; i < 5; i++) Loop.RunFrame(1 / 60.0);
        int before = screen.Window.Shown;
        for (int i = 0; i < 100; i++) Loop.RunFrame(1 / 60.0);
        return screen.Window.Shown - before;
    }
}

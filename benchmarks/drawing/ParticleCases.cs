/*
 * Measures a steady stream of 300 spinning coins from a FountainAnimation, once in time against
 * bare Skia calls and once in allocated bytes. Open builds the scene, waits until the stream is
 * steady and keeps the fountain in a static field, so a later call finds it running and only sets
 * the threads, the size and the window. Paint makes each coin picture as a sprite and as a Skia
 * image from the same pixels, which keeps the two sides comparable.
 */
using System.Numerics;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Particles;
using Tests.Drawing;

namespace Benchmarks;

/// <summary>What celebrations promise: many things in flight cost hardly more than drawing them, and make no garbage.</summary>
internal static class ParticleCases
{
    private const int Count = 300, Size = 44, Frames = 16;

    public static readonly BenchCase[] All =
    [
        new("particles: 300 in flight against the same pictures drawn with bare calls, one thread each", 1.5, AgainstBareCalls),
        new("particles: bytes allocated by 200 frames of a running burst", 0, AllocatedBytes),
    ];

    private static readonly Sprite[] Sheet = new Sprite[Frames];
    private static readonly SKImage[] Images = new SKImage[Frames];
    private static FountainAnimation? _fountain;
    private static readonly MemoryWindow Window = new(1280, 720);

    private static FountainAnimation Open(int? threads)
    {
        Display.DrawingThreads = threads;
        Display.Resize(1280, 720);
        Display.PresentTo(Window);
        // Everything below is skipped while the fountain lives; one that is gone is built anew
        // with its whole scene.
        if (_fountain.IsAlive()) return _fountain;
        // Nothing else may move.
        Loop.Reset();
        // Set again after the reset, so that the new scene has its window whatever the reset
        // cleared.
        Display.PresentTo(Window);
        for (int i = 0; i < Frames; i++) (Sheet[i], Images[i]) = Paint(i);
        var root = new SceneObject("particles");
        root.AddComponent<Canvas>().SortingOrder = 99;
        var particle = new SceneObject("coin", root);
        // The coin is only a pattern for the pool. It is made inactive before it gets its
        // components, so it does not show up as one more coin.
        particle.SetActive(false);
        particle.Box.Size = new Vector2(Size);
        particle.AddComponent<Image>();
        particle.AddComponent<CanvasGroup>();
        var sheet = particle.AddComponent<SpriteSheetAnimator>();
        (sheet.animateOnAwake, sheet.Spritesheet) = (false, Sheet);
        var holder = new SceneObject("holder", root).Box;
        holder.Size = new Vector2(1280, 720);
        // The pool holds 320, which leaves 20 to spare above the 300 in flight.
        _fountain = new SceneObject("fountain", root).AddComponent<FountainAnimation>();
        (_fountain.holder, _fountain.targetPrefab, _fountain.poolSize) = (holder, particle.AddComponent<AnimationParticle>(), Count + 20);
        // Both ends of the speed range are 300 / 60 = 5, so all coins fly equally long: at one
        // start a frame and 60 frames a second, 5 seconds keep 300 in the air. The huge spawn
        // count keeps the stream from running dry.
        _fountain.targetPrefab.useSpriteSheet = true;
        (_fountain.spawnCount, _fountain.speedRange, _fountain.dimension) = (1_000_000_000, new Vector2(Count / 60f), new Vector2(1000, 800));
        _fountain.particleData.positionData.a = new Vector3(0, -300, 0);
        for (int i = 0; i < 3; i++) Loop.RunFrame(1 / 60.0);
        _fountain.Play();
        // One starts in each frame, so after the first has landed it is always the same number.
        for (int i = 0; i < 3 * Count; i++) Loop.RunFrame(1 / 60.0);
        // Guards against timing an empty or half filled screen, which would make the engine look
        // cheap.
        if (Math.Abs(_fountain.Flying - Count) > 2 || Display.DrawnThings < Count - 2)
            throw new InvalidOperationException($"{_fountain.Flying} particles fly, {Display.DrawnThings} things are drawn: the comparison would say nothing.");
        return _fountain;
    }

    private static double AgainstBareCalls()
    {
        var holder = Open(threads: 1).holder!;
        using var surface = SKSurface.Create(new SKImageInfo(1280, 720, SKColorType.Bgra8888, SKAlphaType.Opaque));
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest);
        var smooth = new SKPaint { IsAntialias = true };
        // Takes places and turns as they are at this moment; coins that wait in the pool are
        // inactive and left out.
        var flying = holder.SceneObject.Children.Where(coin => coin.ActiveSelf).Select(coin => (coin.Box.AnchoredPosition, coin.Transform.LocalRotation.Z)).ToArray();
        int frame = 0;
        return BenchCase.Ratio(() => Loop.RunFrame(1 / 60.0), () =>
        {
            frame++;
            var canvas = surface.Canvas;
            canvas.Clear(SKColors.Black);
            for (int i = 0; i < flying.Length; i++)
            {
                var (place, turn) = flying[i];
                canvas.Save();
                // From a centre with y upwards to a corner with y downwards: (0, -300) becomes
                // (640, 660). The 0.3 in every other frame keeps the coins from standing still.
                canvas.Translate(640 + place.X + frame % 2 * 0.3f, 360 - place.Y);
                // The sign changes because the y axis is turned over.
                canvas.RotateDegrees(-turn);
                // Each coin moves on by one picture a frame: coin 20 in frame 3 shows picture 23 %
                // 16 = 7.
                canvas.DrawImage(Images[(i + frame) % Frames], SKRect.Create(-Size / 2f, -Size / 2f, Size, Size), sampling, smooth);
                canvas.Restore();
            }
        });
    }

    private static double AllocatedBytes()
    {
        Open(threads: null);
        // Lets first-time allocations pass before the count starts.
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60.0);
        long before = GC.GetTotalAllocatedBytes(true);
        for (int i = 0; i < 200; i++) Loop.RunFrame(1 / 60.0);
        return GC.GetTotalAllocatedBytes(true) - before;
    }

    /// <summary>A coin seen from another side in each frame, with twice the pixels that it has on the screen, as on sharp displays.</summary>
    private static (Sprite, SKImage) Paint(int frame)
    {
        const int pixels = Size * 2;
        using var surface = SKSurface.Create(new SKImageInfo(pixels, pixels, SKColorType.Bgra8888, SKAlphaType.Premul));
        using var paint = new SKPaint { Color = SKColors.Gold, IsAntialias = true };
        // The width follows the cosine: 44 in frame 0, about 31 in frame 4, and in frame 8, where
        // it would be nothing, the least of 4.
        surface.Canvas.DrawOval(Size, Size, Math.Max(4, Size * MathF.Abs(MathF.Cos(frame * MathF.PI / Frames))), Size, paint);
        var image = surface.Snapshot();
        using var seen = image.PeekPixels();
        var texture = Texture.Create(pixels, pixels);
        texture.Update(seen.GetPixelSpan(), seen.RowBytes);
        // The image is handed out undisposed, because the bare calls go on drawing it.
        return (new Sprite($"coin_{frame}", texture), image);
    }
}

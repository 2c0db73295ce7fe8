/*
 * Compares the time of frames with ten dancing figures to that of frames with the same parts
 * standing still, and counts the frames shown while decorations are transparent, far aside or
 * inactive. Each case goes through Open, fills the screen with the help of Paint and Ten, runs the
 * loop by hand and ends with Close. Loop, Display and SceneFiles are global state, which is why
 * Close has to clear them for whatever is measured next.
 */
using System.Numerics;
using Engine;
using SkiaSharp;
using Tests.Drawing;

namespace Benchmarks;

/// <summary>What living figures cost over the pictures that they are made of, and that nothing is drawn for decorations that nobody sees.</summary>
internal static class FigureCases
{
    public static readonly BenchCase[] All =
    [
        new("figures: ten in motion against their parts as plain pictures", 1.5, MotionAgainstPictures),
        new("figures: frames drawn for hidden decorations", 0, HiddenDecorations),
    ];

    /// <summary>A body with a head, two arms and a tail, each as large as the whole figure, as the drawn ones are.</summary>
    private const string Figure = """
        <template>
          <box size="220">
            <Figure plays="dance">
              <clip name="dance" seconds="1.2" loop="true">
                <move part="tail" turn="-8 12" /><move part="body" y="0 -5 0 -5" /><move part="head" turn="-4 5" y="0 1.5" />
                <move part="left" turn="130 112 130 112" /><move part="right" turn="-130 -112 -130 -112" /><move part="eyes" x="-2 2" />
              </clip>
            </Figure>
            <image name="tail" pivot="0.6 0.1" />
            <image name="body" pivot="0.5 0.1">
              <image name="left" pivot="0.34 0.42" /><image name="right" pivot="0.66 0.42" />
              <image name="head" pivot="0.5 0.5"><image name="eyes" /></image>
            </image>
          </box>
        </template>
        """;

    /// <summary>
    /// Serves the template from memory. Assets are answered with null, so Ten has to give each
    /// image its sprite.
    /// </summary>
    private sealed class OneFile : IContentSource
    {
        public string? ReadText(string address) => address == "figure" ? Figure : null;
        public object? LoadAsset(string address, Type type) => null;
    }

    private static SceneObject[] Ten(SceneObject screen, Sprite picture)
    {
        SceneFiles.Source = new OneFile();
        var made = new SceneObject[10];
        for (int i = 0; i < made.Length; i++)
        {
            made[i] = SceneFiles.Instantiate("figure", screen);
            // Two rows of five around the centre: figure 0 stands at (-480, 160), figure 7 at (0,
            // -160).
            made[i].Box.AnchoredPosition = new Vector2((i % 5 - 2) * 240, i < 5 ? 160 : -160);
            foreach (var image in made[i].GetComponentsInChildren<Image>()) image.Sprite = picture;
        }
        return made;
    }

    private static Sprite Paint()
    {
        // The picture has 440 pixels a side, twice the 220 of the template's box. Outside the oval
        // it stays transparent.
        using var surface = SKSurface.Create(new SKImageInfo(440, 440, SKColorType.Bgra8888, SKAlphaType.Premul));
        using var paint = new SKPaint { Color = SKColors.Orange, IsAntialias = true };
        surface.Canvas.DrawOval(220, 220, 90, 160, paint);
        using var image = surface.Snapshot();
        using var pixels = image.PeekPixels();
        var texture = Texture.Create(440, 440);
        texture.Update(pixels.GetPixelSpan(), pixels.RowBytes);
        return new Sprite("part", texture, 2);
    }

    private static SceneObject Open(MemoryWindow window)
    {
        Loop.Reset();
        // With a single drawing thread the ratio compares work, not how well it is spread over
        // cores.
        Display.DrawingThreads = 1;
        Display.PresentTo(window);
        var screen = new SceneObject("screen");
        screen.AddComponent<Canvas>();
        return screen;
    }

    private static void Close(MemoryWindow window)
    {
        SceneFiles.Source = null;
        Display.PresentTo(null);
        Loop.Reset();
        window.Dispose();
    }

    private static double MotionAgainstPictures()
    {
        var window = new MemoryWindow(1280, 720);
        var screen = Open(window);
        SceneObject figures = new("figures", screen), pictures = new("pictures", screen);
        figures.Box.Size = pictures.Box.Size = Display.Size;
        var picture = Paint();
        Ten(figures, picture);
        // The same parts, as the figures stand after half a dance, without anybody who moves them.
        var still = Ten(pictures, picture);
        // 30 frames make half a second of the 1.2 second clip. Both sets move during it, so the
        // still ones leave their first pose too.
        for (int i = 0; i < 30; i++) Loop.RunFrame(1 / 60.0);
        // Only the component that plays the clip is switched off; the objects and their images
        // remain and are drawn as before.
        foreach (var thing in still) thing.GetComponent<Figure>()!.Enabled = false;
        bool light = false;
        void Frame(bool living)
        {
            // Exactly one set is active in a frame, so both sides draw ten figures and both pay
            // for the switching.
            figures.SetActive(living);
            pictures.SetActive(!living);
            // Another background makes the engine draw every pixel anew on both sides.
            light = !light;
            Display.Background = light ? new Color(0.06f, 0.04f, 0.14f) : new Color(0.05f, 0.03f, 0.13f);
            Redraw.Request();
            Loop.RunFrame(1 / 60.0);
        }
        double ratio = BenchCase.Ratio(() => Frame(true), () => Frame(false));
        Close(window);
        return ratio;
    }

    private static double HiddenDecorations()
    {
        var window = new MemoryWindow(1280, 720);
        var screen = Open(window);
        var picture = Paint();
        var clear = new SceneObject("clear", screen);
        clear.AddComponent<CanvasGroup>().Alpha = 0;
        var away = new SceneObject("away", screen);
        // The figures reach 480 to each side of their parent, so the nearest is centred at 2520,
        // far beyond the 640 at which the window ends.
        away.Box.AnchoredPosition = new Vector2(3000, 0);
        var hidden = new SceneObject("hidden", screen);
        foreach (var parent in new[] { clear, away, hidden })
        {
            Ten(parent, picture);
            var wheel = new SceneObject("wheel", parent);
            wheel.AddComponent<Image>().Sprite = picture;
            // Gives each parent a second kind of motion besides the clips, which must not cause
            // drawing either.
            wheel.Box.RotateTo(new Vector3(0, 0, 360), 4).SetLoops(-1);
        }
        // Comes last, so that the figures and the wheel were made under an active parent and are
        // then hidden while in motion.
        hidden.SetActive(false);
        // The first frames may still draw the new scene; the count starts after them.
        for (int i = 0; i < 5; i++) Loop.RunFrame(1 / 60.0);
        int before = window.Shown;
        for (int i = 0; i < 100; i++) Loop.RunFrame(1 / 60.0);
        int drawn = window.Shown - before;
        Close(window);
        return drawn;
    }
}

using System.Numerics;

namespace Engine;

/// <summary>The window's picture: its size, what lies on it in which order, and the drawing of it.</summary>
public static class Display
{
    public static int PixelWidth { get; private set; } = 1280;
    public static int PixelHeight { get; private set; } = 720;

    /// <summary>Pixels for each interface unit.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>What the window shows, in interface units; never less than 1280x720.</summary>
    public static Vector2 Size { get; private set; } = new(1280, 720);

    /// <summary>All canvases that show, from back to front.</summary>
    public static IReadOnlyList<Canvas> Canvases => throw new NotImplementedException();

    /// <summary>Everything that the pointer can hit at a pixel (origin at the lower left), the front one first.</summary>
    public static void HitTest(Vector2 pixel, List<Graphic> into) => throw new NotImplementedException();

    /// <summary>Draws every frame that differs from the last one into this target; nothing ends it.</summary>
    public static void PresentTo(PresentTarget? target) => throw new NotImplementedException();

    /// <summary>Another size of the window; root canvases follow in the same call.</summary>
    public static void Resize(int pixelWidth, int pixelHeight)
    {
        (PixelWidth, PixelHeight) = (pixelWidth, pixelHeight);
        Scale = Math.Min(pixelWidth / 1280f, pixelHeight / 720f);
        Size = new Vector2(pixelWidth, pixelHeight) / Scale;
        Redraw.Request();
    }

    /// <summary>The world as a picture file, without any window; equal on every run.</summary>
    public static void RenderToPng(string path, int width, int height) => throw new NotImplementedException();
}

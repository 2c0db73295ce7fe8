using System.Numerics;

namespace Engine;

/// <summary>The window's picture: its size, what lies on it in which order, and the drawing of it.</summary>
public static class Display
{
    private static readonly List<Canvas> Enabled = [];
    private static readonly List<Canvas> Ordered = [];
    private static readonly Presenter Presenter = new();

    public static int PixelWidth { get; private set; } = 1280;
    public static int PixelHeight { get; private set; } = 720;

    /// <summary>Pixels for each interface unit.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>What the window shows, in interface units; never less than 1280x720.</summary>
    public static Vector2 Size { get; private set; } = new(1280, 720);

    /// <summary>What is seen where no canvas draws.</summary>
    public static Color Background { get; set; } = Color.Black;

    /// <summary>Whether anybody can see the window, or there is none.</summary>
    public static bool IsSeen => Presenter.Target is not { IsSeen: false };

    /// <summary>Frames that were really drawn; a still picture adds none.</summary>
    public static int DrawnFrames => Presenter.DrawnFrames;

    /// <summary>How many things the last of them consisted of.</summary>
    public static int DrawnThings => Presenter.DrawnThings;

    /// <summary>How many threads draw in memory; all cores if nothing is said. Counts from the next target on.</summary>
    internal static int? DrawingThreads { get; set; }

    /// <summary>All canvases that show, from back to front. Nested ones are part of theirs unless they have an own order.</summary>
    public static IReadOnlyList<Canvas> Canvases => ShownCanvases;

    internal static List<Canvas> ShownCanvases
    {
        get
        {
            Ordered.Clear();
            foreach (var canvas in Enabled)
            {
                if (!CanvasOrder.Shows(canvas)) continue;
                int at = Ordered.Count;
                while (at > 0 && CanvasOrder.Compare(Ordered[at - 1], canvas) > 0) at--;
                Ordered.Insert(at, canvas);
            }
            return Ordered;
        }
    }

    /// <summary>Everything that the pointer can hit at a pixel (origin at the lower left), the front one first.</summary>
    public static void HitTest(Vector2 pixel, List<Graphic> into)
    {
        into.Clear();
        foreach (var canvas in ShownCanvases) CanvasWalk.HitTest(canvas, ScreenToWorld(pixel, canvas.Center), into);
        into.Reverse();
    }

    /// <summary>From now on every frame that looks different is drawn into this target; none ends it.</summary>
    public static void PresentTo(PresentTarget? target)
    {
        Loop.ReadInput -= Presenter.FollowWindow;
        Loop.Draw -= Presenter.Present;
        Presenter.Target = target;
        if (target == null) return;
        Presenter.FollowWindow();
        Loop.ReadInput += Presenter.FollowWindow;
        Loop.Draw += Presenter.Present;
    }

    /// <summary>The system lost what the window showed, as after it was covered.</summary>
    public static void ShowAgain() => Presenter.ShowAgain();

    /// <summary>Another size of the window; root canvases follow in the same call.</summary>
    public static void Resize(int pixelWidth, int pixelHeight)
    {
        if (pixelWidth <= 0 || pixelHeight <= 0) return;
        (PixelWidth, PixelHeight) = (pixelWidth, pixelHeight);
        Scale = Math.Min(pixelWidth / 1280f, pixelHeight / 720f);
        Size = new Vector2(pixelWidth, pixelHeight) / Scale;
        foreach (var canvas in Enabled.ToArray()) canvas.FitWindow();
        Redraw.Request();
    }

    /// <summary>The world as a picture file, without any window; equal on every run.</summary>
    public static void RenderToPng(string path, int width, int height)
    {
        var before = (PixelWidth, PixelHeight);
        Resize(width, height);
        Loop.ArrangeNow();
        Presenter.SavePng(path);
        Resize(before.PixelWidth, before.PixelHeight);
    }

    internal static Vector2 WorldToScreen(Vector2 world, Vector2 center) =>
        (world - center) * Scale + new Vector2(PixelWidth, PixelHeight) / 2;

    internal static Vector2 ScreenToWorld(Vector2 pixel, Vector2 center) =>
        (pixel - new Vector2(PixelWidth, PixelHeight) / 2) / Scale + center;

    internal static void Add(Canvas canvas)
    {
        Enabled.Add(canvas);
        Redraw.Request();
    }

    internal static void Remove(Canvas canvas)
    {
        Enabled.Remove(canvas);
        // Whoever asks next finds the others; until then nothing may hold a closed scene.
        Ordered.Clear();
        Redraw.Request();
    }
}

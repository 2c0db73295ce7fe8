/*
 * Runs an animated page in the installed browser and measures how its pictures reach the client:
 * how many come too late, what processor time the client spends and how long a press takes to
 * show. Run prepares the loop and a window in memory, Play opens the page and lets it settle, and
 * then the chosen measurement drives the frames through Frame. The static view, clock and due time
 * are set by Play, so the measurements work only inside it.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;
using Tests.Drawing;
using Tests.Web;

namespace Benchmarks;

/// <summary>What a running game promises at 1280x720: it moves with the client, costs it little, and answers at once.</summary>
internal static class WebCases
{
    private const int Width = 1280, Height = 720, FrameRate = 30;

    /// <summary>Ten turning wheels, as busy as reels, until a press paints all over them.</summary>
    private const string Game = """
        <canvas id=c width=1280 height=720 style="display:block"></canvas>
        <script>
          const g = c.getContext('2d'); let pressed = false;
          onmousedown = () => pressed = true; onmouseup = () => pressed = false;
          (function draw(t) {
            g.fillStyle = pressed ? '#fff' : '#000'; g.fillRect(0, 0, 1280, 720);
            for (let i = 0; !pressed && i < 10; i++) { g.fillStyle = `hsl(${i * 36} 80% 40%)`; g.fillRect(20 + i * 126, 20 + (t / 2 + i * 70) % 500, 100, 180); }
            requestAnimationFrame(draw);
          })(0);
        </script>
        """;

    public static readonly BenchCase[] All =
    [
        new("game page: of 30 frames a second, those without a new picture", 3, () => Run(PicturesMissed)),
        new("game page: percent of one core that the client uses", 20, () => Run(ClientLoad)),
        new("game page: milliseconds from a press to the changed picture, median", 150, () => Run(Answer)),
    ];

    private static WebView _view = null!;
    private static Stopwatch _clock = null!;
    /// <summary>
    /// When the next frame is due, in milliseconds on the clock above.
    /// </summary>
    private static double _next;

    private static double Run(Func<double> measure)
    {
        // Checked first, so that a machine without a browser is reported before anything is set
        // up.
        if (InstalledBrowser.Find() == null) throw new BrowserMissingException();
        Loop.Reset();
        MainThread.Claim();
        using var window = new MemoryWindow(Width, Height);
        Display.PresentTo(window);
        var screen = new SceneObject("Screen");
        screen.AddComponent<Canvas>();
        double result = Play(screen, measure);
        // The window is disposed when this method returns, so the display lets go of it first.
        Display.PresentTo(null);
        Loop.Reset();
        return result;
    }

    /// <summary>Measures while a game runs on this canvas.</summary>
    internal static double Play(SceneObject screen, Func<double> measure)
    {
        using var site = new TestSite();
        site.Pages["game"] = Game;
        _view = new SceneObject("Page", screen).AddComponent<WebView>();
        _view.Box.Size = new Vector2(Width, Height);
        (_clock, _next) = (Stopwatch.StartNew(), 0);
        // Frames go on while the browser opens, so work that needs the main loop is not held up.
        // Once the task is complete, Result no longer blocks, but it throws if the opening failed.
        var opening = WebPage.OpenAsync(Width, Height);
        while (!opening.IsCompleted) Frame();
        using var page = _view.Page = opening.Result;
        page.Load(site.Address + "game");
        // Two seconds for the page to load and begin its animation, outside the measurement.
        for (int i = 0; i < 2 * FrameRate; i++) Frame();
        return measure();
    }

    /// <summary>As the window does it: frames are due at fixed times.</summary>
    private static void Frame()
    {
        // Due times are added up and not counted from the last frame, so a late frame does not
        // shift the later ones. When behind, frames follow each other without sleep until the plan
        // is met again.
        _next += 1000.0 / FrameRate;
        double rest = _next - _clock.Elapsed.TotalMilliseconds;
        if (rest > 0) Thread.Sleep((int)Math.Round(rest));
        Loop.RunFrame(1.0 / FrameRate);
    }

    internal static double PicturesMissed()
    {
        const int Seconds = 5;
        int missed = 0;
        for (int i = 0; i < Seconds * FrameRate; i++)
        {
            // The page moves all the time, so the same image after a frame means no new picture
            // came. No picture before and after counts as missed, too. Ten misses in the five
            // seconds give 2.
            var before = _view.Page!.Picture?.Image;
            Frame();
            if (_view.Page.Picture?.Image == before) missed++;
        }
        return (double)missed / Seconds;
    }

    internal static double ClientLoad()
    {
        // The processor time is that of this process over all its threads, so the result can
        // exceed 100. Half a second of work in five seconds gives 10.
        var (start, used) = (_clock.Elapsed, Environment.CpuUsage.TotalTime);
        for (int i = 0; i < 5 * FrameRate; i++) Frame();
        return (Environment.CpuUsage.TotalTime - used) / (_clock.Elapsed - start) * 100;
    }

    private static double Answer()
    {
        var middle = new Vector2(Width, Height) / 2;
        double[] times = new double[15];
        for (int i = 0; i < times.Length; i++)
        {
            // Not always at the same moment between two frames.
            Thread.Sleep(i * 7 % 33);
            // The time runs from the press until a frame finds the picture white, so it includes
            // waiting for frames to fall due.
            double start = _clock.Elapsed.TotalMilliseconds;
            Input.PressPointer(middle);
            while (!IsWhite()) Frame();
            times[i] = _clock.Elapsed.TotalMilliseconds - start;
            // The picture must be dark again before the next round, or that press would seem
            // answered at once.
            Input.ReleasePointer(middle);
            while (IsWhite()) Frame();
        }
        Array.Sort(times);
        return times[times.Length / 2];
    }

    private static bool IsWhite()
    {
        // The wheels start at 20, 20, so pixel 5, 5 shows only the background: black at rest,
        // white while pressed. Without a picture the comparison with null is false, which counts
        // as not white.
        using var pixels = _view.Page!.Picture?.Image?.PeekPixels();
        return pixels?.GetPixelColor(5, 5).Red > 200;
    }
}

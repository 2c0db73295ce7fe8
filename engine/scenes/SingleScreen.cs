using System.Diagnostics;

namespace Engine;

/// <summary>Shows one screen or template by itself, filled with sample data, in the window or as a picture without a display.</summary>
public static class SingleScreen
{
    /// <summary>Whether all is there that the scene waits for. Whoever loads more than the engine knows of says so here.</summary>
    public static Func<Scene, bool> IsReady { get; set; } = static _ => true;

    /// <summary>The screen is there, with the parameters of its sample: its controller can begin.</summary>
    public static event Action<SceneLoad>? Opened;

    public static SceneLoad Open(string address, string? sample = null)
    {
        var load = SceneLoad.Start(address, sample: sample);
        load.Completed += static load =>
        {
            if (load.Scene is not { } scene) return;
            // A template has no canvas of its own.
            if (scene.FindAll<Canvas>().Count == 0)
            {
                var canvas = new SceneObject("Canvas", null, scene);
                canvas.AddComponent<Canvas>();
                foreach (var root in scene.Roots.Where(r => r != canvas).ToArray()) root.SetParent(canvas, keepWorldPlace: false);
            }
            Opened?.Invoke(load);
        };
        return load;
    }

    /// <summary>What moves longer, like a clock that runs down, is not waited for.</summary>
    private const double LongestMovement = 8;

    /// <summary>Saves the screen as it looks after its first seconds, when its movements have come to rest. The picture is the same on every run.</summary>
    public static void SavePicture(
        string file, string address, string? sample = null, int width = 1280, int height = 720, double seconds = 3)
    {
        var (pixelWidth, pixelHeight) = (Display.PixelWidth, Display.PixelHeight);
        Display.Resize(width, height);
        var load = Open(address, sample);
        try
        {
            Wait();
            if (load.Exception != null) throw load.Exception;
            // One movement may follow another after a moment.
            int calmFrames = 0;
            for (int frame = 0; frame < seconds * 60 || calmFrames < 20 && frame < LongestMovement * 60; frame++)
            {
                Loop.RunFrame(1 / 60.0);
                Wait();
                calmFrames = TweenList.IsAtRest ? calmFrames + 1 : 0;
            }
            Display.RenderToPng(file, width, height);
        }
        finally
        {
            load.Unload();
            Display.Resize(pixelWidth, pixelHeight);
        }

        void Wait() => WaitUntil(() => load.IsDone && (load.Scene is not { } scene || IsReady(scene)), $"'{address}' does not finish loading.");
    }

    /// <summary>Runs frames in which time stands still until something is there; after half a minute it complains.</summary>
    public static void WaitUntil(Func<bool> isThere, string complaint)
    {
        long start = Stopwatch.GetTimestamp();
        while (!isThere())
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > 30) throw new TimeoutException(complaint);
            Loop.RunFrame(0);
            Thread.Sleep(1);
        }
    }
}

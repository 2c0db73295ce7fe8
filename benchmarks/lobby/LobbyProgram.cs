using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using System.Runtime;
using Desktop;
using Engine;
using SDL;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Lobby.Components;
using static SDL.SDL3;

namespace Benchmarks;

/// <summary>The whole program in a process of its own; it tells a number and ends.</summary>
internal static class LobbyProgram
{
    public const string Switch = "--lobby";

    private const double Settling = 60, Unseen = 20;

    private static string _what = "";
    private static bool _isUnderWay;
    private static double _hidden, _used;

    public static int Run(string what)
    {
        _what = what;
        MainThread.Claim();
        if (what == "empty")
        {
            ShowEmptyWindow();
            Console.WriteLine(Age.ToString(CultureInfo.InvariantCulture));
            return 0;
        }
        Loop.Draw += Watch;
        // Whoever looks round everywhere has everything open.
        bool isTour = what is "tour" or "opening";
        return Game.Run(new Options { Data = Path.Combine(Folders.Built("bench"), isTour ? "tour" : "lobby"), Games = 60, Level = isTour ? 100 : 1 });
    }

    /// <summary>
    /// The measure of every start. It asks the window library alone, for always the same: with the engine's own window a quicker
    /// engine would look like a slower start.
    /// </summary>
    private static unsafe void ShowEmptyWindow()
    {
        SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
        // Loading OpenGL is most of what it does, with a card and without.
        var window = SDL_CreateWindow("Empty", 1280, 720, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        if (window != null) SDL_GL_DestroyContext(SDL_GL_CreateContext(window));
        SDL_DestroyWindow(window);
        window = SDL_CreateWindow("Empty", 1280, 720, 0);
        var pixels = SDL_GetWindowSurface(window);
        SDL_FillSurfaceRect(pixels, null, 0);
        SDL_UpdateWindowSurface(window);
        SDL_DestroyWindow(window);
        SDL_Quit();
    }

    private static double Age => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

    private static void Watch()
    {
        if (App.Instance is not { Scenes: { AreBaseScenesLoaded: true, IsLobbySceneActive: true } scenes }) return;
        if (_what == "start") Tell(Age);
        else if (_what == "size") Tell(Environment.WorkingSet / 1048576.0);
        else if (_what == "methods") Tell(JitInfo.GetCompiledMethodCount());
        else if (_what == "unseen") MeasureUnseen();
        else if (!_isUnderWay) _ = PlayAsync(scenes);
    }

    /// <summary>What a player does in the lobby, and what it costs.</summary>
    private static async Task PlayAsync(ScenesManager scenes)
    {
        _isUnderWay = true;
        try
        {
            // What the lobby itself still fetches is no part of it.
            await Task.Delay(TimeSpan.FromSeconds(5));
            if (_what is "heartbeat" or "growing" or "fling" or "memory") await LookRound.UncoverAsync(scenes);
            Tell(_what switch
            {
                "tour" => await LookRound.MemoryAsync(scenes),
                "opening" => await LookRound.SlowestFrameAsync(scenes),
                "heartbeat" => await FrameWatch.SlowestAsync(() => App.Instance.Session.LoadSessionDataAsync()),
                "memory" => await ScrollAsync(scenes),
                "game" => await LookRound.ReelsAsync(scenes),
                "growing" => await GrowAsync(),
                "fling" => await FrameWatch.SlowestAsync(() => LookRound.FlingAsync(scenes)),
                _ => throw new ArgumentException($"The lobby does not know \"{_what}\"."),
            });
        }
        catch (Exception e)
        {
            Console.WriteLine(e);
            Window.Quit();
        }
    }

    /// <summary>Milliseconds from a larger size, as after maximising, to the first picture that fills it: the slowest of some.</summary>
    private static async Task<double> GrowAsync()
    {
        double slowest = 0;
        for (int i = 0; i < 5; i++)
        {
            Resize(1280, 720);
            await Task.Delay(1000);
            var isFull = new TaskCompletionSource();
            // Dense screens count more pixels than were asked for, and some have no room for them all.
            int drawn = 0, smaller = Display.PixelWidth;
            long start = Stopwatch.GetTimestamp();
            void Note()
            {
                // The window may have no picture for a moment while it changes its size.
                if (Display.PixelWidth <= smaller) drawn = Display.DrawnFrames;
                else if (Display.DrawnFrames > drawn && !isFull.Task.IsCompleted)
                {
                    slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                    isFull.SetResult();
                }
            }
            Loop.Draw += Note;
            Resize(1920, 1080);
            await isFull.Task;
            Loop.Draw -= Note;
        }
        return slowest;
    }

    private static unsafe void Resize(int width, int height)
    {
        int count;
        SDL_SetWindowSize(SDL_GetWindows(&count)[0], width, height);
    }

    /// <summary>Megabytes of the program after scrolling through all games.</summary>
    private static async Task<double> ScrollAsync(ScenesManager scenes)
    {
        var list = scenes.LobbyScene!.Scene!.FindAll<LobbyScrollRect>()[0];
        for (; list.NormalizedPosition.X < 1; await Task.Delay(10)) list.Velocity = new Vector2(-2000, 0);
        return Environment.WorkingSet / 1048576.0;
    }

    /// <summary>Percent of one core. What was begun before gets time to come to its end: for a minute the start's code is compiled anew.</summary>
    private static unsafe void MeasureUnseen()
    {
        if (_hidden == 0)
        {
            int count;
            SDL_HideWindow(SDL_GetWindows(&count)[0]);
            _hidden = Time.SinceStart;
        }
        double past = Time.SinceStart - _hidden - Settling, used = Environment.CpuUsage.TotalTime.TotalSeconds;
        if (past < 0) _used = used;
        else if (past > Unseen) Tell((used - _used) / past * 100);
    }

    private static void Tell(double number)
    {
        Console.WriteLine(number.ToString(CultureInfo.InvariantCulture));
        Window.Quit();
    }
}

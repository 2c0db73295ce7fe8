using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Desktop;
using Engine;
using Source.Core;
using Source.Features.Lobby.Components;

namespace Benchmarks;

/// <summary>The whole program in a process of its own; it tells a number and ends.</summary>
internal static class LobbyProgram
{
    public const string Switch = "--lobby";

    private static string _what = "";
    private static LobbyScrollRect? _list;

    public static int Run(string what)
    {
        _what = what;
        MainThread.Claim();
        if (what == "empty")
        {
            Window.Open("Empty");
            Loop.Draw += () => Tell(Age);
            Window.Run();
            return 0;
        }
        Loop.Draw += Watch;
        return Game.Run(new Options { Data = Path.Combine(Folders.Built("bench"), "lobby"), Games = 60 });
    }

    private static double Age => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

    private static void Watch()
    {
        if (App.Instance is not { Scenes: { AreBaseScenesLoaded: true, IsLobbySceneActive: true } scenes }) return;
        if (_what == "start")
        {
            Tell(Age);
            return;
        }
        _list ??= scenes.LobbyScene!.Scene!.FindAll<LobbyScrollRect>()[0];
        if (_list.NormalizedPosition.X >= 1) Tell(Environment.WorkingSet / 1048576.0);
        else _list.Velocity = new Vector2(-2000, 0);
    }

    private static void Tell(double number)
    {
        Console.WriteLine(number.ToString(CultureInfo.InvariantCulture));
        Window.Quit();
    }
}

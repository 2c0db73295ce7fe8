using System.Diagnostics;
using System.Globalization;
using Engine;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Core.SceneManagement;

namespace Benchmarks;

/// <summary>What a player's look round leaves behind.</summary>
internal static class MemoryCases
{
    public const string Switch = "--tour";

    private const int Screens = 40;

    public static readonly BenchCase[] All =
    [
        new($"screens: megabytes that {Screens} of them hold after they were opened and closed", 30, Tour),
    ];

    private static ScenesManager Scenes => App.Instance.Scenes;

    /// <summary>A process of its own: in this one lies the memory of other cases.</summary>
    private static double Tour()
    {
        var start = BenchCase.Again(Switch);
        start.RedirectStandardOutput = true;
        using var program = Process.Start(start)!;
        return double.Parse(program.StandardOutput.ReadToEnd(), CultureInfo.InvariantCulture);
    }

    public static int Run()
    {
        using var lobby = new LobbyRun(60);
        var screens = LookRound.Choose(Scenes, Screens);
        double before = Measure();
        foreach (var address in screens) Visit(address);
        Console.WriteLine((Measure() - before).ToString(CultureInfo.InvariantCulture));
        return 0;
    }

    /// <summary>Without what the garbage collector keeps ready for the next screens.</summary>
    private static double Measure()
    {
        Frames(900); // pictures rest five seconds after the last screen has closed
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        return Environment.WorkingSet / 1048576.0;
    }

    private static void Visit(string address)
    {
        bool isOpen = false;
        Scenes.ShowPopupScene(address, null, _ => isOpen = true);
        Until(() => isOpen || !Scenes.IsSceneOpen(address));
        Frames(30);
        Scenes.CloseScene(address);
        Until(OnlyBaseScenesAreOpen);
    }

    /// <summary>A screen may lead on to others.</summary>
    private static bool OnlyBaseScenesAreOpen()
    {
        if (Scenes.SceneHandles.Count == 2) return true;
        Scenes.CloseCurrentPopupScene();
        Scenes.CloseCurrentOverlayScene(false);
        return false;
    }

    private static void Until(Func<bool> condition)
    {
        for (var give = DateTime.UtcNow.AddSeconds(10); !condition() && DateTime.UtcNow < give;) Frames(1);
    }

    private static void Frames(int count)
    {
        for (; count > 0; count--)
        {
            Loop.RunFrame(1 / 30.0);
            Thread.Sleep(1);
        }
    }
}

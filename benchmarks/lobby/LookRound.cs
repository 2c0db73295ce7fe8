using System.Diagnostics;
using System.Numerics;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Lobby.Components;
using Source.Features.Play.Scenes;
using Source.Utils;

namespace Benchmarks;

/// <summary>A player who looks at one screen after the other and never waits, and at last plays.</summary>
internal static class LookRound
{
    private const int Screens = 60;

    public static async Task<double> MemoryAsync(ScenesManager scenes)
    {
        foreach (var address in Choose(scenes, Screens)) await VisitAsync(scenes, address);
        const double megabyte = 1 << 20;
        Console.Error.WriteLine($"  {GC.GetGCMemoryInfo().TotalCommittedBytes / megabyte:0} MB are the garbage collector's, of which {GC.GetTotalMemory(false) / megabyte:0} are in use; "
            + $"{SKGraphics.GetResourceCacheTotalBytesUsed() / megabyte:0} are the drawing library's; {SpriteSet.LoadedPages} pages of pictures are loaded.");
        return Environment.WorkingSet / megabyte;
    }

    /// <summary>Says of each slow screen which one it is.</summary>
    public static async Task<double> SlowestFrameAsync(ScenesManager scenes)
    {
        double slowest = 0;
        foreach (var address in Choose(scenes, Screens))
        {
            var frame = await FrameWatch.SlowestOnceAsync(() => VisitAsync(scenes, address));
            if (frame.All > 25) Console.Error.WriteLine($"  {address}: {frame}");
            slowest = Math.Max(slowest, frame.All);
        }
        return slowest;
    }

    /// <summary>From the first game to the last and back.</summary>
    public static async Task FlingAsync(ScenesManager scenes)
    {
        var list = scenes.LobbyScene!.Scene!.FindAll<LobbyScrollRect>()[0];
        list.Velocity = new Vector2(list.NormalizedPosition.X < 0.5f ? -6000 : 6000, 0);
        await UntilAsync(() => list.Velocity == Vector2.Zero);
    }

    /// <summary>
    /// Closes what comes by itself, as a covered lobby costs nothing: the daily bonus, and for newcomers the otter, who darkens
    /// everything but one button.
    /// </summary>
    public static async Task UncoverAsync(ScenesManager scenes)
    {
        LocalStorage.SetPlayerPref("tutorial_feature_bar", false);
        Source.Features.TutorialStory.Feature.Instance.CloseTutorial();
        await UntilAsync(() => scenes.CurrentOverlayScene is { Loader.OrderIndex: > 0 });
        scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        await UntilAsync(() => !scenes.IsOverlayVisible());
        if (scenes.IsOverlayVisible()) throw new InvalidOperationException("Something still lies on the lobby.");
    }

    /// <summary>Milliseconds until the first sight of them, at the quickest of some visits: at the first one the browser may still get ready.</summary>
    public static async Task<double> ReelsAsync(ScenesManager scenes)
    {
        var game = App.Instance.Data.Games.GetGame(GamesManager.DefaultGame)!;
        double quickest = double.MaxValue;
        for (int visit = 0; visit < 5; visit++)
        {
            scenes.CloseAllPopupScenes();
            scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
            long start = Stopwatch.GetTimestamp();
            // The choice of a bet waits for the player, so it comes after that.
            scenes.GoToPlayScene(game, 0);
            while (!scenes.IsPlaySceneActive || Scene.FindAnywhere<PlayScene>() is not { stage.Alpha: > 0 }) await Task.Delay(5);
            quickest = Math.Min(quickest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            scenes.GoToLobbyScene();
            await UntilAsync(() => scenes.IsLobbySceneActive);
            await Task.Delay(2000);
        }
        return quickest;
    }

    /// <summary>Screens from all over the client, always the same.</summary>
    public static string[] Choose(ScenesManager scenes, int count)
    {
        string[] all = [.. SceneFiles.Source!.Addresses.Where(address => address.Contains("scenes/", StringComparison.OrdinalIgnoreCase))
            .Where(address => AssetManager.DoesSceneExist(address) && !scenes.IsSceneOpen(address)).Order()];
        return [.. Enumerable.Range(0, count).Select(i => all[i * all.Length / count])];
    }

    private static async Task VisitAsync(ScenesManager scenes, string address)
    {
        bool isOpen = false;
        scenes.ShowPopupScene(address, null, _ => isOpen = true);
        await UntilAsync(() => isOpen || !scenes.IsSceneOpen(address));
        await Task.Delay(500);
        scenes.CloseScene(address);
        // A screen may lead on to others.
        await UntilAsync(() =>
        {
            if (scenes.SceneHandles.Count == 2) return true;
            scenes.CloseCurrentPopupScene();
            scenes.CloseCurrentOverlayScene(false);
            return false;
        });
    }

    private static async Task UntilAsync(Func<bool> condition)
    {
        for (long start = Stopwatch.GetTimestamp(); !condition() && Stopwatch.GetElapsedTime(start).TotalSeconds < 10;) await Task.Delay(10);
    }
}

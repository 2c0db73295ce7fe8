using Backend.Core;
using ContentBuild;
using Desktop;
using Engine;
using Source.AssetManagement.Assets;
using Source.Components.GameIcons;
using Source.Core;
using Source.Features.Lobby.Components;
using Source.Utils;
using Tests.Drawing;

namespace Benchmarks;

/// <summary>The real lobby with its backend and pictures, in a window of 1280x720 that nobody sees.</summary>
internal sealed class LobbyRun : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-bench-").FullName;
    private readonly string _storageBefore = LocalStorage.Root;
    private readonly MemoryWindow _window = new(1280, 720);
    private readonly LocalBackend _backend;

    /// <param name="change">What a case wants otherwise of the backend: features, events, answers.</param>
    public LobbyRun(int games, Func<BackendOptions, BackendOptions>? change = null)
    {
        Loop.Reset();
        MainThread.Claim();
        LogConsole.WriteToTerminal = false;
        LocalStorage.Root = _folder + "/player";
        // On one core a frame costs what it costs, whoever else is busy.
        Display.DrawingThreads = 1;
        Display.PresentTo(_window);
        UseContent();
        var options = new BackendOptions
        {
            DataFolder = _folder + "/backend", ContentFolder = Folders.Built("content"), GameCount = games,
            // Everything is open, and no event begins or ends in the middle.
            OpensByLevel = false, EventsTakeTurns = false,
        };
        _backend = Task.Run(() => LocalBackend.StartAsync(change?.Invoke(options) ?? options)).Result;
        Until(AssetManager.Initialize(false));
        SceneFiles.LoadSettings<SkinManager>("app/skin");
        Game.UseServer(_backend.Address);
        new SceneObject("Main").AddComponent<Main>();
        Until(() => App.Instance is { StartUp.IsStarted: true });
        List = App.Instance.Scenes.LobbyScene!.Scene!.FindAll<LobbyScrollRect>()[0];
        Until(() => List.SceneObject.GetComponentsInChildren<GameIcon>() is { Count: > 0 } icons && icons.TrueForAll(icon => icon.IsContentLoaded));
    }

    public LocalBackend Backend => _backend;
    public MemoryWindow Window => _window;
    public LobbyScrollRect List { get; }

    /// <summary>Nothing lies on the lobby any more, and nothing comes by itself.</summary>
    public static void Uncover()
    {
        Until(LookRound.UncoverAsync(App.Instance.Scenes));
        App.Instance.Scenes.PreventSceneLoading();
    }

    /// <summary>The times of some frames, each with something that happens in it. What is covered would cost nothing.</summary>
    public static double[] Watch(int frames, Action<int> change)
    {
        var times = new double[frames];
        int drawn = Display.DrawnFrames;
        for (int i = 0; i < frames; i++)
        {
            double start = WorkTime.Now;
            change(i);
            Loop.RunFrame(1 / 60.0);
            double milliseconds = WorkTime.Now - start;
            times[i] = WorkTime.Since(start);
            // Pictures arrive in real time, so frames must not come faster than players see them.
            if (milliseconds < 1000 / 60.0) Thread.Sleep((int)(1000 / 60.0 - milliseconds));
        }
        if (Display.DrawnFrames - drawn < frames * 3 / 4 || App.Instance.Scenes.IsOverlayVisible()) throw new InvalidOperationException("Hardly anything moves, or it is covered: the comparison would say nothing.");
        return times;
    }

    private static bool _isBuilt;

    /// <summary>The client's own content and skin, whatever other cases have left.</summary>
    public static void UseContent()
    {
        BuildContent();
        AssetSystem.ShippedFolder = Folders.Built("shipped");
        new SkinManager { activeSkin = "pellora", fallbackSkin = "pellora" }.Enable();
    }

    public static void BuildContent()
    {
        if (_isBuilt) return;
        var builder = new Builder(Path.Combine(Folders.Repository!, "content"), Path.Combine(Folders.Repository!, "artifacts"));
        builder.Run();
        _isBuilt = builder.Problems.Count == 0 ? true : throw new InvalidDataException(builder.Problems[0].ToString());
    }

    private static void Until(Task task)
    {
        Until(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    /// <summary>Runs frames until something is true. What never comes ends the case, and says what is open instead.</summary>
    public static void Until(Func<bool> condition)
    {
        for (var give = DateTime.UtcNow.AddMinutes(3); !condition(); Thread.Sleep(1))
        {
            if (DateTime.UtcNow > give)
                throw new TimeoutException($"It does not come. These are open: {string.Join(", ", App.Instance?.Scenes.SceneHandles.Select(handle => handle.Controller?.Name) ?? [])}.");
            Loop.RunFrame(1 / 60.0);
        }
    }

    public void Dispose()
    {
        Display.PresentTo(null);
        Display.DrawingThreads = null;
        Loop.Reset();
        LogConsole.WriteToTerminal = true;
        LocalStorage.Root = _storageBefore;
        SynchronizationContext.SetSynchronizationContext(null);
        Task.Run(async () => await _backend.DisposeAsync()).Wait();
        _window.Dispose();
        LineFile.WriteAll();
        Directory.Delete(_folder, recursive: true);
    }
}

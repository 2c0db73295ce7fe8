using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Network.Request;
using Source.Components.Scenes;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Utils;
using TavoNative;
using Tests.Backend;

namespace Tests.Core;

/// <summary>A client without a window and the backend it talks to, both fresh; the test moves the frames and the clock.</summary>
/// <remarks>Made inside the test method: the test framework waits for ever for work that was started before.</remarks>
public sealed class ClientWorld : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-core-").FullName;
    private readonly string _storageBefore = LocalStorage.Root;

    public ClientWorld()
    {
        Loop.Reset();
        MainThread.Claim();
        LogConsole.WriteToTerminal = false;
        LogConsole.LineWritten += Listen;
        Log.LogSettings = new LogSettings { forceShowAll = true };
        Log.BreadcrumbTraceImpl = (message, metadata) => Listen(LogLevel.Information, message + metadata.ToJson(), null);
        Log.BugsnagTraceImpl = (type, description) => Listen(LogLevel.Error, $"{type} {description}", null);
        UnixTime.Clock = Clock;
        MapiInfo.UseFallback = false;
        Session.NumSessionLoadErrors = 0;
        LocalStorage.Root = _folder + "/player";
        Backend = Task.Run(() => LocalBackend.StartAsync(new BackendOptions { DataFolder = _folder + "/backend", Clock = Clock })).Result;
        UseServer(Backend.Address);
        Start();
    }

    public TestClock Clock { get; } = new();
    public LocalBackend Backend { get; }

    /// <summary>Everything that a log, a breadcrumb or a crash report would show.</summary>
    public List<string> Lines { get; } = [];

    public string StoredFiles => string.Concat(Directory.GetFiles(LocalStorage.Root, "*", SearchOption.AllDirectories).Select(File.ReadAllText));

    public static void UseServer(Uri address)
    {
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = address.ToString(), LiveFallbackUrl = address.ToString() };
        StaticUrlsConfig.Current = new StaticUrlsConfig { cdnUrl = address.ToString(), s3Url = address.ToString() };
    }

    /// <summary>Makes a new application object without a start-up, as single screens have it.</summary>
    public void Start()
    {
        Scene.Loaded.FirstOrDefault(scene => scene.Name == "App")?.Unload();
        AppScene.Build(Scene.Open("App"), [typeof(RecordedScenes)], StartUp.Mode.SkipStartup);
        RunFrame();
    }

    public static RecordedScenes Scenes => (RecordedScenes)App.Instance.Scenes;

    public static void RunFrame(double seconds = 0.01) => Loop.RunFrame(seconds);

    /// <summary>Runs frames until something is true.</summary>
    /// <param name="frameSeconds">Game time of a frame; long ones skip waiting.</param>
    public static void RunUntil(Func<bool> condition, double frameSeconds = 0.01)
    {
        for (var give = DateTime.UtcNow.AddSeconds(30); !condition(); Thread.Sleep(1))
        {
            if (DateTime.UtcNow > give) throw new TimeoutException("It never came true.");
            RunFrame(frameSeconds);
        }
    }

    public static T Await<T>(Task<T> task)
    {
        RunUntil(() => task.IsCompleted);
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Sends a request and waits for its end.</summary>
    public static TRequest Send<TRequest, TResponse>(TRequest request) where TRequest : GenericRequest<TResponse> where TResponse : BaseResponse
    {
        Await(request.RequestAsync());
        return request;
    }

    /// <summary>What start-up does until the player is known: "init", the stored session, and if need be a new one.</summary>
    public static Session.SessionResult SignIn()
    {
        Assert.Null(Await(App.Instance.Data.LoadInitialAndRemoteConfigAsync()));
        var result = Await(App.Instance.Session.LoadInitialSessionDataAsync(4, 6, 115));
        return result.Type == Session.SessionResultType.Expired ? Await(App.Instance.Session.CreateSessionAsync()) : result;
    }

    public void Dispose()
    {
        Loop.Reset();
        LogConsole.LineWritten -= Listen;
        LogConsole.WriteToTerminal = true;
        Log.LogSettings = new LogSettings();
        (Log.BreadcrumbTraceImpl, Log.BugsnagTraceImpl) = (null, null);
        UnixTime.Clock = TimeProvider.System;
        LocalStorage.Root = _storageBefore;
        SynchronizationContext.SetSynchronizationContext(null);
        Task.Run(async () => await Backend.DisposeAsync()).Wait();
        Directory.Delete(_folder, recursive: true);
    }

    private void Listen(LogLevel level, string text, object? about)
    {
        lock (Lines) Lines.Add($"{level}: {text}");
    }
}

/// <summary>Keeps note of the screens that the core wants to show.</summary>
public sealed class RecordedScenes : ScenesManager, ILobbyScene
{
    public List<(string Address, SceneParameter? Parameter)> Shown { get; } = [];
    public HashSet<string> Blocked { get; } = [];
    public bool IsLoadingPrevented { get; private set; }
    public int Rebuilds { get; private set; }
    public bool HasLobby { get; set; }

    public override void ShowPopupScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (!Blocked.Contains(address)) Shown.Add((address, sceneParameter));
    }

    public override void ShowOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null, bool saveHistory = true) =>
        Shown.Add((address, sceneParameter));

    public override void BlockSceneForSeconds(string address, int seconds) => Blocked.Add(address);
    public override void PreventSceneLoading() => IsLoadingPrevented = true;
    public override Task LoadBaseScenes() => Task.CompletedTask;
    public override void StartQueue() { }
    public override Task UnloadAllScenesAsync() => Task.CompletedTask;

    public override bool AreBaseScenesLoaded => HasLobby;
    public override bool IsLobbySceneActive => HasLobby;
    public override ILobbyScene? LobbyScene => HasLobby ? this : null;
    Scene? IBaseScene.Scene => SceneObject.Scene;
    bool IBaseScene.IsActive => HasLobby;
    BaseSceneTransition? IBaseScene.Transition => null;
    void IBaseScene.Activate(BaseSceneTransition? transition, SceneParameter? parameter) { }
    void IBaseScene.Deactivate(Action? onComplete, Game? game) => onComplete?.Invoke();
    void ILobbyScene.RebuildGameList() => Rebuilds++;
    void ILobbyScene.ScrollToCategory(string category) { }

    /// <summary>The player reads the error popup and taps "continue".</summary>
    public string ContinueAfterError()
    {
        var (_, parameter) = Shown.Last(shown => shown.Address == "common/scenes/Error");
        Shown.Clear();
        (parameter!["OnContinue"] as Action)?.Invoke();
        return (string)parameter["ErrorMessageCode"]!;
    }
}

using Backend.Core;
using Engine;
using Source.AssetManagement.Assets;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Network;
using Source.Core.Network.Request;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Source.Core.SingleSignOn;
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
    private static readonly List<string> AllLines = [];
    private readonly List<string> _arrived = [], _ended = [];
    private readonly string _storageBefore = LocalStorage.Root;

    /// <summary>Scenes with this in their address are known, but the host has lost their content.</summary>
    public const string Lost = "lost";

    private static readonly string LostFile = "lost-1x-" + new string('0', 32);

    /// <summary>While this file exists, the host believes that the lost content is still being made, and lets the client wait.</summary>
    public string LostContentIsMade => $"{_folder}/content/app_production/bundles/{LostFile}.later";

    /// <param name="screens">Scene files by their addresses. With them screens really open; without, the client only notes which it would show.</param>
    /// <param name="samples">What the backend has besides its own features.</param>
    public ClientWorld(IReadOnlyDictionary<string, string>? screens = null, params IFeature[] samples) : this(screens, opensByLevel: false, samples) { }

    /// <param name="opensByLevel">Features and events wait for the player's level; else he has all of them at once.</param>
    public ClientWorld(IReadOnlyDictionary<string, string>? screens, bool opensByLevel, params IFeature[] samples)
    {
        AllLines.Clear();
        PushSocket.Pace = 0.05;
        Loop.Reset();
        MainThread.Claim();
        LogConsole.WriteToTerminal = false;
        TestLog.LineWritten += Listen;
        Log.LogSettings = new LogSettings { forceShowAll = true };
        Log.Noted += ListenToNotes;
        UnixTime.Clock = Clock;
        MapiInfo.UseFallback = false;
        // A busy machine is no bad connection.
        ApiManager.TimeLimit = StartUp.LongestWait = TimeSpan.FromMinutes(2);
        (WebPage.LongestSilence, PaymentManager.StorePatience) = (120, int.MaxValue);
        Session.NumSessionLoadErrors = 0;
        PaymentManager.Forget();
        AvatarDataCache.Forget();
        AssetManager.Forget();
        LocalSignIn.AskForAccount = screens == null ? static (_, choose) => choose("Leonie Berg") : LocalSignIn.ShowAccounts;
        LocalStorage.Root = _folder + "/player";
        Backend = Task.Run(() => LocalBackend.StartAsync(new BackendOptions
        {
            DataFolder = _folder + "/backend", ContentFolder = MakeContent(screens),
            Clock = Clock, Events = opensByLevel ? [] : [BackendOptions.AllEvents], OpensByLevel = opensByLevel,
            Features = samples, Arrived = path => Note(_arrived, path + " "), Log = line => Note(_ended, line),
        })).Result;
        UseServer(Backend.Address);
        new SceneObject("Main").AddComponent<Main>().Build = scene => AppScene.Build(scene, [screens == null ? typeof(RecordedScenes) : typeof(ScenesManager), .. Features], Mode);
        RunUntil(() => App.Instance is { IsReloading: false });
    }

    /// <summary>A content host with a loading screen and a few texts.</summary>
    private string MakeContent(IReadOnlyDictionary<string, string>? screens)
    {
        var folder = _folder + "/content";
        void Write(string file, string text)
        {
            Directory.CreateDirectory(Path.GetDirectoryName($"{folder}/{file}")!);
            File.WriteAllText($"{folder}/{file}", text);
        }
        var bundle = new Bundle.Writer(1);
        var layouts = new Dictionary<string, string>(screens ?? new Dictionary<string, string>()) { ["common/scenes/loading"] = """<scene><box name="root" /></scene>""" };
        static string KindOf(string xml) => xml.Contains("<scene>") ? "scene" : xml.Contains("<settings>") ? "settings" : "template";
        foreach (var (address, xml) in layouts) bundle.Add(new Bundle.Entry(address, KindOf(xml), bundle.Add(System.Text.Encoding.UTF8.GetBytes(xml))));
        var bytes = bundle.ToArray();
        var file = new BundleFile($"start-1x-{new Bundle(bytes).Edition}", bytes.Length);
        var lost = new BundleInfo("lost", [new BundleFile(LostFile, 100)], false);
        var catalogue = Catalogue.Write([new BundleInfo("start", [file], true), lost], layouts.Select(layout =>
            new Catalogue.AssetEntry(layout.Key, KindOf(layout.Value), ["plain"], [layout.Key.Contains(Lost) ? 1 : 0])));
        Write("app_production/bundles/" + file.Name, "");
        File.WriteAllBytes($"{folder}/app_production/bundles/{file.Name}", bytes);
        Write("app_production/cv.json", "{}");
        Write("app_production/dlc/Catalog.json", """{"bundles":[]}""");
        Write("app_production/" + Catalogue.HashFileName, Catalogue.HashOf(catalogue));
        File.WriteAllBytes($"{folder}/app_production/{Catalogue.FileName}", catalogue);
        Write("localization/textmapping.ini", "greeting = Hello {{name}}\nlogin.maintenance_desc = Maintenance\nlogin.server_error_init = Failed\nlogin.error_banned_title = Banned\n"
            + "connection.service_not_available = Away\nconnection.check_connection = Check");
        Write("localization/en_GB/default.po", "");
        Write("localization/de_DE/default.po", "msgid \"Hello {{name}}\"\nmsgstr \"Hallo {{name}}\"\n");
        AssetSystem.ShippedFolder = null;
        new SkinManager { activeSkin = "plain", fallbackSkin = "plain" }.Enable();
        return folder;
    }

    /// <summary>How the next application object starts: by default it signs in only when the test says so.</summary>
    public StartUp.Mode Mode { get; set; } = StartUp.Mode.SkipStartup;

    /// <summary>The features of the next application object.</summary>
    public List<Type> Features { get; } = [];

    public TestClock Clock { get; } = new();
    public LocalBackend Backend { get; }

    /// <summary>Everything that a log, a breadcrumb or a crash report would show.</summary>
    public List<string> Lines
    {
        get
        {
            lock (AllLines) return [.. AllLines];
        }
    }

    /// <summary>What was told shortly before and after a moment. Who waits in vain gets a heartbeat a minute and hears nothing new at the end.</summary>
    private static string LinesAround(int moment)
    {
        lock (AllLines) return string.Join('\n', AllLines.Skip(moment - 20).Take(100).Select(line => line.Truncate(400)));
    }

    public static void ForgetLines()
    {
        lock (AllLines) AllLines.Clear();
    }

    /// <summary>About a picture of a backend that is gone.</summary>
    private bool IsOfAnother(string line) => line.Contains($"http://{Backend.Address.Host}:") && !line.Contains(Backend.Address.Authority);

    /// <summary>Exceptions in the log, but for unreadable data. Work that an earlier test gave up may still fail while this one runs.</summary>
    public string[] Failures
    {
        get
        {
            lock (AllLines)
                return [.. AllLines.Where(line => line.Contains("Exception") && !line.Contains("InvalidDataException") && !IsOfAnother(line))];
        }
    }

    public string StoredFiles
    {
        get
        {
            LineFile.WriteAll();
            return string.Concat(Directory.GetFiles(LocalStorage.Root, "*", SearchOption.AllDirectories).Select(File.ReadAllText));
        }
    }

    /// <summary>The mail that the backend sent.</summary>
    public string ReadMail() => File.ReadAllText(Assert.Single(Directory.GetFiles(_folder + "/backend/mail")));

    /// <summary>The paths that are asked for while something happens, and by whatever follows from the answers.</summary>
    public List<string> Listen(Action happen)
    {
        int before = _arrived.Count, quietFrames = 0;
        happen();
        RunUntil(() => (quietFrames = App.Instance.Api.IsBusy || CountCalls(_ended) < CountCalls(_arrived) ? 0 : quietFrames + 1) > 20);
        lock (_arrived) return [.. _arrived.Skip(before).Select(path => path.Trim(' ', '/'))];

        // Push connections stay.
        static int CountCalls(List<string> lines)
        {
            lock (lines) return lines.Count(line => !line.Contains("/socket.io/"));
        }
    }

    /// <summary>How many requests for a path arrived; those that the backend broke off count, too.</summary>
    public int CountRequests(string path)
    {
        // The client may have its answer a moment before the backend is done.
        for (var patience = new Patience(2); Count(_ended) < Count(_arrived) && patience.Wait();) { }
        return Count(_ended);

        int Count(List<string> lines)
        {
            lock (lines) return lines.Count(line => line.Contains($"/{path} "));
        }
    }

    public static void UseServer(Uri address)
    {
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = address.ToString(), LiveFallbackUrl = address.ToString() };
        StaticUrlsConfig.Current = new StaticUrlsConfig { cdnUrl = address.ToString(), s3Url = address.ToString() };
    }

    /// <summary>A client that has come all the way up with a new guest and these features. Screens are only noted.</summary>
    public static ClientWorld WithFeatures(params Type[] features)
    {
        var world = new ClientWorld { Mode = StartUp.Mode.AwakeAfterStartup };
        world.Features.AddRange(features);
        Start();
        RunUntilConnected();
        return world;
    }

    /// <summary>A new start of the program.</summary>
    public static void Start() => RunUntilReload(Main.Instance!.Reload);

    /// <summary>The lobby is there.</summary>
    public static void RunUntilStarted() => RunUntil(() => App.Instance is { StartUp.IsStarted: true });

    /// <summary>The lobby is there, and listens: what the backend tells before is not told again.</summary>
    public static void RunUntilConnected() => RunUntil(() => App.Instance is { StartUp.IsStarted: true, Socket.SocketState: PushState.Open });

    /// <summary>The open screen of that kind, once it can be seen and touched.</summary>
    public static T? FindScreen<T>() where T : SceneController => Scene.FindAnywhere<T>() is { Loader.OrderIndex: > 0 } screen ? screen : null;

    /// <summary>Does something that ends in a new application object, and waits for that.</summary>
    public static void RunUntilReload(Action flow)
    {
        var before = App.Instance;
        flow();
        RunUntil(() => App.Instance != before && App.Instance is { IsReloading: false });
    }

    public static RecordedScenes Scenes => (RecordedScenes)App.Instance.Scenes;

    public static void RunFrame(double seconds = 0.01)
    {
        MainThread.Claim(); // see WorldTest.Frames
        Loop.RunFrame(seconds);
    }

    /// <summary>Runs frames until something is true.</summary>
    /// <param name="frameSeconds">Game time of a frame; long ones skip waiting.</param>
    public static void RunUntil(Func<bool> condition, double frameSeconds = 0.01)
    {
        int begin = AllLines.Count;
        for (var patience = new Patience(); !condition();)
        {
            if (!patience.Wait()) throw new TimeoutException("It never came true. When the waiting began there was told:\n" + LinesAround(begin));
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
        if (result.Type == Session.SessionResultType.Expired) result = Await(App.Instance.Session.CreateSessionAsync());
        // A new level asks for one more heartbeat.
        RunUntil(() => !App.Instance.Api.IsBusy);
        return result;
    }

    public void Dispose()
    {
        Loop.Reset();
        TestLog.LineWritten -= Listen;
        LogConsole.WriteToTerminal = true;
        Log.LogSettings = new LogSettings();
        Log.Noted -= ListenToNotes;
        (Log.BreadcrumbTraceImpl, Log.BugsnagTraceImpl, Log.CrashlyticsTraceImpl) = (null, null, null);
        UnixTime.Clock = SteadyClock.Instance;
        (ApiManager.TimeLimit, StartUp.LongestWait, WebPage.LongestSilence, PaymentManager.StorePatience) = (TimeSpan.FromSeconds(7), TimeSpan.FromSeconds(2), 25, 15);
        LocalStorage.Root = _storageBefore;
        SynchronizationContext.SetSynchronizationContext(null);
        Task.Run(async () => await Backend.DisposeAsync()).Wait();
        LineFile.WriteAll();
        Directory.Delete(_folder, recursive: true);
    }

    private static void Note(List<string> lines, string line)
    {
        lock (lines) lines.Add(line);
    }

    private void ListenToNotes(string message, Dictionary<string, object?>? metadata) => Listen(LogLevel.Information, message + metadata.ToJson(), null);

    private void Listen(LogLevel level, string text, object? about)
    {
        lock (AllLines) AllLines.Add($"{level}: {text}");
    }
}

/// <summary>Shows at once what it should show in time.</summary>
public sealed class EagerConductor : Conductor
{
    public override void Suggest(Unasked kind, string address, SceneParameter? parameter = null, Func<bool>? isWanted = null,
        ScenesManager.SceneType type = ScenesManager.SceneType.Popup, SceneController? over = null, Action<Scene?>? shown = null)
    {
        if (isWanted?.Invoke() == false) return;
        App.Instance.Scenes.ShowPopupScene(address, parameter);
        shown?.Invoke(null);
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

    protected override Conductor AddConductor() => SceneObject.AddComponent<EagerConductor>();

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

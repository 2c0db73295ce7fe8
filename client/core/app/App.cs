using System.Globalization;
using Source.AssetManagement.Assets;
using Source.AssetManagement.DLC;
using Source.Components.Scenes;
using Source.Components.Testing;
using Source.Components.TopBar;
using Source.Core.Frameworks;
using Source.Core.KpiManagement;
using Source.Core.Localization;
using Source.Core.Network;
using Source.Core.Network.Socket;
using Source.Core.Notifications;
using Source.Core.Payment;
using Source.Core.SingleSignOn;

namespace Source.Core;

/// <summary>The application object: everything reaches the core's services through <see cref="Instance"/>.</summary>
public sealed class App : Component
{
    private const double LargeDownload = 1_000_000, PatienceForDownloads = 0.7;

    // It outlives reloads, like the player's absence.
    private static DateTime _appSuspended = UnixTime.Now;

    private Action? _afterError, _nextErrors;

    /// <summary>Seconds between two heartbeats.</summary>
    public float sessionRefreshRate = 60;
    public int targetFramerate = 60;

    /// <summary>Who was away for so long finds a client that began anew.</summary>
    public int reloadAfterMinutesSuspended = 10;
    public StartUp.Mode startupMode;
    public LogSettings? buildLogSettings;
    public RuntimeFrameworkSettings runtimeFrameworkSettings = new();

    /// <summary>None only between the end of one application object and the making of the next.</summary>
    public static App Instance { get; private set; } = null!;

    /// <summary>Late in every frame, once the start-up is over: records and features publish their changes.</summary>
    public static event Action? OnAppLateUpdate;

    /// <summary>The player came back after this time.</summary>
    public static event Action<TimeSpan>? OnAppFocused;
    public static event Action? OnAppLostFocus;

    /// <summary>The player was away for too long: everything begins anew.</summary>
    public static event Action? OnAppReload;
    public static event Action? AppStartupFinished;

    public float SessionRefreshRate => sessionRefreshRate;
    public StartUp.Mode StartUpMode => startupMode;
    public RuntimeFrameworkSettings RuntimeFrameworkSettings => runtimeFrameworkSettings;
    public TimeSpan ReloadSuspendTime => TimeSpan.FromMinutes(reloadAfterMinutesSuspended);

    /// <summary>True until the application has started, and again from the beginning of a reload.</summary>
    public bool IsReloading { get; private set; } = true;

    public DataManager Data { get; private set; } = null!;
    public ScenesManager Scenes { get; private set; } = null!;
    public Camera BaseCamera { get; private set; } = null!;
    public Device Device { get; private set; } = null!;
    public Config Config { get; private set; } = null!;
    public LocalizationManager Localization { get; private set; } = null!;
    public KpiManager KpiManager { get; private set; } = null!;
    public ApiManager Api { get; private set; } = null!;
    public SingleSignOnProviders SingleSignOn { get; private set; } = null!;
    public Session Session { get; private set; } = null!;
    public RemoteAssets RemoteAssets { get; private set; } = null!;
    public CasinoSocket Socket { get; private set; } = null!;
    public StartUp StartUp { get; private set; } = null!;
    public PaymentManager Payment { get; private set; } = null!;
    public OfferManager Offer { get; private set; } = null!;
    public Notification Notifications { get; private set; } = null!;
    public VideoAdManager VideoAds { get; private set; } = null!;
    public TeaserManager Teasers { get; private set; } = null!;
    public PriorityConfig PriorityConfig { get; private set; } = null!;
    public Purse Purse { get; private set; } = null!;
    public IFeature[] Features { get; private set; } = [];

    public string UserId => Data.User.Id;

    protected override void OnCreate()
    {
        if (Instance.IsAlive())
        {
            SceneObject.Destroy();
            return;
        }
        Instance = this;
        if (buildLogSettings != null) Log.LogSettings = buildLogSettings;
        Loop.TargetFrameRate = targetFramerate;
        FrameworkManager.Instance.PreStartUpInit();
        if (DebugBuild.IsThis) DevBarScene.FollowLog();

        Data = Child<DataManager>();
        Scenes = Child<ScenesManager>();
        BaseCamera = Child<Camera>();
        Device = Child<Device>();
        Config = Child<Config>();
        Teasers = Child<TeaserManager>();
        PriorityConfig = Child<PriorityConfig>();
        Purse = Child<Purse>();
        Localization = Child<LocalizationManager>();
        Config.Init();
        DLCManager.SetRemoteUrl(Config.CdnUrl);

        KpiManager = new KpiManager();
        // Before any record is read: it installs the tolerant JSON settings.
        Api = new ApiManager();
        SingleSignOn = new SingleSignOnProviders();
        Session = new Session();
        RemoteAssets = new RemoteAssets();
        // Before the services that want to hear its messages.
        Socket = new CasinoSocket();
        StartUp = new StartUp(this);
        Payment = new PaymentManager();
        Offer = new OfferManager();
        Notifications = new Notification();
        VideoAds = new VideoAdManager();
        AssetManager.AssetsDownloading += DecideShowFeatureLoader;
        Features = SceneObject.GetComponentsInChildren<IFeature>(includeInactive: true)
            .Where(feature => feature is Component { SceneObject.ActiveSelf: true }).ToArray();
    }

    // Their objects are active only when this hook has ended.
    private T Child<T>() where T : class => SceneObject.GetComponentInChildren<T>(includeInactive: true)
        ?? throw new InvalidOperationException($"The application object has no {typeof(T).Name}.");

    /// <summary>Switches a feature off for this run: for everybody else it is not there.</summary>
    internal void LeaveOut(IFeature feature)
    {
        Features = [.. Features.Where(other => other != feature)];
        (feature as Component)?.SceneObject.SetActive(false);
    }

    protected override void OnStart()
    {
        IsReloading = false;
        if (startupMode == StartUp.Mode.SkipStartup)
        {
            _ = StartUp.StartMinimal(AppStartupFinished);
            return;
        }
        _ = StartUp.Start(() =>
        {
            Session.StartSessionReloadInterval();
            AppStartupFinished?.Invoke();
            DeepLinkManager.Activate();
        });
        int starts = StartUp.TotalAppStartsSinceInstall;
        if (starts == 0) KpiManager.Track(KpiManager.KpiEvent.AppStartedFirstTime);
        else KpiManager.Track(KpiManager.KpiEvent.AppStarted, new TrackingData(new TrackingData.AppsFlyerData($"{starts}")));
        OnAppFocused += HandleAppFocused;
        OnAppLostFocus += HandleAppLostFocus;
        Window.FocusChanged += OnFocusChanged;
    }

    protected override void OnLateFrame()
    {
        if (StartUp is { IsStarted: true }) OnAppLateUpdate?.Invoke();
    }

    protected override void OnDestroy()
    {
        // A second application object that was refused must not take the first one's listeners along.
        if (Instance != this) return;
        Window.FocusChanged -= OnFocusChanged;
        AssetManager.AssetsDownloading -= DecideShowFeatureLoader;
        (OnAppLateUpdate, OnAppFocused, OnAppLostFocus, OnAppReload, AppStartupFinished) = (null, null, null, null, null);
        Socket?.Close();
        Instance = null!;
    }

    private void OnFocusChanged(bool hasFocus)
    {
        if (!StartUp.IsStarted) return;
        if (hasFocus) OnAppFocused?.Invoke(UnixTime.Now - _appSuspended);
        else
        {
            OnAppLostFocus?.Invoke();
            _appSuspended = UnixTime.Now;
        }
    }

    private void HandleAppFocused(TimeSpan suspendTime)
    {
        KpiManager.Track(KpiManager.KpiEvent.AppResumed);
        Log.Breadcrumb($"App focused after suspend. Suspend Time: {suspendTime}");
        // A window in the background goes on working.
        if (!Device.RunningOnDevice || Device.RunningOnWindows || suspendTime < ReloadSuspendTime)
        {
            DeepLinkManager.Activate();
            return;
        }
        OnAppReload?.Invoke();
        Reload($"App suspended longer than {ReloadSuspendTime}");
    }

    private void HandleAppLostFocus()
    {
        Log.Breadcrumb("App suspend");
        var seconds = Session.SessionLength.TotalSeconds.ToString(CultureInfo.InvariantCulture);
        KpiManager.Track(KpiManager.KpiEvent.AppClosed, new TrackingData(new TrackingData.AppsFlyerData(seconds)));
    }

    /// <summary>Begins anew: all screens close, and a new application object takes the place of this one.</summary>
    public async void Reload(string reason)
    {
        if (IsReloading) return;
        IsReloading = true;
        if (!Main.Instance.IsAlive())
        {
            Log.Error("You cannot reload app while SceneTesting. Please start app from main scene!");
            return;
        }
        Log.Breadcrumb("App reload triggered, reason: " + reason);
        Tween.KillAll();
        TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
        try
        {
            await Scenes.UnloadAllScenesAsync();
        }
        catch (Exception e)
        {
            // The new application object is what mends this.
            Log.Error(e);
        }
        RemoteImage.ClearTextureCache();
        Main.Instance.Reload();
    }

    /// <summary>The one way to tell the player of a failure.</summary>
    /// <param name="errorCodeMessage">A short technical text for the support.</param>
    public void ShowError(string errorMessage, Action? onContinue, string errorCodeMessage)
    {
        // One that is just closing tells nothing any more.
        if (Scenes.CurrentPopupScenes.Exists(popup => popup is ErrorScene { IsClosing: true }))
        {
            _nextErrors += () => ShowError(errorMessage, onContinue, errorCodeMessage);
            return;
        }
        // Of several errors at once the player sees the first; whoever told the others waits for him, too.
        _afterError += onContinue;
        TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
        Scenes.ShowPopupScene("common/scenes/Error", new SceneParameter
        {
            ["ErrorMessage"] = errorMessage,
            ["OnContinue"] = (Action)ContinueAfterError,
            ["ErrorMessageCode"] = errorCodeMessage,
            ["IsOffline"] = !Api.IsConnected,
        });
    }

    private void ContinueAfterError()
    {
        var (next, errors) = (_afterError, _nextErrors);
        _afterError = _nextErrors = null;
        next?.Invoke();
        if (!IsReloading) errors?.Invoke();
    }

    /// <summary>Small downloads pass unseen, and large ones that are there in a moment, too.</summary>
    internal void DecideShowFeatureLoader(List<AssetDownload> operationHandles, List<string> bundleNames)
    {
        // What is done leaves the manager's list, and the popup tells of the whole.
        List<AssetDownload> downloads = [.. operationHandles];
        if (!IsMuchMissing()) return;
        this.DelayAction(() =>
        {
            if (IsMuchMissing()) ShowFeatureLoader(downloads, bundleNames);
        }, PatienceForDownloads);

        bool IsMuchMissing() => downloads.Exists(download => download.TotalBytes > LargeDownload && !download.IsDone);
    }

    public void ShowFeatureLoader(List<AssetDownload> downloadHandles, List<string> bundleNames) =>
        Scenes.ShowPopupScene("featureloader/scenes/FeatureLoader", new SceneParameter
        {
            ["downloadingPackages"] = downloadHandles,
            ["bundleNames"] = bundleNames,
        });
}

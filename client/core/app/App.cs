using Engine;
using Source.Core.KpiManagement;
using Source.Core.Localization;
using Source.Core.Network;
using Source.Core.Network.Socket;
using Source.Core.Notifications;
using Source.Core.SceneManagement;
using Source.Core.SingleSignOn;
using Source.Utils;
using TavoNative;

namespace Source.Core;

/// <summary>The application object: everything reaches the core's services through <see cref="Instance"/>.</summary>
public sealed class App : Component
{
    /// <summary>Seconds between two heartbeats.</summary>
    public float sessionRefreshRate = 60;

    /// <summary>None only between the end of one application object and the making of the next.</summary>
    public static App Instance { get; private set; } = null!;

    /// <summary>Late in every frame, once the start-up is over: records and features publish their changes.</summary>
    public static event Action? OnAppLateUpdate;

    public float SessionRefreshRate => sessionRefreshRate;

    /// <summary>True until the application has started, and again from the beginning of a reload.</summary>
    public bool IsReloading { get; private set; } = true;

    public DataManager Data { get; private set; } = null!;
    public IScenesManager Scenes { get; private set; } = null!;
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
    public Notification Notifications { get; private set; } = null!;

    public string UserId => Data.User.Id;

    protected override void OnCreate()
    {
        if (Instance.IsAlive())
        {
            SceneObject.Destroy();
            return;
        }
        Instance = this;
        Data = Child<DataManager>();
        Scenes = Child<IScenesManager>();
        BaseCamera = Child<Camera>();
        Device = Child<Device>();
        Config = Child<Config>();
        Localization = Child<LocalizationManager>();
        Config.Init();
        KpiManager = new KpiManager();
        // Before any record is read: it installs the tolerant JSON settings.
        Api = new ApiManager();
        SingleSignOn = new SingleSignOnProviders();
        Session = new Session();
        RemoteAssets = new RemoteAssets();
        // Before the services that want to hear its messages.
        Socket = new CasinoSocket();
        Notifications = new Notification();
    }

    private T Child<T>() where T : class =>
        SceneObject.GetComponentInChildren<T>(includeInactive: true) ?? throw new InvalidOperationException($"The application object has no {typeof(T).Name}.");

    protected override void OnStart() => IsReloading = false;

    protected override void OnLateFrame() => OnAppLateUpdate?.Invoke();

    protected override void OnDestroy()
    {
        // A second application object that was refused must not take the first one's listeners along.
        if (Instance != this) return;
        OnAppLateUpdate = null;
        Socket.Close();
        Instance = null!;
    }

    /// <summary>Begins anew: all screens close and a new application object is made.</summary>
    public void Reload(string reason)
    {
        if (IsReloading) return;
        IsReloading = true;
        Log.Breadcrumb("App reload triggered, reason: " + reason);
    }

    /// <summary>The one way to tell the player of a failure.</summary>
    /// <param name="errorCodeMessage">A short technical text for the support.</param>
    public void ShowError(string errorMessage, Action? onContinue, string errorCodeMessage)
    {
        TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
        Scenes.ShowPopupScene("common/scenes/Error", new SceneParameter
        {
            ["ErrorMessage"] = errorMessage,
            ["OnContinue"] = onContinue,
            ["ErrorMessageCode"] = errorCodeMessage,
        });
    }
}

using System.Globalization;
using Engine;
using Source.AssetManagement.Assets;
using Source.Utils;
using TavoNative;

namespace Source.Core.SceneManagement;

/// <summary>The one owner of all screens: opens them by address, orders them, and closes them.</summary>
public partial class ScenesManager : Component
{
    public enum SceneType { Base, Popup, Overlay }

    internal const string LogTag = "overlay";

    /// <summary>Added to an overlay's address while a second copy of the same screen is loaded.</summary>
    public const string AddressExtend = "______";

    /// <summary>Screens lie side by side in the world, so that nothing of one shows in another's camera.</summary>
    public static readonly int DistanceBetweenScenes = 100;

    private readonly OrderedDictionary<string, SceneHandle> _sceneHandles = [];
    private readonly Dictionary<string, DateTime> _timedSceneBlocks = [];
    private readonly Dictionary<string, SceneController> _popupChildren = [];
    private List<Camera> _baseCameraData = [];
    private bool _isSceneLoadingBlocked;

    /// <summary>The screen was set up, ordered, and its opener was told.</summary>
    public event Action<string>? SceneActivated;

    /// <summary>The screen is gone, or was found not to be open.</summary>
    public event Action<string>? SceneRemoved;
    public event Action<Scene>? SceneCloseRequested;

    public SceneHelper Helper => new();
    public List<SceneHandle> SceneHandles => [.. _sceneHandles.Values];

    protected override void OnCreate()
    {
        _baseCameraData = App.Instance!.BaseCamera.Overlays;
        if (App.Instance.StartUpMode == StartUp.Mode.AwakeAfterStartup) HandleOverlayCameraStack(SceneObject.Scene!);
    }

    // ---- opening

    /// <summary>Loads and shows a screen now, outside any queue.</summary>
    public void ShowScene(SceneType type, string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null) =>
        ShowScene(type, address, sceneParameter, onCompletedCallback, _ => AdvanceQueueAfter(address, type));

    /// <param name="onFailed">Runs in place of the callback when the screen could not be opened; by then nothing of it is left.</param>
    private void ShowScene(SceneType type, string address, SceneParameter? parameter, Action<Scene?>? onCompleted, Action<Exception> onFailed)
    {
        if (IsAlreadyOpen(address, onCompleted)) return;
        Log.Print($"Start loading {type} Scene '{address}'", LogTag);
        if (AssetManager.LoadScene(address.Replace(AddressExtend, "")) is not { } load)
        {
            onFailed(new FileNotFoundException($"There is no scene '{address}'."));
            return;
        }
        _sceneHandles.Add(address, new SceneHandle(type, load));
        load.Completed += _ => OnSceneLoaded(type, address, load, parameter, onCompleted, onFailed);
    }

    private bool IsAlreadyOpen(string address, Action<Scene?>? onCompleted)
    {
        if (!_sceneHandles.TryGetValue(address, out var open)) return false;
        Log.Warning("Scene already loaded: " + address, LogTag);
        onCompleted?.Invoke(open.Scene);
        return true;
    }

    private void OnSceneLoaded(SceneType type, string address, SceneLoad load, SceneParameter? parameter, Action<Scene?>? onCompleted, Action<Exception> onFailed)
    {
        // Everything may have been unloaded while this one was on its way.
        if (!_sceneHandles.TryGetValue(address, out var handle) || handle.OperationHandle != load) return;
        if (load.Scene is not { } scene)
        {
            var reason = load.Exception ?? new InvalidOperationException("The scene came without content.");
            Log.Error($"Error loading Addressable scene '{address}' | Exception: {reason.Message}", LogTag);
            _sceneHandles.Remove(address);
            onFailed(reason);
            Gone?.Invoke(address);
            return;
        }
        var metadata = new Dictionary<string, object?> { ["Address"] = address, ["Type"] = type.ToString(), ["Params"] = Describe(parameter) };
        var loader = scene.GetSceneLoader();
        if (type == SceneType.Base && loader != null)
        {
            // A base screen shows itself when its turn comes.
            loader.AwakeOnLoaded = false;
            if (loader.ActiveSkinablesPreloaded) loader.DisableChildren();
        }
        if (loader == null || loader.ActiveSkinablesPreloaded) Activate();
        else loader.ActiveSkinablesLoaded += Activate;
        Log.Breadcrumb("Scene open", metadata);

        void Activate() => ActivateScene(type, scene, parameter, metadata, onCompleted, onFailed);
    }

    private void ActivateScene(SceneType type, Scene scene, SceneParameter? parameter, Dictionary<string, object?> metadata,
        Action<Scene?>? onCompleted, Action<Exception> onFailed)
    {
        if (!scene.IsLoaded) return;
        var controller = scene.GetSceneController();
        try
        {
            if (controller == null) throw new InvalidOperationException("The scene has no controller.");
            controller.InitializeInternal(parameter);
        }
        catch (Exception e)
        {
            var broken = FindSceneAddress(scene);
            Log.Trace(e.GetType().Name, e.ToString(), LogTag);
            Log.Error($"Scene '{scene.Name}' initialization error: {e.Message}", LogTag);
            // It was never shown, so it leaves at once and without an exit; nothing below it was touched.
            Unload(broken, scene);
            onFailed(e);
            SceneRemoved?.Invoke(broken);
            Gone?.Invoke(broken);
            return;
        }
        Log.Breadcrumb("Scene showed", metadata);
        var address = FindSceneAddress(scene);
        int order = _popupChildren.TryGetValue(address, out var parent)
            ? _popupChildren.Values.Count(p => p == parent) + (parent.Loader?.OrderIndex ?? 0)
            : GetCurrentOrderIndex(type) + 1;
        Log.Print($"Scene Loaded '{scene.Name}'. Current active Scenes: {order}", LogTag);
        if (controller.Loader is { } loader) loader.OrderIndex = order;
        HandleOverlayCameraStack(scene);
        onCompleted?.Invoke(scene);
        SceneActivated?.Invoke(FindSceneAddress(scene));
    }

    /// <summary>Names and plain numbers only: texts and objects may hold addresses with keys in them.</summary>
    private static string Describe(SceneParameter? parameter) => parameter == null
        ? "{}"
        : parameter.ToDictionary(p => p.Key, p => p.Value switch
        {
            null => "null",
            int or long or float or double or bool or Enum => Convert.ToString(p.Value, CultureInfo.InvariantCulture),
            _ => p.Value.GetType().Name,
        }).ToJson();

    // ---- popups

    /// <summary>Opens a popup at once, past the queue.</summary>
    public virtual void ShowPopupScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (!IsAlreadyOpen(address, onCompletedCallback) && !IsSceneBlocked(address))
            ShowScene(SceneType.Popup, address, sceneParameter, onCompletedCallback);
    }

    /// <summary>Opens a popup above its parent; it closes with it.</summary>
    public void ShowPopupChildScene(string address, SceneController parent, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (IsAlreadyOpen(address, onCompletedCallback) || IsSceneBlocked(address)) return;
        _popupChildren[address] = parent;
        ShowScene(SceneType.Popup, address, sceneParameter, onCompletedCallback, _ =>
        {
            _popupChildren.Remove(address);
            AdvanceQueueAfter(address, SceneType.Popup);
        });
    }

    public void ShowPopupChildScene(string address, string parentAddress, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (_sceneHandles.TryGetValue(parentAddress, out var parent) && parent.Controller is { } controller)
            ShowPopupChildScene(address, controller, sceneParameter, onCompletedCallback);
        else ShowPopupScene(address, sceneParameter, onCompletedCallback);
    }

    public List<SceneController?> CurrentPopupScenes => [.. Handles(SceneType.Popup).Select(h => h.Controller)];
    public bool IsPopUpVisible() => Handles(SceneType.Popup).Any();

    public void CloseCurrentPopupScene() =>
        CurrentPopupScenes.Where(c => c?.Canvas != null).MaxBy(c => c!.Canvas!.SortingOrder)?.CloseScene();

    public void CloseAllPopupScenes()
    {
        foreach (var popup in CurrentPopupScenes) popup?.CloseScene();
    }

    // ---- closing

    /// <summary>Asks a screen to close; an overlay with a predecessor brings that back instead, which then takes its place.</summary>
    public void CloseScene(string address, bool tryShowPreviousScene = true)
    {
        if (string.IsNullOrEmpty(address)) return;
        if (!_sceneHandles.TryGetValue(address, out var handle))
        {
            Log.Print($"Scene '{address}' already closed", LogTag);
            SceneRemoved?.Invoke(address);
            Gone?.Invoke(address);
            return;
        }
        if (handle.Controller is not { } controller)
        {
            Log.Print($"Scene controller seems not valid anymore '{address}' ", LogTag);
            return;
        }
        if (controller.IsClosing)
        {
            Log.Print($"Scene '{address}' already about to close", LogTag);
            return;
        }
        if (controller.SceneSwapInProgress)
        {
            Log.Print("User closed scene while scene swapping, handling scene early canceling...");
            GetQueueOfLoadedScene(address)?.Remove(address);
            tryShowPreviousScene = false;
        }
        Log.Print($"Request CloseScene in Scene '{address}'", LogTag);
        Log.Breadcrumb("Scene close", new Dictionary<string, object?> { ["Address"] = address });
        if (handle.Type != SceneType.Popup && tryShowPreviousScene && TryShowPreviousOverlayScene()) return;
        SceneCloseRequested?.Invoke(handle.Scene!);
    }

    public void CloseScene(SceneController scene, bool tryShowPreviousScene = true) => CloseScene(FindSceneAddress(scene), tryShowPreviousScene);
    public void CloseScene(Scene scene, bool tryShowPreviousScene = true) => CloseScene(FindSceneAddress(scene), tryShowPreviousScene);

    /// <summary>Unloads a screen at once; its controller calls this when its exit is over.</summary>
    public void DestroyScene(Scene scene)
    {
        var address = FindSceneAddress(scene);
        if (!_sceneHandles.TryGetValue(address, out var handle)) Log.Print($"Scene '{address}' seems already removed", LogTag);
        else
        {
            Unload(address, scene);
            AdvanceQueueAfter(address, handle.Type);
        }
        SceneRemoved?.Invoke(address);
        Gone?.Invoke(address);
    }

    private void Unload(string address, Scene scene)
    {
        var controller = scene.GetSceneController();
        foreach (var (child, _) in _popupChildren.Where(p => p.Value == controller).ToArray())
        {
            _popupChildren.Remove(child);
            CloseScene(child);
        }
        _popupChildren.Remove(address);
        HandleOverlayCameraStack(scene, remove: true);
        if (_sceneHandles.Remove(address, out var handle)) AssetManager.UnloadSceneAsync(handle.OperationHandle);
        Log.Print($"Scene ({address}) Unloaded.", LogTag);
    }

    /// <summary>For the reload of the whole application: unloads one screen after the other, without a word to their controllers.</summary>
    public virtual async Task UnloadAllScenesAsync()
    {
        _baseCameraData.Clear();
        foreach (var handle in SceneHandles) await AssetManager.UnloadSceneAsync(handle.OperationHandle);
        _sceneHandles.Clear();
    }

    // ---- what is open

    public bool HasSceneHandle(string address) => _sceneHandles.ContainsKey(address);
    public bool IsSceneOpen(string address) => HasSceneHandle(address);
    public bool IsPopupScene(string address) => _sceneHandles.TryGetValue(address, out var handle) && handle.Type == SceneType.Popup;
    public bool IsOverlayScene(string address) => _sceneHandles.TryGetValue(address, out var handle) && handle.Type == SceneType.Overlay;
    public bool DoesSceneExist(string path) => AssetManager.DoesAddressableExist(path);

    public string FindSceneAddress(Scene? scene) => Find(h => scene != null && h.OperationHandle.Scene == scene);
    public string FindSceneAddress(SceneController controller) => Find(h => h.Controller == controller);

    private string Find(Func<SceneHandle, bool> match)
    {
        foreach (var (address, handle) in _sceneHandles)
            if (match(handle)) return address;
        return "";
    }

    private IEnumerable<SceneHandle> Handles(SceneType type) => _sceneHandles.Values.Where(h => h.Type == type);

    /// <summary>Hands a message to every open screen whose controller is exactly of this type.</summary>
    public bool SendMessage<T>(SceneParameter message) where T : SceneController
    {
        var receivers = _sceneHandles.Values.Select(h => h.Controller).Where(c => c?.GetType() == typeof(T)).ToArray();
        foreach (var receiver in receivers) receiver!.HandleMessage(message);
        return receivers.Length > 0;
    }

    // ---- order and cameras

    /// <summary>Highest order in use for a kind. Popups (from 50) lie above overlays (from 5), these above the base screens (from 1).</summary>
    public int GetCurrentOrderIndex(SceneType type)
    {
        int order = type switch { SceneType.Base => 0, SceneType.Overlay => 4, _ => 49 };
        foreach (var handle in Handles(type)) order = Math.Max(order, handle.Controller?.Loader?.OrderIndex ?? 0);
        return order;
    }

    public void HandleOverlayCameraStack(Scene scene, bool remove = false)
    {
        foreach (var camera in scene.FindAll<Camera>())
        {
            if (camera == App.Instance?.BaseCamera) continue;
            if (remove) _baseCameraData.Remove(camera);
            else if (!_baseCameraData.Contains(camera)) _baseCameraData.Add(camera);
        }
        SortCameraStack();
    }

    /// <summary>Orders the cameras like their screens and switches off all that lie below an opaque one.</summary>
    public void SortCameraStack()
    {
        var sorted = _baseCameraData.OrderBy(c => c.SceneObject.Scene?.GetSceneLoader()?.OrderIndex ?? 0).ToArray();
        _baseCameraData.Clear();
        _baseCameraData.AddRange(sorted);
        bool hidden = false;
        foreach (var camera in sorted.Reverse())
        {
            camera.SceneObject.SetActive(!hidden);
            hidden |= _sceneHandles.GetValueOrDefault(FindSceneAddress(camera.SceneObject.Scene)) is { Controller: { } controller } handle
                && handle.Type switch
                {
                    SceneType.Overlay => !controller.CanSeeThroughInOverlayMode,
                    SceneType.Popup => !controller.CanSeeThroughInPopupMode,
                    _ => false,
                };
        }
    }

    // ---- blocks

    public virtual void BlockSceneForSeconds(string address, int seconds) =>
        _timedSceneBlocks[address] = App.Instance!.Data.ServerTime.AddSeconds(seconds);

    public bool IsSceneBlocked(string address) => SceneBlockedUntil(address) > 0;

    /// <summary>Seconds left of a block, rounded up.</summary>
    public int SceneBlockedUntil(string address) => _timedSceneBlocks.TryGetValue(address, out var until)
        ? Math.Max(0, (int)Math.Ceiling((until - App.Instance!.Data.ServerTime).TotalSeconds))
        : 0;

    /// <summary>From now on every queued request is refused, until the application reloads.</summary>
    public virtual void PreventSceneLoading() => _isSceneLoadingBlocked = true;
}

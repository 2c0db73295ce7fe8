using System.Globalization;
using Source.AssetManagement.Assets;

namespace Source.Core.SceneManagement;

/// <summary>The one owner of all screens: opens them by address, orders them, and closes them.</summary>
public partial class ScenesManager : Component
{
    public enum SceneType { Base, Popup, Overlay }

    internal const string LogTag = "overlay";

    /// <summary>Added to an overlay's address while a second copy of the same screen is loaded.</summary>
    public const string AddressExtend = "______";

    private readonly OrderedDictionary<string, SceneHandle> _sceneHandles = [];
    private readonly Dictionary<string, DateTime> _timedSceneBlocks = [];
    private readonly Dictionary<string, SceneController> _popupChildren = [];
    private bool _isSceneLoadingBlocked, _isSettingUp;

    /// <summary>The screen was set up, ordered, and its opener was told.</summary>
    public event Action<string>? SceneActivated;

    /// <summary>The screen is gone, could not be loaded, or was found not to be open.</summary>
    public event Action<string>? SceneRemoved;
    public event Action<Scene>? SceneCloseRequested;

    public SceneHelper Helper { get; } = new();

    /// <summary>For all that comes unasked.</summary>
    public Conductor Conductor { get; private set; } = null!;

    protected override void OnCreate()
    {
        Conductor = AddConductor();
        _baseCameraData = App.Instance.BaseCamera.Overlays;
        if (App.Instance.StartUpMode == StartUp.Mode.AwakeAfterStartup) HandleOverlayCameraStack(SceneObject.Scene!);
    }

    protected virtual Conductor AddConductor() => SceneObject.AddComponent<Conductor>();

    protected override void OnEnable()
    {
        Focus.Awaiting += IsAwaited;
        Focus.KeyLeft += OnKey;
        Focus.Changed += ShowWhereTheKeyboardIs;
    }

    protected override void OnDisable()
    {
        Focus.Awaiting -= IsAwaited;
        Focus.KeyLeft -= OnKey;
        Focus.Changed -= ShowWhereTheKeyboardIs;
    }

    // ---- opening

    /// <summary>A request to open a screen. Exactly one of the two answers comes, unless everything is closed meanwhile.</summary>
    /// <param name="Failed">By then nothing of the screen is left.</param>
    private sealed record Opening(SceneType Type, string Address, SceneParameter? Parameter, Action<Scene?>? Shown, Action<Exception> Failed)
    {
        public Dictionary<string, object?> Metadata => new() { ["Address"] = Address, ["Type"] = Type.ToString(), ["Params"] = Describe(Parameter) };
    }

    /// <summary>Loads and shows a screen now, outside any queue.</summary>
    public void ShowScene(SceneType type, string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null) =>
        Open(new Opening(type, address, sceneParameter, onCompletedCallback, _ => AdvanceQueueAfter(address, type)));

    private void Open(Opening opening)
    {
        var address = opening.Address;
        if (IsAlreadyOpen(address, opening.Shown)) return;
        Log.Print($"Start loading {opening.Type} Scene '{address}'", LogTag);
        if (AssetManager.LoadScene(address.Replace(AddressExtend, "")) is not { } load)
        {
            opening.Failed(new FileNotFoundException($"There is no scene '{address}'."));
            return;
        }
        var handle = new SceneHandle(opening.Type, load);
        // Before the others leave: who waits for that may ask for this very screen.
        _sceneHandles.Add(address, handle);
        // What a screen opens while it is set up comes with it and not in its place, whatever is tapped at that moment.
        if (handle.IsTappedFor && !_isSettingUp) WithdrawWhatWasTappedBefore();
        if (handle.IsTappedFor) StartRoutine(TellThatItComes(address, handle));
        load.Completed += _ => OnSceneLoaded(opening, load);
    }

    private bool IsAlreadyOpen(string address, Action<Scene?>? onCompleted)
    {
        if (!_sceneHandles.TryGetValue(address, out var open)) return false;
        Log.Warning("Scene already loaded: " + address, LogTag);
        onCompleted.InvokeEach(open.Scene, LogTag);
        return true;
    }

    private void OnSceneLoaded(Opening opening, SceneLoad load)
    {
        // It may have been taken away while it was on its way.
        if (FindAddress(h => h.OperationHandle == load) is "") return;
        if (load.Scene is not { } scene)
        {
            var reason = load.Exception ?? new InvalidOperationException("The scene came without content.");
            Log.Error($"Error loading Addressable scene '{opening.Address}' | Exception: {reason.Message}", LogTag);
            GiveUp(opening, reason);
            return;
        }
        var loader = scene.GetSceneLoader();
        // Nobody sees or touches a screen that is not set up.
        if (loader?.camera is { } camera) camera.Enabled = false;
        if (opening.Type == SceneType.Base && loader != null)
        {
            // A base screen shows itself when its turn comes.
            loader.AwakeOnLoaded = false;
            if (loader.ActiveSkinablesPreloaded) loader.DisableChildren();
        }
        if (loader == null || loader.ActiveSkinablesPreloaded) ActivateScene(opening, scene);
        else loader.ActiveSkinablesLoaded += () => ActivateScene(opening, scene);
        Log.Breadcrumb("Scene open", opening.Metadata);
    }

    private void ActivateScene(Opening opening, Scene scene)
    {
        Conductor.Reconsider();
        if (!scene.IsLoaded || FindSceneAddress(scene) == "") return;
        var controller = scene.GetSceneController();
        try
        {
            if (controller == null) throw new InvalidOperationException("The scene has no controller.");
            SetUp(controller, opening.Parameter);
        }
        catch (Exception e)
        {
            Log.Trace(e.GetType().Name, e.ToString(), LogTag);
            Log.Error($"Scene '{scene.Name}' initialization error: {e.Message}", LogTag);
            GiveUp(opening, e);
            return;
        }
        if (controller.IsClosing)
        {
            GiveUp(opening, new OperationCanceledException("The screen found nothing to show."));
            return;
        }
        Log.Breadcrumb("Scene showed", opening.Metadata);
        PutOnTop(opening, scene, controller);
        opening.Shown.InvokeEach(scene, LogTag);
        // A reloaded overlay may have got its own address back by now.
        if (FindSceneAddress(scene) is { Length: > 0 } address) SceneActivated.InvokeEach(address, LogTag);
    }

    private void SetUp(SceneController controller, SceneParameter? parameter)
    {
        _isSettingUp = true;
        try
        {
            controller.InitializeInternal(parameter);
        }
        finally
        {
            _isSettingUp = false;
        }
    }

    /// <summary>A screen that was never shown leaves at once and without an exit; what is open stays as it was.</summary>
    private void GiveUp(Opening opening, Exception reason)
    {
        Unload(opening.Address);
        opening.Failed(reason);
        SceneRemoved.InvokeEach(opening.Address, LogTag);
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
        if (!IsAlreadyOpen(address, onCompletedCallback) && !IsSceneBlocked(address) && LetIn(address))
            ShowScene(SceneType.Popup, address, sceneParameter, onCompletedCallback);
    }

    /// <summary>Opens a popup above its parent; it closes with it.</summary>
    public void ShowPopupChildScene(string address, SceneController parent, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (IsAlreadyOpen(address, onCompletedCallback) || IsSceneBlocked(address)) return;
        _popupChildren[address] = parent;
        Open(new Opening(SceneType.Popup, address, sceneParameter, onCompletedCallback, _ =>
        {
            _popupChildren.Remove(address);
            AdvanceQueueAfter(address, SceneType.Popup);
        }));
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
        WithdrawWhatWasTappedBefore(SceneType.Popup);
        foreach (var popup in CurrentPopupScenes) popup?.CloseScene();
    }

    // ---- what is open

    public List<SceneHandle> SceneHandles => [.. _sceneHandles.Values];
    public bool HasSceneHandle(string address) => _sceneHandles.ContainsKey(address);
    public bool IsSceneOpen(string address) => HasSceneHandle(address);
    public bool IsPopupScene(string address) => _sceneHandles.TryGetValue(address, out var handle) && handle.Type == SceneType.Popup;
    public bool IsOverlayScene(string address) => _sceneHandles.TryGetValue(address, out var handle) && handle.Type == SceneType.Overlay;
    public bool DoesSceneExist(string path) => AssetManager.DoesAddressableExist(path);

    public string FindSceneAddress(Scene? scene) => FindAddress(h => scene != null && h.OperationHandle.Scene == scene);
    public string FindSceneAddress(SceneController controller) => FindAddress(h => h.Controller == controller);

    private string FindAddress(Func<SceneHandle, bool> match)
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

    // ---- blocks

    public virtual void BlockSceneForSeconds(string address, int seconds) =>
        _timedSceneBlocks[address] = App.Instance.Data.ServerTime.AddSeconds(seconds);

    public bool IsSceneBlocked(string address) => SceneBlockedUntil(address) > 0;

    /// <summary>Seconds left of a block, rounded up.</summary>
    public int SceneBlockedUntil(string address) => _timedSceneBlocks.TryGetValue(address, out var until)
        ? Math.Max(0, (int)Math.Ceiling((until - App.Instance.Data.ServerTime).TotalSeconds))
        : 0;

    /// <summary>From now on every queued request is refused, until the application reloads.</summary>
    public virtual void PreventSceneLoading() => _isSceneLoadingBlocked = true;
}

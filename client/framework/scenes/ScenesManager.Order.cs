using Source.Components.Touch;
using Source.Core.Notifications;

namespace Source.Core.SceneManagement;

/// <content>Which screen lies above which, for the eye, the pointer and the keyboard.</content>
public partial class ScenesManager
{
    /// <summary>Screens lie side by side in the world, so that nothing of one shows in another's camera.</summary>
    public static readonly int DistanceBetweenScenes = 100;

    private const float RingDistance = 5;

    /// <summary>Seconds after which the player may do something else while a screen still loads.</summary>
    private const double LongestWait = 5;

    /// <summary>Most screens are there before anybody misses them.</summary>
    private const double SecondsUntilSign = 0.7;

    /// <summary>Seconds without a key after which the keyboard returns to the screen below.</summary>
    private const double KeysRest = 0.5;

    /// <summary>More than any list has.</summary>
    private const int AllPages = 1000;

    private List<Camera> _baseCameraData = [];
    private SceneObject? _ring;
    private Routine? _keyboardReturns;

    /// <summary>Highest order in use for a kind. Popups (from 50) lie above overlays (from 5), these above the base screens (from 1).</summary>
    public int GetCurrentOrderIndex(SceneType type)
    {
        int order = type switch { SceneType.Base => 0, SceneType.Overlay => 4, _ => 49 };
        foreach (var handle in Handles(type)) order = Math.Max(order, handle.Controller?.Loader?.OrderIndex ?? 0);
        return order;
    }

    private void PutOnTop(Opening opening, Scene scene, SceneController controller)
    {
        int order = _popupChildren.TryGetValue(opening.Address, out var parent)
            ? _popupChildren.Values.Count(p => p == parent) + (parent.Loader?.OrderIndex ?? 0)
            : GetCurrentOrderIndex(opening.Type) + 1;
        Log.Print($"Scene Loaded '{scene.Name}'. Current active Scenes: {order}", LogTag);
        if (controller.Loader is { } loader)
        {
            loader.OrderIndex = order;
            if (loader.camera != null) loader.camera.Enabled = true;
        }
        HandleOverlayCameraStack(scene);
        // Whoever types now means the new screen. A banner passes by without a word.
        if (controller is NotificationScene || Focus.Current is not { } place || place.Scene == scene) return;
        if (_sceneHandles.GetValueOrDefault(FindSceneAddress(place.Scene)) is { } below) below.KeyboardPlace = place;
        Focus.Current = null;
    }

    /// <summary>
    /// Who plays by keyboard goes on where he was before the screen came that has now gone, unless the next one has taken the keys.
    /// Whoever still hammers on the old screen's button presses nothing there.
    /// </summary>
    private void ReturnKeyboard() => _keyboardReturns = this.DelayActionWithId("return keyboard", () =>
    {
        if (FrontScreen is not { } front || _sceneHandles.GetValueOrDefault(FindSceneAddress(front)) is not { KeyboardPlace: { } place } handle) return;
        handle.KeyboardPlace = null;
        if (Focus.ByKeyboard && Focus.Current == null && place.IsAlive()) Focus.Current = place;
    }, KeysRest);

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
            hidden |= HandleOf(camera) is { Controller: { } controller } handle && handle.Type switch
            {
                SceneType.Overlay => !controller.CanSeeThroughInOverlayMode,
                SceneType.Popup => !controller.CanSeeThroughInPopupMode,
                _ => false,
            };
        }
    }

    private SceneHandle? HandleOf(Camera camera) => _sceneHandles.GetValueOrDefault(FindSceneAddress(camera.SceneObject.Scene));

    /// <summary>The screen that the player deals with: the front one, banners aside.</summary>
    public SceneController? FrontScreen => SeenScreens.MaxBy(screen => screen.Loader!.OrderIndex);

    /// <summary>The one that he deals with when those that are closing have gone.</summary>
    public SceneController? RemainingScreen => SeenScreens.Where(screen => !screen.IsClosing).MaxBy(screen => screen.Loader!.OrderIndex);

    private IEnumerable<SceneController> SeenScreens => _sceneHandles.Values.Select(handle => handle.Controller).OfType<SceneController>()
        .Where(screen => screen is not NotificationScene && screen.Loader is { OrderIndex: > 0 } && screen.Canvas is { SceneObject.ActiveInHierarchy: true });

    /// <summary>Whether a new screen has one to lie on.</summary>
    public bool HasScreen => FrontScreen != null;

    /// <summary>Keys that a screen looks for by itself are meant for it only while no other lies over it.</summary>
    public bool TakesKeys(SceneController screen) => FrontScreen is not { } front || front == screen;

    /// <summary>A screen that the player has asked for is on its way: he must press nothing else in the one that he still sees.</summary>
    private bool IsAwaited()
    {
        foreach (var (address, handle) in _sceneHandles)
            if (handle.Type != SceneType.Base && Time.UnscaledNow - handle.AskedAt < LongestWait && !IsActivated(address)
                && handle.OperationHandle.Address != Notification.Address && !Conductor.IsBringing(address)) return true;
        return false;
    }

    /// <summary>Its content may have to be fetched first. Who sees nothing happen taps again and again.</summary>
    private IEnumerator<Wait> TellThatItComes(string address, SceneHandle handle)
    {
        yield return Wait.Seconds(SecondsUntilSign);
        SceneObject? sign = null;
        while (_sceneHandles.GetValueOrDefault(address) == handle && !IsActivated(address))
        {
            if (!sign.IsAlive() && FrontScreen?.Canvas is { } canvas) sign = SceneFiles.Instantiate("common/waiting", canvas.SceneObject);
            yield return Wait.Frame;
        }
        if (sign.IsAlive()) sign.Destroy();
    }

    private void OnKey(KeyPress press)
    {
        if (_keyboardReturns is { IsRunning: true }) ReturnKeyboard();
        if (FrontScreen?.SceneObject.Scene is not { } front) return;
        // The lobby's list has keys of its own.
        if (FrontScreen is not IBaseScene) Scroll(front, press.Key);
        if (press.IsRepeat) return;
        var button = press.Key switch
        {
            Key.Escape => front.FindAll<CloseButton>(includeInactive: false).FirstOrDefault()?.SceneObject,
            // A popup with one button has one answer.
            Key.Return or Key.KeypadEnter when _sceneHandles.GetValueOrDefault(FindSceneAddress(front)) is { Type: SceneType.Popup }
                && Focus.FindPlaces([front]) is [var only] => only,
            _ => null,
        };
        if (button != null) Pointers.Click(button);
    }

    /// <summary>What is longer than its window, and has nothing in it that the keyboard could go to, is read with the arrows.</summary>
    private static void Scroll(Scene front, Key key)
    {
        var (pages, lines) = key switch
        {
            Key.Down => (0, 1), Key.Up => (0, -1), Key.PageDown => (1, -1), Key.PageUp => (-1, 1), Key.End => (AllPages, 0), Key.Home => (-AllPages, 0), _ => default,
        };
        if ((pages, lines) == default) return;
        var list = front.FindAll<ScrollView>(includeInactive: false)
            .Where(list => list is { IsActiveAndEnabled: true, Vertical: true } && list.VisiblePart(1) < 1 && Pointers.IsInFront(list.SceneObject))
            .MaxBy(list => list.Box.Size.X * list.Box.Size.Y);
        list?.GlideBy(new(0, pages * list.Box.Size.Y + lines * list.WheelStep));
    }

    /// <summary>Most buttons have a ring of their own. The chips, cards and stones of the features get this one while the keyboard is there.</summary>
    private void ShowWhereTheKeyboardIs()
    {
        if (_ring.IsAlive()) _ring.Destroy();
        _ring = null;
        if (!Focus.ByKeyboard || Focus.Current is not { } place || place.GetComponent<IFocusHandler>() is not (null or Slider)) return;
        _ring = SceneFiles.Instantiate("common/focus-ring", place);
        _ring.AddComponent<LayoutElement>().IgnoreLayout = true;
        _ring.Box.StretchToParent();
        (_ring.Box.OffsetMin, _ring.Box.OffsetMax) = (new(-RingDistance), new(RingDistance));
    }
}

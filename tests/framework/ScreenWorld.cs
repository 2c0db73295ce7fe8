/*
 * Builds the client that the screen tests play on and gives them short ways to act on it and to
 * look at it. The constructor puts small XML scenes in place of the real content, starts the
 * client and returns when it has started. Then the static helpers reach the client through
 * App.Instance, so they need a living ScreenWorld. Press and Tap feed input and run a frame, while
 * Expect runs frames until the open screens match and have settled. TestScreen is the controller
 * of the plain screens, and TestBase stands under them as lobby and play scene.
 */
using System.Numerics;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Core.Teasers;
using Source.Data;
using Tests.Core;

namespace Tests.Framework;

/// <summary>A whole client with plain screens: overlays a to d, popups p and q, and some that cannot open.</summary>
public sealed class ScreenWorld : IDisposable
{
    /// <summary>
    /// {0} takes the controller beside the loader, and {1} what lies in the image on the canvas.
    /// The names c and v are what "#c" and "#v" refer to, so they have to change together.
    /// </summary>
    private const string Base = """<scene><box name="root"><SceneLoader camera="#c" canvas="#v" />{0}<node name="c"><Camera /></node><box name="v"><Canvas camera="#c" /><image>{1}</image></box></box></scene>""";

    private static string Screen(string controller = "<TestScreen />", string inside = "") => Base.Replace("{0}", controller).Replace("{1}", inside);

    public static string Plain => Screen();

    /// <summary>
    /// With the id "exit" it runs when the screen closes, so such a screen takes a moment to leave.
    /// The fade comes with a CanvasGroup in the same element.
    /// </summary>
    private static string Animated(string id) => $"""<CanvasGroup /><TweenAnimation id="{id}" kind="fade" to="0" duration="0.2" />""";

    /// <summary>
    /// a and p can be closed by the player, since they carry a CloseButton; b, c, d and q close
    /// only on command. The "broken exit" has its tweens without the CanvasGroup that Animated
    /// adds.
    /// </summary>
    private static readonly Dictionary<string, string> Screens = new()
    {
        ["lobby/scenes/lobby"] = Screen("<TestBase />", "<box><BaseSceneTransition /></box>"),
        ["play/scenes/play"] = Screen("<TestBase />"),
        ["a"] = Screen(inside: Animated("exit") + """<image size="100"><CloseButton /></image>"""),
        ["b"] = Screen(inside: Animated("exit")),
        ["c"] = Screen(),
        ["d"] = Screen(),
        ["p"] = Screen(inside: Animated("exit") + """<image size="100"><CloseButton /></image>"""),
        ["q"] = Screen(),
        ["broken exit"] = Screen(inside: """<TweenAnimation id="exit" kind="fill" to="0" /><box><TweenAnimation id="exit" kind="fade" to="0" /></box>"""),
        ["throws"] = Screen("""<TestScreen throws="true" />"""),
        ["opens q"] = Screen("""<TestScreen opens="q" />"""),
        ["leaves"] = Screen("""<TestScreen leaves="true" />""", Animated("exit")),
        ["no controller"] = Screen(""),
        [ClientWorld.Lost] = Screen(),
    };

    public ScreenWorld(StartUp.Mode mode = StartUp.Mode.AwakeAfterStartup, params (string Address, string Xml)[] more)
    {
        // A copy, so that the extra screens of one test don't reach the next. An extra with a
        // known address replaces the plain one.
        var screens = new Dictionary<string, string>(Screens);
        foreach (var (address, xml) in more) screens[address] = xml;
        Client = new ClientWorld(screens) { Mode = mode };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
    }

    public ClientWorld Client { get; }

    public static ScenesManager Manager => App.Instance.Scenes;

    /// <summary>The addresses of all screens that are open and settled, from back to front.</summary>
    public static string Open => string.Join(' ', Manager.SceneHandles.Where(h => h.Type != ScenesManager.SceneType.Base)
        .OrderBy(h => h.Controller?.Loader?.OrderIndex).Select(h => Manager.FindSceneAddress(h.Controller!)));

    /// <summary>
    /// Single throws when the address is not open or is open twice, so call Expect first. Lobby and
    /// play scene are no TestScreen and would fail the cast.
    /// </summary>
    public static TestScreen Controller(string address) => (TestScreen)Manager.SceneHandles.Single(h => Manager.FindSceneAddress(h.Controller!) == address).Controller!;

    /// <summary>Waits until exactly these screens are open, and stay so.</summary>
    public static void Expect(string open)
    {
        // Counts calm frames in a row. Any frame with a closing, swapping or controllerless
        // screen, or with other screens open, sets it back to 0. With 20 frames of 0.05 the state
        // must hold for 1 second of play, enough to catch a screen that comes late.
        int calmFrames = 0;
        for (var patience = new Patience(10); calmFrames < 20 && patience.Wait();)
        {
            ClientWorld.RunFrame(0.05);
            bool isCalm = Manager.SceneHandles.TrueForAll(h => h.Controller is { IsClosing: false, SceneSwapInProgress: false });
            calmFrames = isCalm && Open == open ? calmFrames + 1 : 0;
        }
        // Reached also when the patience has run out, and then the message shows which screens
        // were open instead.
        Assert.Equal(open, Open);
    }

    /// <summary>
    /// The CloseButton of a and p lies here, so a tap closes them; on the other screens it hits
    /// nothing that closes.
    /// </summary>
    public static Vector2 Middle => new Vector2(Display.PixelWidth, Display.PixelHeight) / 2;

    public static void Press(Key key)
    {
        // Down and up both happen before the frame, so the client sees a whole keystroke in one
        // frame.
        Input.PressKey(key);
        Input.ReleaseKey(key);
        ClientWorld.RunFrame();
    }

    public static void Tap(Vector2 place)
    {
        Input.PressPointer(place);
        Input.ReleasePointer(place);
        ClientWorld.RunFrame();
    }

    public void Dispose() => Client.Dispose();
}

/// <summary>A screen that remembers what it was opened with.</summary>
public sealed class TestScreen : SceneController
{
    /// <summary>
    /// Set from the attributes of the same name in the XML scenes.
    /// </summary>
    public bool throws, leaves;
    public string? opens;

    /// <summary>All that were ever opened, as long as anything holds them.</summary>
    public static List<WeakReference> Known { get; } = [];

    public SceneParameter? Parameter { get; private set; }

    public override void Initialize(SceneParameter parameter)
    {
        Parameter = parameter;
        // Noted before anything can fail, so a screen that throws is watched too. The weak
        // reference doesn't keep it alive.
        Known.Add(new WeakReference(this));
        if (throws) throw new InvalidOperationException("This screen is broken.");
        if (leaves) CloseScene();
        if (opens != null) App.Instance.Scenes.ShowPopupScene(opens);
    }
}

/// <summary>Lobby or play scene without any content; it takes half a second to leave.</summary>
public sealed class TestBase : SceneController, ILobbyScene, IPlayScene
{
    public Scene? Scene => SceneObject.Scene;
    public bool IsActive { get; private set; }
    public BaseSceneTransition? Transition { get; private set; }
    public Game? Game { get; private set; }

    public override void Initialize(SceneParameter parameter) => Transition = SceneObject.GetComponentInChildren<BaseSceneTransition>(includeInactive: true);

    public void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        (IsActive, Transition) = (true, transition ?? Transition);
        // A transition that is handed over moves under this scene and replaces its own; without
        // one the scene keeps what Initialize found.
        transition?.SceneObject.SetParent(SceneObject, keepWorldPlace: false);
        Game = parameter?.GetValueOrDefault("game") as Game;
        Loader!.EnableChildren();
    }

    public void Deactivate(Action? onComplete = null, Game? game = null)
    {
        IsActive = false;
        // Without a callback no routine starts, and then the children stay enabled.
        if (onComplete != null) StartRoutine(Leave(onComplete));
    }

    private IEnumerator<Wait> Leave(Action onComplete)
    {
        yield return Wait.Seconds(0.5);
        // The children go off before the callback, so whoever waits for it finds the scene already
        // empty.
        Loader!.DisableChildren();
        onComplete();
    }

    public void RebuildGameList() { }
    public void ScrollToCategory(string category) { }
    public void ShowGameTeaser(BaseTeaserable teaserable) { }
}

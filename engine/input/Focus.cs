using System.Numerics;

namespace Engine;

/// <summary>Takes the keyboard while it has the focus, such as a text field.</summary>
public interface IFocusHandler
{
    void OnFocus();
    void OnBlur();

    /// <summary>True when the key was used; else Tab moves the focus on.</summary>
    bool OnKey(KeyPress key);
    void OnText(string text);

    /// <summary>False for what only listens to keys: no on-screen keyboard opens for it.</summary>
    bool TakesText => true;

    /// <summary>The mark where the next letter comes, if there is one.</summary>
    Box? Caret => null;
}

/// <summary>The one object that the keyboard speaks to.</summary>
public static class Focus
{
    /// <summary>In units of the interface. What is nearer stands beside the place that the keyboard leaves, not ahead of it.</summary>
    private const float LeastStep = 20;

    private static SceneObject? _current, _tabFrom;
    private static bool _tabbed, _tabBack;

    /// <summary>The focus moved, maybe to nothing.</summary>
    public static event Action? Changed;

    /// <summary>A key that whatever has the focus did not use.</summary>
    public static event Action<KeyPress>? KeyLeft;

    /// <summary>Asked for each key and letter. True while the player waits for what he has opened: they are meant for that, and nobody gets them.</summary>
    public static event Func<bool>? Awaiting;

    public static SceneObject? Current
    {
        get => _current is { ActiveInHierarchy: true } ? _current : null;
        set
        {
            if (_current == value) return;
            var before = Handler(_current);
            _current = value;
            before?.OnBlur();
            // The blurred one may have sent the focus elsewhere.
            if (_current != value) return;
            Handler(value)?.OnFocus();
            Changed?.Invoke();
        }
    }

    /// <summary>Where the keyboard goes on from: also from a piece that was taken away, but not from a view that has gone as a whole.</summary>
    private static SceneObject? Last => _current is { IsDestroyed: false, Parent: null or { ActiveInHierarchy: true } } ? _current : null;

    /// <summary>The keyboard moved the focus here, not a press: only then does a button need a mark.</summary>
    public static bool ByKeyboard { get; private set; }

    internal static bool WantsText => Handler(Current) is { TakesText: true };

    /// <summary>Where the player writes, in pixels of the window; nothing while nobody takes text.</summary>
    internal static Rect? WritingPlace
    {
        get
        {
            if (Handler(Current) is not { TakesText: true } writer) return null;
            var box = writer.Caret ?? Current!.Box;
            Span<Vector2> corners = stackalloc Vector2[4];
            box.GetWorldCorners(corners);
            var (from, to) = (Pointers.ToPixel(corners[0], box), Pointers.ToPixel(corners[2], box));
            return new Rect(from, to - from);
        }
    }

    /// <summary>Takes the focus from an object, if it has it.</summary>
    public static void Leave(SceneObject thing)
    {
        if (_current == thing) Current = null;
    }

    /// <summary>The way out of what uses Tab itself: a screen may close by it, else the next place gets the focus.</summary>
    internal static void Escape(SceneObject from)
    {
        if (Current != from) return;
        (_tabbed, _tabFrom, _tabBack) = (true, from, false);
        KeyLeft?.Invoke(new KeyPress(Key.Escape, false, false, false, false));
    }

    private static IFocusHandler? Handler(SceneObject? thing) => thing.IsAlive() ? thing.GetComponent<IFocusHandler>() : null;

    /// <summary>A press gives the focus to the field that was hit, else it takes it away.</summary>
    internal static void TakePress(SceneObject? target)
    {
        while (target != null && target.GetComponent<IFocusHandler>() == null) target = target.Parent;
        ByKeyboard = false;
        Current = target;
    }

    internal static void TakeText(string text)
    {
        if (Awaiting?.Invoke() != true) Handler(Current)?.OnText(text);
    }

    internal static void TakeKey(KeyPress key)
    {
        if (Awaiting?.Invoke() == true) return;
        if (Handler(Current)?.OnKey(key) == true) return;
        if (key.Key == Key.Tab) (_tabbed, _tabFrom, _tabBack) = (true, Current, key.Shift);
        else if (key is { Key: Key.Return or Key.KeypadEnter or Key.Space, IsRepeat: false } && Current is { } focused && Pointers.IsInFront(focused))
            Pointers.Click(focused);
        else if (!FollowArrow(key.Key)) KeyLeft?.Invoke(key);
    }

    /// <summary>Tab moves the focus one frame later, so that a screen with an order of its own comes first.</summary>
    internal static void FollowTab()
    {
        if (_current is { IsDestroyed: true }) Current = null;
        if (!_tabbed) return;
        var from = _tabFrom;
        (_tabbed, _tabFrom) = (false, null);
        if (from != Current) return;
        var places = FindPlaces(Scene.Loaded);
        if (places.Count == 0) return;
        int at = from == null ? -1 : places.IndexOf(from);
        if (at < 0 && ByKeyboard && Last is { } gone)
        {
            var place = ScriptedInput.PlaceOf(gone.Box);
            GoTo(places.MinBy(other => Vector2.DistanceSquared(ScriptedInput.PlaceOf(other.Box), place))!);
        }
        else GoTo(places[at < 0 ? _tabBack ? places.Count - 1 : 0 : (at + (_tabBack ? places.Count - 1 : 1)) % places.Count]);
    }

    private static void GoTo(SceneObject place)
    {
        ByKeyboard = true;
        Current = place;
        ListAround(place)?.Show(place.Box);
    }

    private static ScrollView? ListAround(SceneObject place) => place.Parent?.GetComponentInParent<ScrollView>();

    /// <summary>From where Tab has led, arrows go on: to the nearest place in their direction, and out of a list only at its end.</summary>
    private static bool FollowArrow(Key arrow)
    {
        var direction = arrow switch { Key.Left => -Vector2.UnitX, Key.Right => Vector2.UnitX, Key.Up => Vector2.UnitY, Key.Down => -Vector2.UnitY, _ => default };
        if (direction == default || !ByKeyboard || Last is not { } from) return false;
        var (list, start) = (ListAround(from), ScriptedInput.PlaceOf(from.Box));
        var next = FindPlaces(Scene.Loaded).Where(place => place != from)
            .Select(place => (Place: place, Way: (ScriptedInput.PlaceOf(place.Box) - start) / Display.Scale))
            .Select(other => (other.Place, other.Way, Ahead: Vector2.Dot(other.Way, direction)))
            .Where(other => other.Ahead > LeastStep && other.Ahead * 2 > other.Way.Length())
            .OrderBy(other => list == null || ListAround(other.Place) == list ? 0 : 1)
            // What lies aside counts as further away.
            .ThenBy(other => other.Way.LengthSquared() * 2 - other.Ahead * other.Ahead).FirstOrDefault().Place;
        if (next != null) GoTo(next);
        return next != null;
    }

    /// <summary>
    /// Where Tab leads, in this order: to everything that a click could reach. What fills the window, such as the ground beside a popup,
    /// counts only where there is nothing else, and a card that has a button does what its button does.
    /// </summary>
    public static List<SceneObject> FindPlaces(IEnumerable<Scene> scenes)
    {
        var found = scenes.SelectMany(scene => scene.FindAll<Component>(includeInactive: false))
            .Where(static c => c.IsActiveAndEnabled && (c is IClickHandler button ? button.IsForKeyboard : c is IFocusHandler))
            .Select(static c => c.SceneObject).Distinct().Where(Pointers.IsInFront).ToList();
        var places = found.FindAll(place => Handler(place) != null
            || !Fills(place.Box) && !found.Exists(inner => inner != place && Handler(inner) != null && Pointers.IsWithin(inner, place)));
        return places.Count > 0 ? places : found;
    }

    private static bool Fills(Box box)
    {
        var (min, max) = Sight.Around(box);
        var most = Display.Size * 0.9f;
        return max.X - min.X > most.X && max.Y - min.Y > most.Y;
    }

    internal static void Reset() => (_current, _tabFrom, _tabbed, ByKeyboard) = (null, null, false, false);
}

/// <summary>The system's clipboard; without a window a text of our own.</summary>
public static class Clipboard
{
    private static string _text = "";

    internal static Func<string>? Read;
    internal static Action<string>? Write;

    public static string Text
    {
        get => Read?.Invoke() ?? _text;
        set
        {
            _text = value;
            Write?.Invoke(value);
        }
    }
}

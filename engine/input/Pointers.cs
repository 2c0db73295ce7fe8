using System.Numerics;

namespace Engine;

/// <summary>Turns raw pointer movements into presses, clicks and drags of scene objects. Only the primary button counts.</summary>
public static class Pointers
{
    private const double ClickSeriesSeconds = 0.4;

    private static readonly List<PointerEvent> Fingers = [];
    private static readonly List<Graphic> Hits = [];
    private static PointerEvent _mouse = new(0);

    /// <summary>Of the last press. A finger that taps again is a new pointer.</summary>
    private static Canvas? _pressedScreen;

    /// <summary>How far a press moves, in interface units, before it is a drag.</summary>
    public static float DragThreshold { get; set; } = 8;

    /// <summary>The fingers on the screen, and, no longer down, those that left it in this frame.</summary>
    public static IReadOnlyList<PointerEvent> Touches => Fingers;

    /// <summary>In pixels of the window, origin at the lower left.</summary>
    public static Vector2 MousePosition => _mouse.Position;

    /// <summary>When the player last pressed or let go, on the clock of <see cref="Time.UnscaledNow"/>.</summary>
    public static double LastUse { get; private set; } = double.NegativeInfinity;

    /// <summary>The front object at a pixel of the window (origin at the lower left) that takes input.</summary>
    public static SceneObject? ObjectAt(Vector2 pixel)
    {
        Hits.Clear();
        Display.HitTest(pixel, Hits);
        var front = Hits.Count > 0 ? Hits[0].SceneObject : null;
        Hits.Clear();
        return front;
    }

    /// <summary>Whether a click on the middle of an object would reach it. What was scrolled out of sight is as near as its list.</summary>
    public static bool IsInFront(SceneObject thing)
    {
        if (thing.Transform is not Box box) return false;
        var center = box.ToWorld(box.Rect.Center);
        if (thing.Parent?.GetComponentInParent<ScrollView>() is { } list && !list.Box.Rect.Contains(list.Box.ToLocal(center))) return IsInFront(list.SceneObject);
        var pixel = ToPixel(center, box);
        return new Rect(Vector2.Zero, new Vector2(Display.PixelWidth, Display.PixelHeight)).Contains(pixel)
            // What takes no hits itself lies on what does.
            && ObjectAt(pixel) is { } front && (IsWithin(front, thing) || IsWithin(thing, front));
    }

    /// <summary>Clicks an object for the keyboard: it reacts as if it had been tapped.</summary>
    public static void Click(SceneObject thing)
    {
        LastUse = Time.UnscaledNow;
        SceneObject? taker = thing;
        // What lets the pointer through belongs to what lies behind it, like the button that is drawn on a card.
        for (var at = thing; at != null; at = at.Parent)
            if (at.GetComponent<CanvasGroup>() is { Enabled: true, BlocksInput: false }) taker = Find<IClickHandler>(at.Parent);
        if (taker != null && IsInteractable(taker)) Send<IClickHandler>(taker, new PointerEvent(-1), static (handler, p) => handler.OnPointerClick(p));
    }

    /// <summary>The world's point at a pixel, on the canvas that shows the box.</summary>
    internal static Vector2 ToWorld(Vector2 pixel, Box box) => Display.ScreenToWorld(pixel, CenterOf(box));

    internal static Vector2 ToPixel(Vector2 world, Box box) => Display.WorldToScreen(world, CenterOf(box));

    private static Canvas? ScreenOf(SceneObject? thing) => thing?.GetComponentInParent<Canvas>(includeInactive: true)?.Root;

    private static Vector2 CenterOf(Box box) => box.SceneObject.GetComponentInParent<Canvas>(includeInactive: true)?.Center ?? Vector2.Zero;

    internal static void Move(int id, Vector2 position)
    {
        var pointer = Get(id);
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        Hover(pointer, ObjectAt(position));
        if (pointer.IsDown) Drag(pointer);
    }

    internal static void Press(int id, Vector2 position, bool isSecond)
    {
        var pointer = Get(id);
        if (pointer.IsDown) return;
        LastUse = Time.UnscaledNow;
        Move(id, position);
        var screen = ScreenOf(pointer.Target);
        // Who clicks twice means what he saw, not the screen that came in between.
        if (isSecond && screen != _pressedScreen)
        {
            if (id != 0) Hover(pointer, null);
            return;
        }
        _pressedScreen = screen;
        bool again = Time.SinceStart - pointer.PressedAt < ClickSeriesSeconds && !IsFar(pointer);
        pointer.ClickCount = again ? pointer.ClickCount + 1 : 1;
        (pointer.PressedAt, pointer.PressPosition, pointer.IsDown, pointer.Dragging) = (Time.SinceStart, position, true, false);
        var target = pointer.Target;
        Focus.TakePress(target);
        bool reacts = IsInteractable(target);
        pointer.Hit = target;
        pointer.ClickTarget = reacts ? Find<IClickHandler>(target) : null;
        pointer.Pressed = reacts ? Find<IPressHandler>(target) : null;
        pointer.Dragged = Find<IDragHandler>(target);
        Send<IPressHandler>(pointer.Pressed, pointer, static (handler, p) => handler.OnPointerDown(p));
        pointer.Pressed ??= pointer.ClickTarget;
        // Any of them may follow, once it is clear where the pointer goes.
        for (var at = pointer.Dragged; at != null; at = Find<IDragHandler>(at.Parent))
            Send<IDragHandler>(at, pointer, static (handler, p) => handler.OnInitializePotentialDrag(p));
    }

    internal static void Release(int id, Vector2 position)
    {
        var pointer = Get(id);
        if (!pointer.IsDown) return;
        LastUse = Time.UnscaledNow;
        // Also without a movement: a popup may have come under the pointer meanwhile.
        Move(id, position);
        pointer.IsDown = false;
        LetGo(pointer);
        if (!pointer.Dragging && pointer.ClickTarget != null && (Find<IClickHandler>(pointer.Target) == pointer.ClickTarget || HasSlippedAway(pointer)))
            Send<IClickHandler>(pointer.ClickTarget, pointer, static (handler, p) => handler.OnPointerClick(p));
        if (pointer.Dragging) Send<IDragHandler>(pointer.Dragged, pointer, static (handler, p) => handler.OnEndDrag(p));
        (pointer.Dragging, pointer.Hit, pointer.ClickTarget, pointer.Dragged) = (false, null, null, null);
        if (id == 0) return;
        // A finger that left the screen is over nothing.
        Hover(pointer, null);
    }

    internal static void Wheel(Vector2 position, Vector2 steps)
    {
        Move(0, position);
        _mouse.Scroll = steps;
        var taker = Find<IScrollHandler>(_mouse.Target, steps, static (handler, way) => handler.Follows(way));
        Send<IScrollHandler>(taker, _mouse, static (handler, p) => handler.OnScroll(p));
        _mouse.Scroll = default;
    }

    /// <summary>The window lost the pointers: presses and drags end, nothing is clicked.</summary>
    internal static void CancelAll()
    {
        Cancel(_mouse);
        foreach (var finger in Fingers) Cancel(finger);
    }

    private static void Cancel(PointerEvent pointer)
    {
        pointer.ClickTarget = null;
        Release(pointer.Id, pointer.Position);
        Hover(pointer, null);
    }

    /// <summary>Fingers that were lifted, and screens that closed under a resting mouse.</summary>
    internal static void ForgetWhatIsGone()
    {
        Fingers.RemoveAll(static finger => !finger.IsDown);
        if (!_pressedScreen.IsAlive()) _pressedScreen = null;
        if (_mouse.Target is { IsDestroyed: true }) Hover(_mouse, ObjectAt(_mouse.Position));
    }

    private static PointerEvent Get(int id)
    {
        if (id == 0) return _mouse;
        foreach (var finger in Fingers)
            if (finger.Id == id) return finger;
        var added = new PointerEvent(id);
        Fingers.Add(added);
        return added;
    }

    internal static bool IsDown(int finger) => Fingers.Exists(other => other.Id == finger && other.IsDown);

    private static bool IsFar(PointerEvent pointer)
    {
        float threshold = DragThreshold * Display.Scale;
        return Vector2.DistanceSquared(pointer.Position, pointer.PressPosition) >= threshold * threshold;
    }

    /// <summary>Not the pointer has left what it pressed: that moved on by itself, as in a window that is still coming forward. The player has tapped on it.</summary>
    private static bool HasSlippedAway(PointerEvent pointer) => !IsFar(pointer)
        && pointer.Hit is { IsDestroyed: false, ActiveInHierarchy: true, Transform: Box box } hit && pointer.TryGetPlaceIn(box, out var place) && !box.Rect.Contains(place)
        && (pointer.Target == null || ScreenOf(pointer.Target) == ScreenOf(hit));

    private static void Drag(PointerEvent pointer)
    {
        if (pointer.Dragged == null) return;
        if (!pointer.Dragging)
        {
            if (!IsFar(pointer)) return;
            pointer.Dragging = true;
            pointer.Dragged = Find<IDragHandler>(pointer.Dragged, pointer.Position - pointer.PressPosition, static (handler, way) => handler.Follows(way));
            Send<IDragHandler>(pointer.Dragged, pointer, static (handler, p) => handler.OnBeginDrag(p));
            // The list behind took over: the button in front hears that its press ended as a drag.
            if (pointer.Pressed != pointer.Dragged) LetGo(pointer);
        }
        Send<IDragHandler>(pointer.Dragged, pointer, static (handler, p) => handler.OnDrag(p));
    }

    /// <summary>What was pressed hears that its press has ended as a drag.</summary>
    internal static void CancelClick(PointerEvent pointer)
    {
        pointer.ClickTarget = null;
        bool isDragging = pointer.Dragging;
        pointer.Dragging = true;
        LetGo(pointer);
        pointer.Dragging = isDragging;
    }

    private static void LetGo(PointerEvent pointer)
    {
        var pressed = pointer.Pressed;
        pointer.Pressed = null;
        Send<IPressHandler>(pressed, pointer, static (handler, p) => handler.OnPointerUp(p));
    }

    private static void Hover(PointerEvent pointer, SceneObject? target)
    {
        pointer.Target = target;
        var under = pointer.Under;
        for (int i = 0; i < under.Count; i++)
        {
            if (IsWithin(target, under[i])) continue;
            var left = under[i];
            under.RemoveAt(i--);
            Send<IHoverHandler>(left, pointer, static (handler, p) => handler.OnPointerExit(p));
        }
        for (var entered = target; entered != null; entered = entered.Parent)
        {
            if (under.Contains(entered)) continue;
            under.Add(entered);
            Send<IHoverHandler>(entered, pointer, static (handler, p) => handler.OnPointerEnter(p));
        }
    }

    internal static bool IsWithin(SceneObject? thing, SceneObject above)
    {
        for (; thing != null; thing = thing.Parent)
            if (thing == above) return true;
        return false;
    }

    private static bool IsInteractable(SceneObject? thing)
    {
        for (; thing != null; thing = thing.Parent)
            if (thing.GetComponent<CanvasGroup>() is { Enabled: true, Interactable: false }) return false;
        return true;
    }

    /// <summary>The nearest object, from the hit one upwards, with an enabled component that handles the event.</summary>
    private static SceneObject? Find<T>(SceneObject? from) where T : class
    {
        for (; from != null; from = from.Parent)
        {
            var components = from.Components;
            for (int i = 0; i < components.Count; i++)
                if (components[i] is T && components[i].IsActiveAndEnabled) return from;
        }
        return null;
    }

    /// <summary>The nearest one that wants to follow a movement, or else the nearest of all.</summary>
    private static SceneObject? Find<T>(SceneObject? from, Vector2 way, Func<T, Vector2, bool> follows) where T : class
    {
        var nearest = Find<T>(from);
        for (var at = nearest; at != null; at = Find<T>(at.Parent))
            foreach (var component in at.ComponentList)
                if (component is T handler && component.IsActiveAndEnabled && follows(handler, way)) return at;
        return nearest;
    }

    private static void Send<T>(SceneObject? to, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        if (!to.IsAlive()) return;
        var components = to.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not T handler || !components[i].IsActiveAndEnabled) continue;
            try
            {
                call(handler, pointer);
            }
            catch (Exception e)
            {
                LogConsole.Error(e, components[i]);
            }
        }
    }

    internal static void Reset()
    {
        Fingers.Clear();
        (_mouse, _pressedScreen, LastUse) = (new PointerEvent(0), null, double.NegativeInfinity);
    }
}

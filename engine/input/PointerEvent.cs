using System.Numerics;

namespace Engine;

/// <summary>What a pointer (the mouse or a finger) is doing. One object for each pointer, changed in place: copy what you keep.</summary>
public sealed class PointerEvent
{
    internal PointerEvent(int id) => Id = id;

    /// <summary>0 is the mouse; fingers count from 1.</summary>
    public int Id { get; }

    /// <summary>A key has pressed what it would have tapped on.</summary>
    public bool IsFromKeyboard => Id < 0;

    /// <summary>Pixels of the window, origin at the lower left.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 PressPosition { get; internal set; }

    /// <summary>Way since the pointer's last event.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Wheel steps: up and right are positive.</summary>
    public Vector2 Scroll { get; internal set; }
    public bool IsDown { get; internal set; }

    /// <summary>The press became a drag that something follows, such as a scrolling list.</summary>
    public bool Dragging { get; internal set; }

    /// <summary>1 for a single press, 2 for the second of two quick ones at the same place, and so on.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>The front object under the pointer now, if any.</summary>
    public SceneObject? Target { get; internal set; }

    /// <summary>The object that took the press and has not yet been let go.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The front object under the press, and those that it was meant for.</summary>
    internal SceneObject? Hit, ClickTarget, Dragged;
    internal double PressedAt = double.NegativeInfinity;

    /// <summary>The hit object and all above it that were told that the pointer came.</summary>
    internal readonly List<SceneObject> Under = [];

    /// <summary>The press meant something else: no click follows it, and it is no hold.</summary>
    public void CancelClick() => Pointers.CancelClick(this);

    /// <summary>The pointer's place in a box's own space; false when the box is too flat to tell.</summary>
    public bool TryGetPlaceIn(Box box, out Vector2 place) => TryMap(Position, box, out place);

    public bool TryGetPressPlaceIn(Box box, out Vector2 place) => TryMap(PressPosition, box, out place);

    private static bool TryMap(Vector2 pixel, Box box, out Vector2 place)
    {
        var world = Pointers.ToWorld(pixel, box);
        bool exists = Matrix3x2.Invert(box.WorldMatrix, out var back);
        place = exists ? Vector2.Transform(world, back) : default;
        return exists;
    }
}

/// <summary>Reacts to a press and its end. The end comes early, with <see cref="PointerEvent.Dragging"/> set, when a list behind takes the drag.</summary>
public interface IPressHandler
{
    void OnPointerDown(PointerEvent pointer);
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Reacts to a press that ended over the same object without a drag.</summary>
public interface IClickHandler
{
    void OnPointerClick(PointerEvent pointer);

    /// <summary>False for what only listens, or reacts to nothing now: the keyboard passes it by.</summary>
    bool IsForKeyboard => true;
}

/// <summary>Hears when the pointer comes onto the object or its children, and when it leaves them.</summary>
public interface IHoverHandler
{
    void OnPointerEnter(PointerEvent pointer) { }
    void OnPointerExit(PointerEvent pointer) { }
}

/// <summary>Follows drags that begin on the object or its children.</summary>
public interface IDragHandler
{
    /// <summary>Whether it follows a drag in this direction. If not, the next handler above is asked; if none wants it, the nearest gets it.</summary>
    bool Follows(Vector2 way) => true;

    /// <summary>A press that may become a drag.</summary>
    void OnInitializePotentialDrag(PointerEvent pointer) { }
    void OnBeginDrag(PointerEvent pointer);
    void OnDrag(PointerEvent pointer);
    void OnEndDrag(PointerEvent pointer);
}

/// <summary>Takes the wheel while the pointer is over the object or its children.</summary>
public interface IScrollHandler
{
    /// <summary>Whether it moves along these steps of the wheel. If not, the next handler above is asked, as with drags.</summary>
    bool Follows(Vector2 way) => true;

    void OnScroll(PointerEvent pointer);
}

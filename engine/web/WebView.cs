/*
 * Draws the page's latest picture into a box and passes pointer, wheel and keyboard input on to
 * the page. Presses and releases go out at once, while moves are collected and sent once a frame.
 * Pointer 0 is treated as the mouse, higher numbers as fingers. The view remembers which pointers
 * and keys are active, so that it can release them for the page when focus is lost or the view is
 * disabled.
 */
using System.Numerics;

namespace Engine;

/// <summary>Shows a web page in its box and brings the player's pointer and keyboard to it.</summary>
public sealed class WebView : Graphic, IPressHandler, IHoverHandler, IDragHandler, IScrollHandler, IFocusHandler
{
    /// <summary>
    /// Pointers over the view, and those pressed here that have since moved off it.
    /// </summary>
    private readonly List<PointerEvent> _pointers = [];
    /// <summary>
    /// The place last noted for each pointer, in page pixels; a move is sent only when it differs.
    /// </summary>
    private readonly Dictionary<int, Vector2> _places = [];
    /// <summary>
    /// Keys the page was told are down and not yet told are up. Each stands here once, however
    /// often it repeats.
    /// </summary>
    private readonly List<Key> _held = [];

    /// <summary>Whoever opens the page also closes it.</summary>
    public WebPage? Page
    {
        get;
        set
        {
            // Detached first, so that a page no longer shown cannot take the focus from this view,
            // and setting the same page twice leaves one subscription.
            field?.EscapeLeft -= Leave;
            field = value;
            field?.EscapeLeft += Leave;
        }
    }

    protected override void OnFrame()
    {
        if (Page is not { Visible: true } page) return;
        FollowPointers(page);
        // OnKey tells only of presses, so releases are found by asking the keyboard.
        if (_held.Count > 0) ReleaseKeys(static key => !Keyboard.IsDown(key));
    }

    protected internal override void Draw(Painter painter)
    {
        if (Page?.Picture is { IsDestroyed: false } picture) painter.DrawTexture(picture, Box.Rect, Color, Material);
    }

    // ---- pointer

    public void OnPointerEnter(PointerEvent pointer)
    {
        if (!_pointers.Contains(pointer)) _pointers.Add(pointer);
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        // A pressed pointer is still followed outside the box, so that a drag can go on beyond the
        // edge. OnPointerUp forgets it.
        if (pointer.IsDown) return;
        Forget(pointer);
        // Nothing on the page stays lit.
        if (pointer.Id == 0) Page?.MoveMouse(-Vector2.One, false);
    }

    private void Forget(PointerEvent pointer)
    {
        _pointers.Remove(pointer);
        _places.Remove(pointer.Id);
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        OnPointerEnter(pointer);
        var place = _places[pointer.Id] = PlaceOf(pointer);
        if (pointer.Id > 0) Page?.PressFinger(pointer.Id, place);
        else
        {
            // Moves go out once a frame, so the page may still have the mouse at an older place.
            Page?.MoveMouse(place, false);
            Page?.PressMouse(place, pointer.ClickCount);
        }
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.Id > 0) Page?.LiftFinger(pointer.Id);
        else Page?.ReleaseMouse(PlaceOf(pointer), pointer.ClickCount);
        // A lifted finger is gone, but a mouse still over the view goes on hovering.
        if (pointer.Id > 0 || !pointer.Under.Contains(SceneObject)) Forget(pointer);
    }

    // Taking part in drags keeps lists behind the page from taking them.
    public void OnBeginDrag(PointerEvent pointer) { }
    public void OnDrag(PointerEvent pointer) { }
    public void OnEndDrag(PointerEvent pointer) { }

    public void OnScroll(PointerEvent pointer) => Page?.TurnWheel(PlaceOf(pointer), pointer.Scroll);

    /// <summary>Once a frame, however often the mouse reports.</summary>
    private void FollowPointers(WebPage page)
    {
        foreach (var pointer in _pointers)
        {
            var place = PlaceOf(pointer);
            if (_places.TryGetValue(pointer.Id, out var before) && before == place) continue;
            _places[pointer.Id] = place;
            if (pointer.Id == 0) page.MoveMouse(place, pointer.IsDown);
            else if (pointer.IsDown) page.MoveFinger(pointer.Id, place);
        }
    }

    /// <summary>
    /// The box counts upwards, the page downwards. In a box of 400 by 300 at (0, 0) with a page of
    /// 800 by 600, (100, 75) is the part (0.25, 0.25) and becomes (200, 450). Nothing is clamped:
    /// outside the box, results lie below 0 or beyond the page's size.
    /// </summary>
    private Vector2 PlaceOf(PointerEvent pointer)
    {
        if (!pointer.TryGetPlaceIn(Box, out var place) || Page == null) return default;
        var rect = Box.Rect;
        var part = (place - rect.Min) / rect.Size;
        return new Vector2(part.X, 1 - part.Y) * Page.Size;
    }

    // ---- keyboard

    /// <summary>Whether the page has fields to write in; only then an on-screen keyboard opens.</summary>
    public bool TakesText { get; set; } = true;

    public void OnFocus() { }
    public void OnBlur() => ReleaseKeys(static _ => true);

    /// <summary>
    /// Takes each key, Escape too. An Escape the page has no use for comes back through EscapeLeft
    /// and ends in Leave.
    /// </summary>
    public bool OnKey(KeyPress key)
    {
        if (!_held.Contains(key.Key)) _held.Add(key.Key);
        Page?.PressKey(key);
        return true;
    }

    public void OnText(string text) => Page?.Type(text);

    private void Leave() => Focus.Escape(SceneObject);

    private void ReleaseKeys(Predicate<Key> which)
    {
        foreach (var key in _held.FindAll(which)) Page?.ReleaseKey(key);
        _held.RemoveAll(which);
    }

    protected override void OnDisable()
    {
        Focus.Leave(SceneObject);
        // The lists are cleared below, so this is the last chance to release these pointers. The
        // mouse goes up at (-1, -1), outside the page, so that nothing there is clicked.
        foreach (var pointer in _pointers.Where(p => p.IsDown))
            if (pointer.Id > 0) Page?.LiftFinger(pointer.Id);
            else Page?.ReleaseMouse(-Vector2.One, 1);
        _pointers.Clear();
        _places.Clear();
        base.OnDisable();
    }
}

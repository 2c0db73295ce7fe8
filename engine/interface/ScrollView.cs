using System.Numerics;

namespace Engine;

/// <summary>What happens at the ends of a list: nothing, it gives way and springs back, or it stops dead.</summary>
public enum ScrollEnds { Open, Elastic, Hard }

/// <summary>Content that is larger than its window and moves by drag, fling and wheel.</summary>
public class ScrollView : Component, IDragHandler, IScrollHandler
{
    /// <summary>Part of the wheel's way that is left after a second.</summary>
    private const float WheelRest = 1e-8f;

    /// <summary>What is brought into sight keeps so far from the edges: most buttons lie on a card that is larger.</summary>
    private const float AroundPart = 30;

    /// <summary>From this speed on, in units a second, a press only stops the list.</summary>
    private const float CaughtSpeed = 150;

    private Rect _view, _content, _seenView, _seenContent;
    private Vector2 _contentAtPress, _pointerAtPress, _positionBefore, _velocity, _wheel;

    /// <summary>What moves.</summary>
    public Box? Content;

    /// <summary>What shows a part of the content; the view's own box when there is none.</summary>
    public Box? Viewport;
    public bool Horizontal = true, Vertical = true;
    public ScrollEnds Ends = ScrollEnds.Elastic;

    /// <summary>Seconds that the way back from beyond an end takes.</summary>
    public float Elasticity = 0.1f;
    public bool Inertia = true;

    /// <summary>Part of a fling's speed that is left after a second.</summary>
    public float Deceleration = 0.135f;

    /// <summary>Units for each step of the wheel.</summary>
    public float WheelStep = 90;

    /// <summary>The content moved or changed its size; tells the normalised position.</summary>
    public Listeners<Vector2> ValueChanged = new();

    /// <summary>Units a second.</summary>
    public Vector2 Velocity { get => _velocity; set => _velocity = value; }
    public bool IsDragging { get; private set; }

    /// <summary>Where the window stands on the content: 0 at the left and bottom end, 1 at the right and top end.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            Measure();
            return new Vector2(Normalized(0), Normalized(1));
        }
        set
        {
            if (Content == null) return;
            Measure();
            var hidden = _content.Size - _view.Size;
            var way = _view.Min - value * hidden - _content.Min;
            for (int axis = 0; axis < 2; axis++)
                if (Math.Abs(way[axis]) > 0.01f) _velocity[axis] = _wheel[axis] = 0;
                else way[axis] = 0;
            MoveContent(Content.AnchoredPosition + way);
        }
    }

    /// <summary>How much of the content shows along an axis: 1 when it all fits.</summary>
    public float VisiblePart(int axis)
    {
        Measure();
        return _content.Size[axis] <= 0 ? 1 : Math.Min(1, _view.Size[axis] / _content.Size[axis]);
    }

    public void StopMovement() => _velocity = _wheel = Vector2.Zero;

    protected Box Window => Viewport ?? Box;

    protected bool Scrolls(int axis) => axis == 0 ? Horizontal : Vertical;

    /// <summary>How far the content is from where it would come to rest by itself; a view with fixed stops has more than the two ends.</summary>
    protected virtual Vector2 WayToRest() => Ends == ScrollEnds.Open ? Vector2.Zero : WayBack(Vector2.Zero);

    // ---- input

    bool IDragHandler.Follows(Vector2 way) => Follows(way);
    bool IScrollHandler.Follows(Vector2 way) => Follows(way);

    /// <summary>What lies across its axis is for the view around it.</summary>
    private bool Follows(Vector2 way) => Scrolls(Math.Abs(way.X) > Math.Abs(way.Y) ? 0 : 1);

    public virtual void OnInitializePotentialDrag(PointerEvent pointer)
    {
        // Who catches a flying list does not mean the thing that happens to be under the hand.
        if (_velocity.LengthSquared() > CaughtSpeed * CaughtSpeed) pointer.CancelClick();
        StopMovement();
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        if (Content == null || !pointer.TryGetPlaceIn(Window, out _pointerAtPress)) return;
        _contentAtPress = _positionBefore = Content.AnchoredPosition;
        IsDragging = true;
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!IsDragging || Content == null || !pointer.TryGetPlaceIn(Window, out var place)) return;
        Measure();
        var position = _contentAtPress + place - _pointerAtPress;
        if (Ends != ScrollEnds.Open)
        {
            var beyond = WayBack(position - Content.AnchoredPosition);
            position += beyond;
            if (Ends == ScrollEnds.Elastic) position -= new Vector2(Give(beyond.X, _view.Width), Give(beyond.Y, _view.Height));
        }
        MoveContent(position);
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        if (IsDragging && Content != null) FollowSpeed(Content, (float)Time.UnscaledDelta);
        IsDragging = false;
    }

    public virtual void OnScroll(PointerEvent pointer)
    {
        var steps = new Vector2(-pointer.Scroll.X, -pointer.Scroll.Y);
        // A list that moves along one axis only obeys a wheel of either kind.
        if (!Horizontal) steps = new Vector2(0, Math.Abs(steps.Y) >= Math.Abs(steps.X) ? steps.Y : -steps.X);
        else if (!Vertical) steps = new Vector2(Math.Abs(steps.X) > Math.Abs(steps.Y) ? steps.X : -steps.Y, 0);
        GlideBy(steps * WheelStep);
    }

    /// <summary>Moves the content softly, as the wheel does, and never beyond an end.</summary>
    public void GlideBy(Vector2 way)
    {
        _velocity = Vector2.Zero;
        _wheel += way;
    }

    /// <summary>Moves softly until a part of the content is seen whole.</summary>
    public virtual void Show(Box part)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        part.GetWorldCorners(corners);
        Vector2 from = Window.ToLocal(corners[0]), to = Window.ToLocal(corners[2]);
        var view = Window.Rect;
        StopMovement();
        for (int axis = 0; axis < 2; axis++)
            if (Scrolls(axis)) _wheel[axis] = Math.Max(0, view.Min[axis] - from[axis] + AroundPart) + Math.Min(0, view.Max[axis] - to[axis] - AroundPart);
    }

    // ---- movement

    protected override void OnLateFrame()
    {
        float time = (float)Time.UnscaledDelta;
        if (Content == null || time <= 0) return;
        Measure();
        if (IsDragging) FollowSpeed(Content, time);
        else Glide(Content.AnchoredPosition, time);
        _positionBefore = Content.AnchoredPosition;
        if (_view == _seenView && _content == _seenContent) return;
        (_seenView, _seenContent) = (_view, _content);
        ValueChanged.Invoke(new Vector2(Normalized(0), Normalized(1)));
    }

    /// <summary>The speed that the content has when the hand lets go: of a short flick all, of a hand that came to rest nothing.</summary>
    private void FollowSpeed(Box content, float time)
    {
        if (!Inertia || time <= 0) return;
        var speed = (content.AnchoredPosition - _positionBefore) / time;
        _velocity = _velocity == Vector2.Zero ? speed : Vector2.Lerp(_velocity, speed, Math.Min(1, time * 20));
    }

    private void Glide(Vector2 position, float time)
    {
        var rest = WayToRest();
        if (rest == Vector2.Zero && _velocity == Vector2.Zero && _wheel == Vector2.Zero) return;
        var from = position;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) continue;
            if (_wheel[axis] != 0)
            {
                float left = Math.Abs(_wheel[axis]) < 0.5f ? 0 : _wheel[axis] * MathF.Pow(WheelRest, time);
                position[axis] += _wheel[axis] - left;
                _wheel[axis] = left;
                var way = Vector2.Zero;
                way[axis] = position[axis] - from[axis];
                // The wheel never goes beyond an end.
                if (Ends != ScrollEnds.Open && WayBack(way)[axis] is not 0 and var back)
                {
                    position[axis] += back;
                    _wheel[axis] = 0;
                }
            }
            else if (rest[axis] != 0 && Ends == ScrollEnds.Hard)
            {
                position[axis] += rest[axis];
                _velocity[axis] = 0;
            }
            else if (rest[axis] != 0)
            {
                float speed = _velocity[axis];
                position[axis] = Spring.Step(position[axis], position[axis] + rest[axis], ref speed, Elasticity, time);
                _velocity[axis] = Math.Abs(speed) < 1 ? 0 : speed;
            }
            else
            {
                _velocity[axis] *= Inertia ? MathF.Pow(Deceleration, time) : 0;
                if (Math.Abs(_velocity[axis]) < 1) _velocity[axis] = 0;
                position[axis] += _velocity[axis] * time;
            }
        }
        if (Ends == ScrollEnds.Hard) position += WayBack(position - from);
        MoveContent(position);
    }

    protected void MoveContent(Vector2 position)
    {
        var now = Content!.AnchoredPosition;
        if (!Horizontal) position.X = now.X;
        if (!Vertical) position.Y = now.Y;
        if (position == now) return;
        Content.AnchoredPosition = position;
        Measure();
    }

    /// <summary>Window and content in the window's own space. Content that is smaller counts as filling the window, from the side of its pivot.</summary>
    protected void Measure()
    {
        _view = Window.Rect;
        if (Content == null)
        {
            _content = _view;
            return;
        }
        Span<Vector2> corners = stackalloc Vector2[4];
        Content.GetWorldCorners(corners);
        Matrix3x2.Invert(Window.WorldMatrix, out var back);
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var corner in corners)
        {
            var at = Vector2.Transform(corner, back);
            (min, max) = (Vector2.Min(min, at), Vector2.Max(max, at));
        }
        var spare = Vector2.Max(Vector2.Zero, _view.Size - (max - min));
        min -= spare * Content.Pivot;
        max += spare * (Vector2.One - Content.Pivot);
        _content = new Rect(min, max - min);
    }

    /// <summary>How far the content would have to come back after a move, so that no gap shows at an end.</summary>
    private Vector2 WayBack(Vector2 move)
    {
        var back = Vector2.Zero;
        for (int axis = 0; axis < 2; axis++)
        {
            if (!Scrolls(axis)) continue;
            float low = _view.Min[axis] - (_content.Min[axis] + move[axis]), high = _view.Max[axis] - (_content.Max[axis] + move[axis]);
            // Reading starts at the left and at the top: there the content stands when both ends gape.
            back[axis] = axis == 0 ? low < -0.001f ? low : high > 0.001f ? high : 0 : high > 0.001f ? high : low < -0.001f ? low : 0;
        }
        return back;
    }

    private float Normalized(int axis)
    {
        float hidden = _content.Size[axis] - _view.Size[axis];
        if (hidden <= 0.001f) return _view.Min[axis] > _content.Min[axis] ? 1 : 0;
        return (_view.Min[axis] - _content.Min[axis]) / hidden;
    }

    /// <summary>How much of a pull beyond an end the content still follows: ever less, and never more than the window's length.</summary>
    private static float Give(float beyond, float length) =>
        length <= 0 ? 0 : (1 - 1 / (Math.Abs(beyond) * 0.55f / length + 1)) * length * Math.Sign(beyond);

    protected override void OnDisable()
    {
        IsDragging = false;
        StopMovement();
    }
}

/// <summary>A critically damped spring: goes to a target quickly and without swinging.</summary>
public static class Spring
{
    /// <summary>The value after a step of time. It arrives after about the given duration and keeps its speed in between.</summary>
    public static float Step(float value, float target, ref float speed, float duration, float time)
    {
        float omega = 2 / Math.Max(duration, 0.0001f), x = omega * time;
        float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        float gap = value - target, push = (speed + omega * gap) * time;
        speed = (speed - omega * push) * decay;
        float next = target + (gap + push) * decay;
        if (target - value > 0 != next > target) return next;
        speed = 0;
        return target;
    }
}

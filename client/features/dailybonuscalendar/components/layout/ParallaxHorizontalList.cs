using System.Numerics;

namespace Source.Events.DailyBonusCalendar.Components.Layout;

/// <summary>A row of tiles that always comes to rest with one of them in the middle. Layers behind it follow its movement.</summary>
public sealed class ParallaxHorizontalList : ScrollView
{
    private const string Timer = "snap";

    /// <summary>Movements below this are none.</summary>
    private const float Least = 0.005f;

    /// <summary>Units a second at which a gliding list is caught.</summary>
    private const float SlowSpeed = 100;

    private const double PauseAfterDrag = 0.2, PauseAfterWheel = 0.5;
    private const int FramesForTiles = 3, FramesForLayout = 5;

    /// <summary>Begins by itself; else whoever fills it says when.</summary>
    public bool initOnAwake;

    /// <summary>Of a snap that nobody gave another one.</summary>
    public Ease snapEase = Ease.OutQuad;

    /// <summary>Added to where each tile counts as being in the middle.</summary>
    public float centerOffset;
    public Listeners<ParallaxItem> onItemEnter = new(), onItemCentered = new(), onItemExit = new(), onScrollExceedLimit = new();

    /// <summary>A list that glides is caught at once.</summary>
    public bool quickSnap;
    public bool addSubCanvases;

    /// <summary>Tells <see cref="onScrollExceedLimit"/> when a drag leads farther from the middle than this.</summary>
    public bool scrollLimit;
    public float limitDistance = 100;

    /// <summary>Tiles are as wide as the window.</summary>
    public bool fullScreenChildren;

    private readonly List<ParallaxItem> _items = [];
    private ParallaxItemHandler _handler, _before;
    private float _lastPosition, _lastVelocity, _fadeDistance;
    private double _sinceWheel;
    private bool _isScroll, _isDrag, _isLateScroll, _canDrag, _exceedLimit, _isBeginning, _isResized;
    private ContentListDirection _direction;
    private HorizontalLayoutGroup? _horizontalLayout;
    private Tween? _snap;

    /// <summary>Units a second, and where to. Every list tells its movement here; there is one calendar at a time.</summary>
    public static event Action<float, ContentListDirection>? OnScrollView;
    public static event Action<float>? VelocityChanged;
    public static event Action<float, ParallaxItemHandler, ContentListDirection>? ContentMoved;
    public static event Action? ItemCentered;

    public event Action? OnInitialized;

    public bool IsInitialized { get; private set; }
    public HorizontalLayoutGroup? HorizontalLayout => _horizontalLayout ??= Content?.SceneObject.GetComponent<HorizontalLayoutGroup>();

    private float Position => Content!.AnchoredPosition.X;

    // ---- beginning

    protected override void OnStart()
    {
        if (initOnAwake) Initialize();
        ValueChanged.Add(_ => TrackCenter());
    }

    public void Initialize()
    {
        if (IsInitialized || _isBeginning) return;
        _isBeginning = true;
        this.DelayActionByFrame(Begin, FramesForTiles);
    }

    private void Begin()
    {
        _isBeginning = false;
        _items.Clear();
        foreach (var child in Content!.SceneObject.Children)
            if (child.GetComponent<ParallaxItem>() is { } item) _items.Add(item);
        if (_items.Count == 0) return;
        (_canDrag, _sinceWheel) = (true, 0);
        SetPadding(fullScreenChildren ? (_items[0].Width * 0.5f, _items[^1].Width * 2) : (_items[0].Width, _items[^1].Width));
        Measure(item => item.Initialize(_fadeDistance, PlaceOf(item), addSubCanvases));
        _handler = new ParallaxItemHandler(_items);
        NormalizedPosition = Vector2.Zero;
        TrackCenter();
        ScrollToCenterItem(0, false);
        this.DelayActionByFrame(() =>
        {
            IsInitialized = true;
            OnInitialized?.Invoke();
            // A single tile never moves, and the layers have to hear of it all the same.
            ContentMoved?.Invoke(Position, _handler, ContentListDirection.Left);
        }, FramesForLayout);
    }

    private void SetPadding((float Left, float Right) padding)
    {
        if (HorizontalLayout is { } layout)
            layout.Padding = layout.Padding with { Left = MathF.Round(padding.Left), Right = MathF.Round(padding.Right) };
        else Log.Error("The list content has no HorizontalLayoutGroup.", Event.LogTag);
    }

    /// <summary>Finds out where each tile is in the middle; whenever the layout has changed that.</summary>
    private void Measure(Action<ParallaxItem> place)
    {
        Engine.Layout.RebuildNow(Content!);
        _fadeDistance = Window.Size.X * 0.5f;
        _items.ForEach(place);
    }

    private Vector2 PlaceOf(ParallaxItem item) => this.GetScrollToChildPosition(item.Box, TextAnchor.MiddleCenter) + new Vector2(centerOffset, 0);

    protected override void OnBoxResized() => _isResized = IsInitialized;

    private void FollowSize()
    {
        _isResized = false;
        foreach (var item in _items)
            if (item.fitScreenSize) item.FitScreenSize();
        Measure(item => item.Place(_fadeDistance, PlaceOf(item)));
        _snap?.Kill();
        if (_handler.Center is { } center) MoveContent(center.CenterPosition);
    }

    // ---- the middle

    private void TrackCenter()
    {
        if (_items.Count == 0) return;
        float position = Position;
        var closest = _items[0];
        foreach (var item in _items)
            if (Math.Abs(closest.CenterPosition.X - position) >= Math.Abs(item.CenterPosition.X - position)) closest = item;
        if (closest == _handler.Center) return;
        if (_handler.Center is { } old) onItemExit.Invoke(old);
        _handler.Center = closest;
        onItemEnter.Invoke(closest);
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        if (Content == null) return;
        if (_isResized) FollowSize();
        if (_isLateScroll && Math.Abs(Velocity.X) <= SlowSpeed)
        {
            _isLateScroll = false;
            StopMovement();
            ScrollToCenterItem(0, true);
        }
        // Those that the middle has left take their last step, too: after a jump they would stay lit.
        _before.UpdateOpacity(Position);
        _handler.UpdateOpacity(Position);
        _before = _handler;
        KeepLimit();
        if (Math.Abs(_lastVelocity - Velocity.X) > Least)
        {
            _lastVelocity = Velocity.X;
            VelocityChanged?.Invoke(Velocity.X);
        }
        TellMovement();
        FollowWheel();
    }

    private void TellMovement()
    {
        float way = _lastPosition - Position;
        if (Math.Abs(way) <= Least)
        {
            _direction = ContentListDirection.None;
            return;
        }
        _direction = way > 0 ? ContentListDirection.Left : ContentListDirection.Right;
        // As a speed, so that layers go the same way at any frame rate.
        if (Time.Delta > 0) OnScrollView?.Invoke(way / (float)Time.Delta, _direction);
        ContentMoved?.Invoke(Position, _handler, _direction);
        _lastPosition = Position;
    }

    private void KeepLimit()
    {
        if (!_isDrag || !scrollLimit || _exceedLimit || _handler.Center is not { } center) return;
        if (Math.Abs(Position - center.CenterPosition.X) < limitDistance) return;
        _exceedLimit = true;
        onScrollExceedLimit.Invoke(center);
    }

    // ---- coming to rest

    /// <param name="scrollTime">Seconds; at 0 it is there at once, unless <paramref name="autoScrollTime"/> takes what the way needs.</param>
    public void ScrollToCenterItem(float scrollTime, bool autoScrollTime, Ease? ease = null)
    {
        if (quickSnap) _isLateScroll = false;
        if (_handler.Center is not { } center || _isLateScroll) return;
        if (Velocity.X != 0 && !quickSnap)
        {
            _isLateScroll = true;
            return;
        }
        if (!_canDrag) return;
        if (scrollTime == 0 && autoScrollTime && Window.Size.X > 0) scrollTime = Math.Abs(Position - center.CenterPosition.X) / (Window.Size.X * 0.5f);
        _snap?.Kill();
        _canDrag = false;
        var snap = this.ScrollToAnchoredPosition(center.CenterPosition, scrollTime, ease ?? snapEase, () =>
        {
            StopMovement();
            _canDrag = true;
            onItemCentered.Invoke(center);
            ItemCentered?.Invoke();
        });
        _snap = snap.IsKilled ? null : snap.OnKill(() => _canDrag = true);
    }

    public void ScrollToItem(ParallaxItem targetItem, float duration, bool resetPadding)
    {
        foreach (var item in _items.TakeWhile(item => item != targetItem)) item.Hide();
        if (resetPadding && fullScreenChildren)
        {
            SetPadding((0, 0));
            Measure(item => item.Place(_fadeDistance, PlaceOf(item)));
        }
        if (targetItem == _handler.Center || Velocity.X != 0 || !_canDrag) return;
        _handler.Center = targetItem;
        _isDrag = _isLateScroll = false;
        this.ClearDelayedActionWithId(Timer);
        ScrollToCenterItem(duration, false, Ease.InQuad);
    }

    /// <summary>Takes the list out of the player's hand.</summary>
    public void Drop()
    {
        StopMovement();
        Enabled = false;
        this.DelayActionByFrame(() => Enabled = true);
    }

    /// <summary>A list that was hidden or dropped has lost its timers, and nobody ends its drag.</summary>
    protected override void OnEnable()
    {
        _isBeginning = false;
        LetGo();
    }

    private void LetGo()
    {
        if (_handler.Center == null) return;
        _isDrag = false;
        this.DelayActionWithId(Timer, () => ScrollToCenterItem(0, true), PauseAfterDrag);
    }

    // ---- hand and wheel

    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        _isDrag = true;
        _exceedLimit = _isLateScroll = _isScroll = false;
        _snap?.Kill();
        this.ClearDelayedActionWithId(Timer);
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        if (_isDrag) LetGo();
    }

    public override void OnScroll(PointerEvent pointer)
    {
        if (scrollLimit) return; // it would lead past the limit
        _snap?.Kill();
        base.OnScroll(pointer);
        (_isScroll, _sinceWheel) = (true, 0);
    }

    private void FollowWheel()
    {
        if (!_isScroll) return;
        _sinceWheel += Time.Delta;
        if (_sinceWheel < PauseAfterWheel) return;
        _isScroll = false;
        ScrollToCenterItem(0, true);
    }
}

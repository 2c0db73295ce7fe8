using System.Numerics;
using Source.Events.DailyBonusCalendar.Components.Calendar;

namespace Source.Events.DailyBonusCalendar.Components.Layout;

/// <summary>Drifts behind the list and begins anew at its end. Its picture lies twice beside each other in its first child.</summary>
public sealed class ParallaxBackground : Component
{
    private const double Pause = 0.2;

    /// <summary>From 0 to 1.</summary>
    public float speedMultiplier = 0.25f;
    public bool inverseDirection;

    private float _bgSize;

    protected override void OnStart()
    {
        Box.SetAnchorPosX(0);
        _bgSize = SceneObject.Children[0].Box.Size.X / 2;
        ParallaxHorizontalList.ItemCentered += Begin;
    }

    protected override void OnDestroy()
    {
        ParallaxHorizontalList.ItemCentered -= Begin;
        ParallaxHorizontalList.OnScrollView -= Move;
    }

    /// <summary>The way to the first tile is none that the player has gone.</summary>
    private void Begin()
    {
        Box.SetAnchorPosX(0);
        ParallaxHorizontalList.ItemCentered -= Begin;
        this.DelayAction(() => ParallaxHorizontalList.OnScrollView += Move, Pause);
    }

    private void Move(float speed, ContentListDirection direction)
    {
        float step = speedMultiplier * speed * (float)Time.Delta, x = Box.AnchoredPosition.X + (inverseDirection ? step : -step);
        if (x >= _bgSize) x = -_bgSize;
        else if (x <= -_bgSize) x = _bgSize;
        Box.SetAnchorPosX(x);
    }
}

/// <summary>What a layer shows for one day. A snap background has three: for the day before, the one in the middle, and the next.</summary>
public class ParallaxSnapBackgroundItem : Component
{
    public BaseDayPrefab? Item { get; private set; }
    public bool IsCenterItem { get; private set; }

    public virtual void ItemChanged(BaseDayPrefab? newItem, bool isCenter) => (Item, IsCenterItem) = (newItem, isCenter);
    public virtual void OnMove() { }
    public virtual void OnStopped() { }
    public virtual void SnappedComplete() { }
}

/// <summary>A layer that goes on by its own width with each day. Its three parts are dealt out anew whenever another day comes to the middle.</summary>
[Requires(typeof(HorizontalLayoutGroup)), Requires(typeof(ContentSizeFitter))]
public sealed class ParallaxSnapBackground : Component
{
    private const float Arrived = 0.01f, Snapped = 0.1f;

    /// <summary>How quickly it follows.</summary>
    public float speed = 10;
    public ParallaxSnapBackgroundItem? leftItem, centerItem, rightItem;

    private ParallaxItemHandler _handler;
    private float _bgSize, _lastParallaxPos;
    private bool _isOnMove, _isSnapped;

    protected override void OnStart()
    {
        UpdateSize();
        ParallaxHorizontalList.ContentMoved += Follow;
    }

    protected override void OnDestroy() => ParallaxHorizontalList.ContentMoved -= Follow;

    public void UpdateSize()
    {
        Box.SetAnchorPosX(0);
        _bgSize = SceneObject.Children[0].Box.Size.X;
    }

    private void Follow(float contentPosition, ParallaxItemHandler handler, ContentListDirection direction)
    {
        if (direction == ContentListDirection.None || handler.Center is not { } center) return;
        bool isLeft = direction == ContentListDirection.Left;
        if (center != _handler.Center)
        {
            _handler = handler;
            leftItem?.ItemChanged(DayOn(handler.Previous), false);
            centerItem?.ItemChanged(DayOn(center), true);
            rightItem?.ItemChanged(DayOn(handler.Next), false);
            Box.SetAnchorPosX(Box.AnchoredPosition.X + (isLeft ? _bgSize : -_bgSize));
        }
        float middle = center.CenterPosition.X;
        float target = isLeft ? handler.Next?.CenterPosition.X ?? middle - center.Width : handler.Previous?.CenterPosition.X ?? middle + center.Width;
        // Two tiles in one place leave no way to measure.
        float way = target == middle ? 0 : (contentPosition - middle) / (target - middle);
        _lastParallaxPos = (isLeft ? -way : way) * _bgSize;
    }

    private static BaseDayPrefab? DayOn(ParallaxItem? item) => item?.GetComponent<BaseDayPrefab>();

    protected override void OnFrame()
    {
        float x = Box.AnchoredPosition.X, gap = _lastParallaxPos - x;
        if (Math.Abs(gap) > Arrived)
        {
            Box.SetAnchorPosX(x + gap * Math.Clamp(speed * (float)Time.Delta, 0, 1));
            if (_isOnMove) return;
            (_isOnMove, _isSnapped) = (true, false);
            Tell(static item => item.OnMove());
            return;
        }
        if (_isOnMove)
        {
            _isOnMove = false;
            Tell(static item => item.OnStopped());
        }
        if (Math.Abs(x) >= Snapped || _isSnapped) return;
        _isSnapped = true;
        Tell(static item => item.SnappedComplete());
    }

    private void Tell(Action<ParallaxSnapBackgroundItem> tell)
    {
        foreach (var item in new[] { leftItem, centerItem, rightItem })
            if (item != null) tell(item);
    }
}

/// <summary>Brings the day in the middle nearer, and holds the list there.</summary>
public sealed class ParallaxZoomer : Component
{
    public sealed class ZoomInfo
    {
        /// <summary>What fits the window's proportions, in place of the target.</summary>
        public bool dynamicScale;
        public float targetScale = 1, duration = 0.5f;
        public Ease ease = Ease.InOutQuad;
    }

    public sealed class ZoomLayer
    {
        public string name = "";
        public Box? layer;
        public ZoomInfo zoomIn = new(), zoomOut = new();
    }

    /// <summary>How much faster it goes back in a hurry.</summary>
    public float fastZoomOutMultiplier = 2;
    public ParallaxHorizontalList? parallaxList;
    public List<ZoomLayer> layers = [];

    private readonly List<Tween> _tweens = [];
    private bool _isListening;

    private Camera? LayerCamera => field ??= SceneObject.Scene?.GetSceneController()?.Camera;

    public void ZoomIn()
    {
        Zoom(layer => layer.zoomIn, 1);
        parallaxList!.scrollLimit = true;
        if (!_isListening) parallaxList.onScrollExceedLimit.Add(DropAndZoomOut);
        _isListening = true;
    }

    public void ZoomOut(bool quickZoom)
    {
        Zoom(layer => layer.zoomOut, quickZoom ? fastZoomOutMultiplier : 1);
        parallaxList!.scrollLimit = false;
        if (_isListening) parallaxList.onScrollExceedLimit.Remove(DropAndZoomOut);
        _isListening = false;
    }

    private void Zoom(Func<ZoomLayer, ZoomInfo> choose, float speed)
    {
        _tweens.ForEach(tween => tween.Kill());
        _tweens.Clear();
        foreach (var layer in layers)
        {
            var info = choose(layer);
            float scale = info.dynamicScale ? GetRoomScale(info.targetScale) : info.targetScale;
            _tweens.Add(layer.layer!.ScaleTo(new Vector3(scale, scale, 1), info.duration / speed).SetEase(info.ease));
        }
    }

    /// <summary>Only takes the list out of the hand: it goes back when the reward is taken.</summary>
    public void DropAndZoomOut(ParallaxItem centerItem) => parallaxList!.Drop();

    public float GetRoomScale(float defaultScale) => GetAspectRation() switch
    {
        "21:9" => 2.1f,
        "16:9" or "3:2" or "4:3" => 2,
        _ => defaultScale,
    };

    public string GetAspectRation() => LayerCamera.IsAlive() ? NameOf((float)Display.PixelWidth / Math.Max(1, Display.PixelHeight)) : "16:9";

    public static string NameOf(float aspect) => aspect switch { >= 2.16f => "21:9", >= 1.7f => "16:9", >= 1.5f => "3:2", _ => "4:3" };
}

/// <summary>Lets the days of a lane stand smaller the farther they are from the middle, and gives the one there some room.</summary>
public sealed class ParallaxDepth : Component
{
    private static readonly float[] Scales = [1, 0.68f, 0.62f];

    public ParallaxHorizontalList? list;

    /// <summary>By this the neighbours make room.</summary>
    public float room = 72;

    protected override void OnStart() => list!.ValueChanged.Add(_ => Place());

    private void Place()
    {
        var content = list!.Content!.SceneObject;
        var middle = list.Viewport!;
        foreach (var day in content.Children)
        {
            if (day.Children is not [var house, ..]) continue;
            float step = middle.ToLocal(new Vector2(day.Box.Position.X, 0)).X / Math.Max(1, day.Box.Size.X), far = Math.Min(Math.Abs(step), Scales.Length - 1);
            int near = (int)far;
            float scale = float.Lerp(Scales[near], Scales[Math.Min(near + 1, Scales.Length - 1)], far - near);
            house.Transform.LocalScale = new Vector3(scale, scale, 1);
            float aside = room * Math.Clamp(step, -1, 1);
            house.Box.SetAnchorPosX(aside);
            // However long the lane is, only what stands in the window costs anything.
            house.SetActive(Math.Abs(step * day.Box.Size.X + aside) < list.Box.Size.X / 2 + house.Box.Size.X * scale / 2);
        }
    }
}

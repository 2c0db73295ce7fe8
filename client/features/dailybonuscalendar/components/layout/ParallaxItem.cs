using System.Numerics;

namespace Source.Events.DailyBonusCalendar.Components.Layout;

/// <summary>Where the content of a list moves: to the left later tiles come in, to the right earlier ones.</summary>
public enum ContentListDirection { None, Left, Right }

/// <summary>A tile of a parallax list. It fades with its distance from the middle.</summary>
public sealed class ParallaxItem : Component
{
    /// <summary>So much farther, in parts of the window, it stays fully visible.</summary>
    private const float Clear = 0.2f;

    /// <summary>As large as the screen.</summary>
    public bool fitScreenSize;

    /// <summary>What fades; by default the whole tile.</summary>
    public CanvasGroup? group;

    private Canvas? _itemCanvas;
    private float _fadeStart, _fadeEnd;

    /// <summary>Each has one listener: the day that the tile shows.</summary>
    public Action? BecameHidden { get; set; }
    public Action? BecameVisible { get; set; }

    /// <summary>Where the list's content stands when this tile is in the middle.</summary>
    public Vector2 CenterPosition { get; private set; }
    public float Width => Box.Size.X;

    private CanvasGroup Group => group ??= GetComponent<CanvasGroup>() ?? SceneObject.AddComponent<CanvasGroup>();

    protected override void OnStart()
    {
        if (fitScreenSize) FitScreenSize();
    }

    public void Initialize(float fadeDistance, Vector2 centerPosition, bool addCanvasToItem)
    {
        Place(fadeDistance, centerPosition);
        if (addCanvasToItem) CreateItemCanvas();
        Hide();
        BecameHidden?.Invoke();
        if (fitScreenSize) FitScreenSize();
    }

    /// <summary>The list has other measures now.</summary>
    internal void Place(float fadeDistance, Vector2 centerPosition) =>
        (CenterPosition, _fadeStart, _fadeEnd) = (centerPosition, centerPosition.X - fadeDistance, centerPosition.X + fadeDistance);

    public void UpdateCenterOpacity(float contentPosition)
    {
        float way = _fadeEnd > _fadeStart ? (contentPosition - _fadeStart) / (_fadeEnd - _fadeStart) : 0.5f;
        way = way < 0.5f ? Math.Min(way + Clear, 0.5f) : Math.Max(way - Clear, 0.5f);
        float alpha = way is <= 0 or >= 1 ? 0 : Math.Clamp(MathF.Sin(way * MathF.PI), 0, 1), before = Group.Alpha;
        Show(alpha);
        if (alpha == 0 && before != 0) BecameHidden?.Invoke();
        else if (alpha > 0 && before == 0) BecameVisible?.Invoke();
    }

    /// <summary>At once, and nobody is told.</summary>
    internal void Hide() => Show(0);

    private void Show(float alpha)
    {
        Group.Alpha = alpha;
        Group.BlocksInput = alpha > 0; // what nobody sees takes no taps
        _itemCanvas?.Enabled = alpha > 0;
    }

    public void FitScreenSize()
    {
        if (SceneObject.Parent?.GetComponentInParent<Canvas>(includeInactive: true) is { } canvas) Box.Size = canvas.Box.Size;
    }

    /// <summary>What is not seen is not even looked at.</summary>
    public void CreateItemCanvas()
    {
        _itemCanvas = GetComponent<Canvas>() ?? SceneObject.AddComponent<Canvas>();
        _itemCanvas.Enabled = false;
    }
}

/// <summary>The tile in the middle and its neighbours.</summary>
public struct ParallaxItemHandler(List<ParallaxItem> items)
{
    private ParallaxItem? _center, _previous, _next;

    public ParallaxItem? Center
    {
        readonly get => _center;
        set
        {
            _center = value;
            (_previous, _next) = (Neighbour(-1), Neighbour(1));
        }
    }

    public readonly ParallaxItem? Previous => _previous ?? Neighbour(-1);
    public readonly ParallaxItem? Next => _next ?? Neighbour(1);

    private readonly ParallaxItem? Neighbour(int step)
    {
        if (_center == null || items == null) return null;
        int place = items.IndexOf(_center) + step;
        return place >= 0 && place < items.Count ? items[place] : null;
    }

    public readonly void UpdateOpacity(float contentPosition)
    {
        _center?.UpdateCenterOpacity(contentPosition);
        _next?.UpdateCenterOpacity(contentPosition);
        _previous?.UpdateCenterOpacity(contentPosition);
    }
}

namespace Engine;

/// <summary>The root of a piece of interface. Canvases lie over each other by their order, for drawing and for the pointer alike.</summary>
public sealed class Canvas : Component
{
    private int _sortingOrder;
    private bool _ownOrder;
    private Camera? _camera;

    [Authored]
    public int SortingOrder { get => _sortingOrder; set => Set(ref _sortingOrder, value); }

    /// <summary>A nested canvas is drawn in its place among its siblings, unless this gives it a place by its own order.</summary>
    [Authored]
    public bool OwnOrder { get => _ownOrder; set => Set(ref _ownOrder, value); }

    /// <summary>While this camera is hidden, the canvas neither draws nor takes input. None: the canvas always shows.</summary>
    [Authored]
    public Camera? Camera { get => _camera; set => Set(ref _camera, value); }

    /// <summary>The outermost canvas above this one, or itself.</summary>
    public Canvas Root
    {
        get
        {
            var root = this;
            for (var at = SceneObject.Parent; at != null; at = at.Parent)
                if (at.GetComponent<Canvas>() is { } canvas) root = canvas;
            return root;
        }
    }

    protected override void OnEnable() => Redraw.Request();
    protected override void OnDisable() => Redraw.Request();

    private static void Set<T>(ref T field, T value)
    {
        field = value;
        Redraw.Request();
    }
}

using System.Numerics;

namespace Engine;

/// <summary>The root of a piece of interface. Canvases lie over each other by their order, for drawing and for the pointer alike.</summary>
public sealed class Canvas : Component
{
    private int _sortingOrder;
    private bool _ownOrder;
    private Camera? _camera;

    [Authored] public int SortingOrder { get => _sortingOrder; set => Redraw.Set(ref _sortingOrder, value); }

    /// <summary>A nested canvas is drawn in its place among its siblings, unless this gives it a place by its own order.</summary>
    [Authored] public bool OwnOrder { get => _ownOrder; set => Redraw.Set(ref _ownOrder, value); }

    /// <summary>While this camera is hidden, the canvas neither draws nor takes input. None: the canvas always shows.</summary>
    [Authored] public Camera? Camera { get => _camera; set => Redraw.Set(ref _camera, value); }

    /// <summary>The outermost canvas above this one, or itself. Its camera counts for all below.</summary>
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

    /// <summary>The point of the world that is seen in the middle of the window.</summary>
    public Vector2 Center
    {
        get
        {
            var root = Root;
            var place = (root.Camera.IsAlive() ? root.Camera.Transform : root.Transform).Position;
            return new Vector2(place.X, place.Y);
        }
    }

    protected override void OnEnable()
    {
        Display.Add(this);
        FitWindow();
    }

    protected override void OnDisable() => Display.Remove(this);

    /// <summary>A root canvas is always as large as the window.</summary>
    internal void FitWindow()
    {
        if (Root == this) Box.Size = Display.Size;
    }
}

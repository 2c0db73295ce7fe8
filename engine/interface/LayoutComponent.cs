using System.Numerics;

namespace Engine;

/// <summary>Base of what takes part in the layout: a changed setting or switch arranges its surroundings anew.</summary>
public abstract class LayoutComponent : Component
{
    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Layout.MarkForRebuild(SceneObject);
    }

    protected override void OnEnable() => Layout.MarkForRebuild(SceneObject);
    protected override void OnDisable() => Layout.MarkForRebuild(SceneObject);
}

/// <summary>Base of groups and fitters: arranges again when its box got a size that it was not arranged for.</summary>
public abstract class LayoutController : LayoutComponent, ILayoutController
{
    private Vector2 _arrangedSize;

    /// <summary>Places or sizes boxes along one axis (0 x, 1 y); all widths are final before any height is set.</summary>
    protected abstract void Arrange(int axis);

    public void SetLayoutHorizontal() => Arrange(0);

    public void SetLayoutVertical()
    {
        Arrange(1);
        _arrangedSize = Box.Size;
    }

    protected override void OnBoxResized()
    {
        if (Box.Size != _arrangedSize) Layout.MarkForRebuild(SceneObject);
    }
}

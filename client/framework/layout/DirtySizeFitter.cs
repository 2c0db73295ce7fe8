using System.Numerics;

namespace Source.Components.Scenes.Lobby;

/// <summary>Makes room for another element: the object gets its own size from the beginning plus that of the other one.</summary>
public class DirtySizeFitter : Component
{
    public Box? sizeToAdd;
    public bool addX, addY = true;

    private Vector2 _sizeOnStart;

    public bool AddX
    {
        get => addX;
        set
        {
            addX = value;
            CalculateSize();
        }
    }

    public bool AddY
    {
        get => addY;
        set
        {
            addY = value;
            CalculateSize();
        }
    }

    protected override void OnCreate() => _sizeOnStart = Box.Size;
    protected override void OnEnable() => CalculateSize();
    protected override void OnStart() => CalculateSize();

    /// <summary>For whoever has changed the other element.</summary>
    public void CalculateSize()
    {
        var more = sizeToAdd?.Size ?? Vector2.Zero;
        var target = _sizeOnStart + new Vector2(addX ? more.X : 0, addY ? more.Y : 0);
        if (Vector2.DistanceSquared(Box.Size, target) >= 1e-10f) Box.Size = target;
    }
}

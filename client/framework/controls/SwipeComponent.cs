using System.Numerics;

namespace Source.Components.UI;

/// <summary>Hears a swipe in one direction.</summary>
public sealed class SwipeComponent : Component, IDragHandler
{
    public enum Direction { Left, Right, Up, Down }

    public Direction direction;
    public Listeners onSwipe = new();

    private Vector2 _initialPosition;

    /// <summary>The press counts: a quick swipe is far away before it is known as one.</summary>
    public void OnBeginDrag(PointerEvent pointer) => _initialPosition = pointer.PressPosition;

    public void OnDrag(PointerEvent pointer) { }

    public void OnEndDrag(PointerEvent pointer)
    {
        var way = pointer.Position - _initialPosition;
        bool isHorizontal = Math.Abs(way.Y) < Math.Abs(way.X), isVertical = Math.Abs(way.X) < Math.Abs(way.Y);
        bool isMeant = direction switch
        {
            Direction.Left => !isVertical && way.X <= 0,
            Direction.Right => !isVertical && way.X >= 0,
            Direction.Up => !isHorizontal && way.Y >= 0,
            _ => !isHorizontal && way.Y <= 0,
        };
        if (isMeant) onSwipe.Invoke();
    }
}

using System.Numerics;

namespace Source.Events.TreasureQuest.Components;

/// <summary>A part of the board's screen that makes room for another one. Open is how the scene file puts it.</summary>
public class ScenePanel : Component
{
    private readonly List<Tween> _moves = [];
    private (Vector2 Position, float Scale) _open;

    /// <summary>Where it is while it is closed.</summary>
    public Vector2 startPosition;
    public float startScale = 1;

    /// <summary>Seconds.</summary>
    public double duration = 0.5;

    protected override void OnCreate() => _open = (Box.AnchoredPosition, Box.LocalScale.X);

    public void Open() => GoTo(_open.Position, _open.Scale);
    public void Close() => GoTo(startPosition, startScale);

    protected void GoTo(Vector2 position, float scale)
    {
        foreach (var move in _moves) move.Kill();
        _moves.Clear();
        _moves.Add(Box.MoveTo(position, duration).SetEase(Ease.InOutCubic));
        _moves.Add(Box.ScaleTo(scale, duration).SetEase(Ease.InOutCubic));
    }
}

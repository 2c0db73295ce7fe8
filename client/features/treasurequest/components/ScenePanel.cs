using System.Numerics;
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components;

/// <summary>A part of the board's screen that makes room for another one. Open is how the scene file puts it.</summary>
public abstract class ScenePanel : Component
{
    private readonly List<Tween> _moves = [];
    private Vector2 _targetPosition;
    private float _targetScale;

    /// <summary>Where it is while it is closed.</summary>
    public Vector2 startPosition;
    public float startScale = 1;

    /// <summary>Seconds.</summary>
    public double duration = 0.5;
    public Ease ease = Ease.InOutCubic;

    /// <summary>Closed at first.</summary>
    public virtual void Initialize()
    {
        (_targetPosition, _targetScale) = (Box.AnchoredPosition, Box.LocalScale.X);
        (Box.AnchoredPosition, Box.LocalScale) = (startPosition, new Vector3(startScale));
    }

    /// <summary>Shows how the game stands.</summary>
    public abstract void UpdateView(DataResponse game);

    public void Open() => GoTo(_targetPosition, _targetScale);
    public void Close() => GoTo(startPosition, startScale);

    protected void GoTo(Vector2 position, float scale)
    {
        foreach (var move in _moves) move.Kill();
        _moves.Clear();
        _moves.Add(Box.MoveTo(position, duration).SetEase(ease));
        _moves.Add(Box.ScaleTo(scale, duration).SetEase(ease));
    }
}

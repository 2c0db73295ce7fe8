using System.Numerics;

namespace Source.Events.RamsesBug.Components;

/// <summary>Fills up with the way to the next bug, and bubbles.</summary>
public sealed class ManaBowl : Component
{
    private const int _localMin = -110, _localMax = -6;
    private const double FillTime = 1;

    /// <summary>The game's page shows no more pictures a second either.</summary>
    private const double BetweenSteps = 1 / 30.0;

    /// <summary>Units a second.</summary>
    public int bubbleSpeed = 50;

    /// <summary>Its height is the level.</summary>
    public Box? maskHandle;

    /// <summary>Its content rises; the picture repeats after the height of the view.</summary>
    public ScrollView? bubbles;

    private float _progress;
    private double _waited;
    private Tween? _filling;

    public float Progress
    {
        get => _progress;
        set
        {
            _progress = Math.Clamp(value, 0, 1);
            _filling?.Kill();
            _filling = TavoUtils.TweenBetween(maskHandle!.AnchoredPosition.Y, _localMin + _progress * (_localMax - _localMin), FillTime, Ease.InOutQuad, SetLevel);
        }
    }

    private void SetLevel(float level)
    {
        if (this.IsAlive()) maskHandle!.AnchoredPosition = maskHandle.AnchoredPosition with { Y = level };
    }

    protected override void OnFrame()
    {
        _waited += Time.Delta;
        if (_waited < BetweenSteps || bubbles?.Content is not { } layer) return;
        float height = layer.AnchoredPosition.Y + (float)_waited * bubbleSpeed;
        layer.AnchoredPosition = new Vector2(layer.AnchoredPosition.X, height % bubbles.Box.Rect.Height);
        _waited = 0;
    }

    protected override void OnDestroy() => _filling?.Kill();
}

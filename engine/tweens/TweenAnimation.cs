using System.Numerics;

namespace Engine;

/// <summary>What a tween animation of a scene file changes. Fade takes the object's canvas group, or else its graphic.</summary>
public enum TweenKind { Move, Scale, Rotate, Resize, Fade, Fill, Color }

/// <summary>A tween written in a scene file, played by itself or by those who know its id ("entry", "exit").</summary>
public sealed class TweenAnimation : Component
{
    public string Id = "";
    public TweenKind Kind;

    /// <summary>Where it starts and ends. What is not given is where the object stands.</summary>
    public Vector3? From, To;
    public Color? FromColor, ToColor;

    /// <summary>From and To count from where the object stands.</summary>
    public bool Relative;

    /// <summary>Instead of From and To: a push that swings back, or swings at random.</summary>
    public Vector3? Punch, Shake;
    public int Vibrato = 10;
    public float Elasticity = 1;

    public double Duration = 0.3, Delay;

    /// <summary>The name of an ease, or points.</summary>
    public Curve Ease = Engine.Ease.OutQuad;
    public int Loops = 1;
    public LoopKind LoopKind;
    public bool Unscaled;

    /// <summary>Whether it plays when the object first appears. Not said: only when it has no id.</summary>
    public bool? Autoplay;

    /// <summary>Keeps the tween after its end, so that it can be played again or backwards.</summary>
    public bool Keep = true;

    private Tween? _tween;

    /// <summary>Waits at its start until somebody plays it. Nothing once it ended without being kept.</summary>
    public Tween? Tween
    {
        get
        {
            if (_tween == null)
            {
                _tween = Make().SetDelay(Delay).SetLoops(Loops, LoopKind).SetId(Id).SetUnscaled(Unscaled).Keep(Keep);
                if (Loops < 0) _tween.Decorates = SceneObject;
                _tween.Pause();
            }
            return _tween.IsKilled ? null : _tween;
        }
    }

    protected override void OnCreate()
    {
        if (Autoplay ?? Id == "") Tween?.Restart();
    }

    protected override void OnDestroy() => _tween?.Drop();

    private Tween Make()
    {
        if (Kind == TweenKind.Color)
        {
            var graphic = GetComponent<Graphic>() ?? throw new InvalidOperationException($"{this} colours nothing.");
            return StartAt(graphic.ColorTo(ToColor ?? graphic.Color, Duration), FromColor).SetEase(Ease);
        }
        var (target, get, set) = Subject();
        if (Punch is { } punch) return WobbleTween.Punch(target, get, set, punch, Duration, Vibrato, Elasticity);
        if (Shake is { } shake) return WobbleTween.Shake(target, get, set, shake, Duration, Vibrato, 90, true);
        var rest = get(target);
        Vector3? Place(Vector3? place) => Relative ? place + rest : place;
        return StartAt(ValueTween<Vector3, Mixing>.To(target, get, set, Place(To) ?? rest, Duration), Place(From)).SetEase(Ease);
    }

    private static Tween<T> StartAt<T>(Tween<T> tween, T? start) where T : struct => start is { } value ? tween.StartAt(value) : tween;

    private (object Target, Func<object, Vector3> Get, Action<object, Vector3> Set) Subject() => Kind switch
    {
        TweenKind.Move when Transform is Box => (Box, static b => new Vector3(((Box)b).AnchoredPosition, 0),
            static (b, v) => ((Box)b).AnchoredPosition = new Vector2(v.X, v.Y)),
        TweenKind.Move => (Transform, static t => ((Transform)t).LocalPosition, static (t, v) => ((Transform)t).LocalPosition = v),
        TweenKind.Scale => (Transform, static t => ((Transform)t).LocalScale, static (t, v) => ((Transform)t).LocalScale = v),
        TweenKind.Rotate => (Transform, static t => ((Transform)t).LocalRotation, static (t, v) => ((Transform)t).LocalRotation = v),
        TweenKind.Resize => (Box, static b => new Vector3(((Box)b).Size, 0), static (b, v) => ((Box)b).Size = new Vector2(v.X, v.Y)),
        TweenKind.Fade when GetComponent<CanvasGroup>() is { } group =>
            (group, static g => new Vector3(((CanvasGroup)g).Alpha), static (g, v) => ((CanvasGroup)g).Alpha = v.X),
        TweenKind.Fade when GetComponent<Graphic>() is { } graphic =>
            (graphic, static g => new Vector3(((Graphic)g).Color.A),
                static (g, v) => ((Graphic)g).Color = ((Graphic)g).Color.WithAlpha(v.X)),
        TweenKind.Fill when GetComponent<Image>() is { } image =>
            (image, static i => new Vector3(((Image)i).FillAmount), static (i, v) => ((Image)i).FillAmount = v.X),
        _ => throw new InvalidOperationException($"{this} finds nothing to {Kind.ToString().ToLowerInvariant()}."),
    };
}

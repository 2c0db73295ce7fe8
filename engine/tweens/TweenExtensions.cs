using System.Numerics;

namespace Engine;

/// <summary>The short ways to start a tween. Its target is the box or component it was called on.</summary>
public static class TweenExtensions
{
    // ---- boxes

    /// <summary>Moves a box relative to its anchors.</summary>
    public static Tween<Vector2> MoveTo(this Box box, Vector2 place, double seconds) =>
        ValueTween<Vector2, Mixing>.To(box, static b => ((Box)b).AnchoredPosition,
            static (b, v) => ((Box)b).AnchoredPosition = v, place, seconds);

    public static Tween<float> MoveXTo(this Box box, float x, double seconds) =>
        ValueTween<float, Mixing>.To(box, static b => ((Box)b).AnchoredPosition.X,
            static (b, v) => ((Box)b).AnchoredPosition = ((Box)b).AnchoredPosition with { X = v }, x, seconds);

    public static Tween<float> MoveYTo(this Box box, float y, double seconds) =>
        ValueTween<float, Mixing>.To(box, static b => ((Box)b).AnchoredPosition.Y,
            static (b, v) => ((Box)b).AnchoredPosition = ((Box)b).AnchoredPosition with { Y = v }, y, seconds);

    public static Tween<Vector2> ResizeTo(this Box box, Vector2 size, double seconds) =>
        ValueTween<Vector2, Mixing>.To(box, static b => ((Box)b).Size, static (b, v) => ((Box)b).Size = v, size, seconds);

    // ---- any transform

    public static Tween<Vector3> MoveLocalTo(this Transform transform, Vector3 place, double seconds) =>
        ValueTween<Vector3, Mixing>.To(transform, GetLocalPosition, SetLocalPosition, place, seconds);

    public static Tween<Vector3> MoveWorldTo(this Transform transform, Vector3 place, double seconds) =>
        ValueTween<Vector3, Mixing>.To(transform, GetPosition, SetPosition, place, seconds);

    /// <summary>Follows a smooth line from where it stands through points of the world.</summary>
    public static Tween MoveAlong(this Transform transform, Vector3[] points, double seconds) =>
        PathTween.Along(transform, GetPosition, SetPosition, points, seconds);

    public static Tween<Vector3> ScaleTo(this Transform transform, Vector3 scale, double seconds) =>
        ValueTween<Vector3, Mixing>.To(transform, GetScale, SetScale, scale, seconds);

    public static Tween<Vector3> ScaleTo(this Transform transform, float scale, double seconds) =>
        transform.ScaleTo(new Vector3(scale), seconds);

    /// <summary>Turns the whole way, also more than once: from 0 to 720 are two turns.</summary>
    public static Tween<Vector3> RotateTo(this Transform transform, Vector3 degrees, double seconds) =>
        ValueTween<Vector3, Mixing>.To(transform, GetRotation, SetRotation, degrees, seconds);

    /// <summary>Pushes it in a direction and lets it swing back to where it stood.</summary>
    /// <param name="vibrato">Swings a second; 0 goes out and back once.</param>
    /// <param name="elasticity">How far it swings to the other side, from 0 to 1.</param>
    public static Tween PunchScale(this Transform transform, Vector3 push, double seconds, int vibrato = 10, float elasticity = 1) =>
        WobbleTween.Punch(transform, GetScale, SetScale, push, seconds, vibrato, elasticity);

    public static Tween PunchRotation(this Transform transform, Vector3 push, double seconds, int vibrato = 10, float elasticity = 1) =>
        WobbleTween.Punch(transform, GetRotation, SetRotation, push, seconds, vibrato, elasticity);

    /// <param name="randomness">0 swings evenly to and fro, 90 and more ever differently.</param>
    public static Tween ShakeRotation(
        this Transform transform, double seconds, Vector3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true) =>
        WobbleTween.Shake(transform, GetRotation, SetRotation, strength, seconds, vibrato, randomness, fadeOut);

    // ---- what is seen

    public static Tween<Color> ColorTo(this Graphic graphic, Color color, double seconds) =>
        ValueTween<Color, Mixing>.To(graphic, static g => ((Graphic)g).Color, static (g, v) => ((Graphic)g).Color = v, color, seconds);

    public static Tween<float> FadeTo(this Graphic graphic, float alpha, double seconds) =>
        ValueTween<float, Mixing>.To(graphic, static g => ((Graphic)g).Color.A,
            static (g, v) => ((Graphic)g).Color = ((Graphic)g).Color.WithAlpha(v), alpha, seconds);

    public static Tween<float> FadeTo(this CanvasGroup group, float alpha, double seconds) =>
        ValueTween<float, Mixing>.To(group, static g => ((CanvasGroup)g).Alpha,
            static (g, v) => ((CanvasGroup)g).Alpha = v, alpha, seconds);

    public static Tween<float> FillTo(this Image image, float amount, double seconds) =>
        ValueTween<float, Mixing>.To(image, static i => ((Image)i).FillAmount, static (i, v) => ((Image)i).FillAmount = v, amount, seconds);

    private static readonly Func<object, Vector3>
        GetPosition = static t => ((Transform)t).Position, GetLocalPosition = static t => ((Transform)t).LocalPosition,
        GetScale = static t => ((Transform)t).LocalScale, GetRotation = static t => ((Transform)t).LocalRotation;

    private static readonly Action<object, Vector3>
        SetPosition = static (t, v) => ((Transform)t).Position = v, SetLocalPosition = static (t, v) => ((Transform)t).LocalPosition = v,
        SetScale = static (t, v) => ((Transform)t).LocalScale = v, SetRotation = static (t, v) => ((Transform)t).LocalRotation = v;
}

using System.Numerics;

namespace Engine;

/// <summary>Pushes a value away from where it stands and lets it swing back.</summary>
internal sealed class WobbleTween(object target, Func<object, Vector3> get, Action<object, Vector3> set, Vector3[] swings) : Tween
{
    private Vector3 _rest;

    /// <summary>One push in a direction.</summary>
    /// <param name="vibrato">Swings a second; 0 goes out and back once.</param>
    /// <param name="elasticity">How far it swings to the other side: 0 not at all, 1 as far as it went out.</param>
    public static WobbleTween Punch(object target, Func<object, Vector3> get, Action<object, Vector3> set,
        Vector3 push, double seconds, int vibrato, float elasticity)
    {
        var swings = Swings(seconds, vibrato);
        for (int i = 1; i < swings.Length - 1; i++)
            swings[i] = push * ((i & 1) == 1 ? 1 : -elasticity) * (1 - (i - 1f) / (swings.Length - 1));
        return TweenList.Add(new WobbleTween(target, get, set, swings) { Target = target, Duration = seconds, Ease = Ease.Linear });
    }

    /// <summary>Swings at random.</summary>
    /// <param name="randomness">0 swings evenly to and fro, 90 and more ever differently.</param>
    public static WobbleTween Shake(object target, Func<object, Vector3> get, Action<object, Vector3> set,
        Vector3 strength, double seconds, int vibrato, float randomness, bool fadeOut)
    {
        var swings = Swings(seconds, vibrato);
        float wildness = Math.Clamp(randomness / 180, 0, 1);
        float Draw(int i) => ((i & 1) == 1 ? 1 : -1) * (1 - 2 * wildness * Random.Shared.NextSingle());
        for (int i = 1; i < swings.Length - 1; i++)
            swings[i] = strength * new Vector3(Draw(i), Draw(i), Draw(i)) * (fadeOut ? 1 - (i - 1f) / (swings.Length - 1) : 1);
        return TweenList.Add(new WobbleTween(target, get, set, swings) { Target = target, Duration = seconds, Ease = Ease.Linear });
    }

    private static Vector3[] Swings(double seconds, int vibrato) => new Vector3[Math.Max(2, (int)(vibrato * seconds)) + 1];

    private protected override void Capture() => _rest = get(target);

    private protected override void Apply(float progress)
    {
        float place = Math.Clamp(progress, 0, 1) * (swings.Length - 1);
        int i = Math.Min((int)place, swings.Length - 2);
        set(target, _rest + Vector3.Lerp(swings[i], swings[i + 1], Ease.InOutSine.At(place - i)));
    }
}

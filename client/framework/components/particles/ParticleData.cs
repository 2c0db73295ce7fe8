using System.Numerics;

namespace Source.Components.Particles;

/// <summary>How a value runs through its points: not at all, straight through two, or on a curve drawn by three or four.</summary>
public enum InterpolationType { None, Lerp, Quadratic, Cubic }

/// <summary>Up to four points of a way.</summary>
public struct Vector3Interpolation(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
{
    public Vector3 a = a, b = b, c = c, d = d;

    /// <param name="kind">Which of the points count.</param>
    /// <param name="t">From 0 to 1.</param>
    public readonly Vector3 At(InterpolationType kind, float t) => kind switch
    {
        InterpolationType.Lerp => Vector3.Lerp(a, b, t),
        InterpolationType.Quadratic => Quadratic(a, b, c, t),
        InterpolationType.Cubic => Vector3.Lerp(Quadratic(a, b, c, t), Quadratic(b, c, d, t), t),
        _ => a,
    };

    private static Vector3 Quadratic(Vector3 a, Vector3 b, Vector3 c, float t) => Vector3.Lerp(Vector3.Lerp(a, b, t), Vector3.Lerp(b, c, t), t);
}

/// <summary>Up to four values that a number runs through.</summary>
public struct FloatInterpolation(float a, float b, float c, float d)
{
    public float a = a, b = b, c = c, d = d;

    public readonly float At(InterpolationType kind, float t) => kind switch
    {
        InterpolationType.Lerp => Mix(a, b, t),
        InterpolationType.Quadratic => Quadratic(a, b, c, t),
        InterpolationType.Cubic => Mix(Quadratic(a, b, c, t), Quadratic(b, c, d, t), t),
        _ => a,
    };

    private static float Quadratic(float a, float b, float c, float t) => Mix(Mix(a, b, t), Mix(b, c, t), t);
    private static float Mix(float from, float to, float t) => from + (to - from) * t;
}

/// <summary>What changes while a particle flies. A channel of kind None is left alone.</summary>
public struct ParticleData
{
    /// <summary>Points relative to the middle of the holder.</summary>
    public InterpolationType interpolatePosition;
    public Vector3Interpolation positionData;
    public InterpolationType interpolateScale;
    public Vector3Interpolation scaleData;

    /// <summary>Degrees.</summary>
    public InterpolationType interpolateRotation;
    public Vector3Interpolation rotationData;
    public InterpolationType interpolateOpacity;
    public FloatInterpolation opacityData;
}

using System.Numerics;

namespace Source.Events.BlitzBingo.Scenes;

/// <summary>A ball that bounces round its room for ever. Balls of one group pass through each other.</summary>
[Requires(typeof(Body))]
public sealed class BallBouncer : Component
{
    private const double ScaleTime = 0.5;

    /// <summary>Units a second.</summary>
    public float minVelocity, startSpeed;

    private Body _rb = null!;

    /// <summary>Before a bump, which changes it.</summary>
    private Vector2 _lastFrameVelocity;

    protected override void OnCreate()
    {
        _rb = GetComponent<Body>()!;
        _rb.Velocity = startSpeed * Vector2.Transform(Vector2.UnitX, Matrix3x2.CreateRotation(Random.Shared.NextSingle() * MathF.Tau));
        _rb.Touched.Add(contact => Bounce(contact.Normal));
    }

    protected override void OnFrame() => _lastFrameVelocity = _rb.Velocity;

    public void Bounce(Vector2 collisionNormal)
    {
        _rb.Velocity = Reflect(_lastFrameVelocity, collisionNormal, minVelocity);
        Transform.ScaleTo(0.5f + Random.Shared.NextSingle() / 2, ScaleTime);
    }

    public static Vector2 Reflect(Vector2 velocity, Vector2 normal, float minVelocity)
    {
        float speed = velocity.Length();
        var way = speed <= 0.00001f ? Vector2.Zero : velocity / speed;
        return Math.Max(speed, minVelocity) * Vector2.Reflect(way, normal);
    }
}

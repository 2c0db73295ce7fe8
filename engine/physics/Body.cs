using System.Numerics;

namespace Engine;

public enum BodyKind
{
    /// <summary>Falls, turns, bounces.</summary>
    Free,

    /// <summary>Stands where it is put: floors and walls.</summary>
    Fixed,

    /// <summary>Moved by tweens or code, and pushes free ones out of its way.</summary>
    Guided,
}

/// <summary>The shape of a body: its object's box, or the largest circle in that, or its points.</summary>
public enum BodyShape { Box, Circle, Points }

/// <summary>Two bodies met.</summary>
/// <param name="Other">The one that was touched.</param>
/// <param name="Normal">Points away from it.</param>
/// <param name="Speed">How fast the two were nearing each other, in units a second.</param>
public readonly record struct BodyContact(Body Other, Vector2 Normal, float Speed);

/// <summary>
/// Lets its object fall and bump into the other bodies of its scene. Lengths are interface units, angles degrees counted like those of
/// the object. Whoever moves the object moves the body.
/// </summary>
public sealed class Body : Component
{
    private readonly List<Body> _touching = [];
    private Vector2 _velocity;
    private float _spin;
    private BodyKind _kind;
    private PhysicsBody? _body;

    [Authored]
    public BodyKind Kind
    {
        get => _kind;
        set
        {
            _kind = value;
            _body?.Change();
        }
    }

    public BodyShape Shape;

    /// <summary>Corners of a bulging shape, from the object's pivot; at most eight.</summary>
    public Vector2[] Points = [];

    /// <summary>1 falls like all others, 0 floats.</summary>
    public float Gravity = 1;

    /// <summary>Mass; 0 goes by the size, a square of 100 units weighs 1.</summary>
    public float Mass;

    /// <summary>How much the air slows its way and its turning.</summary>
    public float Drag, SpinDrag = 0.05f;

    /// <summary>Speed that is left after a bump: 0 lies at once, 1 jumps for ever. Of two bodies the livelier one counts.</summary>
    public float Bounce;
    public float Friction = 0.4f;
    public bool KeepsUpright;

    /// <summary>Feels others, but lets them through.</summary>
    public bool IsSensor;

    /// <summary>Bodies of one group pass through each other.</summary>
    public string Group = "";

    /// <summary>A contact began; heard after the step in which it happened.</summary>
    public Listeners<BodyContact> Touched = new();

    /// <summary>A contact ended; tells the other body.</summary>
    public Listeners<Body> Left = new();

    /// <summary>Units a second.</summary>
    [Authored]
    public Vector2 Velocity
    {
        get => _body?.Velocity ?? _velocity;
        set
        {
            _velocity = value;
            if (_body != null) _body.Velocity = value;
        }
    }

    /// <summary>Degrees a second, against the clock.</summary>
    [Authored]
    public float Spin
    {
        get => _body?.Spin ?? _spin;
        set
        {
            _spin = value;
            if (_body != null) _body.Spin = value;
        }
    }

    /// <summary>All that it touches now.</summary>
    public IReadOnlyList<Body> Touching => _touching;

    /// <summary>Hangs a point of it on a spring that ends at a place of the world. Called again, it moves the spring's end.</summary>
    /// <param name="frequency">Swings a second: more is stiffer.</param>
    public void Pull(Vector2 world, float frequency = 4) => _body?.Pull(world, frequency);

    /// <summary>Takes the spring off.</summary>
    public void LetGo() => _body?.LetGo();

    /// <summary>The bodies at a place of the world, those that came last first.</summary>
    public static List<Body> At(Scene scene, Vector2 world) => PhysicsWorld.Of(scene)?.At(world) ?? [];

    /// <summary>The bodies that a straight line meets, the nearest first.</summary>
    public static List<Body> Along(Scene scene, Vector2 from, Vector2 to) => PhysicsWorld.Of(scene)?.Along(from, to) ?? [];

    internal void Meet(BodyContact contact)
    {
        _touching.Add(contact.Other);
        Touched.Invoke(contact);
    }

    internal void Part(Body other)
    {
        if (_touching.Remove(other)) Left.Invoke(other);
    }

    protected override void OnEnable() => _body = new PhysicsBody(this, _velocity, _spin);

    /// <summary>Between two steps it glides on, so that it never stumbles.</summary>
    protected override void OnFrame() => _body?.Show((float)Time.StepPart);

    protected override void OnDisable()
    {
        _body?.Remove();
        _body = null;
        _touching.Clear();
    }
}

using System.Numerics;
using nkast.Aether.Physics2D;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Point = nkast.Aether.Physics2D.Common.Vector2;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Engine;

/// <summary>The library's side of a body, and the way between the two.</summary>
internal sealed class PhysicsBody
{
    private const float Unit = PhysicsWorld.Unit, ToRadians = MathF.PI / 180;

    /// <summary>The library keeps edges this far apart; without it things would hover over the floor.</summary>
    private const float Skin = 2 * Settings.PolygonRadius;

    private readonly PhysicsWorld _world;
    private readonly nkast.Aether.Physics2D.Dynamics.Body _body;
    private FixedMouseJoint? _spring;
    private Vector2 _size, _before, _now, _shown;
    private float _turnBefore, _turn, _turnShown;

    public PhysicsBody(Body owner, Vector2 velocity, float spin)
    {
        Owner = owner;
        _world = PhysicsWorld.Add(this, owner.SceneObject.Scene!);
        _body = _world.World.CreateBody();
        _body.Tag = owner;
        _body.OnCollision += (one, other, contact) => _world.Begin(one, other, contact);
        _body.OnSeparation += (one, other, _) => _world.End(one, other);
        (_before, _turnBefore) = (_now, _turn) = (_shown, _turnShown) = PlaceOfObject();
        _body.SetTransform(ToPoint(_now), _turn);
        Change();
        (Velocity, Spin) = (velocity, spin);
    }

    public Body Owner { get; }

    public Vector2 Velocity
    {
        get => new Vector2(_body.LinearVelocity.X, _body.LinearVelocity.Y) * Unit;
        set => _body.LinearVelocity = ToPoint(value);
    }

    public float Spin { get => _body.AngularVelocity / ToRadians; set => _body.AngularVelocity = value * ToRadians; }

    private static Point ToPoint(Vector2 units) => new(units.X / Unit, units.Y / Unit);

    private (Vector2 Place, float Turn) PlaceOfObject()
    {
        var world = Owner.Transform.WorldMatrix;
        return (world.Translation, MathF.Atan2(world.M12, world.M11));
    }

    /// <summary>Takes over what was set on the owner.</summary>
    public void Change()
    {
        _body.BodyType = Owner.Kind switch { BodyKind.Fixed => BodyType.Static, BodyKind.Guided => BodyType.Kinematic, _ => BodyType.Dynamic };
        (_body.LinearDamping, _body.AngularDamping, _body.FixedRotation) = (Owner.Drag, Owner.SpinDrag, Owner.KeepsUpright);
        // Its share of gravity is added by hand.
        _body.IgnoreGravity = Owner.Gravity != 1;
        Build(SizeOfObject());
        _body.Awake = true;
    }

    private Vector2 SizeOfObject()
    {
        var m = Owner.Transform.WorldMatrix;
        return new Vector2(new Vector2(m.M11, m.M12).Length(), new Vector2(m.M21, m.M22).Length());
    }

    /// <summary>Makes the shape anew, as large as the object is in the world.</summary>
    private void Build(Vector2 scale)
    {
        _size = scale;
        foreach (var old in _body.FixtureList.ToArray()) _body.Remove(old);
        var box = Owner.Transform is Box itself ? itself.Rect : default;
        var middle = ToPoint(box.Center * scale);
        float width = Math.Max(1, box.Width * scale.X) / Unit, height = Math.Max(1, box.Height * scale.Y) / Unit;
        var fixture = Owner.Shape switch
        {
            BodyShape.Circle => _body.CreateCircle(Math.Min(width, height) / 2, 1, middle),
            BodyShape.Points when Owner.Points.Length > 2 => _body.CreatePolygon(new Vertices(Owner.Points.Select(point => ToPoint(point * scale))), 1),
            _ => _body.CreateRectangle(Math.Max(0.01f, width - Skin), Math.Max(0.01f, height - Skin), 1, middle),
        };
        (fixture.Restitution, fixture.Friction, fixture.IsSensor) = (Owner.Bounce, Owner.Friction, Owner.IsSensor);
        // Equal negative numbers never meet.
        if (Owner.Group != "") fixture.CollisionGroup = (short)-(1 + (uint)Owner.Group.Aggregate(7, (hash, letter) => hash * 31 + letter) % 30000);
        if (Owner.Mass > 0) _body.Mass = Owner.Mass;
    }

    // ---- touch

    public void Pull(Vector2 world, float frequency)
    {
        _body.Awake = true;
        if (_spring == null)
        {
            _spring = new FixedMouseJoint(_body, ToPoint(world)) { Frequency = frequency, DampingRatio = 0.7f, MaxForce = 1000 * _body.Mass };
            _world.World.Add(_spring);
        }
        _spring.WorldAnchorB = ToPoint(world);
    }

    public void LetGo()
    {
        if (_spring == null) return;
        _world.World.Remove(_spring);
        _spring = null;
    }

    public bool Covers(Point point)
    {
        foreach (var fixture in _body.FixtureList)
            if (fixture.TestPoint(ref point)) return true;
        return false;
    }

    public void Remove()
    {
        LetGo();
        _world.World.Remove(_body);
        _world.Remove(this);
    }

    // ---- the object and its body

    /// <summary>Before a step: whoever moved or resized the object meant the body as well.</summary>
    public void FollowObject()
    {
        var (place, turn) = PlaceOfObject();
        var moved = place - _shown;
        float turned = MathF.IEEERemainder(turn - _turnShown, MathF.Tau);
        bool isMoved = moved.LengthSquared() > 1e-4f || MathF.Abs(turned) > 1e-4f;
        if (Owner.Kind == BodyKind.Guided)
        {
            // With a speed of its own it pushes others instead of appearing inside them.
            float step = (float)Time.FixedStep;
            _body.LinearVelocity = isMoved ? ToPoint(moved / step) : default;
            _body.AngularVelocity = isMoved ? turned / step : 0;
            (_shown, _turnShown) = (place, turn);
        }
        else if (isMoved)
        {
            (_now, _turn, _shown, _turnShown) = (_now + moved, _turn + turned, place, turn);
            _body.SetTransform(ToPoint(_now), _turn);
            _body.Awake = true;
        }
        var scale = SizeOfObject();
        // A new shape begins all its contacts anew, so small changes wait until they add up.
        if (Vector2.Distance(scale, _size) > 0.05f * _size.Length()) Build(scale);
        if (_body.IgnoreGravity && Owner.Kind == BodyKind.Free) _body.LinearVelocity += _world.World.Gravity * (Owner.Gravity * (float)Time.FixedStep);
    }

    /// <summary>After a step.</summary>
    public void Remember()
    {
        (_before, _turnBefore) = (_now, _turn);
        (_now, _turn) = (new Vector2(_body.Position.X, _body.Position.Y) * Unit, _body.Rotation);
    }

    /// <summary>Brings the object to where the body is between its last two steps.</summary>
    public void Show(float part)
    {
        if (Owner.Kind != BodyKind.Free) return;
        var place = Vector2.Lerp(_before, _now, part);
        float turn = float.Lerp(_turnBefore, _turn, part);
        if (Vector2.DistanceSquared(place, _shown) < 1e-6f && MathF.Abs(MathF.IEEERemainder(turn - _turnShown, MathF.Tau)) < 1e-5f) return;
        var transform = Owner.Transform;
        var (nowAt, nowTurn) = PlaceOfObject();
        // Moved by somebody else since the last step: the next one takes that over.
        if (Vector2.DistanceSquared(nowAt, _shown) > 1e-4f) return;
        transform.Position = new Vector3(place, transform.Position.Z);
        transform.LocalRotation = transform.LocalRotation with { Z = transform.LocalRotation.Z + (turn - nowTurn) / ToRadians };
        (_shown, _turnShown) = PlaceOfObject();
    }
}

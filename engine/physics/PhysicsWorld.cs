/*
 * Keeps one library world per scene and steps them all when the loop raises StepWorld. In a step
 * the bodies first take over what happened to their objects, then the library computes, then the
 * bodies store the outcome. Contacts that the library reports wait in _news and reach the Body
 * components only after that. Queries take interface units and divide them by Unit.
 */
using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using Point = nkast.Aether.Physics2D.Common.Vector2;

namespace Engine;

/// <summary>The bodies of one scene, so that those of a popup never fall onto the screen behind it.</summary>
internal sealed class PhysicsWorld
{
    /// <summary>The library is made for things between a hand's breadth and a house: 100 units are its metre.</summary>
    public const float Unit = 100;

    /// <summary>
    /// A scene has an entry only while it has bodies: Add makes it, Remove drops it with the last
    /// one.
    /// </summary>
    private static readonly Dictionary<Scene, PhysicsWorld> Worlds = [];

    private readonly List<PhysicsBody> _bodies = [];
    /// <summary>
    /// One is the body to be told; a null Begun means that its contact with Other ended.
    /// </summary>
    private readonly List<(Body One, Body Other, BodyContact? Begun)> _news = [];

    static PhysicsWorld() => Loop.StepWorld += StepAll;

    public World World { get; } = new(new Point(0, -9.81f));

    public static PhysicsWorld? Of(Scene scene) => Worlds.GetValueOrDefault(scene);

    public static PhysicsWorld Add(PhysicsBody body, Scene scene)
    {
        if (!Worlds.TryGetValue(scene, out var world)) Worlds[scene] = world = new PhysicsWorld();
        world._bodies.Add(body);
        return world;
    }

    public void Remove(PhysicsBody body)
    {
        _bodies.Remove(body);
        if (_bodies.Count == 0)
            foreach (var (scene, world) in Worlds)
                if (world == this) Worlds.Remove(scene);
    }

    private static void StepAll()
    {
        if (Worlds.Count == 0) return;
        // Goes over a copy, since listeners run inside Step and may add or drop whole worlds.
        foreach (var world in Worlds.Values.ToArray()) world.Step();
    }

    private void Step()
    {
        foreach (var body in _bodies) body.FollowObject();
        World.Step((float)Time.FixedStep);
        foreach (var body in _bodies) body.Remember();
        // Listeners may hide bodies and bring new ones, which the library forbids inside its step.
        for (int i = 0; i < _news.Count; i++)
        {
            // Counting by index allows listeners to cause further news, which is handled in this
            // same pass.
            var (one, other, begun) = _news[i];
            if (!one.IsActiveAndEnabled) continue;
            if (begun is { } contact) one.Meet(contact);
            else one.Part(other);
        }
        _news.Clear();
    }

    public bool Begin(Fixture one, Fixture other, nkast.Aether.Physics2D.Dynamics.Contacts.Contact contact)
    {
        contact.GetWorldManifold(out var normal, out _);
        // It points from the first to the second.
        var away = new Vector2(normal.X, normal.Y) * (contact.FixtureA == one ? -1 : 1);
        var speed = (one.Body.LinearVelocity - other.Body.LinearVelocity) * Unit;
        // Falling at 3 metres a second onto a fixed floor, away is (0, 1) and speed (0, -300), so
        // 300 is reported; bodies moving apart give 0.
        _news.Add((Owner(one), Owner(other), new BodyContact(Owner(other), away, Math.Max(0, -Vector2.Dot(new Vector2(speed.X, speed.Y), away)))));
        return true;
    }

    public void End(Fixture one, Fixture other) => _news.Add((Owner(one), Owner(other), null));

    private static Body Owner(Fixture fixture) => (Body)fixture.Body.Tag;

    public List<Body> At(Vector2 world)
    {
        var point = new Point(world.X, world.Y) / Unit;
        var found = new List<Body>();
        for (int i = _bodies.Count - 1; i >= 0; i--)
            if (_bodies[i].Covers(point)) found.Add(_bodies[i].Owner);
        return found;
    }

    public List<Body> Along(Vector2 from, Vector2 to)
    {
        var found = new List<(float Part, Body Body)>();
        if (from == to) return [];
        World.RayCast((fixture, _, _, part) =>
        {
            found.Add((part, Owner(fixture)));
            // 1 keeps the ray at full length, so farther hits are reported too; they need sorting
            // afterwards.
            return 1;
        }, new Point(from.X, from.Y) / Unit, new Point(to.X, to.Y) / Unit);
        return [.. found.OrderBy(hit => hit.Part).Select(hit => hit.Body).Distinct()];
    }
}

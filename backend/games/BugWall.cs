using System.Globalization;
using System.Numerics;
using System.Text;
using System.Xml.Linq;

namespace Backend.Games;

/// <summary>
/// The wall through which bugs fall, past the bumpers that players see on their screen: its file tells where everything stands,
/// from the middle of the field.
/// </summary>
public sealed class BugWall
{
    /// <summary>Clients show this many steps a second.</summary>
    public const int StepsInSecond = 60;

    /// <summary>Before that the player hears how the bugs are counted down.</summary>
    private const int Waits = StepsInSecond;

    /// <summary>So long it is seen in its door.</summary>
    private const int Rests = StepsInSecond / 2;

    private const int MostSteps = 600, MostTries = 50;

    /// <summary>Units of the screen for one of those that clients read.</summary>
    private const float Unit = 0.775f;

    // Lengths in units of the screen, times in seconds.
    private const float Gravity = 800, Air = 0.995f, Bounce = 0.6f, Push = 60, HalfWidth = 330;
    private const float BetweenBugAndBumper = 32, BetweenBugAndPost = 26, PostsAboveDoors = 38, LandsAboveDoors = 32;

    private readonly Vector2[] _places, _bumpers, _doors, _posts;

    public BugWall(string file)
    {
        var parts = XDocument.Load(file).Descendants("use").ToLookup(part => (string?)part.Attribute("template"), part => Read((string?)part.Attribute("pos") ?? "0 0"));
        (_places, _bumpers, _doors) = ([.. parts["ramsesbug/socket"]], [.. parts["ramsesbug/bumper"]], [.. parts["ramsesbug/door"]]);
        _posts = [.. _doors.Zip(_doors.Skip(1), (left, right) => (left + right) / 2 + new Vector2(0, PostsAboveDoors))];
    }

    public int Places => _places.Length;

    /// <summary>
    /// Lets a bug fall from a place. From nearly each it finds the dearest door easily; so that doors may hold much, those above the
    /// worth of a bug open the more seldom the more they hold. Else it falls anew, before anybody has seen it.
    /// </summary>
    public BugFall Drop(int place, long[] prizes, double worth, Func<int, int> draw)
    {
        BugFall? cheapest = null;
        for (var tries = 0; tries < MostTries; tries++)
        {
            var luck = new Random(draw(int.MaxValue));
            var fall = Drop(place, luck);
            if (luck.NextDouble() * prizes[fall.Door] <= worth) return fall;
            if (cheapest == null || prizes[fall.Door] < prizes[cheapest.Door]) cheapest = fall;
        }
        return cheapest!;
    }

    private BugFall Drop(int place, Random luck)
    {
        var fall = new BugFall();
        var (at, way) = (_places[place], new Vector2(Chance(5), 0));
        for (var step = 0; step < Waits; step++) fall.Path.Add(at);
        while (fall.Path.Count < MostSteps && at.Y > _doors[0].Y + LandsAboveDoors)
        {
            way = (way - new Vector2(0, Gravity / StepsInSecond)) * Air;
            at += way / StepsInSecond;
            if (Math.Abs(at.X) > HalfWidth) (at.X, way.X) = (Math.Sign(at.X) * HalfWidth, -way.X * Bounce);
            foreach (var bumper in _bumpers) Touch(bumper, BetweenBugAndBumper);
            foreach (var post in _posts) Touch(post, BetweenBugAndPost);
            fall.Path.Add(at);
        }
        for (var step = 0; step < Rests; step++) fall.Path.Add(at);
        fall.Door = Array.IndexOf(_doors, _doors.MinBy(door => Math.Abs(door.X - at.X)));
        return fall;

        void Touch(Vector2 other, float distance)
        {
            var gap = at - other;
            if (gap.LengthSquared() >= distance * distance || gap == Vector2.Zero) return;
            var normal = Vector2.Normalize(gap);
            at = other + normal * distance;
            var speed = Vector2.Dot(way, normal);
            if (speed >= 0) return;
            // A little of its own accord, or it might balance there for ever.
            way += new Vector2(Chance(Push), 0) - (1 + Bounce) * speed * normal;
            fall.Hits.Add(fall.Path.Count);
        }

        float Chance(float most) => (luck.NextSingle() * 2 - 1) * most;
    }

    /// <summary>Each bug's way as clients read it: a place for every step, y downwards, and nothing as long as it rests.</summary>
    public static string WritePaths(IReadOnlyList<BugFall> falls)
    {
        var text = new StringBuilder("[");
        foreach (var fall in falls)
        {
            text.Append(text.Length > 1 ? ",[" : "[");
            for (var step = 0; step < fall.Path.Count; step++)
            {
                if (step > 0) text.Append(',');
                if (step > 0 && fall.Path[step] == fall.Path[step - 1]) text.Append("null");
                else text.Append('[').Append((int)MathF.Round(fall.Path[step].X / Unit)).Append(',').Append((int)MathF.Round(-fall.Path[step].Y / Unit)).Append(']');
            }
            text.Append(']');
        }
        return text.Append(']').ToString();
    }

    /// <summary>For every step the bugs that hit something.</summary>
    public static string WriteHits(IReadOnlyList<BugFall> falls)
    {
        var steps = new List<int>[falls.Max(fall => fall.Path.Count)];
        for (var bug = 0; bug < falls.Count; bug++)
            foreach (var step in falls[bug].Hits)
                if ((steps[step] ??= []) is var bugs && !bugs.Contains(bug)) bugs.Add(bug);
        return $"[{string.Join(',', steps.Select(bugs => $"[{string.Join(',', bugs ?? [])}]"))}]";
    }

    private static Vector2 Read(string place)
    {
        var numbers = Array.ConvertAll(place.Split(' '), number => float.Parse(number, CultureInfo.InvariantCulture));
        return new Vector2(numbers[0], numbers[1]);
    }
}

/// <summary>How a bug has fallen: where it was at every step, at which of them it hit something, and the door behind which it vanished.</summary>
public sealed class BugFall
{
    public List<Vector2> Path { get; } = [];
    public List<int> Hits { get; } = [];
    public int Door { get; set; }

    public TimeSpan Time => TimeSpan.FromSeconds((double)Path.Count / BugWall.StepsInSecond);
}

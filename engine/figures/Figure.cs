using System.Numerics;

namespace Engine;

/// <summary>
/// Brings the objects below it to life: its clips turn, move and show them by their names. Moments and ends are told whoever looks, but
/// a figure that nobody sees moves nothing.
/// </summary>
public sealed class Figure : Component
{
    /// <summary>Parts and movements are measured on this grid, whatever the figure's size.</summary>
    private const float Grid = 128;

    /// <summary>How long a figure takes from one clip into the next.</summary>
    private const double MixSeconds = 0.15;

    private sealed class Run(string name, FigureClip clip, bool loops, Action? then)
    {
        public readonly string Name = name;
        public readonly FigureClip Clip = clip;
        public readonly bool Loops = loops;
        public readonly Action? Then = then;
        public double Time;
        public bool IsOver;

        /// <summary>Hears whether it came to its end.</summary>
        public TaskCompletionSource<bool>? Waiting;
    }

    private struct Pose
    {
        public static readonly Pose Rest = new() { Size = Vector2.One, Opacity = 1, Shows = -1 };

        public Vector2 Way, Size;
        public float Turn, Opacity;

        /// <summary>Below 0: as it rests.</summary>
        public float Shows;

        public static Pose Mix(in Pose from, in Pose to, float part) => new()
        {
            Way = Vector2.Lerp(from.Way, to.Way, part), Size = Vector2.Lerp(from.Size, to.Size, part),
            Turn = float.Lerp(from.Turn, to.Turn, part), Opacity = float.Lerp(from.Opacity, to.Opacity, part), Shows = to.Shows,
        };
    }

    /// <summary>A moved object and how it rests. Public members, so that a copy of a figure in motion knows how its own parts rest.</summary>
    private sealed class Part
    {
        public Transform Transform = null!;
        public CanvasGroup? Group;
        public Vector3 Place, Rotation, Scale;
        public float Alpha;
        public bool IsActive, ComesAndGoes;
    }

    [Authored] private Part[]? _parts;
    private Pose[] _poses = [], _before = [];
    private Run? _run;
    private string _first = "";
    private double _mixLeft;
    private bool _isDue;

    public FigureClip[] Clips = [];

    /// <summary>1 is the speed that the clips are written for, 0 stands still.</summary>
    public double Speed = 1;

    /// <summary>A moment of a clip came; tells its name.</summary>
    public Listeners<string> Reached = new();

    /// <summary>A clip came to its end, a looping one after each round; tells its name.</summary>
    public Listeners<string> Ended = new();

    /// <summary>What it plays, or played last; empty while it rests. In a scene file, what it begins with.</summary>
    [Authored]
    public string Plays
    {
        get => _run?.Name ?? _first;
        set
        {
            // The clips of a file may follow after this line.
            if (IsCreated) Play(value);
            else _first = value;
        }
    }

    /// <summary>Whether a clip is on its way: one that loops always is.</summary>
    public bool IsPlaying => _run is { IsOver: false };

    public bool Has(string clip) => Find(clip) != null;

    /// <summary>For scene files, too: press="#pig.Play(crack)".</summary>
    public void Play(string clip) => Begin(clip, null, null);

    /// <summary>Plays a clip from its beginning, in the place of the one before.</summary>
    /// <param name="then">Called once at its end; never when something else is played before.</param>
    /// <param name="loop">What the clip itself says, if nothing is said.</param>
    public void Play(string clip, Action? then = null, bool? loop = null) => Begin(clip, then, loop);

    /// <summary>The same to be awaited: false when something else was played before its end, or when the figure is gone.</summary>
    public Task<bool> PlayAsync(string clip)
    {
        if (Begin(clip, null, false) is not { } run) return Task.FromResult(false);
        run.Waiting = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        return run.Waiting.Task;
    }

    /// <summary>Ends what it plays; all parts go back to where the scene file puts them.</summary>
    public void Rest()
    {
        Leave();
        (_first, _mixLeft) = ("", 0);
        Show();
    }

    /// <summary>The pictures that it is to wear are on their way.</summary>
    public bool IsDressing { get; private set; }

    /// <summary>
    /// Puts on the pictures of another folder, as for the next of several chests: each part takes the one that is called like its own.
    /// </summary>
    public async Task DressAsync(string folder)
    {
        var images = SceneObject.GetComponentsInChildren<Image>(includeInactive: true).FindAll(image => image.Sprite.IsAlive());
        string Other(Image image) => $"{folder}/{image.Sprite!.Name[(image.Sprite.Name.LastIndexOf('/') + 1)..]}".ToLowerInvariant();
        IsDressing = true;
        try
        {
            await SceneFiles.PrepareAsync(images.Select(image => (Other(image), typeof(Sprite))));
        }
        finally
        {
            IsDressing = false;
        }
        foreach (var image in images)
            if (image.IsAlive() && SceneFiles.FindAsset<Sprite>(Other(image)) is { } sprite) image.Sprite = sprite;
    }

    private FigureClip? Find(string name) => Array.Find(Clips, clip => clip.IsCalled(name));

    private Run? Begin(string name, Action? then, bool? loop)
    {
        if (Find(name) is not { } clip)
        {
            LogConsole.Error($"{this} has no clip '{name}'.{Nearest.Hint(name, Clips.SelectMany(clip => clip.Name.Split(' ')))}");
            return null;
        }
        if (_run != null && _parts != null)
        {
            _poses.CopyTo(_before, 0);
            _mixLeft = MixSeconds;
        }
        Leave();
        _isDue = true;
        return _run = new Run(name, clip, loop ?? clip.Loop, then);
    }

    private void Leave()
    {
        var left = _run;
        _run = null;
        left?.Waiting?.TrySetResult(false);
    }

    // ---- life

    protected override void OnCreate()
    {
        var moves = Clips.SelectMany(clip => clip.Moves).ToArray();
        var parts = new List<(string Name, SceneObject Thing)>();
        foreach (var name in moves.Select(move => move.Part).Distinct())
            if (FindPart(SceneObject, name) is { } thing) parts.Add((name, thing));
            else LogConsole.Warning($"{this} has no part '{name}'.");
        foreach (var move in moves) move.Index = parts.FindIndex(part => part.Name == move.Part);
        _parts ??= [.. parts.Select((part, i) => Measure(part.Thing, moves.Where(move => move.Index == i)))];
        (_poses, _before) = (new Pose[_parts.Length], new Pose[_parts.Length]);
        Array.Fill(_poses, Pose.Rest);
        if (_run == null && _first != "") Play(_first);
        Show();
    }

    private static SceneObject? FindPart(SceneObject below, string name)
    {
        foreach (var child in below.ChildList)
            if (child.Name == name) return child;
        foreach (var child in below.ChildList)
            if (FindPart(child, name) is { } found) return found;
        return null;
    }

    private static Part Measure(SceneObject thing, IEnumerable<FigureMove> moves)
    {
        var group = moves.Any(move => move.Fade != null) ? thing.GetComponent<CanvasGroup>() ?? thing.AddComponent<CanvasGroup>() : null;
        return new Part
        {
            Transform = thing.Transform, Group = group, Alpha = group?.Alpha ?? 1, Rotation = thing.Transform.LocalRotation,
            Scale = thing.Transform.LocalScale, IsActive = thing.ActiveSelf, ComesAndGoes = moves.Any(move => move.Show != null),
            Place = thing.Transform is Box box ? new Vector3(box.AnchoredPosition, 0) : thing.Transform.LocalPosition,
        };
    }

    protected override void OnFrame()
    {
        double time = Time.Delta * Math.Max(0, Speed);
        if (time > 0 && _run is { IsOver: false } run)
        {
            _isDue = true;
            Advance(run, time);
        }
        if (time > 0 && _mixLeft > 0) (_mixLeft, _isDue) = (_mixLeft - time, true);
        if (_isDue && Sight.Reaches(Box)) Show();
    }

    protected override void OnDestroy() => Leave();

    private void Advance(Run run, double time)
    {
        var clip = run.Clip;
        // Whoever hears of a moment may play something else.
        while (_run == run)
        {
            double from = run.Time, to = from + time;
            bool ends = to >= clip.Seconds;
            run.Time = ends ? clip.Seconds : to;
            foreach (var moment in clip.Events)
                if (_run == run && moment.At >= from && (moment.At < to || ends)) Reached.Invoke(moment.Name);
            if (!ends || _run != run) return;
            if (run.Loops) run.Time = 0;
            else
            {
                run.IsOver = true;
                run.Waiting?.TrySetResult(true);
            }
            Ended.Invoke(run.Name);
            if (run.IsOver)
            {
                run.Then?.Invoke();
                return;
            }
            // After a long stall one round is enough.
            time = clip.Seconds > 0 ? (to - clip.Seconds) % clip.Seconds : 0;
            if (time == 0) return;
        }
    }

    // ---- looks

    private void Show()
    {
        if (_parts == null) return;
        _isDue = false;
        Array.Fill(_poses, Pose.Rest);
        if (_run is { } run)
            foreach (var move in run.Clip.Moves)
                if (move.Index >= 0) Add(ref _poses[move.Index], move, run);
        float unit = Math.Max(Box.Size.X, Box.Size.Y) / Grid, part = _mixLeft <= 0 ? 1 : Ease.InOutSine.At((float)(1 - _mixLeft / MixSeconds));
        for (int i = 0; i < _parts.Length; i++)
        {
            if (part < 1) _poses[i] = Pose.Mix(_before[i], _poses[i], part);
            Place(_parts[i], _poses[i], unit);
        }
    }

    private static void Add(ref Pose pose, FigureMove move, Run run)
    {
        var clip = run.Clip;
        bool closed = clip.Loop && move.From == null && move.To == null;
        double from = move.From ?? 0, length = (move.To ?? clip.Seconds) - from;
        double way = length > 0 ? Math.Clamp((run.Time - from) / length, 0, 1) : run.Time < from ? 0 : 1;
        pose.Way += new Vector2(move.X?.At(way, closed) ?? 0, -(move.Y?.At(way, closed) ?? 0));
        pose.Size *= new Vector2(move.Width?.At(way, closed) ?? 1, move.Height?.At(way, closed) ?? 1);
        pose.Turn -= move.Turn?.At(way, closed) ?? 0;
        pose.Opacity *= move.Fade?.At(way, closed) ?? 1;
        if (move.Show is { } show) pose.Shows = Math.Abs(pose.Shows) * show.Step(way, closed);
    }

    private static void Place(Part part, in Pose pose, float unit)
    {
        var transform = part.Transform;
        if (transform.SceneObject.IsDestroyed) return;
        var place = part.Place + new Vector3(pose.Way * unit, 0);
        if (transform is Box box) box.AnchoredPosition = new Vector2(place.X, place.Y);
        else transform.LocalPosition = place;
        transform.LocalRotation = part.Rotation with { Z = part.Rotation.Z + pose.Turn };
        transform.LocalScale = part.Scale * new Vector3(pose.Size, 1);
        if (part.Group is { } group) group.Alpha = part.Alpha * pose.Opacity;
        if (part.ComesAndGoes) transform.SceneObject.SetActive(pose.Shows < 0 ? part.IsActive : pose.Shows > 0);
    }
}

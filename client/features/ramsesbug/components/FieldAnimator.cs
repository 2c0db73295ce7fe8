using System.Numerics;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Source.Events.RamsesBug.Components;

/// <summary>Shows how the backend has let the bugs fall: each is led through its recorded places.</summary>
public sealed class FieldAnimator : Component
{
    /// <summary>Units of the screen for one of the backend's.</summary>
    private const float Unit = 0.775f;

    /// <summary>Recorded steps a second.</summary>
    public float targetFPS = 60;
    public Jukebox? collisionSounds;

    /// <summary>Lead one bug each.</summary>
    public List<Box> driver = [];

    /// <summary>Holds all bumpers.</summary>
    public SceneObject? bumpers;

    public event Action? simulationComplete;

    /// <summary>By driver and step; nothing while a bug rests.</summary>
    private Vector2?[,]? _driverPaths;
    private List<bool> _collisions = [];
    private string _positionData = "", _collisionData = "";

    /// <summary>Throws what a reader of JSON throws, and keeps what it had, when the text makes no sense.</summary>
    public string PositionData
    {
        get => _positionData;
        set
        {
            var text = Regex.Unescape(value);
            var paths = JaggedToMultidimensional(JArray.Parse(text).Select(path => path.Select(Read).ToList()).ToList());
            if (paths.Length == 0) throw new FormatException("No bug has fallen.");
            (_positionData, _driverPaths) = (text, paths);
        }
    }

    public string CollisionData
    {
        get => _collisionData;
        set
        {
            var text = Regex.Unescape(value);
            (_collisions, _collisionData) = ([.. JArray.Parse(text).Select(step => ((JArray)step).Count > 0)], text);
        }
    }

    private static Vector2? Read(JToken step) => step is JArray place ? new Vector2((int)place[0] * Unit, -(int)place[1] * Unit) : null;

    public static T?[,] JaggedToMultidimensional<T>(IReadOnlyList<IReadOnlyList<T?>> rows)
    {
        var grid = new T?[rows.Count, rows.Max(row => (int?)row.Count) ?? 0];
        for (int i = 0; i < rows.Count; i++)
            for (int j = 0; j < rows[i].Count; j++)
                grid[i, j] = rows[i][j];
        return grid;
    }

    /// <summary>Sets the bugs on their drivers, where they begin.</summary>
    public void SetupSimulation(List<Box> bugs)
    {
        if (_driverPaths == null)
        {
            Log.Error("There was no PositionData provided to play the animation!");
            return;
        }
        MoveDriversToPosition(0);
        foreach (var (bug, leader) in bugs.Zip(driver))
        {
            leader.SceneObject.SetActive(true);
            bug.SceneObject.SetParent(leader.SceneObject, keepWorldPlace: false);
            bug.LocalPosition = Vector3.Zero;
        }
    }

    /// <summary>Nobody falls any more; the bugs are where they belong.</summary>
    public void Rest()
    {
        foreach (var leader in driver) leader.SceneObject.SetActive(false);
    }

    public void Simulate() => this.StartRoutine(Play());

    private IEnumerator<Wait> Play()
    {
        int frames = _driverPaths!.GetLength(1), frame = 0;
        double delay = 1 / targetFPS, wait = 0;
        Show(0);
        while (true)
        {
            do
            {
                yield return Wait.Frame;
                wait += Time.Delta;
            }
            while (wait <= delay);
            int steps = (int)(wait / delay);
            frame += steps;
            wait -= steps * delay; // dropped, it would make the bugs slower on most screens
            if (frame >= frames) break;
            Show(frame);
        }
        MoveDriversToPosition(frames - 1);
        _ = Jukebox.PlayOneShot("ramsesbug/sounds/ball_final");
        simulationComplete?.Invoke();
    }

    private void Show(int frame)
    {
        MoveDriversToPosition(frame);
        if (frame < _collisions.Count && _collisions[frame]) collisionSounds?.PlayRandomTrack();
        foreach (var bumper in _bumpers ??= bumpers?.GetComponentsInChildren<Bumper>() ?? [])
            foreach (var bug in driver)
                bumper.Feel(bug);
    }

    private List<Bumper>? _bumpers;

    public void MoveDriversToPosition(int frame)
    {
        for (int i = 0; i < _driverPaths!.GetLength(0) && i < driver.Count; i++)
            if (_driverPaths[i, frame] is { } place) driver[i].LocalPosition = new Vector3(place, 0);
    }
}

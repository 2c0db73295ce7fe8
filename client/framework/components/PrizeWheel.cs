using System.Numerics;

namespace Source.Components.Misc;

/// <summary>
/// A wheel of prizes that turns until the field which the backend has chosen stands below the pointer. What passes there lights
/// up, and the rings of lamps take turns. Its parts are known by their names: "Spinner" turns and holds the fields in order,
/// "Highlighter" is the pointer, "Jukebox" has the tracks "Spin", "Ping" and for the end whatever the wheel plays.
/// </summary>
public abstract class PrizeWheel : Component
{
    private const double LampTime = 0.22;

    /// <summary>Whole turns that every spin makes besides its way.</summary>
    public int minimumRotations = 3;

    /// <summary>Seconds.</summary>
    public float rotationTime = 6;
    public Curve animationCurve = new(new Vector2(0, 0), new Vector2(0.05f, 0.015f), new Vector2(0.2f, 0.22f),
        new Vector2(0.45f, 0.68f), new Vector2(0.7f, 0.92f), new Vector2(0.88f, 0.99f), new Vector2(1, 1));
    public Listeners onSpinComplete = new();

    private SceneObject? _firstLamps, _secondLamps;
    private TweenAnimation[] _pointerTweens = [];
    private Tween? _turn;

    public IReadOnlyList<WheelField> Fields { get; private set; } = [];
    public int FieldInFocus { get; private set; }
    public bool IsSpinning { get; private set; }

    protected Transform Spinner { get; private set; } = null!;
    protected Jukebox? Jukebox { get; private set; }
    protected int WinningField { get; private set; }

    /// <summary>By how much the wheel has turned when the second field stands below the pointer.</summary>
    protected abstract float DegreesToNextField { get; }

    /// <summary>The place of the spinner at which a field stands right below the pointer.</summary>
    protected float AngleOf(int field) => DegreesToNextField * field;

    public virtual void Setup(int winningField, IReadOnlyList<long> fieldPrizes)
    {
        SceneObject? Part(string name) => Transform.FindDeep(name)?.SceneObject;
        Spinner = Part("Spinner")!.Transform;
        (_firstLamps, _secondLamps) = (Part("Electro Ring 1"), Part("Electro Ring 2"));
        _pointerTweens = [.. Part("Highlighter")?.GetComponents<TweenAnimation>() ?? []];
        Jukebox = Part("Jukebox")?.GetComponent<Jukebox>();
        Fields = Spinner.SceneObject.GetComponentsInChildren<WheelField>(includeInactive: true);
        WinningField = winningField;
        foreach (var (field, prize) in Fields.Zip(fieldPrizes)) field.PrizeAmount = prize;
    }

    /// <summary>Turns by that much and by the whole turns, clockwise.</summary>
    protected void Turn(float degrees, Action stopped)
    {
        IsSpinning = true;
        SwitchLamps();
        Rotate(-(minimumRotations * 360 + degrees), rotationTime, animationCurve, () =>
        {
            IsSpinning = false;
            FocusField(); // the last step may have been a long one
            stopped();
        });
    }

    /// <summary>Lets the winning field stand exactly below the pointer, wherever the wheel is.</summary>
    protected void Snap(double seconds, Action stopped)
    {
        IsSpinning = false;
        FieldInFocus = WinningField;
        float way = (AngleOf(WinningField) - Spinner.LocalRotation.Z) % 360;
        Rotate(way > 180 ? way - 360 : way < -180 ? way + 360 : way, seconds, Ease.OutQuad, stopped);
    }

    private void Rotate(float degrees, double seconds, Curve curve, Action stopped)
    {
        _turn?.Kill();
        var start = Spinner.LocalRotation;
        _turn = Spinner.RotateTo(start with { Z = start.Z + degrees }, seconds).SetEase(curve).OnComplete(stopped);
    }

    public void Stop() => _turn?.Kill();

    protected override void OnDestroy() => Stop();

    protected override void OnFrame()
    {
        if (IsSpinning) FocusField();
    }

    private void FocusField()
    {
        float fields = Spinner.LocalRotation.Z / DegreesToNextField + 0.5f;
        int field = (int)MathF.Floor(fields) % Fields.Count;
        if (field < 0) field += Fields.Count;
        if (field == FieldInFocus) return;
        FieldInFocus = field;
        foreach (var tween in _pointerTweens) tween.Tween?.Restart();
        Jukebox?.PlayTrack("Ping");
        Fields[field].Highlight();
    }

    private void SwitchLamps()
    {
        bool isFirst = _firstLamps?.ActiveSelf != true || !IsSpinning;
        _firstLamps?.SetActive(isFirst);
        _secondLamps?.SetActive(!isFirst || !IsSpinning);
        if (IsSpinning) this.DelayActionWithId("lamps", SwitchLamps, LampTime);
    }
}

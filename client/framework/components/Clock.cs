namespace Source.Components.Misc;

/// <summary>Ticks again and again, if wanted not quite evenly.</summary>
public sealed class Clock : Component
{
    /// <summary>Seconds before the first tick, and between two; the fluctuation is spread around that.</summary>
    public float initialDelay, delay = 1, fluctuation;
    public bool startActive;
    public Listeners onClock = new();

    private bool _isActive;

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value) return;
            _isActive = value;
            if (!value) StopAllRoutines();
            else if (SceneObject.ActiveInHierarchy) StartRoutine(Tick()); // else when it appears
        }
    }

    public void StartClock() => IsActive = true;
    public void StopClock() => IsActive = false;

    public float GetNextInterval() => delay + fluctuation * (Random.Shared.NextSingle() - 0.5f);

    protected override void OnStart()
    {
        if (startActive) IsActive = true;
    }

    /// <summary>Hiding the object stopped it.</summary>
    protected override void OnEnable()
    {
        if (_isActive) StartRoutine(Tick());
    }

    private IEnumerator<Wait> Tick()
    {
        if (initialDelay > 0) yield return Wait.Seconds(initialDelay);
        while (_isActive)
        {
            onClock.Invoke();
            yield return Wait.Seconds(GetNextInterval());
        }
    }
}

namespace Source.Features.Piggybank.Components.Pig;

/// <summary>The pig itself. A stage is what it wears and how full its window is.</summary>
public sealed class Pig : Component
{
    private const string Audio = "piggybank/Audio/";

    public Figure? skeletonGraphic;
    public Jukebox? jukebox;

    /// <summary>What it wears from the second stage on, one thing more with each.</summary>
    public SceneObject[] treasures = [];

    /// <summary>A season's hat makes way for the crown, the last of them.</summary>
    public SceneObject? hat;

    /// <summary>The window in its flank, and how it looks: empty, and for each stage.</summary>
    public Image? window, eyes;
    public Sprite[] windows = [];

    /// <summary>As long as nobody can break it, it has nothing to fear.</summary>
    public Sprite? calm, worried;
    public SceneObject? hammer;

    private int _currentState;

    public void Init(int stateIndex)
    {
        _currentState = Math.Max(1, stateIndex);
        Dress(stateIndex);
        Sound("pig");
        Sound("coin1", 0.4);
        Sound("coin2", 0.8);
        Sound("coin3", 1.2);
        skeletonGraphic!.Play($"{_currentState}-open", Idle);
    }

    public void ChangeState(int stateIndex)
    {
        var clip = $"{_currentState}-changeto-{stateIndex}";
        _currentState = stateIndex;
        skeletonGraphic!.Play(clip, Idle);
    }

    /// <summary>The clip changes the pig's clothes while nobody can see how.</summary>
    public void OnReached(string moment)
    {
        if (moment == "dress") Dress(_currentState);
    }

    /// <summary>The hammer falls. It takes some blows until the pig bursts.</summary>
    public void Collect(Action completeCallback)
    {
        int stage = Math.Max(1, _currentState);
        const double start = 0.15;
        Sound("hammer_rotate", start + 0.3);
        Sound("hammer-hit", start + 2.3);
        Sound("piggy-crack", start + 2.4);
        Sound("breaking-piggy", start + 5);
        skeletonGraphic!.Play($"{stage}-crash", () =>
        {
            Crashed(stage);
            completeCallback();
        });
    }

    public void Crashed(int stage)
    {
        _currentState = 0;
        skeletonGraphic!.Play($"{Math.Max(1, stage)}-crash-idle");
    }

    private void Idle() => skeletonGraphic!.Play($"{_currentState}-idle");

    private void Dress(int stage)
    {
        foreach (var (i, treasure) in treasures.Index()) treasure.SetActive(stage > i + 1);
        hat?.SetActive(stage <= treasures.Length);
        window?.Sprite = windows[Math.Clamp(stage, 0, windows.Length - 1)];
        eyes?.Sprite = stage > 0 ? worried : calm;
        hammer?.SetActive(stage > 0);
    }

    private void Sound(string name, double delay = 0) => this.DelayAction(() => jukebox?.PlayTrack(Audio + name), delay);
}

using Source.Components.TopBar;

namespace Source.Components.Misc;

/// <summary>Lets chips fly from one object to the player's purse, or to another object, over all screens. With rewards it lets fly whatever of them belongs into a purse.</summary>
public sealed class ChipsStream : Component
{
    private static readonly List<ChipsStream> Ready = [];

    public bool flyOnAwake;

    /// <summary>Its own object when nothing else is said.</summary>
    public Transform? start;

    /// <summary>The player's purse when nothing else is said.</summary>
    public Transform? end;

    /// <summary>How rich the stream is, from 0 to 1.</summary>
    public float amount = 0.5f;

    /// <summary>Seconds from the first chip to the last.</summary>
    public float time = 2;
    public bool flyLinear;

    /// <summary>What will fly; none while nobody has said it: then it is chips.</summary>
    private Dictionary<Money, long>? _rewards;
    private bool _isWaiting;
    private SceneController? _screen;

    /// <summary>One that may let chips fly on a screen, if that is not the lobby or a game, where players win all the time.</summary>
    internal static ChipsStream? ReadyOn(SceneController? screen) =>
        screen is null or IBaseScene ? null : Ready.Find(stream => stream.end == null && stream.SceneObject.Scene == screen.SceneObject.Scene);

    protected override void OnEnable() => Ready.Add(this);

    protected override void OnDisable() => Ready.Remove(this);

    protected override void OnStart()
    {
        if (flyOnAwake) MakeItRain();
    }

    /// <summary>Of chips that the player has already: the purse shows them only when they have flown there.</summary>
    public void HoldBack(long chips) => HoldBack(new Dictionary<Money, long> { [Money.Chips] = chips });

    /// <summary>Of rewards that are booked already. They fly when the screen closes, if not before.</summary>
    public void HoldBack(IEnumerable<RewardHelper.Reward> rewards) => HoldBack(Purse.SumsOf(rewards));

    private void HoldBack(Dictionary<Money, long> rewards)
    {
        App.Instance.Purse.LetGo(this);
        _rewards = rewards;
        foreach (var (kind, sum) in rewards) App.Instance.Purse.HoldBack(this, kind, sum);
        if (!_isWaiting) App.Instance.Scenes.SceneCloseRequested += OnCloseRequested;
        (_isWaiting, _screen) = (true, SceneObject.Scene?.GetSceneController());
    }

    private void OnCloseRequested(Scene scene)
    {
        if (_isWaiting && scene == SceneObject.Scene) MakeItRain();
    }

    protected override void OnDestroy()
    {
        if (App.Instance is not { Purse: { } purse }) return;
        // A screen without an exit goes before it can tell.
        if (_isWaiting && _screen is { IsClosing: true }) MakeItRain();
        StopWaiting();
        purse.LetGo(this);
    }

    private void StopWaiting()
    {
        if (_isWaiting) App.Instance.Scenes.SceneCloseRequested -= OnCloseRequested;
        _isWaiting = false;
    }

    public void MakeItRain()
    {
        StopWaiting();
        if (end != null) Effects.ChipsStream(start ?? Transform, end, amount, time, flyLinear);
        else if (_rewards == null) Fly(Money.Chips, 0);
        else foreach (var (kind, sum) in _rewards) Fly(kind, sum);
        _rewards = null;
    }

    /// <summary>Whatever of these belongs into a purse.</summary>
    public void MakeItRain(IEnumerable<RewardHelper.Reward> rewards)
    {
        _rewards = Purse.SumsOf(rewards);
        MakeItRain();
    }

    private void Fly(Money kind, long sum) => App.Instance.Purse.Fly(kind, start ?? Transform, sum, this, amount, time, flyLinear);
}

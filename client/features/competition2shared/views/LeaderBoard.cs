/*
 * Keeps a list of racers in step with a track, once a second while the view is enabled. Refresh
 * compares the lines with the track's racers, rebuilds them all when they no longer match, then
 * fills in late avatars and lets the subclass align them. Place numbers don't wait for that: each
 * line listens to its racer's PlaceChanged.
 */
using Source.Components.SwitchView;
using Source.Events.Competition2Shared.Components;

namespace Source.Events.Competition2Shared.Views;

/// <summary>Who rides in which place. The lines change places while the player looks.</summary>
public abstract class LeaderBoard<TRacer, TEntry> : SwitchViewController where TRacer : Runner where TEntry : LeaderBoardLine<TRacer>
{
    private const double ListRefreshRate = 1;

    public TEntry? listEntryUser, listEntryDefault;

    private Track<TRacer>? _raceTrack;

    protected List<TEntry> Entries { get; } = [];

    public void Activate(Track<TRacer> raceTrack)
    {
        // Set before the view is switched on, because Refresh does nothing without a track.
        _raceTrack = raceTrack;
        Activate(false);
    }

    protected override void OnEnable() => this.DelayAction(Refresh, ListRefreshRate, loops: -1, instant: true);
    protected override void OnDisable() => Clear();

    private void Clear()
    {
        foreach (var entry in Entries) entry.SceneObject.Destroy();
        Entries.Clear();
    }

    public void Refresh()
    {
        if (_raceTrack == null) return;
        // Equal counts are not enough: a player spawned again gets a new figure and his old one is
        // destroyed, so 5 racers stay 5 while one line points to a dead one.
        bool isSame = _raceTrack.Racers.Count == Entries.Count && Entries.TrueForAll(entry => entry.Racer.IsAlive());
        if (!isSame)
        {
            Clear();
            foreach (var racer in Choose(_raceTrack.Racers))
            {
                var entry = (racer.Player.IsUser ? listEntryUser! : listEntryDefault!).Copy(HolderOf(racer));
                entry.Initialize(racer);
                Entries.Add(entry);
            }
        }
        foreach (var entry in Entries) entry.ShowPlayer();
        AlignPositions(reset: !isSame);
    }

    /// <summary>Those for whom there is room.</summary>
    protected virtual IEnumerable<TRacer> Choose(List<TRacer> racers) => racers;

    protected abstract SceneObject HolderOf(TRacer racer);

    /// <summary>Puts lines where their racers are now.</summary>
    /// <param name="reset">All are new.</param>
    protected abstract void AlignPositions(bool reset);
}

/// <param name="placePictures">Their address without the number.</param>
public abstract class LeaderBoardLine<T>(string placePictures) : Component where T : Runner
{
    public Avatar? avatar;
    public SkinableText? userName;
    public SkinableImage? place;

    private Avatar.AvatarData? _shown;

    public T Racer { get; private set; } = null!;

    /// <summary>Where it was put last.</summary>
    public int LastPlace { get; set; }

    public virtual void Initialize(T racer)
    {
        Racer = racer;
        racer.PlaceChanged += ShowPlace;
        ShowPlace();
    }

    /// <summary>His name and picture may come later than he does.</summary>
    public void ShowPlayer()
    {
        // Asked again with each Refresh, so a look already shown is not loaded twice.
        if (Racer.Player.Avatar is not { } look || look == _shown) return;
        _shown = look;
        userName?.Value = (look.Name ?? "").AsTyped();
        avatar?.SetFromAvatarData(look);
    }

    protected virtual void ShowPlace()
    {
        // Place is 0 until the track has sorted its racers for the first time; until then the
        // picture stays hidden.
        place?.SceneObject.SetActive(Racer.Place > 0);
        if (Racer.Place > 0) place?.Address = placePictures + Racer.Place;
    }

    /// <summary>
    /// The racer can outlive its line, as when the list is cleared, and would go on calling a
    /// destroyed one.
    /// </summary>
    protected override void OnDestroy() => Racer?.PlaceChanged -= ShowPlace;
}

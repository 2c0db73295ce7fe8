using System.Numerics;
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.SwitchView;
using Source.Events.Derby.Components;
using Source.Utils;
using TavoNative;

namespace Source.Events.Derby.Views;

/// <summary>Who rides in which place.</summary>
public sealed class LeaderBoardView : SwitchViewController
{
    private const double ListRefreshRate = 1, MoveTime = 0.5;

    /// <summary>The first one first.</summary>
    public List<Box> places = [];
    public LeaderBoardEntry? listEntryUser, listEntryDefault;

    private readonly List<LeaderBoardEntry> _entries = [];
    private RaceTrack? _raceTrack;

    public void Activate(RaceTrack raceTrack)
    {
        _raceTrack = raceTrack;
        Activate(false);
    }

    protected override void OnEnable() => this.DelayAction(Refresh, ListRefreshRate, loops: -1, instant: true);
    protected override void OnDisable() => Clear();

    public void Refresh()
    {
        if (_raceTrack == null) return;
        bool isSame = _raceTrack.Racers.Count == _entries.Count;
        if (!isSame) CreateList();
        AlignPositions(!isSame);
    }

    private void Clear()
    {
        foreach (var entry in _entries) entry.SceneObject.Destroy();
        _entries.Clear();
    }

    public void CreateList()
    {
        Clear();
        var racers = _raceTrack!.Racers;
        if (racers.Count > places.Count) Log.Error($"Derby seems to be running with more than 4 players ({racers.Count} players)", Event.LogTag);
        foreach (var racer in racers.Where(racer => racer.Place > 0 && racer.Place <= places.Count))
        {
            var entry = (racer.Player.IsUser ? listEntryUser! : listEntryDefault!).Copy(places[racer.Place - 1].SceneObject);
            entry.Initialize(racer);
            _entries.Add(entry);
        }
    }

    public void AlignPositions(bool reset)
    {
        foreach (var entry in _entries.Where(entry => reset || entry.LastPlace != entry.Racer.Place))
        {
            if (entry.Racer.Place > places.Count) continue;
            entry.LastPlace = entry.Racer.Place;
            entry.SceneObject.SetParent(places[entry.LastPlace - 1].SceneObject);
            entry.Box.MoveTo(Vector2.Zero, MoveTime);
        }
    }
}

public sealed class LeaderBoardEntry : Component
{
    public Avatar? avatar;
    public SkinableText? userName;
    public SkinableImage? place, horse;

    public Racer Racer { get; private set; } = null!;

    /// <summary>Where it was put last.</summary>
    public int LastPlace { get; set; }

    public void Initialize(Racer racer)
    {
        Racer = racer;
        racer.PlaceChanged += ShowPlace;
        ShowPlace();
        horse?.Address = "derby/game/game_ui/vrk_leaderboard_" + racer.Color.ToLowerString();
        userName?.Value = (racer.Player.Avatar?.Name ?? "").AsTyped();
        if (racer.Player.Avatar is { } look) avatar?.SetFromAvatarData(look);
    }

    private void ShowPlace()
    {
        place?.SceneObject.SetActive(Racer.Place > 0);
        if (Racer.Place > 0) place?.Address = "derby/game/game_ui/vrk_rank" + Racer.Place;
    }

    protected override void OnDestroy() => Racer?.PlaceChanged -= ShowPlace;
}

using System.Numerics;
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.SwitchView;
using Source.Core.L10n;
using Source.Core;
using Source.Utils;

namespace Source.Events.SlotRace.Components.Views;

/// <summary>All racers below each other; they change their places while the player looks.</summary>
public sealed class LeaderBoardView : SwitchViewController
{
    private const double ListRefreshRate = 1, MoveTime = 0.3;

    public SceneObject? container;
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

    private void Clear()
    {
        foreach (var entry in _entries) entry.SceneObject.Destroy();
        _entries.Clear();
    }

    private void Refresh()
    {
        if (_raceTrack == null) return;
        bool isSame = _raceTrack.Racers.Count == _entries.Count;
        if (!isSame)
        {
            Clear();
            foreach (var racer in _raceTrack.Racers)
            {
                var entry = (racer.Player.IsUser ? listEntryUser! : listEntryDefault!).Copy(container);
                entry.Initialize(racer);
                _entries.Add(entry);
            }
        }
        Align(!isSame);
    }

    private void Align(bool reset)
    {
        var moved = _entries.FindAll(entry => reset || entry.LastPlace != entry.Racer.Place);
        foreach (var entry in moved) entry.LastPlace = entry.Racer.Place;
        float below = 0;
        foreach (var entry in _entries.OrderBy(entry => entry.LastPlace))
        {
            if (reset) entry.Box.AnchoredPosition = new Vector2(0, -below);
            else if (moved.Contains(entry)) entry.Box.MoveTo(new Vector2(0, -below), MoveTime);
            below += entry.Box.Size.Y;
        }
    }
}

public sealed class LeaderBoardEntry : Component
{
    public Avatar? avatar;
    public SkinableText? userName, rewardCount;
    public LocalizedText? userRound;
    public SkinableImage? place;

    public Racer Racer { get; private set; } = null!;

    /// <summary>Where it was put last.</summary>
    public int LastPlace { get; set; }

    public void Initialize(Racer racer)
    {
        Racer = racer;
        racer.RoundChanged += ShowRound;
        racer.PlaceChanged += ShowPlace;
        ShowRound();
        ShowPlace();
        userName?.Value = (racer.Player.Avatar?.Name ?? "").AsTyped();
        if (racer.Player.Avatar is { } look) avatar?.SetFromAvatarData(look);
    }

    private void ShowRound() =>
        userRound?.SetReplacements("camount", Math.Min(Racer.Round, Racer.MaxRounds).ToString(), "mamount", Racer.MaxRounds.ToString());

    private void ShowPlace()
    {
        rewardCount?.Value = Racer.Player.Reward.ToChipString();
        place?.SceneObject.SetActive(Racer.Place > 0);
        if (Racer.Place > 0) place?.Address = "slotrace/game_ui/src_rank" + Racer.Place;
    }

    protected override void OnDestroy()
    {
        Racer?.RoundChanged -= ShowRound;
        Racer?.PlaceChanged -= ShowPlace;
    }
}

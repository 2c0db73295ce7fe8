using Source.Events.Competition2Shared;
using Source.Events.Competition2Shared.Components;

namespace Source.Events.SlotRace.Components;

/// <summary>A toy track that crosses itself under a bridge.</summary>
public sealed class RaceTrack() : Track<Racer>("Slot Race", Event.LogTag)
{
    /// <summary>Between these parts of each lap the way leads below the bridge.</summary>
    private const float BridgeBegins = 0.67f, BridgeEnds = 0.81f;

    public SceneObject? lowerLane, upperLane;
    public Round? lapDisplay;
    public Place? placeDisplay;
    public Racer? racerDefaultPrefab, racerActivePrefab;

    /// <summary>All have moved.</summary>
    public event Action<List<Racer>>? RaceUpdate;

    public override void ClearRace()
    {
        base.ClearRace();
        placeDisplay?.Reset();
        lapDisplay?.Reset();
    }

    protected override Racer Spawn(Player player)
    {
        if (!player.IsUser) return racerDefaultPrefab!.Copy(upperLane);
        var own = racerActivePrefab!.Copy(upperLane);
        own.PlaceChanged += () =>
        {
            // On the grid nobody passes anybody.
            if (own.Progress > 0) _ = Jukebox.PlayOneShot("slotrace/sounds/pass");
        };
        return own;
    }

    protected override void UpdateRace()
    {
        foreach (var racer in Racers) racer.SetLane(IsBelowBridge(racer.Progress) ? lowerLane! : upperLane!);
        if (UserRacer != null)
        {
            if (UserRacer.Progress > 0) placeDisplay?.SetPlace(UserRacer.Place);
            lapDisplay?.ShowRound(UserRacer.Round);
        }
        RaceUpdate?.Invoke(Racers);
    }

    public static bool IsBelowBridge(float progress)
    {
        // In thousandths: 0.134 is the first place below it, 0.162 the last.
        float part = MathF.Round(progress * Racer.MaxRounds % 1, 4);
        return part is >= BridgeBegins and <= BridgeEnds;
    }
}

/// <summary>The player's lap as a flag.</summary>
[Requires(typeof(SkinableImage))]
public sealed class Round : Component
{
    private int _currentRound;

    public void ShowRound(int round)
    {
        if (round > Racer.MaxRounds || round == _currentRound) return;
        if (_currentRound > 0) _ = Jukebox.PlayOneShot("slotrace/sounds/lap");
        _currentRound = round;
        GetComponent<SkinableImage>()!.Address = "slotrace/game_ui/src_lap_" + round;
        SceneObject.SetActive(true);
    }

    public void Reset()
    {
        _currentRound = 0;
        SceneObject.SetActive(false);
    }
}

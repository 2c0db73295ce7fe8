using Source.Events.Competition2Shared.Components;

namespace Source.Events.SlotRace.Components;

/// <summary>A player in his bumper car.</summary>
public sealed class Racer() : Runner(Acceleration, MaxSpeed)
{
    public const int MaxRounds = 5;
    public const float Acceleration = 0.0001f, MaxSpeed = 0.07f;

    /// <summary>Which lap he is in.</summary>
    public SkinableImage? round;

    private SceneObject? _currentLane;

    public event Action? RoundChanged;

    /// <summary>0 in the first lap, 5 at the end.</summary>
    public int RoundIndex { get; private set; } = -1;
    public int Round => RoundIndex + 1;

    protected override void PutOnTrack()
    {
        int index = Math.Clamp((int)(Progress * MaxRounds), 0, MaxRounds);
        if (index != RoundIndex)
        {
            RoundIndex = index;
            if (Round <= MaxRounds) round?.Address = "slotrace/game_ui/src_lap_" + Round;
            RoundChanged?.Invoke();
        }
        Box.AnchoredPosition = Path.PointAt(Progress * MaxRounds - RoundIndex);
    }

    /// <summary>Below the bridge, or on everything else. The own car is drawn above the others.</summary>
    public void SetLane(SceneObject lane)
    {
        if (lane == _currentLane) return;
        _currentLane = lane;
        SceneObject.SetParent(lane);
        SceneObject.SiblingIndex = Player.IsUser ? lane.Children.Count - 1 : 0;
    }
}

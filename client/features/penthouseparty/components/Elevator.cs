namespace Source.Events.PenthouseParty.Components;

/// <summary>A cabin: its floor, what that floor pays, and two doors.</summary>
public sealed class Elevator : Component
{
    public const double GlobalOpenAnimationDuration = 2.6, GlobalCloseAnimationDuration = 2.7;
    private const string LevelStringFormat = "000", DoorOpenSfxPath = "penthouseparty/audio/door_open", DoorCloseSfxPath = "penthouseparty/audio/door_close";
    private const float DoorOpenPositionX = 121, DoorClosePositionX = 39.7f;

    public SkinableText? rewardAmount, currentLevel;
    public Box? doorLeft, doorRight;

    /// <summary>What waits upstairs, on a sign that shows only while the player decides.</summary>
    public SkinableText? nextRewardAmount;
    public Jukebox? jukebox;

    private Tween? _counting;
    private long _reward;

    /// <summary>The floor that it shows; none before the first.</summary>
    public int? Level { get; private set; }

    /// <summary>Begins a floor: the doors open, and its reward counts up.</summary>
    public void Initialize(long reward, long nextReward, int level)
    {
        HideLevelCompleted();
        SetLevelIndependent(level);
        ShowNextReward(nextReward);
        _reward = reward;
        _counting?.Kill();
        _counting = TavoUtils.NumberStreamEffect(0, reward, GlobalOpenAnimationDuration, ShowReward).SetTarget(this);
        OpenDoors();
    }

    /// <summary>Another bet in a floor's first round changes what it and the next one are worth.</summary>
    public void SetRewards(long reward, long nextReward)
    {
        ShowNextReward(nextReward);
        if (_reward == reward) return;
        _reward = reward;
        _counting?.Kill();
        ShowReward(reward);
    }

    private void ShowReward(long reward) => rewardAmount?.Value = reward.ToChipString();
    private void ShowNextReward(long reward) => nextRewardAmount?.Value = reward.ToChipString();

    public void OpenDoors()
    {
        jukebox?.PlayTrack(DoorOpenSfxPath);
        MoveDoors(DoorOpenPositionX, GlobalOpenAnimationDuration);
    }

    /// <summary>Shut at once, as behind the first floor that is not known yet.</summary>
    public void Shut()
    {
        Level = null;
        doorLeft?.SetAnchorPosX(-DoorClosePositionX);
        doorRight?.SetAnchorPosX(DoorClosePositionX);
    }

    public Sequence GetCloseDoorsSequence()
    {
        jukebox?.PlayTrack(DoorCloseSfxPath);
        var sequence = MoveDoors(DoorClosePositionX, GlobalCloseAnimationDuration);
        sequence.Pause();
        return sequence;
    }

    private Sequence MoveDoors(float x, double seconds) => new Sequence().Append(doorLeft!.MoveXTo(-x, seconds)).Join(doorRight!.MoveXTo(x, seconds));

    public void SetLevelIndependent(int level)
    {
        Level = level;
        currentLevel?.Value = level.ToString(LevelStringFormat);
    }

    public void ShowLevelCompleted() => nextRewardAmount?.SceneObject.Parent!.SetActive(true);
    public void HideLevelCompleted() => nextRewardAmount?.SceneObject.Parent!.SetActive(false);
}

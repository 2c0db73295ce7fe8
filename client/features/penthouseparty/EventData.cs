using Source.Events.PenthouseParty.Network;

namespace Source.Events.PenthouseParty;

/// <summary>What changed the state last; as a floor's own state, how it stands there.</summary>
public enum ModifiedBy
{
    Init = 0,
    Progress = 1,
    LevelSuccess = 2,
    LevelFailed = 3,
    Proceed = 4,
    Collect = 5,
}

/// <summary>Where the player is in the house, and how he got there.</summary>
public sealed class EventData
{
    public ModifiedBy ModifiedBy { get; private set; }

    /// <summary>How the floor stood when the backend was last asked.</summary>
    public ModifiedBy Status { get; private set; }
    public int Level { get; private set; }
    public int FailedAtLevel { get; private set; }
    public int CollectedAtLevel { get; private set; }
    public int MaxAttempts { get; private set; }
    public int Attempts { get; private set; }
    public long Target { get; private set; }
    public long TargetReward { get; private set; }
    public long NextTargetReward { get; private set; }
    public long AbsoluteChipsWonOverAllAttempts { get; private set; }

    /// <summary>In percent of the target.</summary>
    public int RelativeChipsWonOverAllAttempts { get; private set; }

    /// <summary>Grows with every change, so that each is shown once.</summary>
    public int Changes { get; private set; }

    /// <summary>The player has to choose between his reward and the next floor.</summary>
    public bool IsLevelReached => (ModifiedBy == ModifiedBy.Init ? Status : ModifiedBy) == ModifiedBy.LevelSuccess;

    /// <summary>Takes what the backend names; the rest stays.</summary>
    internal void Apply(Floor floor, ModifiedBy cause)
    {
        if (cause == ModifiedBy.Init) Status = floor.State ?? ModifiedBy.Init;
        if (cause == ModifiedBy.Collect) CollectedAtLevel = Level;
        if (cause == ModifiedBy.LevelFailed) FailedAtLevel = floor.FailedAtLevel ?? Level;
        ModifiedBy = cause;
        Level = floor.Level ?? Level;
        MaxAttempts = floor.MaxAttempts ?? MaxAttempts;
        Attempts = floor.Attempts ?? Attempts;
        Target = floor.Target ?? Target;
        TargetReward = floor.TargetReward ?? TargetReward;
        NextTargetReward = floor.NextTargetReward ?? NextTargetReward;
        AbsoluteChipsWonOverAllAttempts = floor.AbsoluteChipsWonOverAllAttempts ?? AbsoluteChipsWonOverAllAttempts;
        RelativeChipsWonOverAllAttempts = floor.RelativeChipsWonOverAllAttempts ?? RelativeChipsWonOverAllAttempts;
        Changes++;
    }
}

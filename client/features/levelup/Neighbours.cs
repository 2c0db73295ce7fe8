namespace Source.Features.LevelUp;

/// <summary>A feature that raises the chips of a new level.</summary>
public interface ILevelBonus
{
    /// <summary>What comes on top: 0.25 for a quarter more.</summary>
    float ExtraChips { get; }
}

/// <summary>A feature that has something to show at some levels.</summary>
public interface ILevelMilestones
{
    void OnLevelUpCheck();
}

/// <summary>Finds the features that take part in a new level. Without them a level-up is just smaller.</summary>
internal static class Neighbours
{
    public static float ExtraChips => App.Instance.Features.OfType<ILevelBonus>().FirstOrDefault()?.ExtraChips ?? 0;

    public static void CheckMilestones()
    {
        foreach (var feature in App.Instance.Features.OfType<ILevelMilestones>()) feature.OnLevelUpCheck();
    }
}

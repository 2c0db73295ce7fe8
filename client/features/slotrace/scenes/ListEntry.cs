/*
 * Fills one row of the ladder with a step's reward and its flags, and picks the background by what
 * the caller says about reaching it.
 */
using LevelReward = Source.Events.Competition2Shared.Endpoints.InitDataResponse.LevelReward;

namespace Source.Events.SlotRace.FlagBonus;

/// <summary>A step of the ladder.</summary>
public sealed class ListEntry : Component
{
    public SkinableText? levelLabel;
    public RewardItem? reward;

    /// <summary>One of them stays.</summary>
    public SceneObject? activeBg, defaultBg;

    public void Set(LevelReward step, bool isReached)
    {
        reward?.Reward = step.Reward?.ToReward();
        // The label shows the flags that the step needs, not its Level.
        levelLabel?.Value = ((long)step.Flags).ToChipString();
        activeBg?.SetActive(isReached);
        defaultBg?.SetActive(!isReached);
    }
}

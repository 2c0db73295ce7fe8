/*
 * Holds the backend paths that the chest's requests pass to their base class, one for each action.
 */
namespace Source.Features.RuvezezsChest.Network;

public static class ApiEndpoints
{
    public const string TreasureHuntTasks = "treasurehunt/tasks";
    public const string TreasureHuntRewardIncrease = "treasurehunt/rewardIncrease";
    public const string TreasureHuntReRollTask = "treasurehunt/rerollTask";
    public const string TreasureHuntClaimChest = "treasurehunt/claimChest";
}

/*
 * Holds the four requests of the chest, which share one answer type but read different parts of
 * it. Each HandleResponse passes its part on to Feature, from which the screens take their data.
 * Loading declares that it reads Feature.State, the other three that they change it.
 */
using Source.Features.RuvezezsChest.Network.Response;

namespace Source.Features.RuvezezsChest.Network.Request;

public abstract class ChestRequest(string path) : GenericRequest<ChestResponse>(path);

/// <summary>Loads the chest with everything that belongs to it.</summary>
public sealed class TasksRequest() : ChestRequest(ApiEndpoints.TreasureHuntTasks)
{
    protected internal override string Reads => Feature.State;

    protected override void HandleResponse(ChestResponse answer)
    {
        // An answer without this part leaves everything in the feature as it was.
        if (answer.TreasureHunt is not { } hunt) return;
        var feature = Feature.Instance;
        feature.SetChest(hunt.User?.Chest);
        feature.SetPrices(hunt.JokerPrices);
        feature.SetTutorial(hunt.ChestSequence);
        feature.SetUpgradeData(hunt.RealMoneyUpgrade);
    }
}

/// <summary>Turns the chest red, for a joker.</summary>
public sealed class RewardIncreaseRequest() : ChestRequest(ApiEndpoints.TreasureHuntRewardIncrease)
{
    protected internal override string Changes => Feature.State;

    /// <summary>
    /// Here the chest lies directly under User, whereas loading and swapping find it under
    /// TreasureHunt.User.
    /// </summary>
    protected override void HandleResponse(ChestResponse answer) => Feature.Instance.SetChest(answer.User?.Chest);
}

/// <summary>Puts another task in the place of one.</summary>
public sealed class ReRollRequest : ChestRequest
{
    public ReRollRequest(int taskId, bool joker) : base(ApiEndpoints.TreasureHuntReRollTask)
    {
        AddField("taskId", taskId);
        // The field is left out for a swap without a joker, while the claim below sends it either
        // way.
        if (joker) AddField("joker", true);
    }

    protected internal override string Changes => Feature.State;

    protected override void HandleResponse(ChestResponse answer) => Feature.Instance.SetChest(answer.TreasureHunt?.User?.Chest);
}

/// <summary>Gives the player what is in the chest.</summary>
public sealed class ClaimChestRequest : ChestRequest
{
    public ClaimChestRequest(bool joker) : base(ApiEndpoints.TreasureHuntClaimChest) => AddField("joker", joker);

    protected internal override string Changes => Feature.State;

    /// <summary>
    /// Sets only the rewards; the chest in the feature stays the old one until the tasks are loaded
    /// again.
    /// </summary>
    protected override void HandleResponse(ChestResponse answer) => Feature.Instance.SetRewards(answer.TreasureHunt?.Rewards);
}

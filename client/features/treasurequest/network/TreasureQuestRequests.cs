namespace Source.Events.TreasureQuest.Network;

public static class EndPoints
{
    public const string Prefix = "board-game2/game";

    public const string GetLatestGameInfo = Prefix + "/get", RunPendingGame = Prefix + "/run", DiceRoll = Prefix + "/dice/roll", DiceBuy = Prefix + "/dice/roll/buy",
        CollectDiceRewards = Prefix + "/dice/rewards/collect", CollectFieldReward = Prefix + "/field/reward/collect", CollectFinalReward = Prefix + "/collect";
}

/// <summary>Every request of the board is answered with the whole game.</summary>
public abstract class TreasureQuestRequest(string path, ModifiedBy source, bool tellsErrors = false)
    : GenericRequest<RequestDataResponse>(path, showResponseErrorToUser: tellsErrors)
{
    public ModifiedBy Source { get; } = source;
}

/// <summary>Also books what the player has not collected of his last throw.</summary>
public sealed class GetLatestGameInfoRequest(bool tellsErrors) : TreasureQuestRequest(EndPoints.GetLatestGameInfo, ModifiedBy.GetInfo, tellsErrors);

/// <summary>Begins the way to the next treasure.</summary>
public sealed class RunPendingGameRequest() : TreasureQuestRequest(EndPoints.RunPendingGame, ModifiedBy.RunPending);

public sealed class DiceRollRequest() : TreasureQuestRequest(EndPoints.DiceRoll, ModifiedBy.DiceRoll);

/// <summary>Buys one throw for jokers.</summary>
public sealed class DiceBuyRequest() : TreasureQuestRequest(EndPoints.DiceBuy, ModifiedBy.DiceBuy);

public sealed class CollectDiceRewardsRequest() : TreasureQuestRequest(EndPoints.CollectDiceRewards, ModifiedBy.CollectDiceRewards);

public sealed class CollectFieldRewardRequest() : TreasureQuestRequest(EndPoints.CollectFieldReward, ModifiedBy.CollectFieldReward);

public sealed class CollectFinalRewardRequest() : TreasureQuestRequest(EndPoints.CollectFinalReward, ModifiedBy.CollectFinalReward);

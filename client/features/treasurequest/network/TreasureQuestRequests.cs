namespace Source.Events.TreasureQuest.Network;

/// <summary>Every request of the board is answered with the whole game.</summary>
public abstract class TreasureQuestRequest(string path, bool tellsErrors = false)
    : GenericRequest<RequestDataResponse>("board-game2/game" + path, addSession: true, handleBadConnection: true, showResponseErrorToUser: tellsErrors);

/// <summary>Also books what the player has not collected of his last throw.</summary>
public sealed class GetLatestGameInfoRequest(bool tellsErrors) : TreasureQuestRequest("/get", tellsErrors);

/// <summary>Begins the way to the next treasure.</summary>
public sealed class RunPendingGameRequest() : TreasureQuestRequest("/run");

public sealed class DiceRollRequest() : TreasureQuestRequest("/dice/roll");

/// <summary>Buys one throw for jokers.</summary>
public sealed class DiceBuyRequest() : TreasureQuestRequest("/dice/roll/buy");

public sealed class CollectDiceRewardsRequest() : TreasureQuestRequest("/dice/rewards/collect");

public sealed class CollectFieldRewardRequest() : TreasureQuestRequest("/field/reward/collect");

public sealed class CollectFinalRewardRequest() : TreasureQuestRequest("/collect");

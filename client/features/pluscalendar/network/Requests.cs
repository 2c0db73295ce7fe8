using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Events.PlusCalendar.Network;

/// <summary>Loads the season.</summary>
public sealed class GetRequest() : GenericRequest<GetResponse>("plus-calendar/calendar/get")
{
    protected internal override string Reads => "plus-calendar";

    protected override GetResponse? FinalizeResponse(GetResponse response, JObject objectResponse, string jsonResponse)
    {
        if (response.Data is not { } data) return null;
        var now = App.Instance.Data.ServerTime;
        data.Stages ??= [];
        data.PlusShopItems ??= [];
        foreach (var stage in data.Stages)
        {
            stage.ExpireAbsolute = now.AddSeconds(stage.ExpireDiff);
            stage.RewardsFree ??= [];
            stage.RewardsPlus ??= [];
        }
        data.BoosterExpireAbsolute = now.AddSeconds(data.BoosterExpireDiff);
        return response;
    }
}

/// <summary>Something that the player does in the calendar. He hears when it fails; else the season is loaded anew.</summary>
public abstract class ActionRequest(string action)
    : GenericRequest<BaseResponse>("plus-calendar/calendar/" + action, showResponseErrorToUser: true)
{
    protected override void HandleResponse(BaseResponse finalResponse) => Event.Instance.RequestData();
}

public abstract class CollectRequest(string action, Predicate<Stage> isMeant) : ActionRequest(action)
{
    /// <summary>The season in which he taps: another may be known before the answer comes.</summary>
    private readonly Data? _season = Event.Instance.Data;

    protected override void HandleResponse(BaseResponse finalResponse)
    {
        // Who taps in the last moment is answered with the next season, and has got all that was open.
        bool isOver = ObjectResponse!.Read<int>("data.expireCalendar") > _season?.ExpireCalendar;
        if (_season != null) Event.Instance.Celebrate(_season, isOver ? _ => true : isMeant, isOver);
        base.HandleResponse(finalResponse);
    }
}

/// <summary>Collects a stage's rewards; who has the pass gets those, too.</summary>
public sealed class RewardCollectRequest : CollectRequest
{
    public RewardCollectRequest(int stageNumber) : base("reward/collect", stage => stage.Number == stageNumber) => AddField("number", stageNumber);
}

/// <summary>Collects what the pass adds to a stage that was collected before.</summary>
public sealed class PlusRewardCollectRequest : CollectRequest
{
    public PlusRewardCollectRequest(int stageNumber) : base("plus-reward/collect", stage => stage.Number == stageNumber) => AddField("number", stageNumber);
}

public sealed class RewardsCollectRequest() : CollectRequest("rewards/collect", _ => true);

/// <summary>Unlocks a missed stage for jokers.</summary>
public sealed class RewardBuyRequestRequest : ActionRequest
{
    public RewardBuyRequestRequest(int stageNumber, int jokerPrice) : base("reward/buy")
    {
        AddField("number", stageNumber);
        AddField("price", jokerPrice);
    }

    protected override void HandleResponse(BaseResponse finalResponse)
    {
        Event.Instance.PlaySound("unlock");
        base.HandleResponse(finalResponse);
    }
}

/// <summary>Unlocks all that is missing. Who sends it loads the season anew.</summary>
public sealed class UnlockAllBuyRequestRequest : GenericRequest<GetResponse>
{
    public UnlockAllBuyRequestRequest(int jokerPrice) : base("plus-calendar/calendar/unlock-all/buy", showResponseErrorToUser: true) =>
        AddField("price", jokerPrice);
}

/// <summary>Lets the goals come nearer faster for some minutes.</summary>
public sealed class BoosterBuyRequest() : GenericRequest<BaseResponse>("plus-calendar/calendar/booster/buy", showResponseErrorToUser: true)
{
    protected internal override string Changes => "plus-calendar";

    protected override void HandleResponse(BaseResponse finalResponse)
    {
        if (ObjectResponse!.Read<int>("data.boosterExpireDiff") is { } seconds) Event.Instance.SetBoosterExpire(TimeSpan.FromSeconds(seconds));
    }
}

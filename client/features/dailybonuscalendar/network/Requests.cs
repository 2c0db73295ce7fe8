using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network;
using Source.Events.DailyBonusCalendar.Components;
using Source.Features.TrophyShop;

namespace Source.Events.DailyBonusCalendar.Network;

/// <summary>Loads the calendar, and is the base of all that changes it.</summary>
/// <param name="isAskedByPlayer">He hears when it fails.</param>
public class InitDataRequest(string requestPath, bool isAskedByPlayer = false)
    : GenericRequest<DataResponse>(requestPath, showResponseErrorToUser: isAskedByPlayer)
{
    private const string Step = "Source.Events.DailyBonusCalendar.Network - InitDataRequest - InternalFinalizeResponse";

    /// <summary>Calls go one after the other, for each answer is the whole calendar: an older one must not take back a newer one.</summary>
    public Task<DataResponse?> SendAsync() => Event.Instance.Calls.Run(ForceRequestAsync);

    /// <summary>The backend writes an empty table like an empty list.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"winners\":[]", "\"winners\":{}");

    protected override DataResponse? FinalizeResponse(DataResponse response, JObject objectResponse, string jsonResponse)
    {
        if (response.DailyBonusCalendar?.Data is not { } data) return null;
        try
        {
            // Levels come by numbers; their order is what counts.
            var serializer = JsonSerializer.Create(ApiManager.GetJsonSerializerSettings(Path));
            var talents = (JObject)objectResponse["daily-bonus-calendar"]!["data"]!["talents"]!["conf"]!;
            data.Talents.Config = talents.Properties().ToDictionary(talent => talent.Name,
                talent => talent.Value.Values().Select(level => level.ToObject<DataResponse.TalentConfig>(serializer)!).ToList());
        }
        catch (Exception e)
        {
            Log.Breadcrumb(Step, new Dictionary<string, object?> { ["jsonResponse"] = jsonResponse, ["JObject"] = objectResponse });
            Log.Error($" {Step} Error: {e.Message}", Event.LogTag);
        }
        return response;
    }
}

/// <summary>Something that the player does; its answer is the calendar as it is now.</summary>
public abstract class CalendarActionRequest(string action) : InitDataRequest("daily-bonus-calendar2/user/" + action, isAskedByPlayer: true)
{
    protected override void HandleResponse(DataResponse finalResponse) => Event.Instance.SetData(finalResponse.DailyBonusCalendar!.Data!);
}

/// <summary>Opens a door.</summary>
public sealed class BuyCalendarDoorRequest : CalendarActionRequest
{
    public BuyCalendarDoorRequest(int day) : base("day-reward/collect") => AddField("day", day);
}

/// <summary>Takes what the pass adds to an open door.</summary>
public sealed class OpenPlusRewardRequest : CalendarActionRequest
{
    public OpenPlusRewardRequest(int day) : base("day-plus-reward/collect") => AddField("day", day);
}

/// <summary>Takes the trophies out of the workshop.</summary>
public sealed class CollectSecondariesRequest() : CalendarActionRequest("secondary/collect")
{
    protected override void HandleResponse(DataResponse finalResponse)
    {
        var (end, trophies) = (Event.Instance.Data?.Calendar.End, TalentsFactoryHelper.TrophiesCollectable);
        base.HandleResponse(finalResponse);
        // The calendar's end has paid them, and would tell of it by a present once more.
        if (Event.Instance.Data!.Calendar.End > end)
            Features.BookedRewards.Feature.Instance?.NoteSeen([new SerializedReward { Type = "premiumshopcurrency", Amount = $"{trophies}" }.ToReward()]);
        SoundController.Play("trophies", false);
        if (Feature.Instance.IsAlive()) Feature.Instance.RequestWallet();
    }
}

/// <summary>Buys the calendar's currency, or its booster, for jokers.</summary>
public sealed class ExchangeJokersRequest : CalendarActionRequest
{
    public ExchangeJokersRequest(int cost) : this("joker/exchange", cost) { }

    /// <param name="booster">Tells this from the exchange, whatever it is.</param>
    public ExchangeJokersRequest(int cost, bool booster) : this("booster/buy", cost) => _ = booster;

    private ExchangeJokersRequest(string action, int cost) : base(action)
    {
        AddField("currentJokers", App.Instance.Data.User.WalletJoker);
        AddField("jokerAmount", cost);
    }
}

public sealed class BuyRaffleTicketRequest : CalendarActionRequest
{
    public BuyRaffleTicketRequest(string broadcastSlug) : base("raffle/ticket/buy") => AddField("broadcast", broadcastSlug);

    protected override void HandleResponse(DataResponse finalResponse)
    {
        base.HandleResponse(finalResponse);
        SoundController.Play("ticket", false);
    }
}

/// <summary>Learns the next level of a talent. Its answer is that talent alone.</summary>
public sealed class BuyTalentUpgradeRequest : GenericRequest<BuyTalentUpgradeResponse>
{
    private const string Keys = "dbc-currency", Jokers = "joker";

    private readonly string _talentName;
    private readonly int _cost;

    public BuyTalentUpgradeRequest(string talentName, DataResponse.TalentConfig talentConfig)
        : base("daily-bonus-calendar2/user/talent/buy/" + GetApiPath(talentName), showResponseErrorToUser: true)
    {
        AddField("talentName", _talentName = talentName);
        if (talentConfig.Price.Type == Jokers)
        {
            AddField("currentJokers", App.Instance.Data.User.WalletJoker);
            AddField("jokerAmount", talentConfig.Price.Amount);
        }
        else _cost = talentConfig.Price.Amount;
    }

    public static string GetApiPath(string talentName) => TalentsFactoryHelper.GetNextTalentConfig(talentName)?.Price.Type switch
    {
        Keys or "dbccurrency" => Keys,
        var other => other ?? "",
    };

    public Task<BuyTalentUpgradeResponse?> SendAsync() => Event.Instance.Calls.Run(ForceRequestAsync);

    protected override void HandleResponse(BuyTalentUpgradeResponse finalResponse)
    {
        if (Event.Instance.Data is not { } data || finalResponse.DailyBonusCalendar?.Data is not { } talent) return;
        data.Collectables.Amount -= _cost;
        TalentsFactoryHelper.UpdateTalent(_talentName, talent);
        SoundController.Play("upgrade", false);
    }
}

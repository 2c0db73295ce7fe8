/*
 * Binds each backend path to the type its answer is read into. The start request alone adds
 * fields, taken from the player's conditions when it is built.
 */
namespace Source.Features.SpinBot.Network;

public abstract class SpinBotRequest<T>(string path) : GenericRequest<T>(path)
    where T : BaseResponse
{
    /// <summary>The backend writes a record without members as an empty list.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"data\":[]", "\"data\":{}");
}

public sealed class ConfigRequest() : SpinBotRequest<ConfigResponse>("idleslot/config");

public sealed class GetRequest() : SpinBotRequest<GetResponse>("idleslot/get");

public sealed class StopRequest() : SpinBotRequest<StopResponse>("idleslot/stop");

public sealed class StatsRequest() : SpinBotRequest<StatsResponse>("idleslot/stats");

public sealed class StartRequest : SpinBotRequest<StartResponse>
{
    public StartRequest(Conditions conditions) : base("idleslot/start")
    {
        AddField("bet", conditions.Bet);
        // A limit of null is left out of the request, while a limit of 0 would be sent.
        if (conditions.Spins is { } spins) AddField("spins", spins);
        if (conditions.Chips is { } chips) AddField("chips", (long)chips);
        if (conditions.Wallet is { } wallet) AddField("wallet", wallet);
        AddField("useBoosters", conditions.UseBoosters);
        // Goes out only when true, unlike useBoosters, which is sent either way.
        if (conditions.UseFreeSpins) AddField("useFreeSpins", true);
    }
}

/*
 * Holds the requests of the event: load its state, let bugs fall in either game, and set a stake.
 * FinalizeResponse turns an answer without its payload into null, and the handlers rely on that
 * when they read BallData without a check. Data and stake answers are written into Event.Instance,
 * while the play requests only carry their result back to the caller.
 */
using Newtonsoft.Json.Linq;

namespace Source.Events.RamsesBug.Network;

public static class ApiEndpoints
{
    public const string Data = "thewall/data", Play = "thewall/play", PlayRisk = "thewall/playRiskMode", SetRiskBet = "thewall/setRiskBet";
}

public sealed class DataRequest() : GenericRequest<DataResponse>(ApiEndpoints.Data)
{
    protected override DataResponse? FinalizeResponse(DataResponse response, JObject objectResponse, string jsonResponse) => response.BallData == null ? null : response;
    protected override void HandleResponse(DataResponse response) => Event.Instance.SetData(response.BallData!);
}

/// <summary>Lets bugs fall from places that count from 1.</summary>
public abstract class PlayRequest : GenericRequest<PlayResponse>
{
    /// <summary>The code of what the player may not do now.</summary>
    public const int Refused = 403;

    protected PlayRequest(string path, List<int> positions) : base(path)
    {
        AddField("positions", positions);
        // Drop is a property initializer, so it already has its value when this constructor body
        // runs. It is made once per request object; a new object is a new drop.
        AddField("drop", Drop);
        NotTraceableInternalErrorCodes.Add(Refused);
    }

    /// <summary>By this name the backend tells later whether the bugs have fallen, should its answer get lost.</summary>
    public string Drop { get; } = Guid.NewGuid().ToString("N");

    protected override PlayResponse? FinalizeResponse(PlayResponse response, JObject objectResponse, string jsonResponse) => response.BallData == null ? null : response;
}

public sealed class PlayNormalRequest(List<int> positions) : PlayRequest(ApiEndpoints.Play, positions);

public sealed class PlayRiskRequest(List<int> positions) : PlayRequest(ApiEndpoints.PlayRisk, positions);

public sealed class SetRiskBetRequest : GenericRequest<SetRiskBetResponse>
{
    public SetRiskBetRequest(long betAmount) : base(ApiEndpoints.SetRiskBet)
    {
        // The step is derived from the same amount that is sent beside it, so the two fields
        // describe one stake.
        AddField("betStep", Event.BetStepFromBetAmount(betAmount));
        AddField("betAmount", betAmount);
    }

    protected override SetRiskBetResponse? FinalizeResponse(SetRiskBetResponse response, JObject objectResponse, string jsonResponse) =>
        response.BallData?.Steps == null ? null : response;

    /// <summary>
    /// RiskGame reads these prizes from the event when its stake request succeeds.
    /// </summary>
    protected override void HandleResponse(SetRiskBetResponse response) => Event.Instance.RiskPrizes = response.BallData!.Steps!.ConvertAll(step => step.Chips);
}

/*
 * Asks the backend for the jackpot's state and hands it to Feature.Set, which overwrites what the
 * feature held. An answer without data leaves the feature as it was.
 */
namespace Source.Features.Orvanta.Network;

/// <summary>How the player's jackpot and his numbers stand.</summary>
public sealed class GetRequest() : GenericRequest<GetResponse>(ApiEndpoints.OrvantaGet)
{
    protected internal override string Reads => ApiEndpoints.OrvantaGet;

    protected override void HandleResponse(GetResponse finalResponse)
    {
        if (finalResponse.Data != null) Feature.Instance.Set(finalResponse.Data);
    }
}

public sealed class GetResponse : BaseResponse
{
    public GetData? Data { get; set; }
}

public sealed class GetData
{
    public Feature.JackpotStatus Status { get; set; }

    /// <summary>Per cent, as the other one.</summary>
    public int Progress { get; set; }
    public int NumberProgress { get; set; }
    public int NumbersTotal { get; set; }
    /// <summary>
    /// Feature.Set turns null into an empty array, so that null in the feature goes on meaning that
    /// nothing is known yet.
    /// </summary>
    public int[]? NumbersCollected { get; set; }
    /// <summary>
    /// Feature.Set reads the entry "bonus" and takes 0 when it is missing.
    /// </summary>
    public Dictionary<string, int>? Loyalty { get; set; }
    public long Amount { get; set; }
    public string? AmountText { get; set; }

    /// <summary>Seconds until then.</summary>
    public int NextDailyNumber { get; set; }
}

namespace Source.Features.Orvanta.Network;

/// <summary>How the drawing stands; it begins with the first spin.</summary>
public sealed class InitRequest() : DrawRequest(ApiEndpoints.OrvantaInitSpin);

/// <summary>Draws the next number. The call after the last one brings the result.</summary>
public sealed class SpinRequest() : DrawRequest(ApiEndpoints.OrvantaSpin);

public abstract class DrawRequest(string path) : GenericRequest<InitResponse>(path)
{
    protected internal override string Changes => ApiEndpoints.OrvantaGet;

    /// <summary>An answer without a drawing is none.</summary>
    protected override InitResponse? FinalizeResponse(InitResponse response, Newtonsoft.Json.Linq.JObject objectResponse, string jsonResponse) =>
        response.Data == null ? null : response;

    protected override void HandleResponse(InitResponse finalResponse) => Feature.Instance.Status = finalResponse.Data!.Status;
}

public sealed class InitResponse : BaseResponse
{
    public JackpotData? Data { get; set; }
}

public sealed class JackpotData
{
    public Feature.JackpotStatus Status { get; set; }
    public int DrawNext { get; set; }

    /// <summary>So many are left.</summary>
    public int DrawSpins { get; set; }

    /// <summary>In the order in which they were drawn.</summary>
    public int[] DrawNumbers { get; set; } = [];

    /// <summary>The lowest step first.</summary>
    public DrawPrize[] DrawPrizes { get; set; } = [];
    public int? DrawCurrentNumber { get; set; }

    /// <summary>Only when the drawing has ended with a prize.</summary>
    public long? DrawCurrentPrizeChips { get; set; }
    public string? DrawCurrentPrizeChipsText { get; set; }
    public string? AmountAfterCollect { get; set; }
    public Solatium? Solatium { get; set; }

    public bool HasWon => DrawCurrentPrizeChips != null;

    /// <summary>-1 when there is none, as with the other one.</summary>
    public int CurrentSafeWinField => Array.FindIndex(DrawPrizes, prize => prize.Current);
    public int PossibleWinField => Array.FindIndex(DrawPrizes, prize => prize.Possible);
}

/// <summary>One step of the ladder.</summary>
public class DrawPrize
{
    /// <summary>The player has it for sure.</summary>
    public bool Current { get; set; }

    /// <summary>He can still get there.</summary>
    public bool Possible { get; set; }
    public long AmountChips { get; set; }
    public string? AmountText { get; set; }
}

/// <summary>What he gets without a prize.</summary>
public sealed class Solatium : DrawPrize;

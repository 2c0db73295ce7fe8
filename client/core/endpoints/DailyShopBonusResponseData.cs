using Newtonsoft.Json;

namespace Source.Network.Endpoints.Bonuses;

/// <summary>The next daily shop bonus as the backend describes it.</summary>
public class DailyShopBonusResponseData
{
    [JsonProperty("nextStepAmountOverall")] public int Amount { get; set; }

    /// <summary>Seconds from now until it can be booked.</summary>
    public int NextBook { get; set; }
}

/*
 * Holds the state of the payment bar as the backend sends it, with its rewards and steps. The raw
 * Unix times are kept, and the dates are worked out from them on each read. TimeLeft measures
 * against the server's time, so a wrong device clock does not enter the subtraction.
 */
using Newtonsoft.Json;

namespace Source.Network.Endpoints.Purchase.Response;

/// <summary>The shop's bar that fills with what the player spends, and its steps.</summary>
public sealed class PaymentBarStatus
{
    public bool Enabled { get; set; }

    /// <summary>Unix seconds, like all times here.</summary>
    public int StartTime { get; set; }
    public int EndTime { get; set; }
    public string? PriceFormat { get; set; }
    /// <summary>
    /// The setter turns a null from the JSON into an empty list, so callers can loop without a
    /// check.
    /// </summary>
    public List<PaymentBarReward> Rewards { get; set => field = value ?? []; } = [];
    public List<StatusThreshold> Thresholds { get; set => field = value ?? []; } = [];

    [JsonIgnore] public DateTime StartDate => UnixTime.TimestampToDateTime(StartTime);
    [JsonIgnore] public DateTime EndDate => UnixTime.TimestampToDateTime(EndTime);

    /// <summary>Negative once the bar has ended.</summary>
    [JsonIgnore] public TimeSpan TimeLeft => EndDate - App.Instance.Data.ServerTime;

    public sealed class PaymentBarReward
    {
        public string? Currency { get; set; }
        public int Amount { get; set; }
        public SerializedReward? Reward { get; set; }
    }

    public sealed class StatusThreshold
    {
        /// <summary>What must be spent for this step.</summary>
        public int Amount { get; set; }
        public string? CurrencySymbol { get; set; }
        public int Progress { get; set; }

        /// <summary>
        /// An int cannot take null, so a null in the JSON is skipped and the value stays 0.
        /// </summary>
        [JsonProperty("progressBefore", NullValueHandling = NullValueHandling.Ignore)]
        public int PreviousProgress { get; set; }

        /// <summary>
        /// Missing or null, it reads as "0", so it is never null.
        /// </summary>
        [JsonProperty("diff")] public string Difference { get; set => field = value ?? "0"; } = "0";
        public SerializedReward? Reward { get; set; }
        public int EndTime { get; set; }

        /// <summary>
        /// Comes from the step's own EndTime, not from the bar's.
        /// </summary>
        [JsonIgnore] public DateTime EndDate => UnixTime.TimestampToDateTime(EndTime);
    }
}

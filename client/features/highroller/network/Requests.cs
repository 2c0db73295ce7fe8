/*
 * Fetches the lounge's gift and offers, and collects the gift. Each answer goes straight into the
 * Feature, which keeps the state and tells its listeners; nothing is stored here. Collecting also
 * brings the next gift, so no second request is needed for it.
 */
using Newtonsoft.Json;

namespace Source.Features.Highroller.Network;

/// <summary>The next gift of the house.</summary>
public sealed class GiftInfo
{
    [JsonProperty("collectableAt")] private int _collectableAt = 0;

    public int GiftId { get; set; }
    public DateTime CollectableAt => UnixTime.ToDateTime(_collectableAt);
    /// <summary>
    /// Measured by the server's time, and true from the very second it is due.
    /// </summary>
    public bool IsCollectable => CollectableAt <= App.Instance.Data.ServerTime;
}

public sealed class GetGiftsRequest() : GenericRequest<GetGiftsResponse>("highroller/gifts")
{
    protected internal override string Reads => "highroller/gifts";

    protected override void HandleResponse(GetGiftsResponse answer) => Feature.Instance.SetGift(answer.Data);
}

public sealed class GetGiftsResponse : BaseResponse
{
    public GiftInfo? Data { get; set; }
}

public sealed class CollectGiftRequest : GenericRequest<CollectGiftResponse>
{
    public CollectGiftRequest(int giftId) : base("highroller/collect") => AddField("giftId", giftId);

    /// <summary>
    /// The same key that GetGiftsRequest gives as Reads; the two belong together.
    /// </summary>
    protected internal override string Changes => "highroller/gifts";

    protected override void HandleResponse(CollectGiftResponse answer)
    {
        // Without data the gift known so far stays.
        if (answer.Data is not { } data) return;
        if (data.Reward is { } reward) Feature.Instance.OpenGiftCollect(reward);
        Feature.Instance.SetGift(data.Gift);
    }
}

public sealed class CollectGiftResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        /// <summary>The next one.</summary>
        public GiftInfo? Gift { get; set; }
        /// <summary>
        /// The JSON's "reward" lands here; Reward is kept out of the JSON and converted anew at
        /// each reading.
        /// </summary>
        [JsonProperty("reward")] public SerializedReward? SerializedReward { get; set; }
        [JsonIgnore] public RewardHelper.Reward? Reward => SerializedReward?.ToReward();
    }
}

public sealed class GetOffersRequest() : GenericRequest<GetOffersResponse>("highroller/offers")
{
    protected override void HandleResponse(GetOffersResponse answer) => Feature.Instance.SetOffers(answer.Data);
}

public sealed class GetOffersResponse : BaseResponse
{
    /// <summary>
    /// A null from the backend becomes an empty array, since the Feature reads the Length without a
    /// check.
    /// </summary>
    public HighrollerNativeOfferResponse[] Data { get; set => field = value ?? []; } = [];
}

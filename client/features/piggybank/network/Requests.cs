/*
 * Fetches the pig, gets a cart for one of its stages, and takes the chips once it is paid, in that
 * order. Feature runs the requests and hands the answers to FeatureData, except the cart id, which
 * it passes on to the payment. What lies nested under user, config or pig is read by path after
 * parsing, so those properties are kept from the serializer.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Core.Network;

namespace Source.Features.Piggybank.Network;

/// <summary>How the pig stands, and what its stages cost and bring.</summary>
public sealed class InitRequest() : GenericRequest<InitResponse>("piggy-bank/get")
{
    protected internal override string Reads => "piggy-bank";

    protected override InitResponse? FinalizeResponse(InitResponse response, JObject objectResponse, string jsonResponse)
    {
        // Null rather than a response of defaults, which UpdateFromInitData would take for a real
        // pig.
        if (objectResponse["data"] is not JObject data) return null;
        var pig = response.Data = data.ToObject<InitResponse.InternalData>(JsonSerializer.Create(ApiManager.GetJsonSerializerSettings(Path))) ?? new();
        (pig.Level, pig.Stamps) = (data.Read<int>("user.level") ?? 0, data.Read<int>("user.stamps") ?? 0);
        (pig.Share, pig.Theme) = (data.Read<int>("config.initialProgress") ?? 0, data.ReadText("config.theme") ?? "");
        // The backend counts stages from 1, the array from 0: config.stageCosts.3 lands in
        // StageInfos[2], where InfoOf(3) looks. A missing price becomes 0, and DisplayPrice then
        // leaves the button as it was.
        for (int i = 0; i < pig.StageInfos.Length; i++)
            pig.StageInfos[i] = new InitResponse.StageInfo
            {
                Price = data.ReadText($"config.stageCosts.{i + 1}.price") ?? "",
                PriceInCents = data.Read<int>($"config.stageCosts.{i + 1}.priceCents") ?? 0,
                Reward = data.Read<long>($"config.stageRewards.{i + 1}") ?? 0,
            };
        return response;
    }
}

public sealed class InitResponse : BaseResponse
{
    public const int Stages = 4;

    /// <summary>
    /// Collectable lets Scene skip the choosing, and PayAsync turns a payment down when a fresh
    /// answer shows another state.
    /// </summary>
    public enum State { None = 0, Running = 1, Collectable = 2, Collected = 3 }

    [JsonIgnore]
    public InternalData Data { get; set; } = new();

    public sealed class InternalData
    {
        [JsonProperty("status")]
        public State State { get; set; }

        /// <summary>The next pig costs nothing.</summary>
        [JsonProperty("free")]
        public bool IsFreeCollectAvailable { get; set; }
        /// <summary>
        /// Counted from 1. Stage 3 at 40 per cent makes 2 the highest that can be bought; stage 4
        /// needs 100 per cent to be bought itself.
        /// </summary>
        public int Stage { get; set; }

        /// <summary>Of the stage, in per cent.</summary>
        public float Progress { get; set; }

        [JsonIgnore]
        public int Level { get; set; }

        [JsonIgnore]
        public int Stamps { get; set; }

        [JsonIgnore]
        public int Share { get; set; }

        [JsonIgnore]
        public string Theme { get; set; } = "";

        /// <summary>
        /// Has no setter: InitRequest replaces the entries in place, and FeatureData then holds
        /// this same array.
        /// </summary>
        [JsonIgnore]
        public StageInfo[] StageInfos { get; } = [new(), new(), new(), new()];
    }

    public sealed class StageInfo
    {
        /// <summary>As it is shown.</summary>
        public string Price { get; set; } = "";
        public int PriceInCents { get; set; }

        /// <summary>In chips.</summary>
        public long Reward { get; set; }
    }
}

/// <summary>Gets the cart with which a stage is paid.</summary>
public sealed class PreBuyRequest : GenericRequest<PreBuyResponse>
{
    public PreBuyRequest(int stage) : base("piggy-bank/buy", showResponseErrorToUser: true) => AddField("stage", stage);

    protected internal override string Changes => "piggy-bank";

    /// <summary>
    /// An empty array can't be read into InternalData, so it becomes an object before parsing.
    /// </summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"data\":[]", "\"data\":{}");
}

public sealed class PreBuyResponse : BaseResponse
{
    public InternalData Data { get; set; } = new();

    public sealed class InternalData
    {
        public string ShoppingCartId { get; set; } = "";
    }
}

/// <summary>Takes the chips out of the cracked pig.</summary>
public sealed class CollectRequest() : GenericRequest<CollectResponse>("piggy-bank/crack", showResponseErrorToUser: true)
{
    protected internal override string Changes => "piggy-bank";

    protected override string PreParseRawJson(string json) => json.Replace("\"data\":[]", "\"data\":{}");

    protected override CollectResponse? FinalizeResponse(CollectResponse response, JObject objectResponse, string jsonResponse)
    {
        // The stamps lie deeper here than in the answer to InitRequest. A missing stampChanged
        // counts as false, and Scene then closes without the stamp screen.
        response.Data = new CollectResponse.InitialData
        {
            Stamps = objectResponse.Read<int>("data.pig.user.stamps") ?? 0,
            StampChanged = objectResponse.Read<bool>("data.stampChanged") ?? false,
        };
        return response;
    }
}

public sealed class CollectResponse : BaseResponse
{
    [JsonIgnore]
    public InitialData Data { get; set; } = new();

    public sealed class InitialData
    {
        public int Stamps { get; set; }

        /// <summary>The card has one more now.</summary>
        public bool StampChanged { get; set; }
    }
}

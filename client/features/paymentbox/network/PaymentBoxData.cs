/*
 * Holds what the server tells about the boxes and the requests that ask for it. GetRequest and
 * CollectRequest share BoxRequest, which accepts an answer only when it holds both lists.
 * SocketResponse is the short message that comes between full answers. BoxData keeps status and
 * type as text and reads them on demand, so a malformed one throws where it is read and not while
 * the JSON is parsed.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Features.PaymentBox.Network.Responses;

namespace Source.Features.PaymentBox.Network
{
    public enum BoxStatus { Open = 0, Active = 1, Collectable = 2, Collected = 3, Closed = 4 }

    /// <summary>The boxes of a player.</summary>
    public sealed class PaymentBoxData
    {
        /// <summary>What fills now; normally one.</summary>
        [JsonProperty(Required = Required.Always)]
        public List<BoxData> Active { get; set; } = [];

        /// <summary>What comes after it.</summary>
        [JsonProperty(Required = Required.Always)]
        public List<BoxData> Open { get; set; } = [];
    }

    /// <summary>
    /// Not fixed after loading: Feature.ParseMessage overwrites Progress and StatusString, and
    /// Status follows at the next read.
    /// </summary>
    public sealed class BoxData
    {
        /// <summary>From here on boxes belong to Christmas.</summary>
        private const int FirstXMasBox = 5;

        public int Order { get; set; }
        public string Name { get; set; } = "";

        /// <summary>"paymentbox_1".</summary>
        public string Type { get; set; } = "";

        /// <summary>Per cent.</summary>
        public int Progress { get; set; }
        public List<SerializedReward> Rewards { get; set; } = [];

        /// <summary>Lines that tell what is in it; of each the first text counts.</summary>
        public List<List<string>> Info { get; set; } = [];

        [JsonProperty("status")]
        public string StatusString { get; set; } = "";

        /// <summary>
        /// Worked out at each read; throws FormatException on an unknown text, which
        /// Feature.IsReadable relies on.
        /// </summary>
        [JsonIgnore]
        public BoxStatus Status => ReadStatus(StatusString);

        /// <summary>
        /// "paymentbox_3" gives 3 and "paymentbox_x" gives 0, while "paymentbox" has no second part
        /// and throws.
        /// </summary>
        [JsonIgnore]
        public int Index => Type.Split('_') is [_, var number, ..]
            ? int.TryParse(number, CultureInfo.InvariantCulture, out int index) ? index : 0
            : throw new FormatException("Cannot fetch index from type");

        /// <summary>
        /// Index 4 is an ordinary box, 5 the first for Christmas. Throws where Index does.
        /// </summary>
        [JsonIgnore]
        public bool IsXMasBox => Index >= FirstXMasBox;

        /// <summary>
        /// Case counts: "Active" throws, and so do null and an empty text.
        /// </summary>
        internal static BoxStatus ReadStatus(string? text) => text switch
        {
            "open" => BoxStatus.Open,
            "active" => BoxStatus.Active,
            "collectable" => BoxStatus.Collectable,
            "collected" => BoxStatus.Collected,
            "closed" => BoxStatus.Closed,
            _ => throw new FormatException("invalid box status string!"),
        };
    }
}

namespace Source.Features.PaymentBox.Network.Responses
{
    public sealed class DataResponse : BaseResponse
    {
        public PaymentBoxData? Data { get; set; }
    }

    /// <summary>A purchase has filled the box.</summary>
    public sealed class SocketResponse
    {
        public int Progress { get; set; }
        public bool DisplaySidebar { get; set; }
        public bool BoxBought { get; set; }

        /// <summary>
        /// Kept as text, because ParseMessage copies it into the box and checks it there.
        /// </summary>
        [JsonProperty("status")]
        public string StringStatus { get; set; } = "";

        [JsonIgnore]
        public BoxStatus Status => BoxData.ReadStatus(StringStatus);
    }
}

namespace Source.Features.PaymentBox.Network.Requests
{
    /// <summary>
    /// Two empty lists pass, and mean that no box is left; a missing list or null in its place
    /// turns the answer into null.
    /// </summary>
    public abstract class BoxRequest(string path, bool showError) : GenericRequest<DataResponse>(path, showResponseErrorToUser: showError)
    {
        /// <summary>Without both lists nothing is known.</summary>
        protected override DataResponse? FinalizeResponse(DataResponse response, JObject objectResponse, string jsonResponse) =>
            objectResponse.SelectToken("data.active") is JArray && objectResponse.SelectToken("data.open") is JArray && response.Data != null ? response : null;
    }

    public sealed class GetRequest() : BoxRequest("payment-box/get", showError: false)
    {
        /// <summary>
        /// The same key as CollectRequest.Changes; change both together.
        /// </summary>
        protected internal override string Reads => "payment-box";
    }

    /// <summary>Takes what is in the full box; the player hears when that fails.</summary>
    public sealed class CollectRequest() : BoxRequest("payment-box/collect", showError: true)
    {
        protected internal override string Changes => "payment-box";
    }
}

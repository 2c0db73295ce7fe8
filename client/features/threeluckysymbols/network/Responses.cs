/*
 * Gives the answers of the card and sale requests their shape for the JSON reader. The three
 * playing requests share DefaultResponse, while the sale has its own list of options.
 */
using Newtonsoft.Json;

namespace Source.Features.ThreeLuckySymbols.Network.Response;

public sealed class DefaultResponse : BaseResponse
{
    /// <summary>
    /// Null when the answer holds no card; Feature then goes back to waiting.
    /// </summary>
    [JsonProperty("matchThreeCard")] public Common.Data? Data { get; set; }
}

/// <summary>The cards on sale.</summary>
public sealed class GetOptionsResponse : BaseResponse
{
    public Sale? Data { get; set; }

    public sealed class Sale
    {
        [JsonProperty("shopItems")] public Option[] Options { get; set; } = [];
    }

    public sealed class Option
    {
        [JsonProperty("itemId")] public string Id { get; set; } = "";
        public string? Type { get; set; }
        public string? SubType { get; set; }
        [JsonProperty("JokerPrice")] public int Price { get; set; }

        /// <summary>The most that the card can win.</summary>
        public long MaxChips { get; set; }
    }
}

/// <summary>
/// Nothing of the card is read from this answer; the shop calls Feature.Init afterwards to fetch
/// it.
/// </summary>
public sealed class BuyResponse : BaseResponse;

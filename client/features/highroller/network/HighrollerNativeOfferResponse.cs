using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Serialization;
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.Highroller.Network;

/// <summary>An offer for high rollers; its kind decides how it looks.</summary>
public sealed class HighrollerNativeOfferResponse
{
    public NativeOfferResponse? Data { get; set; }
    [JsonConverter(typeof(StringEnumConverter))] public OfferType Type { get; set; }
    public string? OfferSlug { get; set; }
    public bool Enabled { get => field && Type >= 0; set; }

    // An offer of a newer kind must not cost the player the whole catalogue.
    [OnError]
    internal void OnError(StreamingContext context, ErrorContext error)
    {
        error.Handled = true;
        Type = (OfferType)(-1);
    }
}

public enum OfferType
{
    Chips,
    Joker,
    [EnumMember(Value = "loyalty-points")] LoyaltyPoints,
    FreeSpins,
    [EnumMember(Value = "booster-pack")] BoosterPack,
    [EnumMember(Value = "limited-offer")] LimitedOffer,
}

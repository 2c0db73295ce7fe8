/*
 * Carries the backend's bailout message, which Feature.ParseMessage converts from the socket
 * payload. Step picks the scene, Chips is the free amount, and Offer is what the double scene can
 * sell beside it. Nothing is validated here: a field missing from the JSON keeps its default, so
 * readers must expect null and 0.
 */
using Newtonsoft.Json.Linq;

namespace Source.Features.Bailout;

/// <summary>What the backend offers to who is out of chips.</summary>
public sealed class DataResponse
{
    /// <summary>1 to 3; chooses the screen.</summary>
    public int Step { get; set; }
    public long Chips { get; set; }
    public OfferData? Offer { get; set; }
}

public sealed class OfferData
{
    public string? OfferName { get; set; }
    /// <summary>
    /// Kept as raw JSON, so whatever shape arrives here can't make the conversion fail.
    /// </summary>
    public JToken? TemplateSlug { get; set; }
    public JToken? TemplateTheme { get; set; }
    public AdditionalParams? AdditionalParams { get; set; }
    public string? UniqueOfferSetId { get; set; }
    public string? PriceFormat { get; set; }
    /// <summary>
    /// OfferView reads only the first entry; with none the double scene hides the offer.
    /// </summary>
    public List<PricePoint>? PricePoints { get; set; }
}

public sealed class AdditionalParams
{
    public bool AddMobileDelay { get; set; }
    public string? Type { get; set; }
}

public sealed class PricePoint
{
    public string? ShoppingCartId { get; set; }
    public string? UniqueOfferId { get; set; }
    public int Position { get; set; }
    public double Price { get; set; }
    public double PriceWas { get; set; }
    public string? Currency { get; set; }
    public string? CurrencySymbol { get; set; }
    /// <summary>
    /// This price, not Price, is what OfferView gives to the buy button.
    /// </summary>
    public int PriceMobile { get; set; }
    public Primary? Primary { get; set; }
    public List<Secondary>? Secondaries { get; set; }
    public Multipliers? Multipliers { get; set; }
}

public sealed class Primary
{
    public string? Type { get; set; }
    public int Amount { get; set; }
    public int AmountWas { get; set; }
}

public sealed class Secondary : SerializedReward
{
    public string? RawSubType { get; set; }
    public JToken? Source { get; set; }
    /// <summary>
    /// Null means that the message didn't name it, which differs from 0.
    /// </summary>
    public int? Spins { get; set; }
    public int? XpBoosterType { get; set; }
}

public sealed class Multipliers
{
    public int Total { get; set; }
    public int Shop { get; set; }
    public JToken? Loyalty { get; set; }
    public JToken? Sale { get; set; }
    public JToken? Expire { get; set; }
}

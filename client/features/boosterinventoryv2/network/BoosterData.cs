using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Features.BoosterInventoryV2.Network;

/// <summary>One kind of booster in one strength: how many spins the player has of it, and what more of them cost.</summary>
public sealed class BoosterData
{
    private string _iconAddress = "";
    private bool _isIconStale;

    public string? Type { get; set; }

    [JsonProperty("status")]
    public string? StatusString { get; set; }
    public JToken? Meta { get; set; }
    public int? SpinCount { get; set; }

    /// <summary>As text; it names the booster within its category.</summary>
    public string? Multiplier { get; set; }

    /// <summary>From this many spins on no more are sold; 0 for no end.</summary>
    public int MaxCap { get; set; }
    public Buy? Buy { get; set; }

    [JsonIgnore]
    public BoosterStatus Status => StatusString switch
    {
        "open" => BoosterStatus.Open,
        "active" => BoosterStatus.Active,
        _ => BoosterStatus.None,
    };

    [JsonIgnore] public bool IsFull => MaxCap > 0 && SpinCount >= MaxCap;

    [JsonIgnore]
    public string IconAddress
    {
        get
        {
            if (_iconAddress != "" && !_isIconStale) return _iconAddress;
            _isIconStale = false;
            return _iconAddress = ToReward().ImageAddress;
        }
    }

    /// <summary>Its picture and its name.</summary>
    public RewardHelper.Reward ToReward() => new BoosterReward { Type = Type, Multiplier = Multiplier }.ToReward();

    /// <summary>Takes what a push or an answer says. Without prices there the known ones stay.</summary>
    public void Update(BoosterData newData)
    {
        _isIconStale = true;
        (StatusString, SpinCount, Multiplier, MaxCap) = (newData.StatusString, newData.SpinCount, newData.Multiplier, newData.MaxCap);
        if (newData.Buy == null) return;
        if (Buy == null) Buy = newData.Buy;
        else Buy.Update(newData.Buy);
    }
}

/// <summary>What more spins cost; the price that is there says in which currency.</summary>
public sealed class Buy
{
    public ShopItem? ShopItem { get; set; }

    /// <summary>That one purchase brings.</summary>
    public int Spins { get; set; }

    /// <summary>That it brought before the sale.</summary>
    public int? SpinsWas { get; set; }
    public int? Joker { get; set; }
    public long? Chips { get; set; }

    [JsonIgnore]
    public BoosterPurchaseTypes PurchaseType =>
        ShopItem != null ? BoosterPurchaseTypes.RealMoney
        : Joker != null ? BoosterPurchaseTypes.Jokers
        : Chips != null ? BoosterPurchaseTypes.Chips
        : BoosterPurchaseTypes.None;

    public void Update(Buy newData)
    {
        (Spins, Joker, Chips) = (newData.Spins, newData.Joker, newData.Chips);
        if (newData.ShopItem == null) return;
        if (ShopItem == null) ShopItem = newData.ShopItem;
        else ShopItem.Update(newData.ShopItem);
    }
}

/// <summary>A price in real money.</summary>
public sealed class ShopItem
{
    public string? PriceFormat { get; set; }
    public string? CurrencyIso { get; set; }

    /// <summary>The price tier that the store knows.</summary>
    public int PriceCents { get; set; }
    public double? PriceWas { get; set; }
    public string? Currency { get; set; }
    public double Price { get; set; }
    public string? Slug { get; set; }

    public void Update(ShopItem newData) =>
        (PriceFormat, CurrencyIso, PriceCents, PriceWas, Currency, Price, Slug)
        = (newData.PriceFormat, newData.CurrencyIso, newData.PriceCents, newData.PriceWas, newData.Currency, newData.Price, newData.Slug);
}

/// <summary>A booster as a reward.</summary>
public sealed class BoosterReward : SerializedReward;

using System.Text.RegularExpressions;

namespace Backend.Store;

/// <summary>What the store sells. Consumables are named by their price: "offer_299_windows" costs 2.99.</summary>
public static partial class StoreProducts
{
    private const int Cheapest = 49, Dearest = 49_999;

    /// <summary>Subscriptions have names of their own, and a price for each month.</summary>
    private static readonly Dictionary<string, int> Subscriptions = new()
    {
        ["daily_login_bonus_chips_medium"] = 499,
        ["daily_login_bonus_joker_medium"] = 499,
    };

    /// <summary>The price in cents; none for what the store doesn't have.</summary>
    public static int? PriceOf(string product) =>
        Subscriptions.TryGetValue(product, out int monthly) ? monthly
        : Tier().Match(product) is { Success: true } match && int.TryParse(match.Groups[1].Value, out int cents) && cents is >= Cheapest and <= Dearest ? cents
        : null;

    internal static StoreProduct? Find(string id) => PriceOf(id) is { } cents ? new StoreProduct(id, cents, "EUR", id) : null;

    // Some stores put the package's name in front, and all of them their own behind.
    [GeneratedRegex(@"^(?:[a-z0-9.]+\.)?(?:offer_)?([0-9]{1,6})(?:_[a-z0-9_]+)?$", RegexOptions.CultureInvariant)]
    private static partial Regex Tier();
}

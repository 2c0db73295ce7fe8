/*
 * Turns a SerializedReward into a Reward by normalising the record in place. GetReward runs four
 * steps in turn, and each reads what the earlier ones wrote into the record: type, inventory item,
 * currency, multiplier. The finished Reward keeps the rewritten record, so display code reads its
 * Multiplier, Extra and SubType from there. ToReward works on a clone and suits records that are
 * used again.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Source.Data;

/// <content>The backend writes one reward in many ways; here each becomes the one that the client shows.</content>
public static partial class RewardHelper
{
    private const string Inventory = "inventory", XpBooster = "xp-booster", PaymentBonus = "paymentbonus", Cosmetic = "cosmetic";

    /// <summary>A reward made from what a new level brings.</summary>
    public sealed class InternalSerializedReward : SerializedReward;

    /// <summary>The record itself stays as it is.</summary>
    public static Reward ToReward(this SerializedReward data) => GetReward(data.Clone());

    /// <summary>Rewrites the record on the way.</summary>
    public static Reward GetReward(SerializedReward data)
    {
        // HandleType goes first because the next two steps compare with the lowercase names that
        // it writes. HandleMetaData goes last because it needs the final type and multiplier.
        HandleType(data);
        HandleInventoryItem(data);
        HandleCurrencyItem(data);
        HandleMetaData(data);
        return new Reward(data.Type!, data.Amount.ToLong(), data.Data, data.Meta, data.Duration, data);
    }

    /// <summary>
    /// The slug of the level reward becomes the type, not the Slug, and only it and the amount are
    /// carried over.
    /// </summary>
    public static Reward GetReward(LevelUpRewardParams data) =>
        GetReward(new InternalSerializedReward { Type = data.slug, Amount = data.amount.ToString(CultureInfo.InvariantCulture) });

    /// <summary>For features that rename a key of their own.</summary>
    public static void RemapKey(ref string key, string from, string to)
    {
        if (key == from) key = to;
    }

    public static void IncludeMetaData(ref string amountStringShort, ref string amountString, ref string key, SerializedReward.RewardMetaData? meta)
    {
        // A text from the backend replaces both forms of the amount; the key is left alone.
        if (!string.IsNullOrEmpty(meta?.AmountText)) amountStringShort = amountString = meta.AmountText;
    }

    public static void HandleType(SerializedReward data)
    {
        var key = data.OriginType = (data.Type ?? "").ToLowerInvariant();
        Log.Print($"Original Serialized Reward {key}: {data.ToJson()}", "rewards");
        // "inventoryxpbooster" becomes "xpbooster" here and "xp-booster" on the next line. A bare
        // "inventory" stays, for HandleInventoryItem to resolve.
        if (key.StartsWith(Inventory, StringComparison.Ordinal) && key != Inventory) key = key.Replace(Inventory, "");
        if (key is "xpspinbooster" or "xpbooster") key = XpBooster;
        if (key == "cosmeticitem") key = Cosmetic;
        if (key == Cosmetic)
        {
            if (!string.IsNullOrEmpty(data.Slug)) data.Data = data.Slug;
            if (string.IsNullOrEmpty(data.SubType)) data.SubType = data.Data;
        }
        if (key == PaymentBonus)
        {
            // A given multiplier wins, then the subtype, then 2. A subtype of "1-5" thus ends as
            // "1.5", which HandleMetaData can parse.
            if (string.IsNullOrEmpty(data.Multiplier)) data.Multiplier = string.IsNullOrEmpty(data.SubType) ? "2" : data.SubType;
            if (data.Multiplier == "1-5") data.Multiplier = "1.5";
        }
        if (key == "paymentbonus50") (key, data.Multiplier) = (PaymentBonus, "1.5");
        if (key == "paymentbox" && int.TryParse(data.SubType, out _)) key = "paymentbox_" + data.SubType;
        if (key == XpBooster && string.IsNullOrEmpty(data.Multiplier)) data.Multiplier = data.SubType;
        // Each feature gets the key as the one before left it, so their order can matter. Until
        // the loop ends data.Type still holds what arrived.
        foreach (var feature in App.Instance.Features) feature.HandleReward(ref key, data);
        data.Type = key;
    }

    public static void HandleInventoryItem(SerializedReward data)
    {
        if (data.Type != Inventory) return;
        var item = data.InventoryItem ?? "";
        // Moves a factor to the end in the form that pictures and texts use: "booster-2x" becomes
        // "booster_x2". One digit other than 1 is matched, so "booster-10x" stays as it is.
        if (TrailingFactor().Match(item) is { Success: true } factor) item = $"{item.Replace(factor.Value, "")}_x{factor.Groups[1]}";
        (data.InventoryItem, data.Type, data.Duration) = (item, item, data.Lifetime);
    }

    public static void HandleCurrencyItem(SerializedReward data)
    {
        if (data.Type == "currency") data.Type = data.Currency ?? "";
    }

    public static void HandleMetaData(SerializedReward data)
    {
        data.Meta ??= new SerializedReward.RewardMetaData();
        // "x2" and "2x" both give 2. The invariant culture reads "1.5" alike in each language.
        if (float.TryParse(data.Multiplier?.Replace("x", ""), CultureInfo.InvariantCulture, out float factor))
        {
            data.Meta.Multiplier = factor;
            return;
        }
        // What is no number counts as not said.
        data.Multiplier = null;
        // The item or currency name may have become the type in its own case, so case is ignored
        // here.
        if (XpBooster.Equals(data.Type, StringComparison.OrdinalIgnoreCase)) data.Meta.Multiplier = 2;
    }

    [GeneratedRegex("[-_]([2-90])x")]
    private static partial Regex TrailingFactor();
}

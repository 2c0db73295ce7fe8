using System.Text.Json;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>Hats, frames and effects for portraits: what there is, who owns it, and who wears it.</summary>
public sealed class Cosmetics : IFeature
{
    private const int Hat = 2, Frame = 4, Effect = 8;

    /// <summary>In the order of the shelves: each row has something of every kind.</summary>
    private static readonly (string Slug, int Group, int Jokers)[] Catalog =
    [
        ("party-hat", Hat, 2), ("clovers", Frame, 3), ("bubbles", Effect, 4), ("chef", Hat, 4),
        ("laurel", Frame, 6), ("hearts", Effect, 6), ("boater", Hat, 6), ("suits", Frame, 8),
        ("stars", Effect, 8), ("sailor", Frame, 8), ("wreath", Hat, 10), ("butterflies", Effect, 12),
        ("bowler", Hat, 12), ("chip", Frame, 15), ("moonlight", Effect, 20), ("pirate", Hat, 14),
        ("roses", Frame, 18), ("lightning", Effect, 24), ("jester", Hat, 16), ("frost", Frame, 20),
        ("rays", Effect, 28), ("wizard", Hat, 18), ("sun", Frame, 22), ("flames", Effect, 30),
        ("top-hat", Hat, 22), ("pearls", Frame, 25), ("coins", Effect, 35), ("crown", Hat, 60),
        ("jewels", Frame, 75), ("peacock", Effect, 90),
    ];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("cosmetic-items/get", call => Describe(Of(call.Player)));
        host.Answer("cosmetic-items/buy", Buy);
        host.Answer("cosmetic-items/activate", Wear);
        host.Goods.Own("cosmetic", (player, reward) =>
        {
            if (reward.SubType is { } slug && Catalog.Any(item => item.Slug == slug)) Give(player, [slug]);
        });
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            host.Feature<Account>().Worn = Worn;
            heartbeat["userCosmetics"] = JsonSerializer.SerializeToNode(Worn(call.Player), JsonSerializerOptions.Web) as JsonArray;
        };
    }

    public bool Owns(Player player, string slug) => Of(player).Owned.Contains(slug);

    /// <summary>Takes the price of what is new to the player; what he owns already costs nothing, however often he asks.</summary>
    private object Buy(Call call)
    {
        var wanted = Wanted(call).Select(item => item.Slug).Except(Of(call.Player).Owned).ToArray();
        _host.Goods.Pay(call.Player, Goods.Jokers, Catalog.Where(item => wanted.Contains(item.Slug)).Sum(item => item.Jokers));
        return Describe(Give(call.Player, wanted));
    }

    /// <summary>One of each kind, and only what he owns.</summary>
    private object Wear(Call call)
    {
        var wardrobe = Of(call.Player);
        var worn = Wanted(call).Where(item => wardrobe.Owned.Contains(item.Slug)).DistinctBy(item => item.Group).Select(item => item.Slug);
        return Describe(Keep(call.Player, wardrobe with { Worn = [.. worn] }));
    }

    private static IEnumerable<(string Slug, int Group, int Jokers)> Wanted(Call call)
    {
        var slugs = call.Texts("itemSlugs");
        return slugs.TrueForAll(slug => Catalog.Any(item => item.Slug == slug))
            ? slugs.Distinct().Select(slug => Catalog.First(item => item.Slug == slug))
            : throw new Refusal(Refusal.BadRequest, "There is no such thing to wear.");
    }

    private Wardrobe Give(Player player, string[] slugs)
    {
        var wardrobe = Of(player);
        return Keep(player, wardrobe with { Owned = [.. wardrobe.Owned.Union(slugs)] });
    }

    private Wardrobe Of(Player player) => _host.Players.Recall<Wardrobe>(player, nameof(Cosmetics)) ?? new([], []);

    private Wardrobe Keep(Player player, Wardrobe wardrobe)
    {
        _host.Players.Remember(player, nameof(Cosmetics), wardrobe);
        return wardrobe;
    }

    private IEnumerable<Cosmetic> Worn(Player player) =>
        Of(player).Worn.Select(slug => new Cosmetic(slug, Catalog.First(item => item.Slug == slug).Group));

    private static object Describe(Wardrobe wardrobe)
    {
        var all = Catalog.Select(item => new
        {
            itemSlug = item.Slug,
            group = item.Group,
            status = wardrobe.Worn.Contains(item.Slug) ? "active" : "",
            shop = wardrobe.Owned.Contains(item.Slug) ? null : new { jokerPrice = item.Jokers },
        }).ToArray();
        return new { cosmeticsActive = all.Where(item => item.status == "active"), cosmeticsUser = all.Where(item => item.shop == null), cosmeticsCatalog = all };
    }

    private sealed record Wardrobe(string[] Owned, string[] Worn);
}

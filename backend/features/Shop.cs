using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>The shelves of the shop: chips, jokers, spins, subscriptions, and one deal a day.</summary>
public sealed class Shop : IFeature
{
    private const string Deal = "shop-deal";

    private static readonly Pack[] Chips =
    [
        new("pile-5", 4999, 10_000_000, 30, Mark.Best),
        new("pile-4", 1999, 3_500_000, 15),
        new("pile-3", 999, 1_500_000, 10, Mark.Popular),
        new("pile-2", 499, 600_000, 5),
        new("pile-1", 199, 220_000, 3),
    ];

    /// <summary>For a joker the features give some 5000 chips of a newcomer's, so he costs little more than that.</summary>
    private static readonly Pack[] Jokers =
    [
        new("jokers-4", 2999, 500, 1_000_000, Mark.Best),
        new("jokers-3", 999, 150, 250_000, Mark.Popular),
        new("jokers-2", 499, 65, 100_000),
        new("jokers-1", 199, 25, 0),
    ];

    /// <summary>Days take them in turn.</summary>
    private static readonly DealOfTheDay[] Deals =
    [
        new("dragon", 999, 2_500_000, 1_500_000, 30, 10),
        new("", 499, 1_000_000, 600_000, 15, 5),
        new("lagoon", 1999, 6_000_000, 3_500_000, 60, 20),
    ];

    private FeatureHost _host = null!;

    /// <summary>By what part a player gets more chips than others for his money. Whoever knows that sets this.</summary>
    public Func<Player, double> ExtraChips { get; set; } = static _ => 0;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingSettings += settings => settings["features"]!["shop"] = new JsonObject { ["allow-coupon-redeem"] = true };
        foreach (var pack in Chips) host.Sales.Sell(pack.Slug, pack.Price, sale => [Reward.Chips(Raise(sale.Player, pack.Amount)), Reward.Jokers((int)pack.Extra)]);
        foreach (var pack in Jokers)
            host.Sales.Sell(pack.Slug, pack.Price, sale => pack.Extra > 0
                ? [Reward.Jokers((int)pack.Amount), Reward.Chips(Fit(sale.Player, pack.Extra))]
                : [Reward.Jokers((int)pack.Amount)]);
        host.Sales.Sell(Deal, sale =>
        {
            Remember(sale.Player, note => note with { DealBought = note.DealDay });
            return GoodsOf(sale.Player, sale.Note<DealOfTheDay>()!);
        });
        host.PaymentMade += payment =>
        {
            if (Chips.Concat(Jokers).Any(pack => pack.Slug == payment.Item)) Remember(payment.Player, note => note with { Favourite = payment.Item });
        };
        host.Answer("shop/initData", call =>
        {
            Remember(call.Player, note => note with { Extra = ExtraChips(call.Player), Size = host.Goods.Fit(call.Player, 1) });
            return new
            {
                chips = Chips.Select(pack => Describe(call.Player, pack, "chips", ShopHappyHours.Kind.Chips, pack.Extra > 0 ? [Reward.Jokers((int)pack.Extra)] : [])),
                others = Jokers.Select(pack =>
                    Describe(call.Player, pack, "jackpotJoker", ShopHappyHours.Kind.Jokers, pack.Extra > 0 ? [Reward.Chips(Fit(call.Player, pack.Extra))] : [])),
                customShopItems = FindDeal(call.Player),
                subscriptions = host.Feature<ShopSubscriptions>().Describe(call.Player),
                specialSpins = host.Feature<ShopSpins>().Describe(call.Player, isSpecial: true),
                freeSpins = host.Feature<ShopSpins>().Describe(call.Player, isSpecial: false),
                highroller = host.Feature<Highroller>().DescribeOffers(call.Player),
                eventShopItems = Array.Empty<object>(),
                paymentBar = host.Feature<ShopSpending>().Describe(call.Player),
            };
        });
    }

    private object Describe(Player player, Pack pack, string type, ShopHappyHours.Kind kind, Reward[] extras)
    {
        var factor = _host.Feature<ShopHappyHours>().Factor(player, kind);
        var amount = kind == ShopHappyHours.Kind.Chips ? Raise(player, pack.Amount) : pack.Amount;
        return new
        {
            id = pack.Picture,
            type,
            itemSlug = pack.Slug,
            usdPrice = pack.Price,
            amount = amount * factor,
            wasAmount = factor > 1 ? amount : 0,
            extras,
            bestOffer = pack.Mark == Mark.Best,
            mostPopular = pack.Mark == Mark.Popular,
            userFavItem = Recall(player).Favourite == pack.Slug,
        };
    }

    private object[] FindDeal(Player player)
    {
        var day = _host.Today.ToUnixTimeSeconds();
        var note = Recall(player);
        if (note.DealBought == day) return [];
        var deal = Deals[(int)(_host.Today.UtcTicks / _host.Day.Ticks % Deals.Length)];
        // The cart stays the same all day, however often somebody looks at the shelf.
        if (note.DealDay != day) Remember(player, old => note = old with { DealDay = day, Cart = _host.Sales.FillCart(player, Deal, deal.Price, deal) });
        var factor = _host.Feature<ShopHappyHours>().Factor(player, ShopHappyHours.Kind.Chips);
        return
        [
            new
            {
                deal.Theme,
                shoppingCartId = note.Cart,
                mobilepriceid = deal.Price,
                amount = Raise(player, deal.Chips) * factor,
                wasAmount = Fit(player, factor > 1 ? deal.Chips : deal.Before),
                extras = GoodsOf(player, deal).Skip(1),
            },
        ];
    }

    private Reward[] GoodsOf(Player player, DealOfTheDay deal) =>
        [
            Reward.Chips(Raise(player, deal.Chips)),
            Reward.Jokers(deal.Jokers),
            _host.Feature<SpecialSpins>().Spins(deal.Spins, SlotMachine.NearestBet(Fit(player, SlotMachine.Bets[5]))),
        ];

    /// <summary>Everybody gets what his card said, also when a purchase has just lifted him.</summary>
    private long Raise(Player player, long chips) => Fit(player, chips) + (long)(Fit(player, chips) * Recall(player).Extra);

    /// <summary>What a newcomer's sum is in the shop that the player has before him.</summary>
    public long Fit(Player player, long chips) => chips * Recall(player).Size;

    private Note Recall(Player player) => _host.Players.Recall<Note>(player, nameof(Shop)) ?? new Note();

    private void Remember(Player player, Func<Note, Note> change) => _host.Players.Remember(player, nameof(Shop), change(Recall(player)));

    private enum Mark { None, Best, Popular }

    /// <param name="Extra">Of the other kind: jokers with chips, chips with jokers.</param>
    private sealed record Pack(string Picture, int Price, long Amount, long Extra, Mark Mark = Mark.None)
    {
        public string Slug => $"shop-{Picture}";
    }

    private sealed record DealOfTheDay(string Theme, int Price, long Chips, long Before, int Jokers, int Spins);

    private sealed record Note(string Favourite = "", long DealDay = 0, long DealBought = 0, string Cart = "", double Extra = 0, long Size = 1);
}

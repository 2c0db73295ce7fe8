using Backend.Core;

namespace Backend.Features;

/// <summary>Makes a player an offer when he comes to the lobby or plays, at most every ten minutes, and whenever he asks for one. Each runs out.</summary>
public sealed class Offers : IFeature
{
    private const string Item = "native-offer";
    private static readonly TimeSpan First = TimeSpan.FromMinutes(2), Pause = TimeSpan.FromMinutes(10), PauseOnDemand = TimeSpan.FromSeconds(10), Lifetime = TimeSpan.FromMinutes(5);

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Sales.Sell(Item, sale => sale.Note<Reward[]>()!);
        host.RoundPlayed += round => MakeOffer(round.Player, Pause);
        host.Answer("offers/impression", _ => null);
        host.Answer("offers/trigger", call =>
        {
            // Who taps on something that he can't have yet is waiting for an answer.
            MakeOffer(call.Player, call.Flag("globalDelay") ? Pause : PauseOnDemand);
            return null;
        });
    }

    private void MakeOffer(Player player, TimeSpan pause)
    {
        var last = _host.Players.Recall<Made>(player, nameof(Offers)) ?? new Made(player.Created + First - Pause, 0);
        if (last.Time + pause > _host.Now) return;
        _host.Players.Remember(player, nameof(Offers), new Made(_host.Now, last.Count + 1));
        bool isDouble = last.Count % 2 == 1;
        var id = Tokens.Random(8);
        object[] points = isDouble
            ? [Point(player, id, 299, 700_000, 3, 100), Point(player, id, 999, 3_500_000, 10, 130)]
            : [Point(player, id, 499, 1_500_000, 5, 150)];
        _host.Push.Send(player.Id, "suite", "offer", new
        {
            offerName = isDouble ? "two-treasures" : "big-win",
            uniqueOfferSetId = id,
            priceFormat = "{{price}} {{currency}}",
            templateSlug = isDouble ? "default-double" : "default-single",
            templateTheme = isDouble ? "treasure" : "big-win",
            pricePoints = points,
        });
    }

    private object Point(Player player, string offer, int price, long chips, int jokers, int bonus)
    {
        Reward[] goods = [Reward.Chips(chips), Reward.Jokers(jokers)];
        return new
        {
            multipliers = new { shop = bonus, total = bonus, expire = (_host.Now + Lifetime).ToUnixTimeSeconds() },
            primary = new { type = Goods.Chips, amount = chips, amountWas = chips * 100 / (100 + bonus) },
            secondaries = goods.Skip(1),
            shoppingCartId = _host.Sales.FillCart(player, Item, price, goods),
            uniqueOfferId = $"{offer}-{price}",
            currency = "EUR",
            currencySymbol = "€",
            price = price / 100.0,
            priceMobile = price,
        };
    }

    private sealed record Made(DateTimeOffset Time, int Count);
}

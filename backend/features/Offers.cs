using Backend.Core;

namespace Backend.Features;

/// <summary>Makes a player an offer when he comes to the lobby or plays, at most every ten minutes, and whenever he asks for one. Each runs out.</summary>
public sealed class Offers : IFeature
{
    /// <summary>The offer with packs for the album, which players ask for there.</summary>
    public const string CardPacks = "card-packs";

    /// <summary>The one with which players get into the lounge, by the name that clients ask for at its door.</summary>
    private const string WayUp = "highroller_loyaltypoints";

    private const string Item = "native-offer";
    private static readonly TimeSpan First = TimeSpan.FromMinutes(2), Pause = TimeSpan.FromMinutes(10), PauseOnDemand = TimeSpan.FromSeconds(10),
        BetweenTaps = TimeSpan.FromSeconds(1), Lifetime = TimeSpan.FromMinutes(30);

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Sales.Sell(Item, sale => sale.Note<Reward[]>()!);
        host.RoundPlayed += round => MakeOffer(round.Player, Pause);
        host.Answer("offers/impression", call =>
        {
            host.Presents.NoteSeen(call.Player, call.Text("offerId"));
            return null;
        });
        host.Answer("offers/trigger", call =>
        {
            // Who taps on something that he can't have yet is waiting for an answer, each time; only a double tap is one.
            var wanted = call.Text("slug");
            MakeOffer(call.Player, call.Flag("globalDelay") ? Pause : wanted == null ? PauseOnDemand : BetweenTaps, wanted);
            return null;
        });
    }

    private void MakeOffer(Player player, TimeSpan pause, string? wanted = null)
    {
        var last = _host.Players.Recall<Made>(player, nameof(Offers)) ?? new Made(player.Created + First - Pause, 0);
        if (_host.Due(last.Time + pause, pause) > _host.Now) return;
        _host.Players.Remember(player, nameof(Offers), new Made(_host.Now, last.Count + 1));
        var (id, end) = (Tokens.Random(8), _host.Now + Lifetime);
        object Sell(int price, int bonus, params Reward[] goods)
        {
            goods = _host.Goods.Fit(player, goods);
            return Point($"{id}-{price}", _host.Sales.FillCart(player, Item, price, goods), price, goods, bonus, end);
        }
        _host.Push.Send(player.Id, "suite", "offer", (wanted, last.Count % 2) switch
        {
            (CardPacks, _) => Describe(CardPacks, id, "default-single", "big-win", Sell(299, 40, Reward.Chips(500_000), new Reward("symbolsboosterpack", 5))),
            (WayUp, _) => Describe(WayUp, id, "default-single", "big-win", Sell(499, 100, new Reward(Loyalty.Points, Highroller.RequiredPoints), Reward.Chips(1_200_000))),
            (_, 1) => Describe("two-treasures", id, "default-double", "treasure",
                Sell(299, 100, Reward.Chips(700_000), Reward.Jokers(10)), Sell(999, 130, Reward.Chips(3_500_000), Reward.Jokers(40))),
            _ => Describe("big-win", id, "default-single", "big-win", Sell(499, 150, Reward.Chips(1_500_000), Reward.Jokers(20))),
        });
    }

    /// <summary>An offer in the form in which clients open it.</summary>
    /// <param name="look">With the theme it names the bundle that shows it.</param>
    internal static object Describe(string name, string id, string look, string theme, params object[] points) => new
    {
        offerName = name,
        uniqueOfferSetId = id,
        priceFormat = "{{price}} {{currency}}",
        templateSlug = look,
        templateTheme = theme,
        pricePoints = points,
    };

    /// <summary>One way to buy an offer. The first of the goods is what it is about.</summary>
    /// <param name="bonus">How many percent more there is than usual.</param>
    internal static object Point(string id, string cart, int price, Reward[] goods, int bonus, DateTimeOffset end) => new
    {
        multipliers = new { shop = bonus, total = bonus, expire = end.ToUnixTimeSeconds() },
        primary = new { type = goods[0].Type, amount = goods[0].Amount, amountWas = (goods[0].Amount * 100.0 / (100 + bonus)).ToRound() },
        secondaries = goods.Skip(1),
        shoppingCartId = cart,
        uniqueOfferId = id,
        currency = "EUR",
        currencySymbol = "€",
        price = price / 100.0,
        priceMobile = price,
    };

    private sealed record Made(DateTimeOffset Time, int Count);
}

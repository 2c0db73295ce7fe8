using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Who can pay no bet any more gets free chips, every few minutes at most. The third time there is an offer beside them.</summary>
public sealed class Bailout : IFeature
{
    private const string Name = "bailout", Offer = "bailout-offer";
    private const int Steps = 3, Price = 299, OfferFactor = 40, OfferJokers = 20, OfferSpins = 20;
    private const long Chips = 10_000;

    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(5), Repetition = TimeSpan.FromMinutes(1);

    private FeatureHost _host = null!;

    /// <param name="Collected">When the chips were taken; until then they wait.</param>
    private sealed record Help(int Step, long Chips, DateTimeOffset Given, DateTimeOffset? Collected);

    private sealed record Cart(long Chips);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("bailout2/collect", Collect);
        host.Sales.Sell(Offer, sale => [Reward.Chips(sale.Note<Cart>()!.Chips), .. Extras()]);
    }

    private Reward[] Extras() => [Reward.Jokers(OfferJokers), _host.Feature<SpecialSpins>().Spins(OfferSpins, SlotMachine.Bets[4])];

    /// <summary>Sends help if the player needs it and has had none lately.</summary>
    /// <returns>Whether it is on its way.</returns>
    public bool TryHelp(Player player)
    {
        if (player.Chips >= SlotMachine.Bets[0]) return false;
        var help = _host.Players.Recall<Help>(player, Name);
        if (help is not { Collected: null })
        {
            if (help != null && _host.Due(help.Given + Pause, Pause) > _host.Now) return false;
            help = new Help((help?.Step ?? 0) % Steps + 1, _host.Goods.Fit(player, Chips), _host.Now, null);
            _host.Players.Remember(player, Name, help);
        }
        _host.Push.Send(player.Id, "suite", "bailout2", new { help.Step, help.Chips, offer = help.Step == Steps ? DescribeOffer(player, help.Chips * OfferFactor) : null });
        return true;
    }

    private object DescribeOffer(Player player, long chips) => new
    {
        uniqueOfferSetId = Offer,
        pricePoints = new[]
        {
            new
            {
                shoppingCartId = _host.Sales.FillCart(player, Offer, Price, new Cart(chips)),
                priceMobile = Price,
                primary = new { type = Goods.Chips, amount = chips },
                secondaries = Extras(),
            },
        },
    };

    private object Collect(Call call)
    {
        var help = _host.Players.Recall<Help>(call.Player, Name);
        if (help is { Collected: null })
        {
            _host.Players.Remember(call.Player, Name, help with { Collected = _host.Now });
            _host.Goods.Book(call.Player, Reward.Chips(help.Chips));
        }
        else if (help == null || _host.Now - help.Collected > Repetition) throw new Refusal(Refusal.NotAllowed, "No help is waiting.");
        return new { balance = call.Player.Chips };
    }
}

using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>A purchase in jokers: three raffle tickets for two of them.</summary>
public sealed class JokerStall : IFeature
{
    public void Register(FeatureHost host)
    {
        host.Goods.Own("raffle-ticket");
        host.Answer("joker-stall/buy", call =>
        {
            host.Goods.Pay(call.Player, Goods.Jokers, 2);
            host.Goods.Book(call.Player, new Reward("raffle-ticket", 3));
            return new { jokers = call.Player.Jokers, tickets = host.Goods.Balance(call.Player, "raffle-ticket") };
        });
    }
}

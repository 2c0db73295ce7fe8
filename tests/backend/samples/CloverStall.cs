using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>Sells for money: a bag that costs everybody the same, and spins that each player buys through a cart.</summary>
public sealed class CloverStall : IFeature
{
    private sealed record Spins(int Count);

    /// <summary>What the other features heard: player, cents, item.</summary>
    public List<(string Player, int Cents, string Item)> Heard { get; } = [];

    public void Register(FeatureHost host)
    {
        host.Goods.Own("clover-spin");
        host.Sales.Sell("stall-bag", 299, _ => [Reward.Chips(50_000), Reward.Jokers(2)]);
        host.Sales.Sell("clover-spins", sale => [new Reward("clover-spin", sale.Note<Spins>()!.Count)]);
        host.Answer("clover-stall/buy", call => new { data = new { shoppingCartId = host.Sales.FillCart(call.Player, "clover-spins", 499, new Spins(10)) } });
        host.Answer("clover-stall/spins", call => new { spins = host.Goods.Balance(call.Player, "clover-spin") });
        host.PaymentMade += payment => Heard.Add((payment.Player.Id, payment.Cents, payment.Item));
    }
}

using Backend.Core;

namespace Backend.Features;

/// <summary>For ten minutes everything of a kind is doubled in the shop: chips first, three minutes after a player's first log-in.</summary>
public sealed class ShopHappyHours : IFeature
{
    public enum Kind { Chips, Jokers, FreeSpins }

    private const int Doubled = 2;
    private static readonly TimeSpan First = TimeSpan.FromMinutes(3), Length = TimeSpan.FromMinutes(10), Round = TimeSpan.FromHours(2);

    /// <summary>Cards that are being looked at change a moment after the end.</summary>
    private static readonly TimeSpan Grace = TimeSpan.FromMinutes(1);

    private FeatureHost _host = null!;
    private TimedEvent _jokerSale = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        _jokerSale = host.TakeTurns("joker-sale", _ => new { });
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            foreach (var (kind, name) in new[] { (Kind.Chips, "paymentMulti"), (Kind.Jokers, "jokerMulti"), (Kind.FreeSpins, "freespinsMulti") })
                if (EndOf(call.Player, kind) is { } end && end > host.Now)
                    heartbeat[name] = Json.ToNode(new { value = Doubled, expire = end.ToUnixTimeSeconds(), hasChipsBoosterActive = kind == Kind.Chips });
        };
        // The card's word holds from the order on, however late the money comes.
        host.Sales.Terms = player => string.Join(' ', Enum.GetValues<Kind>().Where(kind => EndOf(player, kind) + Grace > host.Now));
        host.Sales.Delivering += sale =>
        {
            // Only what stands on the card in large figures, not what comes with it.
            if (sale.Item.StartsWith("shop-", StringComparison.Ordinal) && sale.Rewards is [var main, ..]
                && KindOf(main) is { } kind && sale.Terms.Split(' ').Contains(kind.ToString()))
            {
                sale.Rewards[0] = main with { Amount = main.Amount * Doubled };
            }
        };
    }

    public int Factor(Player player, Kind kind) => EndOf(player, kind) > _host.Now ? Doubled : 1;

    private static Kind? KindOf(Reward reward) => reward.Kind switch
    {
        Goods.Chips => Kind.Chips,
        Goods.Jokers => Kind.Jokers,
        SpecialSpins.Free => Kind.FreeSpins,
        _ => null,
    };

    /// <summary>When the present or the last one ends; none before the first.</summary>
    private DateTimeOffset? EndOf(Player player, Kind kind)
    {
        if (kind == Kind.Jokers) return _jokerSale.End == default ? null : _jokerSale.End;
        // Spins are doubled between two happy hours for chips.
        var first = player.Created + First + (kind == Kind.FreeSpins ? Round / 2 : default);
        return _host.Now < first ? null : first + Round * Math.Floor((_host.Now - first) / Round) + Length;
    }
}

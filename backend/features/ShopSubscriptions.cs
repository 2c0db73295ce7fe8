using System.Globalization;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>Chips or jokers for every day of a month.</summary>
public sealed class ShopSubscriptions : IFeature
{
    private const int Days = 30;

    private static readonly Plan[] Plans =
    [
        new("dlb-chips", "dlbChipsSubscription", "daily_login_bonus_chips_medium", Goods.Chips, 499, 100_000),
        new("dlb-joker", "dlbJokerSubscription", "daily_login_bonus_joker_medium", Goods.Jokers, 499, 8),
    ];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        foreach (var plan in Plans)
        {
            host.Sales.Sell(plan.Type, plan.Price, sale => [new Reward(plan.Good, PerDay(sale.Player, plan) * Days)]);
            host.Goods.Own(plan.Good, (player, reward) =>
            {
                var running = host.Players.Recall<Running>(player, plan.Type);
                // Who buys again has another month, and no day twice.
                host.Players.Remember(player, plan.Type, running is { Left: > 0 }
                    ? running with { Left = running.Left + Days, PerDay = Math.Max(running.PerDay, reward.Amount / Days) }
                    : new Running(host.Now, Days, reward.Amount / Days));
                Pay(player, plan);
            });
        }
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            var subscriptions = new JsonObject();
            foreach (var plan in Plans)
                if (Pay(call.Player, plan) is { } running) subscriptions[plan.Type] = Json.ToNode(Describe(plan, running));
            if (subscriptions.Count == 0) return;
            heartbeat["subscriptions"] = subscriptions;
            heartbeat["user"]!["wallet"] = Json.ToNode(call.Player.Wallet);
            heartbeat["user"]!["jackpotJoker"] = call.Player.Jokers;
        };
    }

    public IEnumerable<object> Describe(Player player) => Plans.Select(plan => new
    {
        id = plan.Product,
        type = plan.Type,
        itemSlug = plan.Type,
        usdPrice = plan.Price,
        amount = PerDay(player, plan) * Days,
        extras = Array.Empty<Reward>(),
        meta = new { total = PerDay(player, plan) * Days, perDay = PerDay(player, plan) },
        subscription = new { payIntervalUnit = "month", payIntervalAmount = 1, bookIntervalUnit = "day", bookIntervalAmount = 1, type = plan.Type },
    });

    /// <summary>What a player's subscriptions have brought him for the present day.</summary>
    public IEnumerable<object> PaidFor(Player player) => Plans
        .Select(plan => (plan.Type, Running: Pay(player, plan)))
        .Where(paid => paid.Running?.Next > _host.Now)
        .Select(paid => new { type = paid.Type, amount = paid.Running!.PerDay });

    /// <summary>What the shop says now; it stays so for the whole month.</summary>
    private long PerDay(Player player, Plan plan) => plan.Currency == Goods.Chips ? _host.Feature<Shop>().Fit(player, plan.PerDay) : plan.PerDay;

    private object Describe(Plan plan, Running running) => new Dictionary<string, object>
    {
        ["status"] = running.Left > 0 ? "active" : "inactive",
        ["type"] = plan.Type,
        ["platform"] = "windows",
        ["shop_item"] = plan.Type,
        ["user_currency"] = "€",
        ["user_price"] = (plan.Price / 100m).ToString("0.00", CultureInfo.InvariantCulture),
        ["pay_interval"] = "month",
        ["booking_interval"] = "day",
        ["book_next"] = running.Next.ToUnixTimeSeconds(),
        ["book_expire"] = (running.Next + running.Left * _host.Day).ToUnixTimeSeconds(),
    };

    /// <summary>Gives what has become due since the last time, also for days on which nobody came.</summary>
    private Running? Pay(Player player, Plan plan)
    {
        if (_host.Players.Recall<Running>(player, plan.Type) is not { } running) return null;
        running = running with { Next = _host.Due(running.Next, _host.Day), PerDay = running.PerDay > 0 ? running.PerDay : plan.PerDay };
        if (running.Left == 0 || running.Next > _host.Now) return running;
        int due = (int)Math.Min(running.Left, 1 + Math.Floor((_host.Now - running.Next) / _host.Day));
        _host.Goods.Book(player, new Reward(plan.Currency, running.PerDay * due));
        running = running with { Next = running.Next + due * _host.Day, Left = running.Left - due };
        _host.Players.Remember(player, plan.Type, running);
        return running;
    }

    private sealed record Plan(string Type, string Good, string Product, string Currency, int Price, long PerDay);

    /// <param name="Left">Days that are still to be paid out.</param>
    /// <param name="PerDay">What each of them brings; those that were sold long ago don't say it.</param>
    private sealed record Running(DateTimeOffset Next, int Left, long PerDay = 0);
}

using System.Globalization;
using Backend.Core;

namespace Backend.Features;

/// <summary>What a player spends in three days fills a bar, and each of its steps brings a gift.</summary>
public sealed class ShopSpending : IFeature
{
    private const int Days = 3;

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.PaymentMade += payment =>
        {
            var bar = Recall(payment.Player);
            int cents = bar.Cents + payment.FullCents;
            var reached = Steps(payment.Player).Where(step => step.Cents > bar.Cents && step.Cents <= cents).Select(step => step.Gift);
            Remember(payment.Player, bar with { Before = bar.Cents, Cents = cents, Waiting = [.. bar.Waiting, .. reached] });
        };
        host.Feature<Purchases>().WritingReceipt += (sale, answer) => answer["paymentBar"] = Json.ToNode(Describe(sale.Player));
        host.Answer("payment-bar/reward/collect", call =>
        {
            var bar = Recall(call.Player);
            if (bar.Waiting is not [var gift, .. var others]) throw new Refusal(Refusal.NotAllowed, "There is no gift waiting.");
            host.Goods.Book(call.Player, gift);
            Remember(call.Player, bar with { Waiting = others });
            return null;
        });
    }

    public object Describe(Player player)
    {
        var bar = Recall(player);
        var end = (bar.Start + Length).ToUnixTimeSeconds();
        var previous = 0;
        return new
        {
            enabled = true,
            startTime = bar.Start.ToUnixTimeSeconds(),
            endTime = end,
            priceFormat = "{{price}} {{currency}}",
            rewards = bar.Waiting.Select(gift => new { currency = gift.Kind, gift.Amount, reward = gift }),
            thresholds = Steps(player).Select(step =>
            {
                var from = previous;
                previous = step.Cents;
                int Progress(int cents) => Math.Clamp((cents - from) * 100 / (step.Cents - from), 0, 100);
                return new
                {
                    amount = step.Cents / 100,
                    currencySymbol = "€",
                    progress = Progress(bar.Cents),
                    progressBefore = Progress(bar.Before),
                    diff = (Math.Max(0, step.Cents - bar.Cents) / 100m).ToString("0.00", CultureInfo.InvariantCulture),
                    reward = step.Gift,
                    endTime = end,
                };
            }).ToArray(),
        };
    }

    private (int Cents, Reward Gift)[] Steps(Player player) =>
    [
        (500, Reward.Chips(Fit(player, 150_000))),
        (1500, Reward.Jokers(40)),
        (4000, Reward.Chips(Fit(player, 2_000_000))),
        (8000, _host.Goods.Offer(new Reward("paymentbox_3"), Reward.Chips(Fit(player, 5_000_000)))),
    ];

    private long Fit(Player player, long chips) => _host.Feature<Shop>().Fit(player, chips);

    private TimeSpan Length => Days * _host.Day;

    /// <summary>A new bar begins empty, but gifts that were reached stay.</summary>
    private Bar Recall(Player player)
    {
        var start = _host.StartOf(Length);
        var bar = _host.Players.Recall<Bar>(player, nameof(ShopSpending)) ?? new Bar(start, 0, 0, []);
        if (bar.Start == start) return bar;
        var last = bar with { Waiting = [], Last = null };
        return (bar.Last?.Start == start ? bar.Last : new Bar(start, 0, 0, [])) with { Waiting = bar.Waiting, Last = last };
    }

    private void Remember(Player player, Bar bar) => _host.Players.Remember(player, nameof(ShopSpending), bar);

    private sealed record Bar(DateTimeOffset Start, int Cents, int Before, Reward[] Waiting)
    {
        /// <summary>The one before. It goes on when the machine's clock was wrong for a while.</summary>
        public Bar? Last { get; init; }
    }
}

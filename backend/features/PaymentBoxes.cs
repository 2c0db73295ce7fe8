using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Whatever a player pays runs as gold into a box. A full one holds three things; then the next one fills.</summary>
public sealed class PaymentBoxes : IFeature
{
    private const string Kind = "paymentbox_";

    /// <summary>Cents that fill a box.</summary>
    private const int Full = 2000;

    private static readonly (string English, string German, long Chips, int Jokers, int Spins)[] Boxes =
    [
        ("Golden box", "Goldene Kiste", 250_000, 15, 10), ("Sapphire box", "Saphirkiste", 500_000, 25, 15),
        ("Ruby box", "Rubinkiste", 800_000, 40, 20), ("Amethyst box", "Amethystkiste", 1_500_000, 60, 30),
        ("Holly box", "Stechpalmenkiste", 250_000, 15, 10), ("Frost box", "Frostkiste", 500_000, 25, 15),
        ("Ember box", "Glutkiste", 800_000, 40, 20), ("Star box", "Sternenkiste", 1_500_000, 60, 30),
    ];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        for (int i = 1; i <= Boxes.Length; i++)
        {
            int number = i;
            host.Goods.Own(Kind + number, (player, reward) =>
            {
                var row = Recall(player);
                Tell(player, row with { Gifts = [.. row.Gifts, .. Enumerable.Repeat(number, (int)Math.Min(reward.Amount, 10))] });
            });
        }
        host.PaymentMade += payment =>
        {
            var row = Recall(payment.Player);
            Tell(payment.Player, row with { Cents = row.Cents + payment.FullCents });
        };
        host.Answer("payment-box/get", call => Describe(call.Player));
        host.Answer("payment-box/collect", call =>
        {
            var row = Recall(call.Player);
            if (!row.IsFull) throw new Refusal(Refusal.NotAllowed, "The box is not full yet.");
            host.Goods.Book(call.Player, GoodsOf(call.Player, row, NumberOf(row, 0)));
            // What was too much for this box runs into the next.
            row = row.Gifts is [_, .. var others] ? row with { Gifts = others } : row with { Collected = row.Collected + 1, Cents = row.Cents - Full };
            Remember(call.Player, row.IsFull ? row : row with { Size = null });
            return Describe(call.Player);
        });
    }

    private void Tell(Player player, Row row)
    {
        Remember(player, row);
        _host.Push.Send(player.Id, "suite", "payment-box", new { progress = row.Progress, displaySidebar = true, boxBought = row.IsFull, status = row.Status });
    }

    private object Describe(Player player)
    {
        var row = Recall(player);
        row = row with { Size = _host.Goods.SizeFor(player, row.Size) };
        Remember(player, row);
        int count = Boxes.Length / 2 - row.Collected % (Boxes.Length / 2) + row.Gifts.Length;
        // Four make a series; when the last one fills, the next series is in sight.
        if (count == row.Gifts.Length + 1) count += Boxes.Length / 2;
        return new { data = new { active = new[] { Describe(player, row, 0) }, open = Enumerable.Range(1, count - 1).Select(place => Describe(player, row, place)) } };
    }

    private object Describe(Player player, Row row, int place)
    {
        bool isGerman = player.IsGerman;
        int number = NumberOf(row, place);
        var goods = GoodsOf(player, row, number);
        return new
        {
            order = place + 1,
            name = isGerman ? Boxes[number - 1].German : Boxes[number - 1].English,
            type = Kind + number,
            progress = place == 0 ? row.Progress : 0,
            rewards = goods,
            info = new[]
            {
                new[] { $"{goods[0].Amount} Chips" },
                [$"{goods[1].Amount} {(isGerman ? "Joker" : "Jokers")}"],
                [$"{goods[2].Amount} {(isGerman ? "Freispiele" : "Free spins")}"],
            },
            status = place == 0 ? row.Status : "open",
        };
    }

    /// <summary>Boxes that were given away come first. In December all look wintry.</summary>
    private int NumberOf(Row row, int place)
    {
        if (place < row.Gifts.Length) return row.Gifts[place];
        int half = Boxes.Length / 2;
        return (row.Collected + place - row.Gifts.Length) % half + 1 + (_host.Now.Month == 12 ? half : 0);
    }

    private Reward[] GoodsOf(Player player, Row row, int number)
    {
        var (box, size) = (Boxes[number - 1], row.Size ?? _host.Goods.Fit(player, 1));
        return [Reward.Chips(box.Chips * size), Reward.Jokers(box.Jokers), _host.Goods.Enlarge(_host.Feature<SpecialSpins>().Spins(box.Spins, SlotMachine.Bets[5]), size)];
    }

    private Row Recall(Player player) => _host.Players.Recall<Row>(player, nameof(PaymentBoxes)) ?? new Row(0, 0, []);

    private void Remember(Player player, Row row) => _host.Players.Remember(player, nameof(PaymentBoxes), row);

    /// <param name="Cents">What was paid since the last box was collected.</param>
    /// <param name="Gifts">Numbers of boxes that came full.</param>
    private sealed record Row(int Collected, int Cents, int[] Gifts)
    {
        /// <summary>By how much the boxes hold more than a newcomer's. What the player has seen never shrinks until he has collected all that is full.</summary>
        public long? Size { get; init; }

        public bool IsFull => Gifts.Length > 0 || Cents >= Full;
        public int Progress => IsFull ? 100 : Cents * 100 / Full;
        public string Status => IsFull ? "collectable" : "active";
    }
}

using Backend.Core;

namespace Backend.Features;

/// <summary>
/// A scratch card every ten minutes: three of nine places may be uncovered, and three alike pay a bonus. Others are sold for jokers.
/// Newcomers see the house first.
/// </summary>
public sealed class ThreeLuckySymbols : IFeature
{
    private const string Name = "three-lucky-symbols", CardItem = "match-three-card";
    private const int Places = 9, Picks = 3;
    private static readonly TimeSpan BetweenFreeCards = TimeSpan.FromMinutes(10), BeforeFirstCard = TimeSpan.FromMinutes(5);

    /// <summary>Of ten places five have a horseshoe, three a clover, two sevens.</summary>
    private static readonly (string Item, int Share, long Bonus)[] Symbols =
        [("symbol-horseshoe", 5, 2500), ("symbol-cloverleaf", 3, 10_000), ("symbol-tripple-seven", 2, 100_000)];

    private static readonly long[] Chips = [200, 500, 500, 1000, 1000, 2500];

    private static readonly (string Id, int Jokers, int Size)[] ForSale = [("lucky-card-small", 2, 2), ("lucky-card-medium", 5, 6), ("lucky-card-large", 12, 16)];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Goods.Own(CardItem);
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            var player = call.Player;
            if (host.Players.Recall<Pile>(player, Name) == null) host.Players.Remember(player, Name, new Pile { NextFree = host.Now + BeforeFirstCard });
            heartbeat["matchThree"] = Json.ToNode(new { inventory = true, active = Waits(player) });
            if (host.Goods.Balance(player, CardItem) is > 0 and var cards) heartbeat["user"]!["inventory"]!["available"]![CardItem] = cards;
        };
        host.Answer("match-three/get", call => Change(call, pile => pile.Card is { IsCollected: false } ? pile : Next(call.Player, pile)));
        host.Answer("match-three/reveal", call => Change(call, pile => pile with { Card = pile.Card?.Uncover((int)call.Number("field")) }));
        host.Answer("match-three/collect", call => Change(call, pile =>
        {
            if (pile.Card is not { IsFull: true, IsCollected: false } card) return pile;
            host.Goods.Book(call.Player, Reward.Chips(card.Revealed.Sum(place => card.Chips[place]) + card.Bonus));
            return pile with { Card = card with { IsCollected = true } };
        }));
        host.Answer("match-three-sale/get", call => new
        {
            data = new
            {
                shopItems = ForSale.Select(card => new
                {
                    itemId = card.Id, type = CardItem, subType = "joker",
                    jokerPrice = card.Jokers, maxChips = host.Goods.Fit(call.Player, card.Size) * (Picks * Chips[^1] + Symbols[^1].Bonus),
                }),
            },
        });
        host.Answer("match-three-sale/buy", call =>
        {
            var (id, jokers, size) = Array.Find(ForSale, card => card.Id == call.Text("itemId"));
            if (id == null) throw new Refusal(Refusal.BadRequest, "No such card.");
            host.Goods.Pay(call.Player, Goods.Jokers, jokers);
            Change(call, pile => pile with { Bought = [.. pile.Bought, size] });
            return new { };
        });
    }

    private bool Waits(Player player) =>
        PileOf(player) is var pile && (pile.Card is { IsCollected: false } || pile.Bought.Length > 0 || pile.NextFree <= _host.Now) || _host.Goods.Balance(player, CardItem) > 0;

    private Pile PileOf(Player player) => _host.Players.Recall<Pile>(player, Name) is { } pile
        ? pile with { NextFree = _host.Due(pile.NextFree, BetweenFreeCards) }
        : new Pile();

    private object Change(Call call, Func<Pile, Pile> change)
    {
        var pile = change(PileOf(call.Player));
        _host.Players.Remember(call.Player, Name, pile);
        return new { matchThreeCard = pile.Card == null ? null : Describe(pile.Card) };
    }

    /// <summary>What was paid for comes first.</summary>
    private Pile Next(Player player, Pile pile)
    {
        if (pile.Bought.Length > 0) return pile with { Card = Draw(player, pile.Bought[0], isBought: true), Bought = pile.Bought[1..] };
        if (_host.Goods.TryPay(player, CardItem, 1)) return pile with { Card = Draw(player, 1, isBought: false) };
        return pile.NextFree > _host.Now ? pile : pile with { Card = Draw(player, 1, isBought: false), NextFree = _host.Now + BetweenFreeCards };
    }

    private Card Draw(Player player, long size, bool isBought)
    {
        size = _host.Goods.Fit(player, size);
        var symbols = Symbols.SelectMany(symbol => Enumerable.Repeat(symbol.Item, symbol.Share)).ToArray();
        return new Card
        {
            Size = size,
            IsBought = isBought,
            Items = [.. Enumerable.Range(0, Places).Select(_ => symbols[_host.Options.Draw(symbols.Length)])],
            Chips = [.. Enumerable.Range(0, Places).Select(_ => size * Chips[_host.Options.Draw(Chips.Length)])],
        };
    }

    /// <summary>Covered places stay secret until the player has chosen his three.</summary>
    private static object Describe(Card card) => new
    {
        status = card.IsCollected ? "COLLECTED" : card.IsFull ? "COLLECTABLE" : card.Revealed.Length == 0 ? "NEW" : $"REVEAL{card.Revealed.Length}",
        fields = card.Items.Select((item, place) => card.IsFull || card.Revealed.Contains(place) ? new { item, chips = card.Chips[place] } : new { item = "", chips = 0L }),
        revealed = card.Revealed,
        firstPriceChips = card.Bonus,
        type = card.IsBought ? "joker" : "chips",
        key = Symbols.ToDictionary(symbol => symbol.Item, symbol => card.Size * symbol.Bonus),
    };

    private sealed record Pile
    {
        public Card? Card { get; init; }

        /// <summary>The sizes of bought cards that wait.</summary>
        public int[] Bought { get; init; } = [];
        public DateTimeOffset NextFree { get; init; }
    }

    private sealed record Card
    {
        public long Size { get; init; } = 1;
        public bool IsBought { get; init; }
        public string[] Items { get; init; } = [];
        public long[] Chips { get; init; } = [];
        public int[] Revealed { get; init; } = [];
        public bool IsCollected { get; init; }

        public bool IsFull => Revealed.Length == Picks;

        public long Bonus => IsFull && Revealed.Select(place => Items[place]).Distinct().ToArray() is [var item]
            ? Size * Array.Find(Symbols, symbol => symbol.Item == item).Bonus : 0;

        public Card Uncover(int place) =>
            IsFull || place is < 0 or >= Places || Revealed.Contains(place) ? this : this with { Revealed = [.. Revealed, place] };
    }
}

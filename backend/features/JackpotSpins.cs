using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Some jackpots are only played for with spins that the player buys first: with jokers, or with money. Each round of the game
/// then takes one of them, whatever the bet.
/// </summary>
public sealed class JackpotSpins : IFeature
{
    public const string Joker = "joker", Jumbo = "jumbo";

    private const string Name = "jackpot-spins", JumboSpins = "jumbo-jackpot-spins";
    private const int JokerCost = 5, JumboPrice = 299;

    private static readonly Dictionary<string, (int Spins, int SpinsForAHit)> Kinds = new() { [Joker] = (25, 20), [Jumbo] = (40, 100) };

    private FeatureHost _host = null!;

    private sealed record Spins(int Total, int Remaining);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("playJokerJackpot", BuyWithJokers);
        host.Answer("games/buyJumboJackpotSpins", call =>
        {
            var game = Find(call.Text("gameSlug"), Jumbo);
            return new { data = new { shoppingCartId = host.Sales.FillCart(call.Player, JumboSpins, JumboPrice, new Cart(game.Slug)) } };
        });
        host.Sales.Sell(JumboSpins, sale =>
        {
            var game = host.Feature<Games>().Find(sale.Note<Cart>()!.Game);
            Add(sale.Player, game, Jumbo);
            return [];
        });
    }

    private sealed record Cart(string Game);

    /// <summary>Whether a jackpot can only be won with such spins.</summary>
    public static bool AreNeededFor(string jackpot) => Kinds.ContainsKey(jackpot);

    /// <summary>Takes one of the player's spins for this jackpot and tells how rare a hit is; 0 when he has none.</summary>
    public int Use(Player player, Game game, string jackpot)
    {
        if (Recall(player, game) is not { Remaining: > 0 } spins) return 0;
        Keep(player, game, jackpot, spins with { Remaining = spins.Remaining - 1 });
        return Kinds[jackpot].SpinsForAHit;
    }

    /// <summary>What a player has and what he may buy, as the client reads it; for other jackpots nothing.</summary>
    public object? Describe(Player player, Game game, string jackpot)
    {
        if (!Kinds.TryGetValue(jackpot, out var kind)) return null;
        var spins = Recall(player, game) ?? new Spins(0, 0);
        return new
        {
            total_spins = spins.Total,
            remaining_spins = spins.Remaining,
            activated = spins.Remaining > 0,
            expired = spins is { Total: > 0, Remaining: 0 },
            game = game.Slug,
            config = jackpot == Joker
                ? (object)new { kind.Spins, cost = JokerCost }
                : new { kind.Spins, shopItem = new { slug = JumboSpins, price = JumboPrice / 100.0, mobileUsdPrice = JumboPrice } },
        };
    }

    private Game Find(string? slug, string jackpot)
    {
        var game = _host.Feature<Games>().Find(slug);
        return game.Jackpots.ContainsKey(jackpot) ? game : throw new Refusal(Refusal.BadRequest, $"{game.Title} has no such jackpot.");
    }

    private object BuyWithJokers(Call call)
    {
        var game = Find(call.Text("slug"), Joker);
        _host.Goods.Pay(call.Player, Goods.Jokers, JokerCost);
        Add(call.Player, game, Joker);
        return new { jokerJackpot = new { data = Describe(call.Player, game, Joker) } };
    }

    private void Add(Player player, Game game, string jackpot)
    {
        var left = Recall(player, game)?.Remaining ?? 0;
        Keep(player, game, jackpot, new Spins(left + Kinds[jackpot].Spins, left + Kinds[jackpot].Spins));
    }

    private Spins? Recall(Player player, Game game) => _host.Players.Recall<Spins>(player, $"{Name}/{game.Slug}");

    private void Keep(Player player, Game game, string jackpot, Spins spins)
    {
        _host.Players.Remember(player, $"{Name}/{game.Slug}", spins);
        _host.Push.Send(player.Id, "suite", jackpot == Joker ? "jokerJackpot" : "jumbo-jackpot", Describe(player, game, jackpot)!);
    }
}

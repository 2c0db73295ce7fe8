using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Spins that a player owns. The slot plays them before it takes chips, each at its own bet.</summary>
public sealed class ShopSpins : IFeature
{
    public const string Free = "freespins", Special = "special-spins";

    private static readonly (int Price, int Count, int Bet)[] SpecialPacks = [(999, 30, 8), (499, 12, 8)], FreePacks = [(499, 60, 6), (199, 22, 6)];

    private FeatureHost _host = null!;
    private Game[] _games = [];

    public void Register(FeatureHost host)
    {
        _host = host;
        _games = [.. host.Feature<Games>().All.Where(game => game.UnlockLevel <= 1).Take(12)];
        host.Database.Run("""
            create table if not exists spins (
                player text not null references players (id), game text not null, bet integer not null, amount integer not null,
                primary key (player, game, bet)
            ) without rowid
            """);
        host.Players.Deleting += player => host.Database.Run("delete from spins where player = $1", player.Id);
        host.Goods.Own(Free, Book);
        host.Goods.Own(Special, Book);
        foreach (var (packs, kind) in new[] { (SpecialPacks, Special), (FreePacks, Free) })
            foreach (var pack in packs)
                foreach (var game in _games)
                    host.Sales.Sell(SlugOf(kind, pack.Price, game), pack.Price, _ => [Spins(pack.Count, SlotMachine.Bets[pack.Bet], kind, game.Slug)]);
        host.RoundStarting += Play;
    }

    /// <param name="game">Where they can be played; everywhere when none is named.</param>
    public Reward Spins(int count, long bet, string kind = Free, string? game = null) => new(kind, count) { Extra = bet.ToString(), Slug = game };

    public IEnumerable<object> Describe(Player player, bool isSpecial)
    {
        var kind = isSpecial ? Special : Free;
        int factor = isSpecial ? 1 : _host.Feature<ShopHappyHours>().Factor(player, ShopHappyHours.Kind.FreeSpins);
        // Every day other games have their turn.
        long day = _host.Today.UtcTicks / _host.Day.Ticks * 2 + (isSpecial ? 0 : 1);
        return _games.Length == 0 ? [] : (isSpecial ? SpecialPacks : FreePacks).Select((pack, i) =>
        {
            var game = _games[(int)((day + i * 5) % _games.Length)];
            return new
            {
                id = kind,
                type = kind,
                itemSlug = SlugOf(kind, pack.Price, game),
                usdPrice = pack.Price,
                amount = pack.Count * factor,
                wasAmount = factor > 1 ? pack.Count : 0,
                extras = Array.Empty<Reward>(),
                meta = new { betAmount = SlotMachine.Bets[pack.Bet], targetType = "game", targetValue = game.Slug, targetTitle = game.Title },
            };
        });
    }

    private static string SlugOf(string kind, int price, Game game) => $"shop-{kind}-{price}-{game.Slug}";

    private void Book(Player player, Reward reward) => _host.Database.Run(
        "insert into spins (player, game, bet, amount) values ($1, $2, $3, $4) on conflict do update set amount = amount + excluded.amount",
        player.Id, reward.Slug ?? "", long.TryParse(reward.Extra, out var bet) ? Slot.NearestBet(bet) : SlotMachine.Bets[0], reward.Amount);

    private void Play(SlotRound round)
    {
        if (round.IsFree) return;
        // Those for this game first, and the dearest of them.
        var (game, bet) = _host.Database.One("select game, bet from spins where player = $1 and game in ($2, '') and amount > 0 order by game desc, bet desc",
            row => (row.GetString(0), row.GetInt64(1)), round.Player.Id, round.Game.Slug);
        if (game == null) return;
        _host.Database.Run("update spins set amount = amount - 1 where player = $1 and game = $2 and bet = $3", round.Player.Id, game, bet);
        (round.IsFree, round.Bet) = (true, bet);
    }
}

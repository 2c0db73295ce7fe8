using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Packs of spins in the shop.</summary>
public sealed class ShopSpins : IFeature
{
    private static readonly (int Price, int Count, long Bet)[] SpecialPacks = [(999, 30, 50_000), (499, 12, 50_000)], FreePacks = [(499, 60, 10_000), (199, 22, 10_000)];

    private FeatureHost _host = null!;
    private Game[] _games = [];

    public void Register(FeatureHost host)
    {
        _host = host;
        _games = [.. host.Feature<Games>().All.Where(game => game.UnlockLevel <= 1).Take(12)];
        foreach (var (packs, kind) in new[] { (SpecialPacks, SpecialSpins.Special), (FreePacks, SpecialSpins.Free) })
            foreach (var pack in packs)
                foreach (var game in _games)
                    host.Sales.Sell(SlugOf(kind, pack.Price, game), pack.Price,
                        sale => [host.Feature<SpecialSpins>().Spins(pack.Count, BetFor(sale.Player, pack.Bet), kind, game.Slug)]);
    }

    public IEnumerable<object> Describe(Player player, bool isSpecial)
    {
        var kind = isSpecial ? SpecialSpins.Special : SpecialSpins.Free;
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
                meta = new { betAmount = BetFor(player, pack.Bet), targetType = "game", targetValue = game.Slug, targetTitle = game.Title },
            };
        });
    }

    private long BetFor(Player player, long bet) => SlotMachine.NearestBet(_host.Feature<Shop>().Fit(player, bet));

    private static string SlugOf(string kind, int price, Game game) => $"shop-{kind}-{price}-{game.Slug}";
}

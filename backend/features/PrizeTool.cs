using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Once an hour a packet of free spins for a game that is open to the player.</summary>
public sealed class PrizeTool : IFeature
{
    private const string Name = "prize-tool";
    private const int Spins = 10;
    private const long Bet = 2_500;

    private static readonly TimeSpan Pause = TimeSpan.FromHours(1);

    /// <summary>Newcomers have enough to look at.</summary>
    private static readonly TimeSpan FirstPause = TimeSpan.FromMinutes(5);

    private FeatureHost _host = null!;

    private sealed record Opened(DateTimeOffset Next, string Id);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("prizetool/open", Open);
        host.Every(TimeSpan.FromMinutes(1), () =>
        {
            foreach (var id in host.Push.Listeners)
                if (host.Players.Find(id) is { } player && Find(player).Next <= host.Now) host.Push.Send(id, null, "show-prizetool", new { });
        });
    }

    private Opened Find(Player player)
    {
        var opened = _host.Players.Recall<Opened>(player, Name) ?? new Opened(player.Created + FirstPause, "");
        return opened with { Next = _host.Due(opened.Next, Pause) };
    }

    /// <summary>Whoever comes too early, or asks again, hears of the last prize and gets nothing.</summary>
    private object Open(Call call)
    {
        var opened = Find(call.Player);
        if (opened.Next <= _host.Now)
        {
            opened = new Opened(_host.Now + Pause, Tokens.Random(8));
            _host.Players.Remember(call.Player, Name, opened);
            // The tall icons of games with several jackpots have no room for the sign that counts the spins.
            var games = _host.Feature<Games>().All.Where(game => game.UnlockLevel <= call.Player.Level && game.Jackpots.Count <= 1).ToList();
            var bet = SlotMachine.NearestBet(_host.Goods.Fit(call.Player, Bet));
            _host.Goods.Book(call.Player, _host.Feature<SpecialSpins>().Spins(Spins, bet, game: games[_host.Options.Draw(games.Count)].Slug, source: SpecialSpins.Prize));
        }
        return new { open = new { prizeSlug = SpecialSpins.Free, opened.Id } };
    }
}

/*
 * Ranks players by what they bet while the event runs: each round adds to a stored Score, Board
 * mixes these with nine companions, and the end pays the first three places. Register must come
 * first, as it sets the host and event that Points and Board use.
 */
using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>A leaderboard: whoever bets most during the event, against nine companions.</summary>
public sealed class CloverCup : IFeature
{
    private const string Name = "clover-cup";

    private FeatureHost _host = null!;
    private TimedEvent _cup = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        _cup = host.TakeTurns(Name, _ => new { prizes = Enumerable.Range(1, 3).Select(Prize) });
        host.RoundPlayed += round =>
        {
            if (_cup.IsRunning) host.Players.Remember(round.Player, Name, new Score(Points(round.Player) + round.Bet));
        };
        host.Answer("clover-cup/board", _ =>
        {
            _cup.Require();
            return new { board = Board().Select(row => new { row.Id, row.Points }) };
        });
        _cup.Ended += () =>
        {
            // A companion among the first three uses up his place unpaid, and nobody moves up.
            // Scores are forgotten only after paying, since Board reads them.
            foreach (var (row, index) in Board().Take(3).Select((row, index) => (row, index)))
                if (host.Players.Find(row.Id) is { } player) host.Goods.Book(player, Prize(index + 1));
            host.Players.Forget(Name);
        };
    }

    /// <summary>
    /// Places count from 1: 60,000, 30,000 and 20,000 chips.
    /// </summary>
    public static Reward Prize(int place) => Reward.Chips(60_000 / place);

    private long Points(Player player) => _host.Players.Recall<Score>(player, Name)?.Points ?? 0;

    private IEnumerable<(string Id, long Points)> Board()
    {
        // Once the event is over, companions are scored as of its end, so they gain nothing
        // afterwards.
        var now = _cup.IsRunning ? _host.Now : _cup.End;
        return _host.Company.Pick($"{Name}/{_cup.Start.ToUnixTimeSeconds()}", 9)
            .Select(who => (who.Id, _host.Company.Score(who, _cup.Start, now, pace: 10)))
            .Concat(_host.Players.RecallAll<Score>(Name).Select(known => (known.Player.Id, known.Note.Points)))
            .OrderByDescending(row => row.Item2);
    }

    private sealed record Score(long Points);
}

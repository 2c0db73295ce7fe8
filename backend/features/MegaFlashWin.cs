using Backend.Core;

namespace Backend.Features;

/// <summary>Some games open only during this event, each for a day or a week, or all of them together, for jokers.</summary>
public sealed class MegaFlashWin : IFeature
{
    private const string Name = "mega-flash-win";
    private const int DayCosts = 2, WeekCosts = 5, BundleCosts = 12, LastDayBundleCosts = 6;

    private FeatureHost _host = null!;
    private TimedEvent _event = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        _event = host.TakeTurns(Name, _ => new { }, days: 5);
        var games = host.Feature<Games>();
        games.Opening += (player, game) =>
        {
            if (game.IsFlash && !(_event.IsRunning && OpenFor(player).ContainsKey(game.Slug))) throw new Refusal(Refusal.NotAllowed, $"{game.Title} is locked.");
        };
        Answer("get", _ => { });
        Answer("unlock/slot", call =>
        {
            var game = games.Find(call.Text("slug"));
            if (!game.IsFlash) throw new Refusal(Refusal.BadRequest, $"{game.Title} is open to everybody.");
            var isWeek = call.Text("unlockPeriod") == "week";
            Unlock(call, [game], isWeek, isWeek ? WeekPrice : DayCosts);
        });
        Answer("unlock/bundle", call => Unlock(call, games.Flash, isWeek: true, BundlePrice));

        void Answer(string what, Action<Call> work) => host.Answer("flash-wins/event/" + what, call =>
        {
            _event.Require();
            work(call);
            return new { data = Describe(call.Player) };
        });
    }

    /// <summary>From then on a week brings no more than a day, and costs no more.</summary>
    private bool IsLastDay => _event.End <= _host.Now + _host.Day;
    private int WeekPrice => IsLastDay ? DayCosts : WeekCosts;
    private int BundlePrice => IsLastDay ? LastDayBundleCosts : BundleCosts;

    /// <summary>Nobody pays for what he has already.</summary>
    private void Unlock(Call call, IReadOnlyList<Game> games, bool isWeek, int price)
    {
        if (call.Text("paymentType") != "joker") throw new Refusal(Refusal.BadRequest, "These games open for jokers.");
        var open = OpenFor(call.Player);
        var unlock = new Unlocked(isWeek ? "week" : "day", _host.Now, isWeek && !IsLastDay ? _event.End : _host.Now + _host.Day) { Turn = _event.End };
        var missing = games.Where(game => !open.TryGetValue(game.Slug, out var now) || Seen(now) < Seen(unlock) && now.Period != unlock.Period).ToList();
        if (missing.Count == 0) return;
        _host.Goods.Pay(call.Player, Goods.Jokers, price);
        foreach (var game in missing) open[game.Slug] = unlock;
        _host.Players.Remember(call.Player, Name, open);
    }

    /// <summary>By their slugs. What the event's end left of a day that was paid for begins when the player comes to the next turn.</summary>
    private Dictionary<string, Unlocked> OpenFor(Player player)
    {
        var games = _host.Players.Recall<Dictionary<string, Unlocked>>(player, Name) ?? [];
        var left = games.Where(game => game.Value.Turn < _event.Start && game.Value.End > game.Value.Turn).ToList();
        foreach (var (slug, game) in left) games[slug] = game with { Start = _host.Now, End = _host.Now + (game.End - game.Turn), Turn = _event.End };
        if (left.Count > 0) _host.Players.Remember(player, Name, games);
        return games.Where(game => game.Value.End > _host.Now).ToDictionary();
    }

    /// <summary>The end as it is in this turn.</summary>
    private DateTimeOffset Seen(Unlocked game) => game.End < _event.End ? game.End : _event.End;

    private object Describe(Player player)
    {
        var (games, open) = (_host.Feature<Games>().Flash, OpenFor(player));
        return new
        {
            status = 0,
            availableSlots = games.ToDictionary(game => game.Slug, _ => new { day = new { joker = DayCosts }, week = new { joker = WeekPrice } }),
            unlockedSlots = open.Select(game => new
            {
                slug = game.Key,
                unlockPeriod = game.Value.Period,
                started = game.Value.Start.ToUnixTimeMilliseconds(),
                expired = Seen(game.Value).ToUnixTimeMilliseconds(),
            }),
            bundleCosts = new { joker = BundlePrice },
            hasBundle = games.All(game => open.ContainsKey(game.Slug)),
            started = _event.Start.ToUnixTimeSeconds(),
            expired = _event.End.ToUnixTimeSeconds(),
        };
    }

    private sealed record Unlocked(string Period, DateTimeOffset Start, DateTimeOffset End)
    {
        /// <summary>The end of the event's turn in which it was bought.</summary>
        public DateTimeOffset Turn { get; init; } = DateTimeOffset.MaxValue;
    }
}

/*
 * Keeps the flash games locked unless the event is running and the player has a current unlock for
 * the game. Register starts the event, hooks into the opening of games and answers three calls,
 * each of which ends with the player's state as Describe sees it. Unlocks are saved per player by
 * game slug; OpenFor filters out expired ones at each reading, so nothing has to remove them when
 * their time is up.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>Some games open only during this event, each for a day or a week, or all of them together, for jokers.</summary>
public sealed class MegaFlashWin : IFeature
{
    private const string Name = "mega-flash-win";
    private const int DayCosts = 2, WeekCosts = 5, BundleCosts = 12, LastDayBundleCosts = 6, DaysOfWeek = 7;

    private FeatureHost _host = null!;
    private TimedEvent _event = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        _event = host.TakeTurns(Name, _ => new { }, days: 5);
        var games = host.Feature<Games>();
        games.Opening += (player, game) =>
        {
            // Other games pass. A flash game needs both: a running event and an unlock that has
            // not expired.
            if (game.IsFlash && !(_event.IsRunning && OpenFor(player).ContainsKey(game.Slug))) throw new Refusal(Refusal.NotAllowed, $"{game.Title} is locked.");
        };
        Answer("get", _ => { });
        Answer("unlock/slot", call =>
        {
            var game = games.Find(call.Text("slug"));
            if (!game.IsFlash) throw new Refusal(Refusal.BadRequest, $"{game.Title} is open to everybody.");
            // Anything but "week", even a missing value, counts as a day.
            var isWeek = call.Text("unlockPeriod") == "week";
            Unlock(call, [game], isWeek, isWeek ? WeekPrice : DayCosts);
        });
        Answer("unlock/bundle", call => Unlock(call, games.Flash, isWeek: true, BundlePrice));

        // Each call is refused here first if the event isn't running. The description is made
        // after the work, so it already shows new unlocks.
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
        var end = _host.Now + (isWeek ? DaysOfWeek : 1) * _host.Day;
        // An unlock ends with the event at the latest. With two days left, a week lasts two days.
        var unlock = new Unlocked(isWeek ? "week" : "day", _host.Now, end < _event.End ? end : _event.End);
        // A game counts as missing if it isn't open, or if the other period would keep it open
        // longer. So a day can be raised to a week, at the week's full price, but a second day
        // during the first changes nothing and costs nothing, and a day never shortens a week.
        var missing = games.Where(game => !open.TryGetValue(game.Slug, out var now) || now.End < unlock.End && now.Period != unlock.Period).ToList();
        if (missing.Count == 0) return;
        // The price is the same however many games of a bundle are missing. Paying comes before
        // saving, so a payment that throws unlocks nothing.
        _host.Goods.Pay(call.Player, Goods.Jokers, price);
        // What only seems to be over was paid for, too.
        var all = Recall(call.Player);
        foreach (var game in missing) all[game.Slug] = unlock;
        _host.Players.Remember(call.Player, Name, all);
    }

    private Dictionary<string, Unlocked> Recall(Player player) => _host.Players.Recall<Dictionary<string, Unlocked>>(player, Name) ?? [];

    /// <summary>By their slugs.</summary>
    private Dictionary<string, Unlocked> OpenFor(Player player) =>
        Recall(player).Where(game => game.Value.End > _host.Now).ToDictionary();

    /// <summary>
    /// Times of single unlocks go out in milliseconds, those of the event in seconds. The bundle
    /// counts as owned when all flash games are open, even if they were bought one by one.
    /// </summary>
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
                expired = game.Value.End.ToUnixTimeMilliseconds(),
            }),
            bundleCosts = new { joker = BundlePrice },
            hasBundle = games.All(game => open.ContainsKey(game.Slug)),
            started = _event.Start.ToUnixTimeSeconds(),
            expired = _event.End.ToUnixTimeSeconds(),
        };
    }

    /// <summary>
    /// Period is "week" or "day" as bought, even where End was cut to the event's end; Unlock
    /// compares it to tell a repeated purchase from a longer one.
    /// </summary>
    private sealed record Unlocked(string Period, DateTimeOffset Start, DateTimeOffset End);
}

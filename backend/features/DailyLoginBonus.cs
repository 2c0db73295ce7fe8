using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Chips for seven days in a row, each more than the last. Whoever missed one day can buy his place in the chain back for
/// jokers, or begins again; after two missed days it begins again by itself.
/// </summary>
public sealed class DailyLoginBonus : IFeature
{
    /// <summary>For a place in the chain that was missed, times its number.</summary>
    private const int JokersForPlace = 2;

    private static readonly long[] Chips = [10_000, 15_000, 25_000, 40_000, 60_000, 100_000, 500_000];

    private FeatureHost _host = null!;

    /// <param name="Day">When the day began on which the player was last here.</param>
    /// <param name="Place">From 1 to 7.</param>
    /// <param name="IsMissed">The day before was missed, and the player hasn't decided yet what becomes of his chain.</param>
    /// <param name="Latest">The latest day on which he was ever here, when the machine's clock was put back since.</param>
    private sealed record Chain(DateTimeOffset Day, int Place, bool IsCollected = false, bool IsMissed = false,
        bool IsBroken = false, bool IsFirst = false, DateTimeOffset Latest = default)
    {
        /// <summary>What each place pays, as the player saw it that day, and what those before have paid.</summary>
        public long[]? Sums { get; init; }
    }

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("daily-login-bonus/userLogin", call => Describe(call.Player, Count(call.Player)));
        host.Answer("daily-login-bonus/collectReward", call => Describe(call.Player, Collect(call.Player)));
        host.Answer("daily-login-bonus/canUnlockDay", call => new { data = new { canUnlockDay = CanUnlock(Find(call.Player)) } });
        host.Answer("daily-login-bonus/unlockDay", call => Describe(call.Player, Unlock(call.Player)));
        host.Answer("daily-login-bonus/refuseUnlock", call => Describe(call.Player, Refuse(call.Player)));
    }

    private Chain Find(Player player) => _host.Players.Recall<Chain>(player, nameof(DailyLoginBonus)) ?? Count(player);

    private Chain Keep(Player player, Chain chain)
    {
        chain = chain with { Sums = SumsFor(player, chain) };
        _host.Players.Remember(player, nameof(DailyLoginBonus), chain);
        return chain;
    }

    private long[] SumsFor(Player player, Chain chain) => chain.Sums ?? SumsToday(player);

    private long[] SumsToday(Player player) => Array.ConvertAll(Chips, chips => _host.Goods.Raise(player, _host.Goods.Fit(player, chips)));

    /// <summary>The player is here: the first time on a day this takes him on by one place.</summary>
    private Chain Count(Player player)
    {
        var today = _host.Today;
        if (_host.Players.Recall<Chain>(player, nameof(DailyLoginBonus)) is not { } chain) return Keep(player, new Chain(today, 1, IsFirst: true));
        // A day that is still far off was counted by a wrong clock: he need not wait for it.
        if (today <= chain.Day && chain.Day <= _host.Tomorrow) return chain;
        // What he was too busy to collect is his all the same.
        if (chain is { IsCollected: false, IsMissed: false }) _host.Presents.Gather(() => _host.Goods.Book(player, Reward.Chips(SumsFor(player, chain)[chain.Place - 1])));
        var latest = chain.Latest > chain.Day ? chain.Latest : chain.Day;
        var missed = Math.Round((today - (latest <= today ? latest : chain.Day)) / _host.Day) - 1;
        var next = chain switch
        {
            { IsMissed: false, Place: var place } when place == Chips.Length => new Chain(today, 1),
            // A question that was left open counts as another missed day.
            { IsMissed: true } => new Chain(today, 1, IsBroken: true),
            _ when missed > 1 => new Chain(today, 1, IsBroken: true),
            _ => new Chain(today, chain.Place + 1, IsMissed: missed > 0) { Sums = [.. SumsFor(player, chain)[..chain.Place], .. SumsToday(player)[chain.Place..]] },
        };
        return Keep(player, latest > today ? next with { Latest = latest } : next);
    }

    /// <summary>Pays once; who asks again only hears how his chain stands.</summary>
    private Chain Collect(Player player)
    {
        var chain = Find(player);
        if (chain.IsMissed) throw new Refusal(Refusal.NotAllowed, "The missed day comes first.");
        if (chain.IsCollected) return chain;
        // The chips fly to the wallet first.
        _host.Goods.Book(player, Reward.Chips(SumsFor(player, chain)[chain.Place - 1]), tellAfter: TimeSpan.FromSeconds(1));
        return Keep(player, chain with { IsCollected = true, IsBroken = false });
    }

    private bool CanUnlock(Chain chain) => chain.IsMissed && chain.Day == _host.Today;

    private Chain Unlock(Player player)
    {
        var chain = Find(player);
        if (!chain.IsMissed) return chain;
        if (!CanUnlock(chain)) throw new Refusal(Refusal.NotAllowed, "It is too late for that day.");
        _host.Goods.Pay(player, Goods.Jokers, chain.Place * JokersForPlace);
        return Keep(player, chain with { IsMissed = false });
    }

    private Chain Refuse(Player player)
    {
        var chain = Find(player);
        return chain.IsMissed ? Keep(player, new Chain(chain.Day, 1)) : chain;
    }

    private object Describe(Player player, Chain chain)
    {
        var (next, sums) = (chain.Day + _host.Day, SumsFor(player, chain));
        var extras = chain.IsMissed ? [] : _host.Feature<ShopSubscriptions>().PaidFor(player).ToArray();
        return new
        {
            data = new
            {
                daysLoggedIn = Enumerable.Range(1, chain.IsMissed ? chain.Place - 1 : chain.Place),
                currentDay = chain.Place,
                nextLogin = next.ToString("u"),
                nextLoginTimestamp = (long)Math.Ceiling(next.ToUnixTimeMilliseconds() / 1000d),
                rewards = Enumerable.Range(1, chain.IsMissed ? chain.Place - 1 : chain.Place).ToDictionary(place => $"{place}", place => new
                {
                    reward = new { amount = sums[place - 1], type = Goods.Chips },
                    status = place == chain.Place && !chain.IsCollected ? "collectable" : "collected",
                }),
                amounts = sums,
                subscriptionRewards = extras.Length > 0 ? new Dictionary<string, object> { [$"{chain.Place}"] = extras } : [],
                jokerUnlockCosts = chain.IsMissed ? chain.Place * JokersForPlace : (int?)null,
                firstLogin = chain.IsFirst,
                firstDLB = chain.IsFirst && !chain.IsCollected,
                dayMissed = chain.IsMissed,
                brokenChain = chain.IsBroken,
                subscription = extras.Length > 0,
            },
        };
    }
}

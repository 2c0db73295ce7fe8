using Backend.Core;

namespace Backend.Features;

/// <summary>Five laps for flags. They climb a ladder whose steps the player collects; from its top it begins anew.</summary>
public sealed class SlotRace() : Race("slotrace", "SLOT-RACE"), IFeature
{
    private const string Flags = "slot-race", Ladder = "flag-ladder";

    /// <summary>What each place brings.</summary>
    private static readonly int[] Prizes = [5, 4, 3, 2, 1, 1];

    private (int Flags, Func<Reward> Reward)[] _ladder = [];

    /// <param name="Levels">Those that were collected.</param>
    private sealed record Climb(int[] Levels)
    {
        /// <summary>By how much reached steps bring more than a newcomer's: as much as the player saw, until he begins anew.</summary>
        public Dictionary<int, long> Sizes { get; init; } = [];
    }

    protected override int Rivals => 5;
    protected override TimeSpan Length => TimeSpan.FromSeconds(85);
    protected override bool TellsClaim => true;

    public void Register(FeatureHost host)
    {
        Open(host);
        host.Goods.Own(Flags);
        _ladder =
        [
            (5, () => Reward.Chips(5_000)),
            (12, () => Reward.Jokers(2)),
            (25, () => host.Goods.Offer(new Reward("xp-booster", 20) { Multiplier = "2" }, Reward.Chips(15_000))),
            (45, () => Reward.Chips(20_000)),
            (75, () => host.Goods.Offer(Reward.Trophies(15), Reward.Chips(30_000))),
            (120, () => Reward.Chips(25_000)),
        ];
        host.WritingHeartbeat += (call, heartbeat) => heartbeat["user"]!["inventory"]!["available"]![Flags] = host.Goods.Balance(call.Player, Flags);
        host.Answer("competitions2/bookSingleSlotRaceReward", call =>
        {
            Collect(call.Player, (int)call.Number("level"));
            return Describe(call.Player);
        });
    }

    protected override Ride? Enter(Player player, Ride ride, string command, Call call) => command == "optin" ? ride with { Phase = RacePhase.OptIn } : null;

    protected override long PrizeFor(Ride ride, int place) => Prizes[place - 1];

    protected override void Pay(Player player, Ride ride) => Host.Goods.Book(player, new Reward(Flags, PrizeFor(ride, ride.Place)));

    private Climb ClimbOf(Player player) => Host.Players.Recall<Climb>(player, Ladder) ?? new Climb([]);

    private Reward RewardOf(Player player, Climb climb, int level) =>
        Host.Goods.Enlarge(_ladder[level - 1].Reward(), climb.Sizes.TryGetValue(level, out long size) ? size : Host.Goods.Fit(player, 1));

    /// <summary>Pays a step once; whoever asks again, or too early, only hears how it stands.</summary>
    private void Collect(Player player, int level)
    {
        var climb = ClimbOf(player);
        if (level < 1 || level > _ladder.Length || climb.Levels.Contains(level) || Host.Goods.Balance(player, Flags) < _ladder[level - 1].Flags) return;
        Host.Goods.Book(player, RewardOf(player, climb, level));
        climb = climb with { Levels = [.. climb.Levels, level] };
        if (climb.Levels.Length == _ladder.Length)
        {
            Host.Goods.Pay(player, Flags, _ladder[^1].Flags);
            climb = new Climb([]);
        }
        Host.Players.Remember(player, Ladder, climb);
    }

    /// <summary>The ladder as clients read it.</summary>
    internal object Describe(Player player)
    {
        var (flags, climb) = (Host.Goods.Balance(player, Flags), ClimbOf(player));
        for (int level = 1; level <= _ladder.Length; level++)
            if (flags >= _ladder[level - 1].Flags && climb.Sizes.TryAdd(level, Host.Goods.Fit(player, 1))) Host.Players.Remember(player, Ladder, climb);
        return new
        {
            visible = true,
            waiting = Host.Feature<Competitions>().WaitingFor(player),
            config = new
            {
                rewards = _ladder.Select((step, index) => new
                {
                    level = index + 1,
                    step.Flags,
                    state = climb.Levels.Contains(index + 1) ? "reward-collected" : flags >= step.Flags ? "reward-collectable" : "reward-open",
                    reward = RewardOf(player, climb, index + 1),
                }),
            },
        };
    }
}

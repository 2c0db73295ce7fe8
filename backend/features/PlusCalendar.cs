using Backend.Core;

namespace Backend.Features;

/// <summary>
/// A season to follow beside the games: seven days, each with a goal that rounds bring nearer, and at the end a chest for
/// who has reached them all. Every player's first season begins with him, so nobody comes too late for his own.
/// </summary>
public sealed class PlusCalendar : IFeature
{
    public const string Booster = "plus-calendar-booster";

    private const string Name = "plus-calendar", Variant = "deep", Pass = "season-pass", DoublePass = "season-pass-double";
    private const int Days = 7, DaysForTheChest = 3, Chest = Days + 1;
    private const int StagePrice = 4, BoosterPrice = 3, BoosterFactor = 2;

    /// <summary>What a round takes with a hand that doesn't hurry.</summary>
    private static readonly TimeSpan RoundTime = TimeSpan.FromSeconds(6), LongestGoal = TimeSpan.FromMinutes(10), BoosterTime = TimeSpan.FromMinutes(10);

    private FeatureHost _host = null!;

    /// <summary>What a player has done in one season. Stages count from 1; the last one is the chest.</summary>
    private sealed record Season(long Start)
    {
        /// <summary>Rounds that counted, by days.</summary>
        public double[] Rounds { get; init; } = new double[Days];
        public HashSet<int> Unlocked { get; init; } = [];
        public HashSet<int> Taken { get; init; } = [];
        public HashSet<int> TakenWithPass { get; init; } = [];

        /// <summary>The one before. It goes on when the machine's clock was wrong for a while.</summary>
        public Season? Last { get; init; }

        /// <summary>The item by which the player got his pass.</summary>
        public string? PassItem { get; set; }
        public long BoosterEnd { get; set; }

        /// <summary>By how much its sums are larger than a newcomer's. They grow with his bets when he sees them again, and never shrink.</summary>
        public long? Size { get; set; }
    }

    public void Register(FeatureHost host)
    {
        _host = host;
        host.RunEvent(call => new RunningEvent(Name, StartOf(call.Player), StartOf(call.Player) + Length, new { variant = Variant }));
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            // Who has dived once knows what the pass is about.
            if (host.Players.Recall<Season>(call.Player, Name) is { PassItem: null, Taken.Count: > 0 })
                heartbeat["eventPlusLayer"] = Json.ToNode(new { showOnStart = true, eventType = Name });
        };
        host.Boosters.Own(Booster, round => Today(round.Player) is var today and < Days && !IsReached(CatchUp(round.Player), today + 1));
        host.RoundPlayed += Count;
        host.Goods.Own(Pass, (player, _) => Open(player, Pass));
        host.Goods.Own(DoublePass, (player, _) => Open(player, DoublePass));
        host.Sales.Sell(Pass, 499, sale => Sell(sale, Pass));
        host.Sales.Sell(DoublePass, 999, sale => Sell(sale, DoublePass));

        Answer("get", static (_, _) => { });
        Answer("reward/collect", (call, season) => Take(call.Player, season, StageIn(call)));
        Answer("plus-reward/collect", (call, season) => Take(call.Player, season, StageIn(call)));
        Answer("rewards/collect", (call, season) =>
        {
            foreach (var stage in Enumerable.Range(1, Chest).Where(stage => IsOpen(call.Player, season, stage)).ToList()) Take(call.Player, season, stage);
        });
        Answer("reward/buy", (call, season) => Unlock(call, season, [StageIn(call)]));
        Answer("unlock-all/buy", (call, season) => Unlock(call, season, [.. Missing(call.Player, season)]));
        Answer("booster/buy", (call, season) =>
        {
            if (Today(call.Player) is var today && (today >= Days || IsReached(season, today + 1)))
                throw new Refusal(Refusal.NotAllowed, "Today there is nothing left to speed up.");
            host.Goods.Pay(call.Player, Goods.Jokers, BoosterPrice);
            season.BoosterEnd = Math.Max(season.BoosterEnd, host.Now.ToUnixTimeSeconds()) + (long)BoosterTime.TotalSeconds;
        });

        void Answer(string what, Action<Call, Season> work) => host.Answer("plus-calendar/calendar/" + what, call =>
        {
            var season = CatchUp(call.Player);
            work(call, season);
            season.Size = host.Goods.SizeFor(call.Player, season.Size);
            Keep(call.Player, season);
            return new { data = Describe(call.Player, season) };
        });
    }

    // ---- time

    private TimeSpan Length => _host.Day * (Days + DaysForTheChest);

    private double Goal => Math.Max(1, Math.Min(LongestGoal / RoundTime, _host.Day / 2 / RoundTime));

    private DateTimeOffset StartOf(Player player)
    {
        var first = DateTimeOffset.FromUnixTimeSeconds(player.Created.ToUnixTimeSeconds());
        return first + Length * Math.Floor((_host.Now - first) / Length);
    }

    /// <summary>From 0; from 7 on only the chest is left.</summary>
    private int Today(Player player) => (int)((_host.Now - StartOf(player)) / _host.Day);

    // ---- what the player has done

    /// <summary>This season. What the player had reached in one that is over is booked first.</summary>
    private Season CatchUp(Player player)
    {
        long start = StartOf(player).ToUnixTimeSeconds();
        if (_host.Players.Recall<Season>(player, Name) is not { } season) return new Season(start);
        if (season.Start == start) return season;
        // Nobody loses what he has reached only because he was away.
        _host.Presents.Gather(() =>
        {
            for (int stage = 1; stage <= Chest; stage++)
                if (IsReached(season, stage)) Take(player, season, stage);
        });
        season = (season.Last?.Start == start ? season.Last : new Season(start) { BoosterEnd = season.BoosterEnd }) with { Last = season with { Last = null } };
        Keep(player, season);
        return season;
    }

    private void Keep(Player player, Season season) => _host.Players.Remember(player, Name, season);

    private bool IsReached(Season season, int stage) => stage == Chest
        ? Enumerable.Range(1, Days).All(day => IsReached(season, day))
        : season.Unlocked.Contains(stage) || season.Rounds[stage - 1] >= Goal;

    private int Percent(Season season, int stage) =>
        stage == Chest ? 0 : IsReached(season, stage) ? 100 : (int)(100 * season.Rounds[stage - 1] / Goal);

    /// <summary>Something of the stage waits to be collected.</summary>
    private bool IsOpen(Player player, Season season, int stage) => (stage < Chest || Today(player) >= Days) && IsReached(season, stage)
        && (!season.Taken.Contains(stage) || season.PassItem != null && !season.TakenWithPass.Contains(stage));

    private IEnumerable<int> Missing(Player player, Season season) =>
        Enumerable.Range(1, Math.Min(Days, Today(player))).Where(stage => !IsReached(season, stage));

    private void Count(SlotRound round)
    {
        var (player, stage) = (round.Player, Today(round.Player) + 1);
        if (stage > Days) return;
        var season = CatchUp(player);
        if (IsReached(season, stage)) return;
        int before = Percent(season, stage);
        season.Rounds[stage - 1] += round.Boost(Booster) * (season.BoosterEnd > _host.Now.ToUnixTimeSeconds() ? BoosterFactor : 1);
        Keep(player, season);
        if (IsReached(season, stage)) Tell(player, new { @event = "stage-achieved", number = stage });
        else if (Percent(season, stage) is var progress && progress > before) Tell(player, new { @event = "stage-progress", number = stage, progress });
    }

    private void Tell(Player player, object news) => _host.Push.Send(player.Id, null, Name, news);

    // ---- what he gets, and what it costs

    private static int StageIn(Call call) =>
        call.Number("number") is >= 1 and <= Chest and var stage ? (int)stage : throw new Refusal(Refusal.BadRequest, "There is no such stage.");

    /// <summary>Gives what is left of the stage's rewards: who asks twice gets them once.</summary>
    private void Take(Player player, Season season, int stage)
    {
        // Who taps in the moment after a season's end has it by then.
        if (!IsReached(season, stage) && season.Last?.Taken.Contains(stage) == true) return;
        if (!IsReached(season, stage) || stage == Chest && season.Start == StartOf(player).ToUnixTimeSeconds() && Today(player) < Days)
            throw new Refusal(Refusal.NotAllowed, "This stage is not reached yet.");
        if (season.Taken.Add(stage)) _host.Goods.Book(player, Rewards(player, season, stage));
        if (season.PassItem != null && season.TakenWithPass.Add(stage)) _host.Goods.Book(player, RewardsWithPass(player, season, stage, season.PassItem));
    }

    private void Unlock(Call call, Season season, int[] stages)
    {
        if (stages.Length == 0 || stages.Except(Missing(call.Player, season)).Any()) throw new Refusal(Refusal.NotAllowed, "There is nothing to unlock.");
        if (call.Number("price") != stages.Length * StagePrice) throw new Refusal(Refusal.BadRequest, "This has another price.");
        _host.Goods.Pay(call.Player, Goods.Jokers, stages.Length * StagePrice);
        season.Unlocked.UnionWith(stages);
    }

    /// <summary>A second pass would open nothing, so its money buys chips.</summary>
    private Reward[] Sell(Sale sale, string item) => [CatchUp(sale.Player).PassItem == null ? new Reward(item) : Reward.Chips(_host.Goods.Fit(sale.Player, sale.Cents * 1000L))];

    private void Open(Player player, string item)
    {
        var season = CatchUp(player);
        season.PassItem ??= item;
        Keep(player, season);
        Tell(player, new { @event = "plus-enabled" });
    }

    private Reward[] Fit(Player player, Season season, Reward[] rewards) =>
        Array.ConvertAll(rewards, reward => _host.Goods.Enlarge(reward, season.Size ?? _host.Goods.Fit(player, 1)));

    private Reward[] Rewards(Player player, Season season, int stage) => Fit(player, season, stage switch
    {
        1 => [Reward.Chips(10_000)],
        2 => [Potion("xp-booster", "2", 20)],
        3 => [Reward.Jokers(1)],
        4 => [Reward.Chips(20_000)],
        5 => [Potion("personal-jackpot-booster", "3", 20)],
        6 => [Reward.Jokers(2)],
        7 => [Reward.Chips(50_000)],
        _ => [Reward.Chips(200_000), Reward.Jokers(5)],
    });

    private Reward[] RewardsWithPass(Player player, Season season, int stage, string? pass)
    {
        int factor = pass == DoublePass ? 2 : 1;
        return Fit(player, season, stage switch
        {
            1 => [Reward.Chips(100_000 * factor)],
            2 => [Reward.Jokers(20)],
            3 => [Potion(Booster, "2", 60)],
            4 => [Reward.Chips(200_000 * factor)],
            5 => [Reward.Jokers(30)],
            6 => [Potion("xp-booster", "5", 50)],
            7 => [Reward.Chips(300_000 * factor)],
            _ => [Reward.Chips(1_000_000 * factor), Reward.Jokers(60)],
        });
    }

    private Reward Potion(string type, string factor, int spins) => _host.Goods.Offer(new Reward(type, spins) { Multiplier = factor }, Reward.Jokers(2));

    // ---- what clients see

    private object Describe(Player player, Season season)
    {
        var (now, start, today) = (_host.Now, StartOf(player), Today(player));
        bool isOver = today >= Days;
        var missing = Missing(player, season).ToList();
        return new
        {
            stageUnit = "day",
            stageAmount = Days,
            plusEnabled = season.PassItem != null,
            plusChipsMultiplier = season.PassItem == DoublePass,
            rewardOpen = Enumerable.Range(1, Chest).Any(stage => IsOpen(player, season, stage)),
            expireLastGoal = (start + Days * _host.Day).ToUnixTimeSeconds(),
            expireCalendar = (start + Length).ToUnixTimeSeconds(),
            specialRewardDays = DaysForTheChest,
            boosterExpireDiff = Math.Max(0, season.BoosterEnd - now.ToUnixTimeSeconds()),
            boosterJokerPrice = BoosterPrice,
            stages = Enumerable.Range(1, Chest).Select(stage => new
            {
                number = stage,
                type = stage == Chest ? "special-reward" : "default",
                status = stage == Chest ? isOver ? "running" : "locked"
                    : stage - 1 > today ? "locked" : stage - 1 == today ? "running"
                    : IsReached(season, stage) ? "finished" : season.Rounds[stage - 1] > 0 ? "failed" : "missed",
                progress = Percent(season, stage),
                collectable = IsOpen(player, season, stage),
                collectedRewardsFree = season.Taken.Contains(stage),
                collectedRewardsPlus = season.TakenWithPass.Contains(stage),
                rewardsFree = Rewards(player, season, stage),
                rewardsPlus = RewardsWithPass(player, season, stage, season.PassItem),
                expireDiff = (int)Math.Max(0, Math.Ceiling(((stage == Chest ? start + Length : start + stage * _host.Day) - now).TotalSeconds)),
                jokerPrice = stage == Chest ? isOver ? missing.Count * StagePrice : 0 : missing.Contains(stage) ? StagePrice : 0,
            }),
            plusShopItems = new[] { (Item: Pass, Price: 499), (Item: DoublePass, Price: 999) }.Select(offer =>
            {
                var all = Enumerable.Range(1, Chest).SelectMany(stage => RewardsWithPass(player, season, stage, offer.Item)).ToList();
                long chips = all.Where(reward => reward.Kind == Goods.Chips).Sum(reward => reward.Amount);
                return new
                {
                    slug = offer.Item,
                    tier = 1,
                    mobileUsdPrice = offer.Price,
                    currency = "€",
                    // The chest's chips come on top of those of the days.
                    chipsOnlyTotal = chips - RewardsWithPass(player, season, Chest, offer.Item)[0].Amount,
                    chipsTotal = chips,
                    details = all.GroupBy(reward => (reward.Type, reward.Multiplier)).Select(same => same.First() with { Amount = same.Sum(reward => reward.Amount) }),
                };
            }),
        };
    }
}

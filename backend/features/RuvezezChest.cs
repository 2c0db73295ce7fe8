using System.Text.Json.Serialization;
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>
/// The magpie's chest: three tasks are the keys to its three locks. It stays shut for some minutes after it came, unless jokers open
/// it; what is in it grows for a joker, or for money. Whoever empties it gets the next one.
/// </summary>
public sealed class RuvezezChest : IFeature
{
    private const string Name = "treasureHunt", GoldChest = "gold-chest", ByLevel = "level-up", ByMail = "verify-email", ByVideo = "watch-video", ByVideos = "watch-videos";
    private const int Locks = 3, SwapCosts = 1, OpeningCosts = 2, RedCosts = 1, GoldPrice = 299;

    /// <summary>A level counts as near when so many rounds lead there.</summary>
    private const int RoundsToLevel = 15;

    private static readonly TimeSpan Shut = TimeSpan.FromMinutes(5), BetweenSwaps = TimeSpan.FromMinutes(2);

    private static readonly RoundGoal[] Goals =
        [RoundGoal.Spins, RoundGoal.SpinsAtBet, RoundGoal.Won, RoundGoal.WonAtOnce, RoundGoal.Triple, RoundGoal.WinsInARow, RoundGoal.Symbols];

    /// <summary>What earns a key away from the reels, how often, and what must be open for it.</summary>
    private static readonly (string Kind, int Amount, string Needs)[] Ways =
    [
        ("magic-bonus-wheel", 1, "magicbonuswheel"), (ByVideo, 1, ""), (ByVideos, 2, ""), (ByLevel, 1, ""), (ByMail, 1, ""),
        ("collect-treasure-cards", 3, "symbols"), ("collect-stars", 2, "jackpotjourney"), ("collect-daily-league-bonus", 1, "league2"),
    ];

    private FeatureHost _host = null!;
    private RoundTasks _rounds = null!;

    private enum Skin { Normal, Red, Gold }

    /// <param name="Kind">As clients know it; tasks at the reels have a <paramref name="Round"/> instead.</param>
    /// <param name="Done">How much of the <paramref name="Amount"/> has been done; rounds count for themselves.</param>
    private sealed record Key(int Id, string? Kind, RoundTask? Round, int Level, bool IsDone = false, int Amount = 1, int Done = 0);

    /// <param name="LastKey">Keys are numbered over all chests, so that a late wish never meets another key.</param>
    private sealed record Chest(int Id, Skin Skin, DateTimeOffset ShutUntil, DateTimeOffset FreeSwapAt, Key[] Keys, int LastKey)
    {
        [JsonIgnore]
        public bool IsComplete => Keys.All(key => key.IsDone);
    }

    public void Register(FeatureHost host)
    {
        (_host, _rounds) = (host, new RoundTasks(host));
        host.RoundPlayed += round =>
        {
            if (Turn(round.Player, key => Count(key, round))) host.After(FeatureHost.TimeForReels, () => Tell(round.Player));
        };
        host.Feature<MagicWheel>().Collected += player => Advance(player, "magic-bonus-wheel");
        host.Feature<Videos>().Watched += player =>
        {
            Advance(player, ByVideo);
            Advance(player, ByVideos);
        };
        host.Feature<LogIn>().SignedUp += player => Advance(player, ByMail);
        host.Feature<Symbols>().Found += (player, cards) => Advance(player, "collect-treasure-cards", cards, duringRound: true);
        host.Feature<JackpotJourney>().StarsEarned += (player, stars) => Advance(player, "collect-stars", stars, duringRound: true);
        host.Feature<League>().Paid += player => Advance(player, "collect-daily-league-bonus");
        host.Goods.Own(GoldChest, (player, _) =>
        {
            Keep(player, Find(player) with { Skin = Skin.Gold });
            Tell(player);
        });
        // The money may come after a restart, when the player has another chest: then that one turns to gold.
        host.Sales.Sell(GoldChest, GoldPrice, sale => Find(sale.Player) is { Skin: Skin.Gold } chest ? RewardsIn(chest, sale.Player) : [new Reward(GoldChest)]);
        host.Answer("treasurehunt/tasks", call =>
        {
            var chest = Find(call.Player);
            return new
            {
                treasureHunt = new
                {
                    user = new { chest = Describe(chest) },
                    // Whoever has earned a key knows enough to be offered other tasks.
                    chestSequence = new { finished = chest.Id > 1 || Array.Exists(chest.Keys, key => key.IsDone), step = chest.Id },
                    jokerPrices = new { taskReroll = SwapCosts, chestClaim = OpeningCosts },
                    realMoneyUpgrade = new { price = new { price = GoldPrice / 100m, currency = "EUR", currencySymbol = "€", priceCents = GoldPrice }, shopItem = GoldChest },
                },
            };
        });
        host.Answer("treasurehunt/rerollTask", Swap);
        host.Answer("treasurehunt/rewardIncrease", call =>
        {
            var chest = Find(call.Player);
            if (chest.Skin != Skin.Normal) throw new Refusal(Refusal.NotAllowed, "This chest holds more already.");
            host.Goods.Pay(call.Player, Goods.Jokers, RedCosts);
            return new { user = new { chest = Describe(Keep(call.Player, chest with { Skin = Skin.Red })) } };
        });
        host.Answer("treasurehunt/claimChest", Open);
    }

    private Chest Find(Player player) => _host.Players.Recall<Chest>(player, Name) is { } chest
        ? chest with { ShutUntil = _host.Due(chest.ShutUntil, Shut), FreeSwapAt = _host.Due(chest.FreeSwapAt, BetweenSwaps) }
        : Keep(player, Fill(player, new Chest(0, Skin.Normal, default, default, [], 0)));

    private Chest Keep(Player player, Chest chest)
    {
        _host.Players.Remember(player, Name, chest);
        return chest;
    }

    // ---- tasks

    /// <summary>The chest after this one.</summary>
    private Chest Fill(Player player, Chest last)
    {
        var chest = last with { Id = last.Id + 1, Skin = Skin.Normal, ShutUntil = _host.Now + Shut, FreeSwapAt = _host.Now + BetweenSwaps, Keys = [] };
        while (chest.Keys.Length < Locks) chest = chest with { Keys = [.. chest.Keys, Forge(player, chest)], LastKey = chest.LastKey + 1 };
        return chest;
    }

    /// <summary>A task that the chest doesn't have, in a game that it doesn't have either. One of them may lead away from the reels.</summary>
    private Key Forge(Player player, Chest chest)
    {
        var (id, goals) = (chest.LastKey + 1, Goals.Except(chest.Keys.Select(key => key.Round?.Goal).OfType<RoundGoal>()).ToArray());
        var ways = chest.Id == 1 || Array.Exists(chest.Keys, key => key.Kind != null) ? [] : Array.FindAll(Ways, way => IsOpen(player, way.Kind, way.Needs));
        // However many there are, most keys are earned at the reels.
        int drawn = _host.Options.Draw(goals.Length + Math.Min(ways.Length, 3));
        if (drawn >= goals.Length)
        {
            var (kind, amount, _) = ways[_host.Options.Draw(ways.Length)];
            return new Key(id, kind, null, player.Level, Amount: amount);
        }
        var games = _rounds.PickGames(player, chest.Keys.Length + 1);
        var game = Array.Find(games, game => !Array.Exists(chest.Keys, key => key.Round?.Game == game.Slug)) ?? games[0];
        return new Key(id, null, goals[drawn] == RoundGoal.Symbols ? FindMotifs(game) : _rounds.Make(player, game, goals[drawn]), player.Level);
    }

    /// <summary>Whether the player can go this way now.</summary>
    private bool IsOpen(Player player, string kind, string needs) => kind switch
    {
        ByLevel => IsNearLevel(player),
        ByMail => player.IsGuest,
        _ => needs == "" || _host.Feature<LevelRoadmap>().IsOpen(player, needs),
    };

    /// <summary>Clients have a small picture of each game's own symbol, as often as a dozen rounds show it.</summary>
    private static RoundTask FindMotifs(Game game) =>
        new(RoundGoal.Symbols, game.Slug, 12 * SlotMachine.Reels * SlotMachine.Rows * SlotMachine.Of(game.PayTable).Shares[0] / 100) { Symbol = game.Motif };

    private bool IsNearLevel(Player player) =>
        !Levels.IsLast(player.Level) && Levels.Cost(player.Level) - player.Experience <= RoundsToLevel * _host.UsualBets.Of(player);

    private Key Count(Key key, SlotRound round)
    {
        if (key.Round is not { } task) return key.Kind == ByLevel && round.Player.Level > key.Level ? key with { IsDone = true } : key;
        task = _rounds.Count(task, round);
        return key with { Round = task, IsDone = task.IsDone };
    }

    /// <param name="duringRound">Then it is told when the reels stand still.</param>
    private void Advance(Player player, string kind, int count = 1, bool duringRound = false)
    {
        if (!Turn(player, key => key.Kind == kind ? key with { Done = key.Done + count, IsDone = key.Done + count >= key.Amount } : key)) return;
        if (duringRound) _host.After(FeatureHost.TimeForReels, () => Tell(player));
        else Tell(player);
    }

    /// <summary>Brings the player's keys nearer, and says whether it did. Who never saw his chest has none yet.</summary>
    private bool Turn(Player player, Func<Key, Key> turn)
    {
        if (_host.Players.Recall<Chest>(player, Name) is not { } chest) return false;
        var keys = Array.ConvertAll(chest.Keys, key => key.IsDone ? key : turn(key));
        if (keys.SequenceEqual(chest.Keys)) return false;
        Keep(player, chest with { Keys = keys });
        return true;
    }

    private void Tell(Player player) => _host.Push.Send(player.Id, "unknown", Name, new { user = new { chest = Describe(Find(player)) } });

    private object Swap(Call call)
    {
        var (player, chest) = (call.Player, Find(call.Player));
        int place = Array.FindIndex(chest.Keys, key => key.Id == call.Number("taskId"));
        if (place < 0 || chest.Keys[place].IsDone) throw new Refusal(Refusal.NotAllowed, "This task can't be swapped.");
        if (_host.Now >= chest.FreeSwapAt) chest = chest with { FreeSwapAt = _host.Now + BetweenSwaps };
        else if (call.Flag("joker")) _host.Goods.Pay(player, Goods.Jokers, SwapCosts);
        else throw new Refusal(Refusal.NotAllowed, "It is too early for a free swap.");
        var keys = chest.Keys.ToArray();
        keys[place] = Forge(player, chest);
        return new { treasureHunt = new { user = new { chest = Describe(Keep(player, chest with { Keys = keys, LastKey = keys[place].Id })) } } };
    }

    // ---- the chest

    private object Open(Call call)
    {
        var (player, chest) = (call.Player, Find(call.Player));
        if (!chest.IsComplete) throw new Refusal(Refusal.NotAllowed, "A key is still missing.");
        if (_host.Now < chest.ShutUntil)
        {
            if (!call.Flag("joker")) throw new Refusal(Refusal.NotAllowed, "The chest is still shut.");
            _host.Goods.Pay(player, Goods.Jokers, OpeningCosts);
        }
        var rewards = RewardsIn(chest, player);
        _host.Goods.Book(player, rewards);
        Keep(player, Fill(player, chest));
        return new { treasureHunt = new { rewards } };
    }

    private Reward[] RewardsIn(Chest chest, Player player) => _host.Goods.Fit(player, chest.Skin switch
    {
        Skin.Gold => [Reward.Chips(400_000), Reward.Jokers(12), Booster(20, 5000)],
        Skin.Red => [Reward.Chips(_host.Goods.Raise(player, 15_000)), Reward.Jokers(1), Booster(15, 3000)],
        _ => [Reward.Chips(_host.Goods.Raise(player, 5000)), Reward.Jokers(1)],
    });

    private Reward Booster(int spins, long otherwise) => _host.Goods.Offer(new Reward("xp-booster", spins) { Multiplier = "2" }, Reward.Chips(otherwise));

    // ---- what clients read

    private static object Describe(Chest chest) => new
    {
        id = chest.Id,
        progress = chest.Keys.Average(PercentOf),
        state = chest.IsComplete ? 1 : 0,
        isUpgraded = (int)chest.Skin,
        // Clients compare with whole seconds.
        lockedUntil = chest.ShutUntil.ToUnixTimeSeconds() + 1,
        canChangeTaskAfter = chest.FreeSwapAt.ToUnixTimeSeconds() + 1,
        tasks = chest.Keys.Select(key => new
        {
            id = key.Id,
            type = TypeOf(key),
            progress = PercentOf(key),
            state = key.IsDone ? 1 : 0,
            isGoldenSlotUsable = key.Round != null,
            options = new
            {
                amount = key.Round?.Amount ?? key.Amount,
                singleWin = key.Round?.Goal == RoundGoal.WonAtOnce,
                gameSlug = key.Round?.Game,
                minBet = key.Round?.MinBet ?? 0,
                type = key.Round?.Goal == RoundGoal.Triple ? "triple" : null,
                symbolName = key.Round?.Symbol,
            },
        }),
    };

    private static int PercentOf(Key key) => key.IsDone ? 100 : key.Round?.Percent ?? 100 * key.Done / key.Amount;

    private static string TypeOf(Key key) => key.Round?.Goal switch
    {
        null => key.Kind!,
        RoundGoal.Won or RoundGoal.WonAtOnce => "win-chips",
        RoundGoal.Triple => "special-win",
        RoundGoal.WinsInARow => "win-streak",
        RoundGoal.Symbols => "collect-symbols",
        _ => "make-spins",
    };
}

using System.Text.Json.Serialization;
using Backend.Core;

namespace Backend.Features;

/// <content>Tasks that all members fill together. Each pays everybody, some bring a key, and with all keys the safe opens.</content>
public sealed partial class Clubs
{
    private const string TaskBooster = "clubs-challenge-booster", Key = "clubsvaultsymbol";
    private const int HugeWin = 20, BigWin = 5;
    private const int JokersForAKey = 2;

    /// <summary>For companions alone.</summary>
    private const double MinutesForATask = 3;

    /// <summary>Chips in the safe for each finished task.</summary>
    private const long ChipsForATask = 2500;
    private const long RewardOfATask = 1000;

    /// <summary>Many hands make light work.</summary>
    private const double BonusForAMember = 0.03, MostBonus = 0.25;

    private static readonly TimeSpan LengthOfChallenge = TimeSpan.FromMinutes(20), TimeToCollect = TimeSpan.FromSeconds(290), TimeToClose = TimeSpan.FromSeconds(10);

    private enum ChallengeStatus { Running, Expired, Closing, Finished }

    private enum TaskStatus { Locked, Running, Collectable, Collected, Expired, Unauthorized }

    private enum VaultStatus { Locked, Unlocked, Collected, Blocked }

    private sealed class Challenge
    {
        public DateTimeOffset Start { get; init; }

        /// <summary>When work ends: because the time is over, or everything is done.</summary>
        public DateTimeOffset Over { get; set; }
        public double Bonus { get; init; }

        /// <summary>What the members know.</summary>
        public ChallengeStatus Told { get; set; }
        public List<ClubTask> Tasks { get; init; } = [];

        [JsonIgnore] public DateTimeOffset Close => Over + TimeToCollect + TimeToClose;
        [JsonIgnore] public ClubTask? Open => Tasks.Find(task => task.Finished == null);
        [JsonIgnore] public int Done => Tasks.Count(task => task.Finished != null);

        public ChallengeStatus StatusAt(DateTimeOffset now) => now >= Over + TimeToCollect ? ChallengeStatus.Closing
            : Open == null ? ChallengeStatus.Finished
            : now >= Over ? ChallengeStatus.Expired : ChallengeStatus.Running;
    }

    private sealed record ClubTask(int Id, string Type, string Game, long Goal)
    {
        public int? MinBet { get; init; }
        public int? WinStreak { get; init; }
        public string? WinType { get; init; }
        public bool HasKey { get; init; }

        /// <summary>The part that is done.</summary>
        public double Part { get; set; }
        public DateTimeOffset? Finished { get; set; }

        /// <summary>How much of the goal a round brings.</summary>
        public double CountOf(SlotRound round) => Type switch
        {
            "spin-min-bet-count" => round.Bet >= MinBet ? 1 : 0,
            "bet-sum" => round.Bet,
            "win-sum" => round.Win,
            "win-streak-count" => round.Win >= WinStreak ? 1 : 0,
            "win-special-count" => round.Win >= BigWin * round.Bet ? 1 : 0,
            _ => 1,
        };
    }

    private void AnswerChallenges()
    {
        Answer("user/task/rewards/collect", call =>
        {
            var (club, seat) = Member(call);
            var id = (int)call.Number("taskId");
            var task = club.Challenge!.Tasks.Find(task => task.Id == id) ?? throw new Refusal(Refusal.BadRequest, "This task is over.");
            if (StatusOf(club, seat, task) == TaskStatus.Collectable)
            {
                seat.Collected.Add(task.Id);
                _host.Goods.Book(call.Player, RewardsOf(seat, task).Where(reward => reward.Kind != Key));
                Save(club);
                Send(call.Player.Id, new { @event = "challenge-vault-updated", challenge = new { vault = DescribeVault(club, seat) } });
            }
            return Describe(club, seat, task);
        });
        Answer("user/vault/unlock", call =>
        {
            var (club, seat) = Member(call);
            if (CanBuyKeys(club, seat))
            {
                var price = PriceOfKeys(club, seat);
                if (call.Number("unlockJokerPrice") != price) throw new Refusal(Refusal.BadRequest, "The keys have another price.");
                _host.Goods.Pay(call.Player, Goods.Jokers, price);
                seat.HasBoughtKeys = true;
                Save(club);
            }
            return DescribeVault(club, seat);
        });
        Answer("user/vault/collect", call =>
        {
            var (club, seat) = Member(call);
            if (StatusOfVault(club, seat) == VaultStatus.Unlocked && club.Challenge!.StatusAt(_host.Now) != ChallengeStatus.Closing)
            {
                seat.HasOpened = true;
                _host.Goods.Book(call.Player, Reward.Chips(ChipsInVault(club, seat)));
                Save(club);
            }
            return DescribeVault(club, seat);
        });
    }

    /// <summary>The task that this round works on; none when it brings nothing.</summary>
    private ClubTask? FindTaskFor(SlotRound round)
    {
        var self = Recall(round.Player);
        if (self.Status != Status.Confirmed || Find(self.Club!)?.Challenge is not { } challenge || challenge.StatusAt(_host.Now) != ChallengeStatus.Running) return null;
        var task = challenge.Open!;
        bool isPlayed = task.Game == round.Game.Slug || _host.Feature<GoldenSlots>().IsGolden(round.Player, round.Game);
        return isPlayed && task.CountOf(round) > 0 ? task : null;
    }

    /// <summary>Begins a new challenge when the last one is closed, and tells when one is over.</summary>
    private void RunChallenge(Club club)
    {
        var now = _host.Now;
        if (club.Challenge is { } running && now < running.Close)
        {
            var status = running.StatusAt(now);
            if (status == running.Told) return;
            running.Told = status;
            Tell(club, seat => new { @event = status == ChallengeStatus.Closing ? "challenge-finished" : "challenge-task-finished", challenge = Describe(club, seat) });
            return;
        }
        if (club.Challenge is { } last)
        {
            // Whoever has all his keys and was away gets what they would have opened.
            foreach (var seat in club.Members.Where(seat => StatusOfVault(club, seat) == VaultStatus.Unlocked).ToList())
                _host.Presents.Gather(() => _host.Goods.Book(_host.Players.Find(seat.Id)!, Reward.Chips(ChipsInVault(club, seat))));
            DismissIdle(club, last);
        }
        club.Challenge = Begin(club);
        foreach (var seat in club.Seats)
        {
            (seat.Work, seat.Size, seat.HasBoughtKeys, seat.HasOpened) = (0, null, false, false);
            seat.Collected.Clear();
        }
        Report(club, "challenge-start");
        Tell(club, seat => new { @event = "challenge-created", challenge = Describe(club, seat) });
    }

    /// <summary>Who sat there the whole time and made not one bet has to go, if a companion leads.</summary>
    private void DismissIdle(Club club, Challenge challenge)
    {
        if (_host.Company.Find(club.Seats.Find(seat => seat.IsLeader)?.Id) == null) return;
        foreach (var seat in club.Members.Where(seat => _idleSince.TryGetValue(seat.Id, out var since) && since <= challenge.Start && seat.Joined <= challenge.Start).ToList())
            Remove(club, seat, Status.Dismissed);
    }

    private Challenge Begin(Club club)
    {
        var games = _host.Feature<Games>().All.Where(game => game.UnlockLevel <= 1).ToList();
        var jackpots = games.FindAll(game => game.Jackpots.Count > 0);
        string Draw(List<Game> from) => from[_host.Options.Draw(from.Count)].Slug;
        return new Challenge
        {
            Start = _host.Now,
            Over = _host.Now + LengthOfChallenge - TimeToCollect - TimeToClose,
            Bonus = Math.Min(MostBonus, Math.Max(0, club.Members.Count() - 3) * BonusForAMember),
            Tasks =
            [
                new(1, "spin-count", Draw(games), 20),
                new(2, "bet-sum", Draw(games), 20_000) { HasKey = true },
                new(3, "spin-min-bet-count", Draw(games), 15) { MinBet = 1000 },
                new(4, "win-streak-count", Draw(games), 5) { WinStreak = 1000, HasKey = true },
                new(5, "spin-jackpot-count", Draw(jackpots.Count > 0 ? jackpots : games), 20),
                new(6, "win-sum", Draw(games), 15_000) { HasKey = true },
                new(7, "win-special-count", Draw(games), 2) { WinType = "big" },
                new(8, "spin-count", Draw(games), 30) { HasKey = true },
            ],
        };
    }

    /// <param name="part">Of a whole task.</param>
    private void Work(Club club, Seat who, double part)
    {
        var challenge = club.Challenge!;
        if (part <= 0 || challenge.StatusAt(_host.Now) != ChallengeStatus.Running) return;
        who.Work += 100 * part;
        var task = challenge.Open!;
        var before = Percent(task);
        task.Part += part;
        if (task.Part < 1)
        {
            if (Percent(task) != before)
                Tell(club, new
                {
                    @event = "challenge-task-progress", challenge = new { bestContributors = Best(club) },
                    task = new { taskId = task.Id, progress = Percent(task) },
                });
            return;
        }
        task.Finished = _host.Now;
        Report(club, "challenge-task-finish", who.Id, new { taskId = task.Id, position = task.Id, task.Type, task.Game, conditions = Conditions(task), task.Goal });
        if (challenge.Open == null)
        {
            (challenge.Over, challenge.Told) = (_host.Now, ChallengeStatus.Finished);
            Report(club, "challenge-finish");
        }
        Tell(club, seat => new { @event = challenge.Open == null ? "challenge-finished" : "challenge-task-finished", challenge = Describe(club, seat) });
    }

    // ---- what members get

    private Reward[] RewardsOf(Seat seat, ClubTask task) => [Reward.Chips(Fit(seat, RewardOfATask)), task.HasKey ? new Reward(Key) : Reward.Jokers(1)];

    /// <summary>What a member has seen stays, however he plays before he collects it.</summary>
    private long Fit(Seat seat, long chips) => chips * (seat.Size ??= _host.Goods.Fit(_host.Players.Find(seat.Id)!, 1));

    private TaskStatus StatusOf(Club club, Seat seat, ClubTask task)
    {
        var status = club.Challenge!.StatusAt(_host.Now);
        if (task.Finished == null) return status != ChallengeStatus.Running ? TaskStatus.Expired : task == club.Challenge.Open ? TaskStatus.Running : TaskStatus.Locked;
        return seat.Collected.Contains(task.Id) ? TaskStatus.Collected
            : task.Finished < seat.Joined ? TaskStatus.Unauthorized
            : status == ChallengeStatus.Closing ? TaskStatus.Expired : TaskStatus.Collectable;
    }

    private long ChipsInVault(Club club, Seat seat) => Fit(seat, ChipsForATask * club.Challenge!.Done * (2 + club.Rank.Number) / 2);

    private static List<ClubTask> KeysOf(Club club, Seat seat) => club.Challenge!.Tasks.FindAll(task => task.HasKey && seat.Collected.Contains(task.Id));

    private static int AllKeys(Club club) => club.Challenge!.Tasks.Count(task => task.HasKey);

    private static int PriceOfKeys(Club club, Seat seat) => JokersForAKey * (AllKeys(club) - KeysOf(club, seat).Count);

    private bool CanBuyKeys(Club club, Seat seat) =>
        StatusOfVault(club, seat) == VaultStatus.Locked && club.Challenge!.StatusAt(_host.Now) is ChallengeStatus.Expired or ChallengeStatus.Finished;

    /// <summary>It opens when the work is over. Who came later had no part in it.</summary>
    private VaultStatus StatusOfVault(Club club, Seat seat) => seat.HasOpened ? VaultStatus.Collected
        : club.Challenge!.StatusAt(_host.Now) == ChallengeStatus.Running ? VaultStatus.Locked
        : seat.Joined > club.Challenge.Over || club.Challenge.Done == 0 ? VaultStatus.Blocked
        : seat.HasBoughtKeys || PriceOfKeys(club, seat) == 0 ? VaultStatus.Unlocked : VaultStatus.Locked;

    // ---- what clients read

    private static int Percent(ClubTask task) => (int)Math.Min(100, 100 * task.Part);

    private static List<string> Best(Club club) => [.. club.Members.Where(seat => seat.Work > 0).OrderByDescending(seat => seat.Work).Take(3).Select(seat => seat.Id)];

    private static object? Conditions(ClubTask task) => (task.MinBet, task.WinStreak, task.WinType) == default ? null : new { task.MinBet, task.WinStreak, task.WinType };

    private object Describe(Club club, Seat seat)
    {
        var challenge = club.Challenge!;
        return new
        {
            status = challenge.StatusAt(_host.Now),
            startAt = challenge.Start.ToUnixTimeSeconds(),
            expireAt = challenge.Over.ToUnixTimeSeconds(),
            closeAt = challenge.Close.ToUnixTimeSeconds(),
            taskTotal = challenge.Tasks.Count,
            taskFinished = challenge.Done,
            activeBonus = challenge.Bonus,
            tasks = challenge.Tasks.ConvertAll(task => Describe(club, seat, task)),
            vault = DescribeVault(club, seat),
            bestContributors = Best(club),
        };
    }

    private object Describe(Club club, Seat seat, ClubTask task) => new
    {
        taskId = task.Id,
        position = task.Id,
        status = StatusOf(club, seat, task),
        task.Type,
        progress = Percent(task),
        isGoldenSlotUsable = true,
        task.Game,
        conditions = Conditions(task),
        task.Goal,
        rewards = RewardsOf(seat, task),
    };

    private object DescribeVault(Club club, Seat seat) => new
    {
        status = StatusOfVault(club, seat),
        symbolTotal = AllKeys(club),
        unlockJokerPrice = PriceOfKeys(club, seat),
        symbolCollected = KeysOf(club, seat).ConvertAll(task => new { position = task.Id, symbol = "key" }),
        rewards = new[] { Reward.Chips(ChipsInVault(club, seat)) },
    };
}

using System.Globalization;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// A journey over a map with nine stops: seven games with three tasks each, a present on the way, and at the end a treasure for
/// who has all stars. It has to be made in time. A task brings a star and no chips: in so many pieces nobody would feel them.
/// </summary>
public sealed class JackpotJourney : IFeature
{
    private const string Name = "journey3", MapItem = "journey-map";
    private const int Stops = 9, Present = 5, Treasure = 8;
    private const int TasksAtStop = 3, Stars = (Stops - 2) * TasksAtStop;

    /// <summary>With so many of a stop's stars the way to the next one is free: one unlucky task holds up nobody.</summary>
    private const int StarsToSailOn = 2;

    /// <summary>Jokers that finish a task at once.</summary>
    private const int SkipCosts = 2;

    private static readonly Map[] Maps =
    [
        new("pearls", "Pearl Archipelago", "Perlen-Archipel", Minutes: 60, Difficulty: 2, Chips: 12_000, Jokers: 1),
        new("dunes", "Golden Dunes", "Goldene Dünen", Minutes: 45, Difficulty: 3, Chips: 21_000, Jokers: 3) { JokerPrice = 5 },
        new("frost", "Frozen Pass", "Frostpass", Minutes: 30, Difficulty: 5, Chips: 27_000, Jokers: 6) { JokerPrice = 10 },
        new("embers", "Ember Coast", "Glutküste", Minutes: 120, Difficulty: 1, Chips: 1_200_000, Jokers: 15) { Cents = 499 },
    ];

    /// <summary>How clients know the tasks, and what they say to the player.</summary>
    private static readonly Dictionary<RoundGoal, (string Type, string Text, string German)> Texts = new()
    {
        [RoundGoal.Spins] = ("spin-count", "Spin {0} times", "Dreh {0}-mal"),
        [RoundGoal.SpinsAtBet] = ("spin-count-min-bet", "Spin {0} times with at least {1} chips", "Dreh {0}-mal mit mindestens {1} Chips"),
        [RoundGoal.Staked] = ("bet-amount-sum", "Bet {0} chips in all", "Setze insgesamt {0} Chips"),
        [RoundGoal.Won] = ("win-amount-sum", "Win {0} chips in all", "Gewinne insgesamt {0} Chips"),
        [RoundGoal.WonAtOnce] = ("win-amount-single", "Win {0} chips in one spin", "Gewinne {0} Chips mit einem Dreh"),
        [RoundGoal.Triple] = ("win-special", "Win three times your bet in one spin", "Gewinne das Dreifache deines Einsatzes"),
        [RoundGoal.WinsInARow] = ("win-streak", "Win {0} spins in a row", "Gewinne {0} Drehs in Folge"),
    };

    private FeatureHost _host = null!;
    private RoundTasks _tasks = null!;

    // In the order of their numbers, which is how clients read them.
    private enum TripStatus { Failed, Locked, Running, Collectable, Finished }

    private enum StopStatus { Locked, Restricted, Running, Finished }

    private enum TaskStatus { Running, Achieved, Collected }

    /// <summary>A player has earned so many stars.</summary>
    public event Action<Player, int>? StarsEarned;

    public void Register(FeatureHost host)
    {
        (_host, _tasks) = (host, new RoundTasks(host));
        host.RoundPlayed += Count;
        host.Goods.Own(MapItem, (player, reward) => Begin(player, FindMap(reward.Slug)));
        host.Sales.Sell(MapItem, sale =>
        {
            var map = FindMap(sale.Note<Cart>()!.Map);
            // Who paid twice for one journey would only lose the first.
            return [IsUnderWay(sale.Player, map) ? Reward.Chips(host.Goods.Fit(sale.Player, sale.Cents * 1000L)) : new Reward(MapItem) { Slug = map.Slug }];
        });

        host.Answer(Name + "/journey/get-v2", call => Describe(call.Player));
        host.Answer(Name + "/map-selector/get", call => new { data = new { maps = Maps.Select(map => Describe(call.Player, map)) } });
        host.Answer(Name + "/map-selector/select", Select);
        host.Answer(Name + "/map-selector/buy", call =>
        {
            var map = FindMap(call.Text("map"));
            if (map.Cents == 0 || IsUnderWay(call.Player, map)) throw new Refusal(Refusal.NotAllowed, "This map is not for sale now.");
            return new { data = new { shoppingCartId = host.Sales.FillCart(call.Player, MapItem, map.Cents, new Cart(map.Slug)) } };
        });
        host.Answer(Name + "/node/tasks/get", call => DescribeTasks(call.Player, CatchUp(call.Player), StopIn(call)));
        host.Answer(Name + "/node/task/finish", FinishTask);
        host.Answer(Name + "/node/task/collect", CollectTask);
        host.Answer(Name + "/node/reward/collect", CollectStop);
    }

    // ---- the way

    private static Map FindMap(string? slug) =>
        Array.Find(Maps, map => map.Slug == slug) ?? throw new Refusal(Refusal.BadRequest, "There is no such map.");

    private static bool IsGame(int stop) => stop is not (Present or Treasure);

    /// <summary>Stars that must have been collected before a stop opens.</summary>
    private static int StarsFor(int stop) => stop switch { Present + 1 => 12, Treasure => Stars, _ => 0 };

    private static int Earned(Trip trip) => trip.Stops.Sum(stop => stop.Tasks.Count(task => task.Round.IsDone));

    private static int Collected(Trip trip) => trip.Stops.Sum(stop => stop.Tasks.Count(task => task.IsTaken));

    private static StopStatus StatusOf(Trip trip, int index)
    {
        if (Collected(trip) < StarsFor(index)) return StopStatus.Restricted;
        for (int before = 0; before < index; before++)
            if (IsGame(before) && trip.Stops[before].Tasks.Count(task => task.Round.IsDone) < StarsToSailOn) return StopStatus.Locked;
        var stop = trip.Stops[index];
        return stop.IsTaken || stop.Tasks.Length > 0 && stop.Tasks.All(task => task.IsTaken) ? StopStatus.Finished : StopStatus.Running;
    }

    /// <summary>The player's journey as it is now: its time may have run out since he was here.</summary>
    private Trip CatchUp(Player player)
    {
        var (trip, now) = (_host.Players.Recall<Trip>(player, Name) ?? new Trip(), _host.Now);
        // Who has paid for his map gets his time for it, even if the clock was wrong when it began, or when it seemed to be over.
        if (trip.Start > now) trip = Keep(player, trip with { Start = now, End = now + (trip.End - trip.Start) });
        if (trip.Status == TripStatus.Failed && trip.End > now) trip = Keep(player, Collect(trip) with { Status = TripStatus.Running });
        // Who has all stars may open his treasure in peace.
        if (trip.Status != TripStatus.Running || trip.End > now || Earned(trip) == Stars) return trip;
        Pay(player, trip);
        return Keep(player, trip with { Status = TripStatus.Failed });
    }

    private Trip Keep(Player player, Trip trip)
    {
        if (trip.Status == TripStatus.Running)
        {
            // Tasks are made for the purse with which the player arrives.
            trip = trip with
            {
                Stops = [.. trip.Stops.Select((stop, index) =>
                    stop.Game != null && stop.Tasks.Length == 0 && StatusOf(trip, index) == StopStatus.Running ? stop with { Tasks = MakeTasks(player, trip, index) } : stop)],
            };
            if (StatusOf(trip, Treasure) == StopStatus.Running) trip = trip with { Status = TripStatus.Collectable };
        }
        _host.Players.Remember(player, Name, trip);
        return trip;
    }

    /// <summary>Something that a purse always can do, something that takes a little luck, and something that takes more.</summary>
    private StopTask[] MakeTasks(Player player, Trip trip, int stop)
    {
        RoundGoal[] goals =
        [
            .. _tasks.PickGoals(1, RoundGoal.Spins, RoundGoal.SpinsAtBet),
            .. _tasks.PickGoals(1, RoundGoal.Staked, RoundGoal.Won),
            .. _tasks.PickGoals(1, RoundGoal.WonAtOnce, RoundGoal.Triple, RoundGoal.WinsInARow),
        ];
        var game = _host.Feature<Games>().Find(trip.Stops[stop].Game);
        // No number comes back in a later journey: late news must not belong to another task.
        return [.. goals.Select((goal, place) => new StopTask(trip.Number * 100 + stop * 10 + place, _tasks.Make(player, game, goal)))];
    }

    private bool IsUnderWay(Player player, Map map) =>
        CatchUp(player) is { Status: TripStatus.Running or TripStatus.Collectable } trip && trip.Map == map.Slug;

    private void Begin(Player player, Map map)
    {
        var before = CatchUp(player);
        if (before.Status is TripStatus.Running or TripStatus.Collectable) Pay(player, before);
        var games = _tasks.PickGames(player, Stops - 2);
        int next = 0;
        Keep(player, new Trip
        {
            Number = before.Number + 1,
            Map = map.Slug,
            Size = _host.Goods.Fit(player, 1),
            Status = TripStatus.Running,
            Start = _host.Now,
            End = _host.Now + TimeSpan.FromMinutes(map.Minutes),
            Stops = [.. Enumerable.Range(0, Stops).Select(stop => new Stop(IsGame(stop) ? games[next++ % games.Length].Slug : null))],
        });
    }

    private object Select(Call call)
    {
        var (player, map) = (call.Player, FindMap(call.Text("map")));
        if (map.Cents > 0 || IsUnderWay(player, map)) throw new Refusal(Refusal.NotAllowed, "This journey can't begin like that.");
        if (call.Number("price") != map.JokerPrice) throw new Refusal(Refusal.BadRequest, "This map has another price.");
        _host.Goods.Pay(player, Goods.Jokers, map.JokerPrice);
        Begin(player, map);
        return new { };
    }

    // ---- tasks and rewards

    private void Count(SlotRound round)
    {
        var player = round.Player;
        var trip = CatchUp(player);
        if (trip.Status != TripStatus.Running) return;
        var news = new List<(int Stop, StopTask Task)>();
        trip = trip with
        {
            Stops = [.. trip.Stops.Select((stop, index) => stop with
            {
                Tasks = Array.ConvertAll(stop.Tasks, task =>
                {
                    var now = task with { Round = _tasks.Count(task.Round, round) };
                    if (now.Round != task.Round) news.Add((index, now));
                    return now;
                }),
            })],
        };
        if (news.Count == 0) return;
        Keep(player, trip);
        if (news.Count(item => item.Task.Round.IsDone) is > 0 and var stars) StarsEarned?.Invoke(player, stars);
        _host.After(FeatureHost.TimeForReels, () =>
        {
            Tell(player, "task-progress", news);
            Tell(player, "task-achieved", news.Where(item => item.Task.Round.IsDone));
        });
    }

    private void Tell(Player player, string what, IEnumerable<(int Stop, StopTask Task)> tasks)
    {
        var nodes = tasks.GroupBy(item => item.Stop, item => new { item.Task.Id, progress = item.Task.Round.Percent }).ToList();
        if (nodes.Count > 0) _host.Push.Send(player.Id, null, Name, new { @event = what, nodes = nodes.Select(node => new { slug = node.Key, tasks = node }) });
    }

    private static int StopIn(Call call) => call.Number("slug") is >= 0 and < Stops and var stop ? (int)stop : throw new Refusal(Refusal.BadRequest, "There is no such stop.");

    /// <summary>Changes one task of the running journey.</summary>
    private Trip Change(Call call, Func<StopTask, StopTask> change)
    {
        var (trip, index) = (CatchUp(call.Player), StopIn(call));
        int place = Array.FindIndex(trip.Stops.ElementAtOrDefault(index)?.Tasks ?? [], task => task.Id == call.Number("taskId"));
        if (place < 0 || trip.Status == TripStatus.Failed) throw new Refusal(Refusal.NotAllowed, "There is no such task now.");
        var stop = trip.Stops[index];
        StopTask[] tasks = [.. stop.Tasks];
        tasks[place] = change(tasks[place]);
        return Keep(call.Player, With(trip, index, stop with { Tasks = tasks }));
    }

    private static Trip With(Trip trip, int index, Stop stop) => trip with { Stops = [.. trip.Stops.Select((other, i) => i == index ? stop : other)] };

    private object FinishTask(Call call)
    {
        var trip = Change(call, task =>
        {
            if (task.Round.IsDone) return task;
            _host.Goods.Pay(call.Player, Goods.Jokers, SkipCosts);
            task = task with { Round = task.Round with { Done = task.Round.Amount } };
            Tell(call.Player, "task-achieved", [(StopIn(call), task)]);
            StarsEarned?.Invoke(call.Player, 1);
            return task;
        });
        return DescribeTasks(call.Player, trip, StopIn(call));
    }

    /// <summary>Who asks again only hears how things stand.</summary>
    private object CollectTask(Call call)
    {
        Change(call, task =>
        {
            if (!task.Round.IsDone) throw new Refusal(Refusal.NotAllowed, "This task is not done yet.");
            return task with { IsTaken = true };
        });
        return Describe(call.Player);
    }

    private object CollectStop(Call call)
    {
        var (player, trip, index) = (call.Player, CatchUp(call.Player), StopIn(call));
        if (IsGame(index) || trip.Stops.Length == 0 || StatusOf(trip, index) is var status && status < StopStatus.Running)
            throw new Refusal(Refusal.NotAllowed, "There is nothing to collect here.");
        if (status == StopStatus.Finished) return new { };
        if (trip.Status == TripStatus.Failed) throw new Refusal(Refusal.NotAllowed, "This journey is over.");
        var map = FindMap(trip.Map);
        _host.Goods.Book(player, Contents(trip, index));
        trip = With(trip, index, trip.Stops[index] with { IsTaken = true });
        Keep(player, index == Treasure ? trip with { Status = TripStatus.Finished } : trip);
        if (index == Treasure) _host.Feature<Clubs>().Report(player, "journey-finish", new { map = player.IsGerman ? map.German : map.Title });
        return new { };
    }

    /// <summary>Gives what the player had reached and not collected when his journey ends without him.</summary>
    private void Pay(Player player, Trip trip)
    {
        var left = new List<Reward>();
        if (StatusOf(trip, Present) == StopStatus.Running) left.AddRange(RewardsAt(trip, Present));
        if (Earned(trip) == Stars) left.AddRange(RewardsAt(trip, Treasure));
        _host.Presents.Gather(() => _host.Goods.Book(player, left));
    }

    /// <summary>What a journey that ended has paid is not paid again when it goes on.</summary>
    private static Trip Collect(Trip trip) => trip with
    {
        Stops = [.. trip.Stops.Select((stop, index) => stop with
        {
            Tasks = Array.ConvertAll(stop.Tasks, task => task with { IsTaken = task.Round.IsDone }),
            IsTaken = stop.IsTaken || index == Present && StatusOf(trip, Present) == StopStatus.Running,
        })],
    };

    /// <summary>In the treasure.</summary>
    private static long ChipsOf(Trip trip) => trip.Size * FindMap(trip.Map).Chips;

    private Reward[] RewardsAt(Trip trip, int stop) => stop switch
    {
        Present => [Reward.Chips(ChipsOf(trip) / 3)],
        Treasure => [Reward.Chips(ChipsOf(trip)), Reward.Jokers(FindMap(trip.Map).Jokers), _host.Goods.Offer(new Reward("xp-booster", 20) { Multiplier = "2" }, Reward.Jokers(1))],
        _ => [],
    };

    /// <summary>
    /// What is collected at a stop. The journey ends with the treasure, and with it the way back to the present: one that was
    /// left there lies in the treasure, and is seen in its sum.
    /// </summary>
    private Reward[] Contents(Trip trip, int stop)
    {
        var rewards = RewardsAt(trip, stop);
        if (stop != Treasure || StatusOf(trip, stop) != StopStatus.Running || trip.Stops[Present].IsTaken) return rewards;
        return [rewards[0] with { Amount = rewards[0].Amount + RewardsAt(trip, Present)[0].Amount }, .. rewards[1..]];
    }

    // ---- what clients see

    private object Describe(Player player)
    {
        var trip = CatchUp(player);
        return new
        {
            data = new
            {
                trip.Status,
                map = trip.Map == "" ? null : trip.Map,
                duration = (int)(trip.End - trip.Start).TotalSeconds,
                starsTotal = trip.Map == "" ? 0 : Stars,
                starsAchieved = Earned(trip) - Collected(trip),
                starsCollected = Collected(trip),
                started = trip.Start.ToUnixTimeSeconds(),
                expired = trip.End.ToUnixTimeSeconds(),
                nodes = trip.Stops.Select((stop, index) => new
                {
                    slug = index,
                    status = StatusOf(trip, index),
                    type = index switch { Present => "reward-milestone", Treasure => "reward-final", _ => "task-game" },
                    starsTotal = IsGame(index) ? TasksAtStop : 0,
                    starsAchieved = stop.Tasks.Count(task => task is { IsTaken: false, Round.IsDone: true }),
                    starsCollected = stop.Tasks.Count(task => task.IsTaken),
                    stop.Game,
                    rewards = Contents(trip, index),
                    requirements = new { starsMin = StarsFor(index) },
                }),
                jokerPrices = new { taskFinish = SkipCosts },
            },
        };
    }

    private object Describe(Player player, Map map) => new
    {
        status = IsUnderWay(player, map) ? 2 : map.JokerPrice + map.Cents > 0 ? 1 : 0,
        map.Slug,
        name = player.IsGerman ? map.German : map.Title,
        duration = map.Minutes * 60,
        map.JokerPrice,
        difficultyLevel = map.Difficulty,
        rewardLevel = Array.IndexOf(Maps, map) + 2,
        shopItem = map.Cents == 0 ? null : new { slug = MapItem, mobileUsdPrice = map.Cents },
    };

    private static object DescribeTasks(Player player, Trip trip, int stop) => new
    {
        data = (trip.Stops.ElementAtOrDefault(stop)?.Tasks ?? []).Select(task =>
        {
            var (type, english, german) = Texts[task.Round.Goal];
            return new
            {
                task.Id,
                status = task.IsTaken ? TaskStatus.Collected : task.Round.IsDone ? TaskStatus.Achieved : TaskStatus.Running,
                type,
                goal = task.Round.Amount,
                progress = task.Round.Percent,
                conditions = new { minBet = task.Round.MinBet },
                isGoldenSlotUsable = true,
                i18nTitle = string.Format(CultureInfo.InvariantCulture, player.IsGerman ? german : english, task.Round.Amount.ToText(), task.Round.MinBet.ToText()),
            };
        }),
    };

    /// <param name="Chips">In the treasure; the present is a part of it.</param>
    /// <param name="Jokers">In the treasure.</param>
    private sealed record Map(string Slug, string Title, string German, int Minutes, int Difficulty, long Chips, int Jokers)
    {
        public int JokerPrice { get; init; }
        public int Cents { get; init; }
    }

    private sealed record Cart(string Map);

    /// <summary>One player's journey, or his last one.</summary>
    private sealed record Trip
    {
        public int Number { get; init; }
        public string Map { get; init; } = "";

        /// <summary>By how much its sums are larger than a newcomer's.</summary>
        public long Size { get; init; } = 1;
        public TripStatus Status { get; init; } = TripStatus.Locked;
        public DateTimeOffset Start { get; init; } = DateTimeOffset.UnixEpoch;
        public DateTimeOffset End { get; init; } = DateTimeOffset.UnixEpoch;
        public Stop[] Stops { get; init; } = [];
    }

    /// <param name="Game">None where a reward waits.</param>
    private sealed record Stop(string? Game)
    {
        /// <summary>None until the player comes there.</summary>
        public StopTask[] Tasks { get; init; } = [];

        /// <summary>Its reward was collected.</summary>
        public bool IsTaken { get; init; }
    }

    private sealed record StopTask(int Id, RoundTask Round, bool IsTaken = false);
}

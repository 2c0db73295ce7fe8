using Backend.Core;

namespace Backend.Features;

/// <summary>Goals for all that players do at the reels: some in all games together, some in each one. Every stage pays trophies once, when the player collects it.</summary>
public sealed class Achievements : IFeature
{
    private const string General = "general", Master = "games-general", GamesTogether = "games", OfGame = "game-";

    /// <summary>A win counts as big from this many bets on.</summary>
    private const int BigWin = 10;

    /// <summary>Two rails with five medals each.</summary>
    private const int MostHotTopics = 10;

    /// <summary>A game is a regular one after this many rounds.</summary>
    private const int Regular = 100;

    private const string Counters = "rounds, wins, big, won, best, streak, staked";

    /// <summary>Points from which on the player has the rank above the first one.</summary>
    private static readonly int[] Ranks = [50, 150, 300, 600, 1_000, 1_600, 2_500, 4_000, 6_500];

    private static readonly int[] Points = [10, 20, 40, 80], Trophies = [5, 15, 40, 100], TrophiesInGame = [3, 8, 20, 50];

    private static readonly Goal[] Goals =
    [
        new("rounds", General, mark => mark.Rounds, 50, 500, 5_000, 50_000),
        new("wins", General, mark => mark.Wins, 20, 200, 2_000, 20_000),
        new("level", General, mark => mark.Level, 5, 15, 40, 100),
        new("big-wins", General, mark => mark.Big, 3, 30, 300, 3_000),
        new("won", General, mark => mark.Won, 50_000, 1_000_000, 20_000_000, 500_000_000),
        new("best-win", General, mark => mark.Best, 10_000, 100_000, 1_000_000, 10_000_000),
        new("streak", General, mark => mark.Streak, 3, 5, 7, 9),
        new("staked", General, mark => mark.Staked, 50_000, 1_000_000, 20_000_000, 500_000_000),

        new("games-played", Master, mark => mark.Games, 3, 10, 25, 50),
        new("games-won", Master, mark => mark.GamesWon, 3, 10, 25, 50),
        new("games-big", Master, mark => mark.GamesBig, 2, 8, 20, 40),
        new("games-regular", Master, mark => mark.GamesRegular, 1, 5, 15, 40),
        new("games-favourite", Master, mark => mark.MostRounds, 100, 500, 2_500, 10_000),

        new("game-rounds", GamesTogether, mark => mark.Rounds, 20, 200, 1_000, 5_000),
        new("game-wins", GamesTogether, mark => mark.Wins, 10, 100, 500, 2_500),
        new("game-big-wins", GamesTogether, mark => mark.Big, 1, 10, 50, 250),
        new("game-won", GamesTogether, mark => mark.Won, 20_000, 400_000, 5_000_000, 50_000_000),
        new("game-best-win", GamesTogether, mark => mark.Best, 5_000, 50_000, 500_000, 5_000_000),
        new("game-streak", GamesTogether, mark => mark.Streak, 2, 4, 6, 8),
        new("game-staked", GamesTogether, mark => mark.Staked, 20_000, 400_000, 5_000_000, 50_000_000),
    ];

    private static readonly Goal[] InEachGame = [.. Goals.Where(goal => goal.Category == GamesTogether)];
    private static readonly Goal[] InAllGames = [.. Goals.Except(InEachGame)];

    private FeatureHost _host = null!;

    /// <param name="Of">Where the player stands.</param>
    private sealed record Goal(string Slug, string Category, Func<Mark, long> Of, params long[] Stages);

    /// <summary>What a player has done, in one game or in all of them.</summary>
    private sealed record Mark(
        long Rounds, long Wins, long Big, long Won, long Best, long Streak, long Staked,
        long Level = 0, long Games = 0, long GamesWon = 0, long GamesBig = 0, long GamesRegular = 0, long MostRounds = 0);

    /// <summary>A stage that was reached. The game is empty for goals in all games.</summary>
    private sealed record Medal(string Goal, string Game, int Stage, long Finished, long? Collected);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists achievement_marks (
                player text not null references players (id), game text not null,
                rounds integer not null, wins integer not null, big integer not null, won integer not null, best integer not null,
                streak integer not null, staked integer not null, running integer not null,
                primary key (player, game)
            ) without rowid
            """);
        host.Database.Run("""
            create table if not exists achievement_medals (
                player text not null references players (id), game text not null, goal text not null, stage integer not null,
                finished integer not null, collected integer,
                primary key (player, game, goal, stage)
            ) without rowid
            """);
        host.Players.Deleting += player =>
        {
            host.Database.Run("delete from achievement_marks where player = $1", player.Id);
            host.Database.Run("delete from achievement_medals where player = $1", player.Id);
        };
        host.RoundPlayed += Count;
        host.Answer("achievements/user/summary", call => new { data = new { user = Describe(call.Player, FindMedals(call.Player)) } });
        host.Answer("achievements/user/overview", Overview);
        host.Answer("achievements/user/category", Category);
        host.Answer("achievements/user/rewards/collect", Collect);
    }

    // ---- counting

    private void Count(SlotRound round)
    {
        var (player, win) = (round.Player, round.Win > 0 ? 1 : 0);
        _host.Database.Run("""
            insert into achievement_marks (player, game, rounds, wins, big, won, best, streak, staked, running) values ($1, $2, 1, $3, $4, $5, $5, $3, $6, $3)
            on conflict do update set rounds = rounds + 1, wins = wins + $3, big = big + $4, won = won + $5, best = max(best, $5),
                running = (running + 1) * $3, streak = max(streak, (running + 1) * $3), staked = staked + $6
            """, player.Id, round.Game.Slug, win, round.Bet > 0 && round.Win >= round.Bet * BigWin ? 1 : 0, round.Win, round.IsFree ? 0 : round.Bet);
        bool isNew = Award(player, InAllGames, "", TotalOf(player));
        isNew |= Award(player, InEachGame, round.Game.Slug, FindMarks(player, round.Game.Slug)[round.Game.Slug]);
        if (isNew) _host.After(FeatureHost.TimeForReels, () => _host.Push.Send(player.Id, "achievements", "reached", new { }));
    }

    /// <summary>Notes the stages that were reached since the last time, and says whether there are any.</summary>
    private bool Award(Player player, Goal[] goals, string game, Mark mark)
    {
        bool isNew = false;
        var known = _host.Database.All("select goal, count(*) from achievement_medals where player = $1 and game = $2 group by goal",
            row => (Goal: row.GetString(0), Stages: row.GetInt32(1)), player.Id, game).ToDictionary(row => row.Goal, row => row.Stages);
        foreach (var goal in goals)
            for (int stage = known.GetValueOrDefault(goal.Slug); stage < goal.Stages.Length && goal.Of(mark) >= goal.Stages[stage]; stage++)
            {
                _host.Database.Run("insert into achievement_medals (player, game, goal, stage, finished) values ($1, $2, $3, $4, $5)",
                    player.Id, game, goal.Slug, stage + 1, _host.Now.ToUnixTimeSeconds());
                isNew = true;
            }
        return isNew;
    }

    /// <param name="game">All games when it is none.</param>
    private Dictionary<string, Mark> FindMarks(Player player, string? game = null) => _host.Database.All(
        $"select game, {Counters} from achievement_marks where player = $1 and ($2 is null or game = $2)",
        row => (Game: row.GetString(0), Mark: new Mark(row.GetInt64(1), row.GetInt64(2), row.GetInt64(3), row.GetInt64(4), row.GetInt64(5), row.GetInt64(6), row.GetInt64(7))),
        player.Id, game).ToDictionary(row => row.Game, row => row.Mark);

    private Mark TotalOf(Player player)
    {
        var marks = FindMarks(player).Values;
        return new Mark(
            marks.Sum(mark => mark.Rounds), marks.Sum(mark => mark.Wins), marks.Sum(mark => mark.Big), marks.Sum(mark => mark.Won),
            marks.Select(mark => mark.Best).DefaultIfEmpty().Max(), marks.Select(mark => mark.Streak).DefaultIfEmpty().Max(), marks.Sum(mark => mark.Staked),
            player.Level, marks.Count, marks.Count(mark => mark.Wins > 0), marks.Count(mark => mark.Big > 0),
            marks.Count(mark => mark.Rounds >= Regular), marks.Select(mark => mark.Rounds).DefaultIfEmpty().Max());
    }

    /// <summary>Levels also rise between two rounds, so goals in all games are looked at once more.</summary>
    private ILookup<string, Medal> FindMedals(Player player)
    {
        Award(player, InAllGames, "", TotalOf(player));
        return _host.Database.All("select goal, game, stage, finished, collected from achievement_medals where player = $1 order by stage",
            row => new Medal(row.GetString(0), row.GetString(1), row.GetInt32(2), row.GetInt64(3), row.IsDBNull(4) ? null : row.GetInt64(4)), player.Id)
            .ToLookup(medal => medal.Game);
    }

    // ---- answers

    private object Overview(Call call)
    {
        var player = call.Player;
        var medals = FindMedals(player);
        var total = TotalOf(player);
        // What waits to be collected comes first, then what is nearly there.
        var hot = InAllGames.Select(goal => (Goal: goal, Game: "", Mark: total))
            .Concat(FindMarks(player).SelectMany(game => InEachGame.Select(goal => (Goal: goal, Game: game.Key, Mark: game.Value))))
            .Select(topic => (Topic: topic, Medals: medals[topic.Game].Where(medal => medal.Goal == topic.Goal.Slug).ToList()))
            .Where(found => found.Medals.Count < found.Topic.Goal.Stages.Length || found.Medals.Exists(medal => medal.Collected == null))
            .OrderByDescending(found => found.Medals.Exists(medal => medal.Collected == null))
            .ThenByDescending(found => PartOf(found.Topic.Goal, found.Topic.Mark, found.Medals.Count))
            .Take(MostHotTopics)
            .Select((found, place) => Describe(found.Topic.Goal, found.Topic.Game, found.Topic.Mark, medals, place));
        return new
        {
            data = new
            {
                user = Describe(player, medals),
                categories = new[] { Describe(General, medals, 0), Describe(Master, medals, 1), Describe(GamesTogether, medals, 2) },
                hotTopics = hot,
            },
        };
    }

    private object Category(Call call)
    {
        var player = call.Player;
        string slug = call.Text("slug") ?? "";
        var medals = FindMedals(player);
        bool isGame = slug.StartsWith(OfGame, StringComparison.Ordinal);
        string game = isGame ? _host.Feature<Games>().Find(slug[OfGame.Length..]).Slug : "";
        if (!isGame && slug is not (General or Master or GamesTogether)) throw new Refusal(Refusal.BadRequest, "There is no such category.");
        var mark = isGame ? FindMarks(player, game).GetValueOrDefault(game) ?? new Mark(0, 0, 0, 0, 0, 0, 0) : TotalOf(player);
        var goals = isGame ? InEachGame : InAllGames.Where(goal => goal.Category == slug);
        return new
        {
            data = new
            {
                user = Describe(player, medals),
                category = isGame ? Describe(_host.Feature<Games>().Find(game), medals, 0) : Describe(slug, medals, 0),
                achievements = goals.Select((goal, place) => Describe(goal, game, mark, medals, place)),
                categories = slug == GamesTogether ? Games(player).Select((game, place) => Describe(game, medals, place)) : [],
            },
        };
    }

    /// <summary>Those that the player plays most come first.</summary>
    private IEnumerable<Game> Games(Player player)
    {
        var marks = FindMarks(player);
        return _host.Feature<Games>().All.OrderByDescending(game => marks.GetValueOrDefault(game.Slug)?.Rounds ?? 0);
    }

    /// <summary>Pays all stages of a goal that wait; who asks again only hears that he has them.</summary>
    private object Collect(Call call)
    {
        var player = call.Player;
        string game = call.Text("gameSlug") ?? "";
        var goal = Array.Find(game == "" ? InAllGames : InEachGame, goal => goal.Slug == call.Text("achievementSlug"))
            ?? throw new Refusal(Refusal.BadRequest, "There is no such goal.");
        if (game != "") game = _host.Feature<Games>().Find(game).Slug;
        foreach (var medal in FindMedals(player)[game].Where(medal => medal.Goal == goal.Slug && medal.Collected == null))
        {
            _host.Database.Run("update achievement_medals set collected = $5 where player = $1 and game = $2 and goal = $3 and stage = $4",
                player.Id, game, goal.Slug, medal.Stage, _host.Now.ToUnixTimeSeconds());
            _host.Goods.Book(player, RewardOf(goal, medal.Stage));
        }
        var mark = game == "" ? TotalOf(player) : FindMarks(player, game).GetValueOrDefault(game) ?? new Mark(0, 0, 0, 0, 0, 0, 0);
        return new { data = Describe(goal, game, mark, FindMedals(player), 0) };
    }

    private Reward RewardOf(Goal goal, int stage)
    {
        int trophies = (goal.Category == GamesTogether ? TrophiesInGame : Trophies)[stage - 1];
        return _host.Goods.Offer(Reward.Trophies(trophies), Reward.Chips(trophies * 2_000L));
    }

    private static double PartOf(Goal goal, Mark mark, int reached) => reached >= goal.Stages.Length ? 1 : (double)goal.Of(mark) / goal.Stages[reached];

    private object Describe(Goal goal, string game, Mark mark, ILookup<string, Medal> medals, int place)
    {
        var reached = medals[game].Where(medal => medal.Goal == goal.Slug).ToDictionary(medal => medal.Stage);
        var open = reached.Values.Where(medal => medal.Collected == null).ToList();
        long aim = goal.Stages[Math.Min(reached.Count, goal.Stages.Length - 1)];
        return new
        {
            achievementSlug = goal.Slug,
            status = reached.Count == goal.Stages.Length ? "finished" : "active",
            gameSlug = game == "" ? null : game,
            stages = goal.Stages.Select((amount, i) => new
            {
                stage = i + 1,
                goal = amount,
                points = Points[i],
                rewards = new[] { RewardOf(goal, i + 1) },
                finished = reached.GetValueOrDefault(i + 1)?.Finished,
                collected = reached.GetValueOrDefault(i + 1)?.Collected,
            }),
            stage = reached.Count,
            goal = aim,
            progress = Math.Min(goal.Of(mark), aim),
            sortDefault = place,
            openRewards = open.Count == 0 ? null : open.Select(medal => RewardOf(goal, medal.Stage)),
            openStages = open.Select(medal => medal.Stage),
            finished = reached.Count == 0 ? (long?)null : reached.Values.Max(medal => medal.Finished),
            collected = reached.Values.Max(medal => medal.Collected),
        };
    }

    private object Describe(string category, ILookup<string, Medal> medals, int place)
    {
        var own = category == GamesTogether
            ? medals.Where(game => game.Key != "").SelectMany(game => game)
            : medals[""].Where(medal => Array.Exists(InAllGames, goal => goal.Slug == medal.Goal && goal.Category == category));
        return Describe(category, [.. own], Goals.Where(goal => goal.Category == category), place, null, category == GamesTogether ? _host.Feature<Games>().All.Count : 1);
    }

    private static object Describe(Game game, ILookup<string, Medal> medals, int place) => Describe(OfGame + game.Slug, [.. medals[game.Slug]], InEachGame, place, game);

    private static object Describe(string slug, List<Medal> medals, IEnumerable<Goal> goals, int place, Game? game, int times = 1)
    {
        return new
        {
            categorySlug = slug,
            totalAchievementAmount = times * goals.Sum(goal => goal.Stages.Length),
            totalAchievementPoints = times * goals.Sum(goal => Points.Take(goal.Stages.Length).Sum()),
            userAchievementAmount = medals.Count,
            userAchievementPoints = medals.Sum(medal => Points[medal.Stage - 1]),
            hasUpdates = medals.Exists(medal => medal.Collected == null),
            sortDefault = place,
            gameSlug = game?.Slug,
            gameName = game?.Title,
        };
    }

    private static object Describe(Player player, ILookup<string, Medal> medals)
    {
        var all = medals.SelectMany(game => game).ToList();
        int points = all.Sum(medal => Points[medal.Stage - 1]);
        return new
        {
            userId = player.Id,
            achievementAmount = all.Count,
            achievementPoints = points,
            hasUpdates = all.Exists(medal => medal.Collected == null),
            rank = 1 + Ranks.Count(needed => needed <= points),
        };
    }
}

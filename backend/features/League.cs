using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Eleven divisions, from brass (11) up to legend (1). Bets earn points; when a season is over the best of each division
/// rise, the last ones fall, and chips wait for whoever did not fall. Companions fill every division up.
/// </summary>
public sealed class League : IFeature
{
    public const int Divisions = 11, Members = 30;

    private const string Name = "league2", Points = "leaguepoints";
    private const int ChipsForAPoint = 10, Rising = 10, RisingFromBrass = 18, Falling = 5;

    private static readonly TimeSpan Length = TimeSpan.FromMinutes(20);

    private FeatureHost _host = null!;

    /// <param name="Season">When the season began in which the score was made.</param>
    private sealed record Standing(string Player, int Division, long Season, long Score);

    private sealed record Result(int Division, int Rank, long Score, string Status, long Reward, bool Collected);

    /// <param name="Day">When the club last heard that this player came first.</param>
    private sealed record Praise(DateTimeOffset Day);

    private sealed record Row(string Id, long Score, Companion? Companion);

    /// <summary>By which clubs tell of them, from the highest down.</summary>
    private static readonly string[] Names = ["Legend", "Titan", "Champion", "Master", "Star", "Crystal", "Platinum", "Gold", "Silver", "Bronze", "Brass"];

    /// <summary>A player has collected what a season brought him.</summary>
    public event Action<Player>? Paid;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists league (
                player text primary key, division integer not null, season integer not null, score integer not null, result text
            ) without rowid
            """);
        host.Database.Run("create index if not exists league_board on league (season, division)");
        host.Database.Run("create index if not exists league_played on league (season, division) where score > 0");
        host.Players.Deleting += player => host.Database.Run("delete from league where player = $1", player.Id);
        host.Feature<Account>().Division = DivisionOf;
        host.Goods.Own(Points, (player, reward) => Earn(player, reward.Amount));
        host.RoundPlayed += round => Earn(round.Player, Math.Max(1, round.Bet / ChipsForAPoint));
        host.Every(TimeSpan.FromSeconds(2), Settle);
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            if (IsOpen(call.Player)) heartbeat[Name] = Json.ToNode(Describe(call.Player));
        };
        host.Answer("league2/division/get/path", call => new { data = DescribeLadder(call) });
        host.Answer("league2/season/reward/collect", Collect);
    }

    /// <summary>Before, nobody plays for points: he would hear how a season ended that he knows nothing of.</summary>
    private bool IsOpen(Player player) => _host.Feature<LevelRoadmap>().IsOpen(player, Name);

    private DateTimeOffset Start => _host.StartOf(Length);

    /// <summary>Where a player or companion stands; 0 for whoever is in no division.</summary>
    public int DivisionOf(string id) => _host.Company.Find(id) is { } companion
        ? 1 + Strongest.IndexOf(companion) * Divisions / Strongest.Count
        : (int)_host.Database.One("select division from league where player = $1", row => row.GetInt64(0), id);

    // ---- who plays in a division

    private List<Companion> Strongest => field ??= [.. _host.Company.All.OrderByDescending(who => who.Level).ThenBy(who => who.Id, StringComparer.Ordinal)];

    /// <summary>What an average companion makes in a minute. A beginner's bets are enough for brass.</summary>
    private static double Pace(int division) => 40 * Math.Pow(2, Divisions - division);

    /// <summary>Everybody in a division, the best first. Real players count before companions with the same score.</summary>
    private List<Row> Board(int division, long season, DateTimeOffset now)
    {
        var players = _host.Database.All("select player, score from league where season = $1 and division = $2",
            row => new Row(row.GetString(0), row.GetInt64(1), null), season, division);
        var start = DateTimeOffset.FromUnixTimeSeconds(season);
        // Companions of about that strength; who of them comes differs from season to season.
        var first = Math.Clamp(Strongest.Count * (2 * division - 1) / (2 * Divisions) - Members, 0, Strongest.Count - 2 * Members);
        var companions = Strongest.GetRange(first, 2 * Members)
            .OrderBy(who => Company.Luck($"league/{season}/{who.Id}")).Take(Math.Max(0, Members - players.Count))
            .Select(who => new Row(who.Id, _host.Company.Score(who, start, now, Pace(division)), who));
        return [.. players.OrderBy(row => row.Id, StringComparer.Ordinal).Concat(companions).OrderByDescending(row => row.Score)];
    }

    private static int? LastRising(int division) => division == 1 ? null : division == Divisions ? RisingFromBrass : Rising;
    private static int? FirstFalling(int division, int members) => division == Divisions ? null : members - Falling + 1;

    private static string StatusOf(int division, int rank, int members) =>
        division == 1 && rank == 1 ? "Champion" : rank <= LastRising(division) ? "Promotion" : rank >= FirstFalling(division, members) ? "Relegation" : "Retaining";

    private long RewardPromotion(Player player, int division) => _host.Goods.Fit(player, (4000 * Math.Pow(1.2, Divisions - division)).ToRound());
    private long RewardRetaining(Player player, int division) => division == Divisions ? 0 : (RewardPromotion(player, division) * 0.4).ToRound();

    // ---- the player's season

    /// <summary>The player's place in this season. One that is over is settled first, for everybody.</summary>
    private Standing CatchUp(Player player)
    {
        Settle();
        var season = Start.ToUnixTimeSeconds();
        var standing = _host.Database.One("select division, season, score from league where player = $1",
            row => new Standing(player.Id, row.GetInt32(0), row.GetInt64(1), row.GetInt64(2)), player.Id);
        if (standing?.Season == season) return standing;
        // New here, or back after a while: nobody falls while he is away.
        standing = new Standing(player.Id, standing?.Division ?? Divisions, season, 0);
        _host.Database.Run("""
            insert into league (player, division, season, score) values ($1, $2, $3, 0)
            on conflict do update set season = excluded.season, score = 0
            """, player.Id, standing.Division, season);
        return standing;
    }

    private void Earn(Player player, long points)
    {
        if (!IsOpen(player)) return;
        CatchUp(player);
        _host.Database.Run("update league set score = min(score + $2, $3) where player = $1", player.Id, points, int.MaxValue);
    }

    /// <summary>Ends the seasons that are over, for everybody who played in them.</summary>
    private void Settle()
    {
        foreach (var (season, division) in _host.Database.All("select distinct season, division from league where season < $1 and score > 0",
            row => (row.GetInt64(0), row.GetInt32(1)), Start.ToUnixTimeSeconds()))
        {
            var board = Board(division, season, DateTimeOffset.FromUnixTimeSeconds(season) + Length);
            foreach (var (index, row) in board.Index())
                if (row is { Companion: null, Score: > 0 }) Finish(row, division, index + 1, StatusOf(division, index + 1, board.Count));
        }
    }

    private void Finish(Row row, int division, int rank, string status)
    {
        var player = _host.Players.Find(row.Id)!;
        var reward = status switch
        {
            "Promotion" or "Champion" => RewardPromotion(player, division),
            "Retaining" => RewardRetaining(player, division),
            _ => 0,
        };
        // What still waits from an earlier season is not lost.
        if (ResultOf(row.Id) is { Collected: false } before) reward += before.Reward;
        var next = status switch { "Promotion" => division - 1, "Relegation" => division + 1, _ => division };
        // Without points he counts as absent, until he plays again.
        _host.Database.Run("update league set division = $2, score = 0, result = $3 where player = $1",
            row.Id, next, Json.Write(new Result(division, rank, row.Score, status, reward, false)));
        if (next != division) _host.Feature<Clubs>().Report(player, next < division ? "league-promotion" : "league-relegation", new { @new = Names[next - 1] });
        // A season is short: once a day is enough.
        if (rank > 1 || _host.Players.Recall<Praise>(player, "league-winner")?.Day == _host.Today) return;
        _host.Players.Remember(player, "league-winner", new Praise(_host.Today));
        _host.Feature<Clubs>().Report(player, "league-daily-winner", new { });
    }

    private Result? ResultOf(string id) =>
        _host.Database.One("select result from league where player = $1 and result is not null", row => Json.Read<Result>(row.GetString(0)), id);

    /// <summary>Pays once; who asks again hears how much he has.</summary>
    private object Collect(Call call)
    {
        Settle();
        if (ResultOf(call.Player.Id) is { Collected: false } result)
        {
            _host.Database.Run("update league set result = $2 where player = $1", call.Player.Id, Json.Write(result with { Collected = true }));
            _host.Goods.Book(call.Player, Reward.Chips(result.Reward));
            if (result.Reward > 0) Paid?.Invoke(call.Player);
        }
        return new { data = new { balance = call.Player.Chips } };
    }

    // ---- what clients read

    private object Season => new { slug = $"season-{Start.ToUnixTimeSeconds()}", started = Start.ToUnixTimeSeconds(), ended = (Start + Length).ToUnixTimeSeconds() };

    private object Describe(Player player)
    {
        var standing = CatchUp(player);
        var board = Board(standing.Division, standing.Season, _host.Now);
        return new { user = DescribeUser(standing, board), seasonCurrent = Season, seasonPrevious = ResultOf(player.Id) };
    }

    private static object DescribeUser(Standing standing, List<Row> board)
    {
        var rank = board.FindIndex(row => row.Id == standing.Player) + 1;
        return new { standing.Division, rank, standing.Score, status = StatusOf(standing.Division, rank, board.Count) };
    }

    private object DescribeLadder(Call call)
    {
        var own = CatchUp(call.Player);
        var board = Board(own.Division, own.Season, _host.Now);
        return new
        {
            user = DescribeUser(own, board),
            season = Season,
            seasonPrevious = ResultOf(call.Player.Id),
            divisions = Enumerable.Range(1, Divisions).Select(division => division != own.Division
                ? (object)new
                {
                    divisionId = division, memberTotal = Members,
                    rewardPromotion = RewardPromotion(call.Player, division), rewardRetaining = RewardRetaining(call.Player, division),
                }
                : new
                {
                    divisionId = division,
                    userStatus = StatusOf(division, board.FindIndex(row => row.Id == own.Player) + 1, board.Count),
                    memberTotal = board.Count,
                    memberPromotion = LastRising(division) ?? 0,
                    memberRelegation = division == Divisions ? 0 : Falling,
                    rewardPromotion = RewardPromotion(call.Player, division),
                    rewardRetaining = RewardRetaining(call.Player, division),
                    rankingDetails = new
                    {
                        promotionRank = LastRising(division),
                        promotionScore = LastRising(division) is { } last ? board[last - 1].Score + 1 : (long?)null,
                        relegationRank = FirstFalling(division, board.Count),
                        relegationScore = FirstFalling(division, board.Count) is { } first ? board[first - 1].Score : (long?)null,
                    },
                    rankingUsers = board.Select((row, index) => DescribeRow(call, row, division, index + 1, StatusOf(division, index + 1, board.Count))),
                }),
        };
    }

    private object DescribeRow(Call call, Row row, int division, int rank, string status)
    {
        var player = row.Companion == null ? _host.Players.Find(row.Id) : null;
        return new
        {
            rank,
            userId = row.Id,
            row.Score,
            status,
            id = row.Id,
            name = row.Companion?.Name ?? player!.Name,
            avatarUrl = call.Link(row.Companion?.Picture ?? player!.Avatar),
            avatarSize = "big",
            league = new { division },
            cosmetics = row.Companion?.Cosmetics ?? _host.Feature<Account>().Worn(player!),
            level = row.Companion?.Level ?? player!.Level,
        };
    }
}

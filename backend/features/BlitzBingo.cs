using Backend.Core;

namespace Backend.Features;

/// <summary>Rounds bring balls; with all of them the player has a game of bingo, where each hit and a full line pay chips.</summary>
public sealed class BlitzBingo : IFeature
{
    private const string Name = "bingo2", Booster = "bingo2-booster";

    /// <summary>Twenty balls of forty fill a line in about one game of four.</summary>
    private const int Balls = 20, Side = 5, NumbersInColumn = 8;

    private const int SecondsBetweenBalls = 2;
    private const long HitPays = 50, BingoPays = 5000, UpgradeCosts = 2500, UpgradedBingoPays = 14_000;

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        var bingo = host.TakeTurns(Name, _ => new { });
        host.Boosters.Own(Booster, round => bingo.IsRunning && GameOf(round.Player).Status == "running");
        bingo.RoundPlayed += round => CollectBalls(round.Player, (int)round.Boost(Booster));
        Answer("get", (_, game) => game);
        Answer("run", (_, game) => game.Status == "pending" ? game with { Status = "running" } : game);
        Answer("start", (_, game) => game.Status == "playable" ? Begin(game) : game);
        Answer("upgrade", (call, game) =>
        {
            if (game.Status != "playable") return game;
            if (call.Number("upgradeCostAmount") != UpgradeCosts * game.Size) throw new Refusal(Refusal.BadRequest, "The upgrade has another price.");
            host.Goods.Pay(call.Player, Goods.Chips, UpgradeCosts * game.Size);
            return Begin(game) with { IsUpgraded = true };
        });
        Answer("ball/draw", (_, game) => game.Status == "started" ? DrawBall(game) : game);
        Answer("ball/click", (call, game) => game.Hit((int)call.Number("ball")));
        Answer("collect", (call, game) =>
        {
            if (game.Status != "collectable") return game;
            Pay(call.Player, game);
            return NewGame(call.Player, game.Round + 1);
        });
        bingo.Ended += () =>
        {
            foreach (var (player, left) in host.Players.RecallAll<Game>(Name))
            {
                // Nobody can begin or tap any more, so it is done for him.
                var game = left.Status == "playable" ? Begin(left) : left;
                while (game.Status == "started") game = DrawBall(game).HitAll();
                if (game.Status == "collectable") Pay(player, game);
            }
            host.Players.Forget(Name);
        };

        void Answer(string what, Func<Call, Game, Game> play) => host.Answer($"bingo2/game/{what}", call =>
        {
            bingo.Require();
            var game = play(call, GameOf(call.Player));
            host.Players.Remember(call.Player, Name, game);
            return new { data = Describe(game) };
        });
    }

    private Game GameOf(Player player) => _host.Players.Recall<Game>(player, Name) ?? NewGame(player, 1);

    private Game NewGame(Player player, int round) => new() { Round = round, Size = _host.Goods.Fit(player, 1) };

    private void CollectBalls(Player player, int count)
    {
        var game = GameOf(player);
        if (game.Status != "running") return;
        game = game with { Collected = Math.Min(Balls, game.Collected + count) };
        if (game.Collected == Balls) game = game with { Status = "playable" };
        _host.Players.Remember(player, Name, game);
        _host.Push.Send(player.Id, null, Name, new { status = game.Status, ballsCurrent = game.Collected, progress = Progress(game) });
    }

    private Game Begin(Game game) => game with
    {
        Status = "started",
        Ticket = [.. Enumerable.Range(0, Side).SelectMany(column => Pick(Enumerable.Range(column * NumbersInColumn + 1, NumbersInColumn), Side))],
    };

    private Game DrawBall(Game game)
    {
        var left = Enumerable.Range(1, Side * NumbersInColumn).Except(game.Drawn);
        game = game with { Drawn = [.. game.Drawn, .. Pick(left, 1)] };
        return game.Drawn.Length == Balls ? game with { Status = "collectable" } : game;
    }

    private IEnumerable<int> Pick(IEnumerable<int> numbers, int count)
    {
        var left = numbers.ToList();
        for (; count > 0; count--)
        {
            var index = _host.Options.Draw(left.Count);
            yield return left[index];
            left.RemoveAt(index);
        }
    }

    private void Pay(Player player, Game game)
    {
        var chips = game.Hits.Length * HitPays * game.Size + (game.HasBingo ? BingoFor(game) : 0);
        if (chips > 0) _host.Goods.Book(player, Reward.Chips(chips));
    }

    private static long BingoFor(Game game) => game.Size * (game.IsUpgraded ? UpgradedBingoPays : BingoPays);

    private static int Progress(Game game) => game.Collected * 100 / Balls;

    private static object Describe(Game game) => new
    {
        status = game.Status,
        ballsMin = 0,
        ballsMax = Balls,
        ballsCurrent = game.Collected,
        progress = Progress(game),
        round = game.Round,
        ballDrawOffset = SecondsBetweenBalls,
        ticketRows = Side,
        ticketColumns = Side,
        payoutField = Chips(HitPays * game.Size),
        payoutBingo = Chips(BingoFor(game)),
        ticketBalls = game.Ticket.Select((number, place) => new
        {
            number,
            column = place / Side + 1,
            row = place % Side + 1,
            clicked = game.Hits.Contains(number),
            drawn = game.Drawn.Contains(number),
        }),
        drawing = game.Drawn.Select(number => new { number, column = (number - 1) / NumbersInColumn + 1 }),
        hasBingo = game.HasBingo,
        hasUpgraded = game.IsUpgraded,
        upgrade = new
        {
            upgradeCostType = "Chips", upgradeCostAmount = UpgradeCosts * game.Size,
            payoutField = Chips(HitPays * game.Size), payoutBingo = Chips(UpgradedBingoPays * game.Size),
        },
    };

    private static object[] Chips(long amount) => [new { type = "Chips", amount }];

    /// <summary>One player's game, from the first ball to the win. The ticket's numbers stand column by column.</summary>
    private sealed record Game
    {
        public string Status { get; init; } = "pending";
        public int Round { get; init; } = 1;

        /// <summary>By how much its sums are larger than a newcomer's.</summary>
        public long Size { get; init; } = 1;
        public int Collected { get; init; }
        public bool IsUpgraded { get; init; }
        public int[] Ticket { get; init; } = [];
        public int[] Drawn { get; init; } = [];
        public int[] Hits { get; init; } = [];

        public bool HasBingo => Ticket.Length > 0 && Lines.Any(line => line.All(place => Hits.Contains(Ticket[place])));

        private static IEnumerable<IEnumerable<int>> Lines
        {
            get
            {
                var steps = Enumerable.Range(0, Side).ToArray();
                foreach (var line in steps)
                {
                    yield return steps.Select(step => line * Side + step);
                    yield return steps.Select(step => step * Side + line);
                }
                yield return steps.Select(step => step * Side + step);
                yield return steps.Select(step => step * Side + Side - 1 - step);
            }
        }

        /// <summary>Only numbers that were drawn and stand on the ticket are hits, each of them once.</summary>
        public Game Hit(int number) =>
            Ticket.Contains(number) && Drawn.Contains(number) && !Hits.Contains(number) ? this with { Hits = [.. Hits, number] } : this;

        public Game HitAll() => Drawn.Aggregate(this, (game, number) => game.Hit(number));
    }
}

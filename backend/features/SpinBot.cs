/*
 * Plays slot rounds on the server for players who ordered them, with one Run per player kept in
 * the player store. The start handler checks the order and stores the run without playing; a
 * shared timer then hands each active run to Play, which plays one round, stores the result and
 * pushes it to the client. Run is immutable, so a change counts only once the copy has gone
 * through Remember. A run ends when its rounds are used up, a round can't be played or the player
 * stops it.
 */
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>Plays rounds for the player, one after the other, until they are done, his limit is reached, or he says stop.</summary>
public sealed class SpinBot : IFeature
{
    private const string Name = "idleslot", Active = "active";

    private static readonly TimeSpan Pace = TimeSpan.FromSeconds(2);
    private static readonly long[] Spins = [10, 25, 50, 100, 250];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        // The runs are read anew at each tick, so a start or stop takes effect without the timer
        // being told. A run gets one round per tick: 50 rounds take about 100 seconds.
        host.Every(Pace, () =>
        {
            foreach (var (player, run) in host.Players.RecallAll<Run>(Name))
                if (run.Status == Active) Play(player, run);
        });
        host.Answer("idleslot/config", call => new
        {
            data = new { bets = SlotMachine.Bets, defaultBet = host.Feature<Slot>().BetOf(call.Player), spins = Spins, defaultSpin = Spins[1] },
        });
        host.Answer("idleslot/get", call => new
        {
            data = RunOf(call.Player) is { } run ? new { slot = Describe(run), stats = Statistics(run) } : new object(),
        });
        host.Answer("idleslot/stats", call => new { data = RunOf(call.Player) is { } run ? Statistics(run) : new object() });
        host.Answer("idleslot/start", call => new { data = Describe(Start(call)) });
        host.Answer("idleslot/stop", call =>
        {
            if (RunOf(call.Player) is not { } run) return new { data = new object() };
            run = run with { Status = "stopped" };
            host.Players.Remember(call.Player, Name, run);
            host.Feature<JackpotWheels>().Show(call.Player.Id, isCalled: true);
            return new { data = Describe(run) };
        });
    }

    private Run? RunOf(Player player) => _host.Players.Recall<Run>(player, Name);

    /// <summary>
    /// The checks come before the write, so a refused order leaves the stored run as it was. A
    /// finished or stopped run is replaced.
    /// </summary>
    private Run Start(Call call)
    {
        var player = call.Player;
        long bet = call.Number("bet"), spins = call.Number("spins"), limit = call.Number("wallet");
        if (!SlotMachine.Bets.Contains(bet) || !Spins.Contains(spins)) throw new Refusal(Refusal.BadRequest, "The bot was never offered this.");
        if (RunOf(player)?.Status == Active) throw new Refusal(Refusal.NotAllowed, "The bot is playing already.");
        if (bet > player.Chips) throw new Refusal(Refusal.NotAllowed, "There are not enough chips for this bet.");
        // With 1000 chips and a bet of 100, a limit of 900 is accepted and 901 refused. Taking the
        // bet off the chips can't overflow, as adding it to a huge limit could.
        if (limit < 0 || limit > player.Chips - bet) throw new Refusal(Refusal.NotAllowed, "The first bet would pass the limit.");
        var run = new Run
        {
            Id = Guid.NewGuid().ToString("N"), Bet = bet, Left = spins, Limit = limit,
            UseBoosters = call.Flag("useBoosters"), UseFreeSpins = call.Flag("useFreeSpins"), Updated = _host.Now,
        };
        _host.Players.Remember(player, Name, run);
        return run;
    }

    private void Play(Player player, Run run)
    {
        // Many free spins can only be played in one game.
        HashSet<string> freeIn = run.UseFreeSpins ? _host.Feature<SpecialSpins>().GamesOf(player) : [];
        // Descending order puts true, the games with free spins, first. The sort is stable, so
        // otherwise the first unlocked game in the list is taken. First throws if none is
        // unlocked.
        var game = _host.Feature<Games>().All.Where(game => game.UnlockLevel <= player.Level).OrderByDescending(game => freeIn.Contains(game.Slug)).First();
        // The limit is never passed, not even by the last bet.
        if (player.Status != PlayerStatus.Active || player.Chips - run.Bet < run.Limit
            || _host.Feature<Slot>().PlayUnseen(player, game, run.Bet, run.UseBoosters, run.UseFreeSpins) is not { } round) run = run with { Status = "finished" };
        else run = run.After(round);
        run = run with { Updated = _host.Now };
        _host.Players.Remember(player, Name, run);
        _host.Push.Send(player.Id, null, "idle-slot", new
        {
            @event = "stats",
            data = new { run.Won, spins = run.Done, run.FreeSpins, run.Status, run.Wins, spinsRemaining = run.Left },
        });
        if (run.Status != Active) _host.Feature<JackpotWheels>().Show(player.Id, isCalled: true);
    }

    /// <summary>
    /// Done plus Left gives back the number ordered, since After moves one from Left to Done: 12
    /// played and 38 left are 50.
    /// </summary>
    private static object Describe(Run run) => new
    {
        run.Id,
        run.Status,
        run.Bet,
        chipsWon = run.Won,
        spins = run.Done,
        updated = run.Updated,
        conditions = new { run.Bet, spins = run.Done + run.Left, wallet = run.Limit, run.UseBoosters },
        spinsRemaining = run.Left,
    };

    private static object Statistics(Run run) => new { run.Won, spins = run.Done, run.FreeSpins, run.Wins };

    private sealed record Wins(long Big, long Mega, long Legendary, long Normal);

    private sealed record Run
    {
        public string Id { get; init; } = "";
        public string Status { get; init; } = Active;
        public long Bet { get; init; }
        public long Left { get; init; }
        public long Done { get; init; }
        public long Won { get; init; }

        /// <summary>The wallet never falls below it.</summary>
        public long Limit { get; init; }
        public bool UseBoosters { get; init; }
        public bool UseFreeSpins { get; init; }

        /// <summary>How many of the rounds were free spins of the player's.</summary>
        public long FreeSpins { get; init; }
        public DateTimeOffset Updated { get; init; }
        public Wins Wins { get; init; } = new(0, 0, 0, 0);

        /// <summary>
        /// The right sides read the run as it was before the round, so in the last round Left is
        /// still 1 and the status becomes finished. Wins are sorted by whole multiples of the bet:
        /// at a bet of 100, 2500 is mega, 2499 is 24 times and so big, and 50 is 0 times but still
        /// normal. A round without a win raises no count.
        /// </summary>
        public Run After(SlotRound round) => this with
        {
            Left = Left - 1,
            Done = Done + 1,
            Won = Won + round.Win,
            FreeSpins = FreeSpins + (round.IsFree ? 1 : 0),
            Status = Left > 1 ? Active : "finished",
            Wins = (round.Win / round.Bet) switch
            {
                >= 50 => Wins with { Legendary = Wins.Legendary + 1 },
                >= 25 => Wins with { Mega = Wins.Mega + 1 },
                >= 10 => Wins with { Big = Wins.Big + 1 },
                _ => round.Win > 0 ? Wins with { Normal = Wins.Normal + 1 } : Wins,
            },
        };
    }
}

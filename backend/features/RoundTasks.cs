using System.Text.Json.Serialization;
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>What a player can be asked to do at the reels.</summary>
public enum RoundGoal
{
    Spins,

    /// <summary>Spins with a bet of at least <see cref="RoundTask.MinBet"/>.</summary>
    SpinsAtBet,
    Staked,
    Won,
    WonAtOnce,

    /// <summary>One win of <see cref="RoundTasks.TripleWin"/> times its bet.</summary>
    Triple,
    WinsInARow,

    /// <summary>So many of <see cref="RoundTask.Symbol"/> in sight.</summary>
    Symbols,
}

/// <summary>Something to do in one game, and how far the player is. Features keep it as it is in their notes.</summary>
public sealed record RoundTask(RoundGoal Goal, string Game, long Amount)
{
    public long MinBet { get; init; }
    public string? Symbol { get; init; }
    public long Done { get; init; }

    [JsonIgnore]
    public bool IsDone => Done >= Amount;

    [JsonIgnore]
    public int Percent => (int)(100 * Math.Min(Done, Amount) / Amount);
}

/// <summary>
/// Tasks that rounds bring nearer. Each takes some ten to twenty rounds in a game that the player can open, at the bet that
/// he usually makes; a golden game counts for any other.
/// </summary>
public sealed class RoundTasks(FeatureHost host)
{
    public const int TripleWin = 3;

    /// <summary>As many different games as there are, up to this number.</summary>
    public Game[] PickGames(Player player, int count) => Pick(host.Feature<Games>().All.Where(game => game.UnlockLevel <= player.Level), count);

    /// <summary>Goals that differ from each other.</summary>
    public RoundGoal[] PickGoals(int count, params RoundGoal[] from) => Pick(from, count);

    public RoundTask Make(Player player, Game game, RoundGoal goal)
    {
        // Unless he has lost too much for it.
        var bet = SlotMachine.NearestBet(Math.Min(host.UsualBets.Of(player), player.Chips / 20));
        return goal switch
        {
            RoundGoal.Spins => new(goal, game.Slug, 12),
            // He chooses his bet before he reads the task: each one that he is offered will do.
            RoundGoal.SpinsAtBet => new(goal, game.Slug, 10) { MinBet = Math.Min(bet, host.Feature<Games>().LowestOfferedBet(player, game)) },
            RoundGoal.Staked => new(goal, game.Slug, 12 * bet),
            RoundGoal.Won => new(goal, game.Slug, 6 * bet),
            RoundGoal.WonAtOnce => new(goal, game.Slug, 3 * bet),
            RoundGoal.Triple => new(goal, game.Slug, 1),
            RoundGoal.WinsInARow => new(goal, game.Slug, 2),
            RoundGoal.Symbols => FindSymbols(game),
            _ => throw new ArgumentOutOfRangeException(nameof(goal)),
        };
    }

    /// <summary>The task after this round.</summary>
    public RoundTask Count(RoundTask task, SlotRound round)
    {
        if (task.IsDone || round.Bet < task.MinBet) return task;
        if (round.Game.Slug != task.Game && !host.Feature<GoldenSlots>().IsGolden(round.Player, round.Game)) return task;
        return task with
        {
            Done = task.Goal switch
            {
                RoundGoal.Spins or RoundGoal.SpinsAtBet => task.Done + 1,
                RoundGoal.Staked => task.Done + (round.IsFree ? 0 : round.Bet),
                RoundGoal.Won => task.Done + round.Win,
                RoundGoal.WonAtOnce => Math.Max(task.Done, round.Win),
                RoundGoal.Triple => round.Win >= TripleWin * round.Bet ? 1 : 0,
                RoundGoal.WinsInARow => round.Win > 0 ? task.Done + 1 : 0,
                _ => task.Done + round.Picture.Count(symbol => symbol == task.Symbol),
            },
        };
    }

    /// <summary>One of the commoner symbols, as often as a dozen rounds show it.</summary>
    private RoundTask FindSymbols(Game game)
    {
        const int commoner = 4, rounds = 12;
        var symbol = commoner + host.Options.Draw(SlotMachine.Symbols - commoner);
        var share = SlotMachine.Of(game.PayTable).Shares[symbol] / 100d;
        return new(RoundGoal.Symbols, game.Slug, (long)(rounds * SlotMachine.Reels * SlotMachine.Rows * share)) { Symbol = Slot.Symbols(game)[symbol] };
    }

    private T[] Pick<T>(IEnumerable<T> from, int count)
    {
        var left = from.ToList();
        var picked = new List<T>();
        while (picked.Count < count && left.Count > 0)
        {
            var index = host.Options.Draw(left.Count);
            picked.Add(left[index]);
            left.RemoveAt(index);
        }
        return [.. picked];
    }
}

using System.Globalization;

namespace Backend.Core;

/// <summary>What a player holds of one kind in one strength.</summary>
/// <param name="Factor">As text: "2", "1.5".</param>
public sealed record Booster(string Type, string Factor, int Spins, bool IsRunning);

/// <summary>
/// Boosters multiply something for a number of spins. They are goods: whoever gives one books a reward of its type. One of
/// each type runs at a time; every round in which it works costs it a spin.
/// </summary>
public sealed class Boosters
{
    /// <summary>Of a reward that names none.</summary>
    private const string UsualFactor = "2";

    private readonly FeatureHost _host;
    private readonly Dictionary<string, Func<SlotRound, bool>> _types = [];

    internal Boosters(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists boosters (
                player text not null references players (id), type text not null, factor text not null,
                spins integer not null check (spins >= 0), running integer not null, primary key (player, type, factor)
            ) without rowid
            """);
        host.Players.Deleting += player => host.Database.Run("delete from boosters where player = $1", player.Id);
        host.RoundStarting += round =>
        {
            if (!round.UsesBoosters) return;
            foreach (var booster in Running(round.Player))
                if (_types.ContainsKey(booster.Type)) round.Boosts[booster.Type] = double.Parse(booster.Factor, CultureInfo.InvariantCulture);
        };
        host.RoundPlayed += TakeSpins;
    }

    /// <summary>The player got some, or started one. Spins that rounds cost are told by the push alone.</summary>
    public event Action<Player, string>? Changed;

    /// <summary>
    /// This feature multiplies by <c>round.Boost(type)</c>. From now on boosters of the type are sold, and can be won.
    /// </summary>
    /// <param name="works">Whether a round had something to multiply: others cost no spin. Always, if nothing is said.</param>
    public void Own(string type, Func<SlotRound, bool>? works = null)
    {
        _types.Add(type, works ?? (static _ => true));
        _host.Goods.Own(type, (player, reward) => Give(player, type, reward.Multiplier ?? UsualFactor, reward.Amount));
    }

    public bool CanUse(string type) => _types.ContainsKey(type);

    public List<Booster> Of(Player player, string type) => _host.Database.All(
        "select type, factor, spins, running from boosters where player = $1 and type = $2", Read, player.Id, type);

    /// <summary>Lets one run in the place of the other that ran; what is left of that one stays.</summary>
    public void Start(Player player, string type, string factor)
    {
        if (Of(player, type).Find(booster => booster.Factor == factor) is not { Spins: > 0 }) throw new Refusal(Refusal.NotAllowed, "There is nothing left of this booster.");
        _host.Database.Run("update boosters set running = factor = $3 where player = $1 and type = $2", player.Id, type, factor);
        Changed?.Invoke(player, type);
    }

    private void Give(Player player, string type, string factor, long spins)
    {
        if (!double.TryParse(factor, CultureInfo.InvariantCulture, out var number) || number is not (> 1 and < 1000))
            throw new ArgumentException($"A booster can't multiply by \"{factor}\".");
        if (spins == 0) return;
        _host.Database.Run("""
            insert into boosters (player, type, factor, spins, running) values ($1, $2, $3, $4, 0)
                on conflict do update set spins = min(spins + excluded.spins, 1000000)
            """, player.Id, type, factor, Math.Min(spins, 1_000_000));
        Changed?.Invoke(player, type);
    }

    private void TakeSpins(SlotRound round)
    {
        if (round.Boosts.Count == 0) return;
        var used = Running(round.Player).FindAll(booster => round.Boosts.ContainsKey(booster.Type) && _types.GetValueOrDefault(booster.Type)?.Invoke(round) == true);
        if (used.Count == 0) return;
        for (int i = 0; i < used.Count; i++)
        {
            used[i] = used[i] with { Spins = used[i].Spins - 1, IsRunning = used[i].Spins > 1 };
            _host.Database.Run("update boosters set spins = $4, running = $5 where player = $1 and type = $2 and factor = $3",
                round.Player.Id, used[i].Type, used[i].Factor, used[i].Spins, used[i].IsRunning);
        }
        _host.Push.Send(round.Player.Id, "suite", "user-boosters", new { @event = "booster-spin-decrease", updates = used.ConvertAll(Describe) });
    }

    /// <summary>As clients read it.</summary>
    private static object Describe(Booster booster) =>
        new { booster.Type, multiplier = booster.Factor, spinCount = booster.Spins, status = StatusOf(booster) };

    public static string StatusOf(Booster? booster) => booster is not { Spins: > 0 } ? "none" : booster.IsRunning ? "active" : "open";

    private List<Booster> Running(Player player) =>
        _host.Database.All("select type, factor, spins, running from boosters where player = $1 and running", Read, player.Id);

    private static Booster Read(Microsoft.Data.Sqlite.SqliteDataReader row) => new(row.GetString(0), row.GetString(1), row.GetInt32(2), row.GetBoolean(3));
}

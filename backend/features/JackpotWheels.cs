using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Who hits a jackpot gets a wheel that says how much of it he wins. The field is drawn at once; the wheel then waits for its
/// player, also over a restart, and pays when he collects.
/// </summary>
public sealed class JackpotWheels : IFeature
{
    private const string Name = "jackpot-wheels";

    /// <summary>What each field pays of the jackpot. The first is all of it.</summary>
    private static readonly double[] Shares = [1, 0.02, 0.1, 0.03, 0.25, 0.04, 0.15, 0.02, 0.5, 0.03, 0.1, 0.05];

    /// <summary>Until then the reels still turn. The slot page says when they stand; one that was closed never does.</summary>
    private static readonly TimeSpan LongestRound = TimeSpan.FromSeconds(7);

    private FeatureHost _host = null!;

    /// <summary>What a wheel pays on average.</summary>
    public static double MeanShare { get; } = Shares.Average();

    /// <param name="Type">By which the client chooses the wheel's dress.</param>
    private sealed record Wheel(string Id, string Game, string Jackpot, string Type, long Amount, long[] Values, long JackpotAmount, long Bet, DateTimeOffset From);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingHeartbeat += (call, heartbeat) => heartbeat["jackpotV2"] = Find(call.Player).Find(wheel => wheel.From <= host.Now) is { } wheel ? Json.ToNode(Describe(wheel)) : null;
        host.Answer("jackpot-wheel/collect", Collect);
    }

    private List<Wheel> Find(Player player) => _host.Players.Recall<List<Wheel>>(player, Name) ?? [];

    /// <summary>Hangs a wheel for a jackpot that was hit, and tells what it takes out of it.</summary>
    public long Hang(Player player, Game game, string jackpot, string type, long amount, long bet)
    {
        long[] values = [.. Shares.Select(share => share == 1 ? amount : Math.Max(1, (amount * share).ToRound()))];
        var wheel = new Wheel(Tokens.Random(8), game.Slug, jackpot, type, values[_host.Options.Draw(values.Length)], values, amount, bet, _host.Now + LongestRound);
        _host.Players.Remember(player, Name, Find(player).Append(wheel).ToList());
        _host.After(LongestRound, () => Show(player.Id));
        return wheel.Amount;
    }

    /// <summary>The reels stand: the client may show the wheel.</summary>
    /// <returns>Whether there is one that he has not seen.</returns>
    public bool Show(string playerId)
    {
        if (_host.Players.Find(playerId) is not { } player) return false;
        var wheels = Find(player);
        if (wheels.FindIndex(wheel => wheel.From != default) is var next && next < 0) return false;
        wheels[next] = wheels[next] with { From = default };
        _host.Players.Remember(player, Name, wheels);
        _host.Push.Send(player.Id, "suite", "jackpotWheel", new { data = Describe(wheels[next]) });
        return true;
    }

    private static object Describe(Wheel wheel) => new
    {
        wheel.Id,
        wheel.Type,
        jackpotSlug = wheel.Jackpot,
        currency = Goods.Chips,
        jackpotStatus = "NEW",
        wheel.Amount,
        wheelValues = wheel.Values,
        wheel.JackpotAmount,
        betAmount = wheel.Bet,
        gameSlug = wheel.Game,
    };

    /// <summary>Whoever asks again after it was paid hears how much he has.</summary>
    private object Collect(Call call)
    {
        var (player, game) = (call.Player, _host.Feature<Games>().Find(call.Text("gameId")));
        var wheels = Find(player);
        if (wheels.Find(wheel => wheel.Game == game.Slug && wheel.From <= _host.Now) is { } won)
        {
            wheels.Remove(won);
            _host.Players.Remember(player, Name, wheels);
            _host.Goods.Book(player, Reward.Chips(won.Amount));
            _host.Push.Broadcast("suite", "notification", new { type = "jackpot", avatarData = new { player.Name }, slug = game.Slug, amount = won.Amount });
        }
        return new { balance = player.Chips };
    }
}

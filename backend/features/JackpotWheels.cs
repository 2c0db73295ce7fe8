using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Who hits a jackpot gets a wheel that says how much of it he wins. The field is drawn at once; the wheel then waits for its
/// player, also over a restart, and pays when he collects. Several that wait come as one: the largest turns for all.
/// </summary>
public sealed class JackpotWheels : IFeature
{
    private const string Name = "jackpot-wheels";

    /// <summary>What each field pays of the jackpot. The first is all of it.</summary>
    private static readonly double[] Shares = [1, 0.02, 0.1, 0.03, 0.25, 0.04, 0.15, 0.02, 0.5, 0.03, 0.1, 0.05];

    /// <summary>What was hit while the player was elsewhere waits until somebody calls for it.</summary>
    private static readonly DateTimeOffset Called = DateTimeOffset.MaxValue;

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
        host.WritingHeartbeat += (call, heartbeat) => heartbeat["jackpotV2"] = Ready(call.Player) is { Count: > 0 } wheels ? Json.ToNode(Describe(wheels)) : null;
        host.Answer("jackpot-wheel/collect", Collect);
    }

    private List<Wheel> Find(Player player) => _host.Players.Recall<List<Wheel>>(player, Name) ?? [];

    /// <summary>Those that the player may see by now, the largest first.</summary>
    private List<Wheel> Ready(Player player) => [.. Find(player).Where(wheel => wheel.From <= _host.Now).OrderByDescending(wheel => wheel.Amount)];

    private static long[] ValuesOf(long amount) => [.. Shares.Select(share => share == 1 ? amount : Math.Max(1, (amount * share).ToRound()))];

    /// <summary>Draws the field that a jackpot's wheel will stop at, and gives what it pays.</summary>
    public long Draw(long jackpot) => ValuesOf(jackpot)[_host.Options.Draw(Shares.Length)];

    /// <summary>Hangs a wheel for a jackpot that was hit.</summary>
    /// <param name="won">What was drawn for it.</param>
    /// <param name="isSeen">Whether reels turn for it now; else it waits until it is called by <see cref="Show"/>.</param>
    public void Hang(Player player, Game game, string jackpot, string type, long amount, long won, long bet, bool isSeen = true)
    {
        var wheel = new Wheel(Tokens.Random(8), game.Slug, jackpot, type, won, ValuesOf(amount), amount, bet, isSeen ? _host.Now + LongestRound : Called);
        _host.Players.Remember(player, Name, Find(player).Append(wheel).ToList());
        if (isSeen) _host.After(LongestRound, () => Show(player.Id));
    }

    /// <summary>The reels stand: the client may show the wheel.</summary>
    /// <param name="isCalled">Also what was hit while the player was elsewhere.</param>
    /// <returns>Whether there is one that he has not seen.</returns>
    public bool Show(string playerId, bool isCalled = false)
    {
        if (_host.Players.Find(playerId) is not { } player) return false;
        var wheels = Find(player);
        bool IsNew(Wheel wheel) => wheel.From != default && (isCalled || wheel.From != Called);
        if (!wheels.Exists(IsNew)) return false;
        _host.Players.Remember(player, Name, wheels.ConvertAll(wheel => IsNew(wheel) ? wheel with { From = default } : wheel));
        _host.Push.Send(player.Id, "suite", "jackpotWheel", new { data = Describe(Ready(player)) });
        return true;
    }

    private static object Describe(List<Wheel> wheels)
    {
        var wheel = wheels[0];
        return new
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
            // What the others have won is collected with it.
            wheels = wheels.Select(one => one.Id),
            othersAmount = wheels.Skip(1).Sum(other => other.Amount),
        };
    }

    /// <summary>Pays what the client has shown, and nothing else. Whoever asks again after it was paid hears how much he has.</summary>
    private object Collect(Call call)
    {
        var (player, game, shown) = (call.Player, call.Text("gameId"), call.Texts("wheels"));
        // Older clients name only the game. The others may not know it any more: the lounge's games are gone after a stay.
        var won = Ready(player).FindAll(wheel => shown.Count == 0 ? wheel.Game == game : shown.Contains(wheel.Id));
        if (shown.Count == 0) won = [.. won.Take(1)];
        if (won.Count > 0)
        {
            _host.Players.Remember(player, Name, Find(player).ExceptBy(won.Select(wheel => wheel.Id), wheel => wheel.Id).ToList());
            _host.Goods.Book(player, Reward.Chips(won.Sum(wheel => wheel.Amount)));
            _host.Push.Broadcast("suite", "notification", new { type = "jackpot", avatarData = new { _id = player.Id, player.Name }, slug = won[0].Game, amount = won[0].Amount });
        }
        return new { balance = player.Chips };
    }
}

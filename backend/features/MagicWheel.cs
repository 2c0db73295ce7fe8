using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// A wheel that pays every ten minutes. What it will pay is drawn beforehand and stays the same until it is collected, so looking
/// at it again brings nothing. Videos shorten the wait and double the prize; only those count that were really granted.
/// </summary>
public sealed class MagicWheel : IFeature
{
    private const string Name = "magicwheel";
    private const double PremiumShare = 0.25;

    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(10), Reduction = TimeSpan.FromMinutes(5);

    /// <summary>A lost answer is asked for again within this time.</summary>
    private static readonly TimeSpan Repetition = TimeSpan.FromMinutes(1);

    private const long Unit = 15;

    /// <summary>What the fields pay, in units.</summary>
    private static readonly int[] Fields = [1000, 40, 120, 60, 250, 30, 80, 400, 50, 150, 25, 200, 75, 40, 600, 35, 100, 50, 300, 60];

    private FeatureHost _host = null!;

    /// <param name="Field">The one that wins, from 0.</param>
    /// <param name="Size">By how much its prizes are larger than a newcomer's.</param>
    private sealed record Wheel(int Field, DateTimeOffset Due, long Size = 1, bool IsShortened = false, long LastEarned = 0, DateTimeOffset Collected = default);

    /// <summary>The per cent that a player's loyalty adds. Whoever knows that sets this.</summary>
    public Func<Player, int> LoyaltyBonus { get; set; } = static _ => 0;

    /// <summary>Whether the player pays for a premium account. Whoever knows that sets this.</summary>
    public Func<Player, bool> IsPremium { get; set; } = static _ => false;

    /// <summary>A player has turned his wheel.</summary>
    public event Action<Player>? Collected;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingHeartbeat += Write;
        host.Answer("bonus", Collect);
        host.Answer("video/magicWheel", Shorten);
    }

    private Wheel Find(Player player)
    {
        if (_host.Players.Recall<Wheel>(player, Name) is { } wheel) return wheel with { Due = _host.Due(wheel.Due, Pause) };
        wheel = Draw(player, _host.Now);
        _host.Players.Remember(player, Name, wheel);
        return wheel;
    }

    private Wheel Draw(Player player, DateTimeOffset due) => new(_host.Options.Draw(Fields.Length), due, _host.Goods.Fit(player, 1));

    private static long Prize(Wheel wheel, int field) => Fields[field] * Unit * wheel.Size;

    private long Loyalty(Player player, Wheel wheel) => Prize(wheel, wheel.Field) * LoyaltyBonus(player) / 100;

    private long Premium(Player player, Wheel wheel) => IsPremium(player) ? (long)(Prize(wheel, wheel.Field) * PremiumShare) : 0;

    private long Sum(Player player, Wheel wheel) => Prize(wheel, wheel.Field) + Loyalty(player, wheel) + Premium(player, wheel);

    private int SecondsToWait(Wheel wheel) => (int)Math.Ceiling(Math.Max(0, (wheel.Due - _host.Now).TotalSeconds));

    private void Write(Call call, JsonObject heartbeat)
    {
        var (player, wheel) = (call.Player, Find(call.Player));
        heartbeat["magicwheelBonus"] = new JsonObject
        {
            ["detail"] = new JsonObject
            {
                ["bonusMagicwheel_amount"] = Prize(wheel, wheel.Field),
                ["bonusMagicwheel_amount_loyalty"] = Loyalty(player, wheel),
                ["bonusMagicwheel_amount_premium"] = Premium(player, wheel),
                ["bonusMagicwheel_amount_premium_bonus"] = IsPremium(player) ? 1 + PremiumShare : 1,
            },
            ["amount"] = Sum(player, wheel),
            // Just past it: clients turn it when its time is over, not at that very moment.
            ["nextBook"] = SecondsToWait(wheel) is > 0 and var seconds ? seconds : -1,
            ["lastEarned"] = wheel.LastEarned,
            ["winnerField"] = wheel.Field + 1,
            ["allFields"] = new JsonObject(Fields.Select((_, i) => KeyValuePair.Create<string, JsonNode?>($"{i + 1}", Prize(wheel, i)))),
        };
        if (heartbeat["advertisements"] is not JsonObject advertisements) heartbeat["advertisements"] = advertisements = [];
        advertisements["magicWheelRefreshReduce"] = !wheel.IsShortened && SecondsToWait(wheel) > 0;
    }

    private object Collect(Call call)
    {
        if (call.Text("type") != Name) throw new Refusal(Refusal.BadRequest, "There is no such bonus.");
        var (player, wheel) = (call.Player, Find(call.Player));
        if (_host.Now < wheel.Due)
        {
            if (_host.Now - wheel.Collected > Repetition) throw new Refusal(Refusal.NotAllowed, "The wheel is not ready yet.");
            return Answer(player, wheel, wheel.LastEarned);
        }
        long chips = Sum(player, wheel);
        if (call.Text("doubleReward") == "True" && _host.Feature<Videos>().TryUse(player)) chips *= 2;
        wheel = Draw(player, _host.Now + Pause) with { LastEarned = chips, Collected = _host.Now };
        _host.Players.Remember(player, Name, wheel);
        _host.Goods.Book(player, Reward.Chips(chips));
        Collected?.Invoke(player);
        return Answer(player, wheel, chips);
    }

    private object Shorten(Call call)
    {
        var (player, wheel) = (call.Player, Find(call.Player));
        if (!wheel.IsShortened && _host.Now < wheel.Due)
        {
            if (!_host.Feature<Videos>().TryUse(player)) throw new Refusal(Refusal.NotAllowed, "No video was watched.");
            wheel = wheel with { Due = wheel.Due - Reduction, IsShortened = true };
            _host.Players.Remember(player, Name, wheel);
        }
        return Answer(player, wheel, Sum(player, wheel));
    }

    private object Answer(Player player, Wheel wheel, long amount) => new
    {
        magicwheelBonus = new { amount, nextBook = SecondsToWait(wheel) },
        user = new { player.Wallet },
    };
}

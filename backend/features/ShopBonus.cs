using Backend.Core;

namespace Backend.Features;

/// <summary>A gift of chips that the player may fetch from the shop once a day.</summary>
public sealed class ShopBonus : IFeature
{
    private static readonly TimeSpan Pause = TimeSpan.FromDays(1);

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingHeartbeat += (call, heartbeat) => heartbeat["dailyShopBonus"] = Json.ToNode(new
        {
            nextStepAmountOverall = Amount(call.Player),
            nextBook = SecondsToWait(call.Player),
        });
        host.Answer("bonuses/triggerDailyShopBonus", Fetch);
    }

    private static long Amount(Player player) => Levels.Reward(player.Level + 1);

    private int SecondsToWait(Player player)
    {
        var next = _host.Players.Recall<Memory>(player, nameof(ShopBonus))?.Next ?? player.Created;
        return (int)Math.Ceiling(Math.Max(0, (next - _host.Now).TotalSeconds));
    }

    private object Fetch(Call call)
    {
        var player = call.Player;
        var booked = SecondsToWait(player) == 0 ? Amount(player) : 0;
        if (booked > 0)
        {
            player.Earn(booked);
            _host.Players.Remember(player, nameof(ShopBonus), new Memory(_host.Now + Pause));
            _host.Push.SendWallet(player);
        }
        return new
        {
            bonus = new { booked, balance = player.Chips, nextStepAmountOverall = Amount(player), nextBook = SecondsToWait(player) },
        };
    }

    private sealed record Memory(DateTimeOffset Next);
}

using Backend.Core;

namespace Backend.Features;

/// <summary>A gift of chips that the player may fetch from the shop once a day.</summary>
public sealed class ShopBonus : IFeature
{
    private const long Chips = 350_000;

    private FeatureHost _host = null!;
    private TimedGift _gift = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        _gift = new TimedGift(host, nameof(ShopBonus), host.Day);
        host.WritingHeartbeat += (call, heartbeat) => heartbeat["dailyShopBonus"] = Json.ToNode(new
        {
            nextStepAmountOverall = Amount(call.Player),
            nextBook = _gift.SecondsToWait(call.Player),
        });
        host.Answer("bonuses/triggerDailyShopBonus", Fetch);
    }

    private long Amount(Player player) => _host.Goods.Raise(player, _host.Goods.Fit(player, Chips));

    private object Fetch(Call call)
    {
        var player = call.Player;
        var booked = _gift.Take(player, Amount(player));
        return new
        {
            bonus = new { booked, balance = player.Chips, nextStepAmountOverall = Amount(player), nextBook = _gift.SecondsToWait(player) },
        };
    }
}

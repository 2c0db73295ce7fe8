using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Says who may watch a video now, and gives chips for it, at most once in a while. Each video that was granted is worth one thing:
/// these chips, or what another feature gives for it.
/// </summary>
public sealed class Videos : IFeature
{
    private static readonly long[] Prizes = [1_500, 3_000, 7_500];

    private const string Granted = "granted-video";

    /// <summary>No video lasts longer.</summary>
    private static readonly TimeSpan LongestVideo = TimeSpan.FromMinutes(10);

    private FeatureHost _host = null!;
    private TimedGift _gift = null!;

    private sealed record Grant(DateTimeOffset Time);

    /// <summary>A player has watched a video for chips.</summary>
    public event Action<Player>? Watched;

    public void Register(FeatureHost host)
    {
        (_host, _gift) = (host, new TimedGift(host, nameof(Videos), TimeSpan.FromMinutes(10)));
        host.Answer("video/bookable", call =>
        {
            var nextVideo = _gift.SecondsToWait(call.Player);
            if (nextVideo == 0) host.Players.Remember(call.Player, Granted, new Grant(host.Now));
            return new { video = new { video = nextVideo == 0, nextVideo } };
        });
        host.Answer("video/bookRandom", Book);
        host.Answer("video/book", call =>
        {
            Book(call);
            return null;
        });
    }

    /// <summary>Whether the player was granted a video that he has got nothing for; now he has.</summary>
    public bool TryUse(Player player)
    {
        var grant = _host.Players.Recall<Grant>(player, Granted);
        _host.Players.Forget(Granted, player);
        return grant != null && _host.Now - grant.Time < LongestVideo;
    }

    private object Book(Call call)
    {
        var amounts = Prizes.Select(chips => _host.Goods.Fit(call.Player, chips)).ToList();
        var won = _gift.Take(call.Player, amounts[_host.Options.Draw(amounts.Count)]);
        if (won == 0) throw new Refusal(Refusal.NotAllowed, "The next video comes later.");
        _host.Players.Forget(Granted, call.Player);
        Watched?.Invoke(call.Player);
        return new { video = new { reward = Chips(won), otherRewards = amounts.Where(amount => amount != won).Select(Chips) } };
    }

    private static object Chips(long amount) => new { type = "currency", currency = "chips", amount = amount.ToString() };
}

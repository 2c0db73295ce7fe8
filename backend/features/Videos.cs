using Backend.Core;

namespace Backend.Features;

/// <summary>Chips for a watched video, at most once in a while.</summary>
public sealed class Videos : IFeature
{
    /// <summary>Shares of what the next level brings.</summary>
    private static readonly double[] Prizes = [0.05, 0.1, 0.25];

    private FeatureHost _host = null!;
    private TimedGift _gift = null!;

    public void Register(FeatureHost host)
    {
        (_host, _gift) = (host, new TimedGift(host, nameof(Videos), TimeSpan.FromMinutes(10)));
        host.Answer("video/bookable", call =>
        {
            var nextVideo = _gift.SecondsToWait(call.Player);
            return new { video = new { video = nextVideo == 0, nextVideo } };
        });
        host.Answer("video/bookRandom", Book);
        host.Answer("video/book", call =>
        {
            Book(call);
            return null;
        });
    }

    private object Book(Call call)
    {
        var amounts = Prizes.Select(share => (long)(Levels.Reward(call.Player.Level + 1) * share)).ToList();
        var won = _gift.Take(call.Player, amounts[_host.Options.Draw(amounts.Count)]);
        if (won == 0) throw new Refusal(Refusal.NotAllowed, "The next video comes later.");
        return new { video = new { reward = Chips(won), otherRewards = amounts.Where(amount => amount != won).Select(Chips) } };
    }

    private static object Chips(long amount) => new { type = "currency", currency = "chips", amount = amount.ToString() };
}

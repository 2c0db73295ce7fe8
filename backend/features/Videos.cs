using Backend.Core;

namespace Backend.Features;

/// <summary>Chips for a watched video, at most once in a while.</summary>
public sealed class Videos : IFeature
{
    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(10);

    /// <summary>Shares of what the next level brings.</summary>
    private static readonly double[] Prizes = [0.05, 0.1, 0.25];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("video/bookable", call =>
        {
            var nextVideo = SecondsToWait(call.Player);
            return new { video = new { video = nextVideo == 0, nextVideo } };
        });
        host.Answer("video/bookRandom", Book);
        host.Answer("video/book", call =>
        {
            Book(call);
            return null;
        });
    }

    private int SecondsToWait(Player player) => _host.Players.Recall<Memory>(player, nameof(Videos)) is { } memory
        ? (int)Math.Ceiling(Math.Max(0, (memory.Next - _host.Now).TotalSeconds))
        : 0;

    private object Book(Call call)
    {
        var player = call.Player;
        if (SecondsToWait(player) > 0) throw new Refusal(Refusal.NotAllowed, "The next video comes later.");
        var amounts = Prizes.Select(share => (long)(Levels.Reward(player.Level + 1) * share)).ToList();
        var won = amounts[_host.Options.Draw(amounts.Count)];
        player.Earn(won);
        _host.Players.Remember(player, nameof(Videos), new Memory(_host.Now + Pause));
        _host.Push.SendWallet(player);
        return new { video = new { reward = Chips(won), otherRewards = amounts.Where(amount => amount != won).Select(Chips) } };
    }

    private static object Chips(long amount) => new { type = "currency", currency = "chips", amount = amount.ToString() };

    private sealed record Memory(DateTimeOffset Next);
}

/*
 * Gives chips once a day, 1000 for each day of an unbroken row, and keeps the last day and the
 * count in a Cup note.
 */
using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>A daily gift: the longer the row of days, the more chips.</summary>
public sealed class MorningCup : IFeature
{
    public void Register(FeatureHost host) => host.Answer("morning-cup/drink", call =>
    {
        var last = host.Players.Recall<Cup>(call.Player, "morning-cup") ?? new Cup(default, 0);
        if (last.Day == host.Today) throw new Refusal(Refusal.NotAllowed, "The next cup comes tomorrow.");
        // Yesterday's cup continues the row, so the third day pays 3000; a gap or no cup yet
        // starts at 1.
        var days = last.Day == host.Today - host.Day ? last.Days + 1 : 1;
        host.Players.Remember(call.Player, "morning-cup", new Cup(host.Today, days));
        var reward = Reward.Chips(1000 * days);
        host.Goods.Book(call.Player, reward);
        return new { days, reward };
    });

    private sealed record Cup(DateTimeOffset Day, int Days);
}

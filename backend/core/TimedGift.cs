namespace Backend.Core;

/// <summary>Chips that a player gets once in a while.</summary>
public sealed class TimedGift(FeatureHost host, string name, TimeSpan pause)
{
    public int SecondsToWait(Player player) =>
        Due(player) is { } due ? (int)Math.Ceiling(Math.Max(0, (due - host.Now).TotalSeconds)) : 0;

    /// <summary>The unix second from which the next one is due; it does not change with the time that passes. 0 before the first.</summary>
    public long DueAt(Player player) => Due(player) is { } due ? due.ToUnixTimeSeconds() + 1 : 0;

    /// <summary>Books the chips and tells how many, 0 while it is too early.</summary>
    public long Take(Player player, long chips)
    {
        if (SecondsToWait(player) > 0) return 0;
        host.Goods.Book(player, Reward.Chips(chips));
        host.Players.Remember(player, name, new Gift(host.Now));
        return chips;
    }

    private DateTimeOffset? Due(Player player) => host.Players.Recall<Gift>(player, name) is { } last ? host.Due(last.Taken + pause, pause) : null;

    private sealed record Gift(DateTimeOffset Taken);
}

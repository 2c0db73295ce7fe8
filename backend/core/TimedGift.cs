namespace Backend.Core;

/// <summary>Chips that a player gets once in a while.</summary>
public sealed class TimedGift(FeatureHost host, string name, TimeSpan pause)
{
    public int SecondsToWait(Player player) =>
        Last(player) is { } last ? (int)Math.Ceiling(Math.Max(0, (last.Taken + pause - host.Now).TotalSeconds)) : 0;

    /// <summary>The unix second from which the next one is due; it does not change with the time that passes. 0 before the first.</summary>
    public long DueAt(Player player) => Last(player) is { } last ? (last.Taken + pause).ToUnixTimeSeconds() + 1 : 0;

    /// <summary>Books the chips and tells how many, 0 while it is too early.</summary>
    public long Take(Player player, long chips)
    {
        if (SecondsToWait(player) > 0) return 0;
        host.Goods.Book(player, Reward.Chips(chips));
        host.Players.Remember(player, name, new Gift(host.Now));
        return chips;
    }

    private Gift? Last(Player player) => host.Players.Recall<Gift>(player, name);

    private sealed record Gift(DateTimeOffset Taken);
}

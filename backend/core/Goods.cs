namespace Backend.Core;

/// <summary>
/// The one place that gives players something and takes it from them. Chips and jokers are known; every other kind
/// belongs to the feature that can use it, and until that feature exists nobody can offer it.
/// </summary>
public sealed class Goods
{
    public const string Chips = "chips", Jokers = "joker";

    /// <summary>The currency of the trophy gallery.</summary>
    public const string Trophies = "premiumshopcurrency";

    private readonly FeatureHost _host;
    private readonly Dictionary<string, Action<Player, Reward>> _kinds = [];
    private readonly Dictionary<string, Func<Reward, long, Reward>> _enlargers = [];
    private readonly Dictionary<string, Action<Player>> _tellers = [];

    /// <summary>By what part a player gets more of the chips that the house gives him for coming and for rising. Whoever knows that sets this.</summary>
    public Func<Player, double> ExtraChips { get; set; } = static _ => 0;

    /// <summary>How long the client needs to show what is being told now; bookings meanwhile are told afterwards.</summary>
    internal TimeSpan ShowTime { get; set; }

    /// <summary>Before something is given, whoever gives it.</summary>
    internal event Action<Reward>? Booking;

    internal Goods(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists goods (
                player text not null references players (id), kind text not null, amount integer not null check (amount >= 0),
                primary key (player, kind)
            ) without rowid
            """);
        host.Players.Deleting += player => host.Database.Run("delete from goods where player = $1", player.Id);
        Own(Chips, (player, reward) => player.Earn(reward.Amount), (reward, size) => reward with { Amount = reward.Amount * size });
        Own(Jokers, (player, reward) => player.EarnJokers((int)Math.Min(reward.Amount, int.MaxValue)));
    }

    /// <summary>This kind is counted here: <see cref="Balance"/> tells how many a player has, <see cref="TryPay"/> takes them.</summary>
    /// <param name="tell">Tells the client the new balance after every change. Chips and jokers need nothing of the kind.</param>
    public void Own(string kind, Action<Player>? tell = null)
    {
        Own(kind, (player, reward) => _host.Database.Run(
            "insert into goods (player, kind, amount) values ($1, $2, $3) on conflict do update set amount = amount + excluded.amount",
            player.Id, KindOf(kind), reward.Amount));
        if (tell != null) _tellers.Add(KindOf(kind), tell);
    }

    /// <summary>This kind is booked by its feature: a booster gets its spins, a card its place in the album.</summary>
    /// <param name="enlarge">Makes a reward so many times as large, for players with larger bets. Without it everybody gets as much.</param>
    public void Own(string kind, Action<Player, Reward> book, Func<Reward, long, Reward>? enlarge = null)
    {
        _kinds.Add(KindOf(kind), book);
        if (enlarge != null) _enlargers.Add(KindOf(kind), enlarge);
    }

    internal IEnumerable<string> Kinds => _kinds.Keys;

    public bool CanBook(Reward reward) => _kinds.ContainsKey(reward.Kind);

    /// <summary>
    /// The first of these that can be booked. What a player may win goes through here before he sees it: the wish first,
    /// then what he gets as long as no feature can use it. Ask during a call, when all features are there.
    /// </summary>
    public Reward Offer(params ReadOnlySpan<Reward> wishes)
    {
        foreach (var wish in wishes)
            if (CanBook(wish)) return wish;
        throw new ArgumentException($"Nothing here can use \"{(wishes.IsEmpty ? "" : wishes[0].Kind)}\", so it can't be offered.");
    }

    /// <summary>What a sum is for this player that is written for newcomers. Whatever is not reckoned in bets goes through here, prices too.</summary>
    public long Fit(Player player, long chips) => chips * _host.UsualBets.FactorFor(player);

    /// <summary>By how much rewards on show are larger for this player than for a newcomer: they grow with his bets, and what he has seen never shrinks.</summary>
    public long SizeFor(Player player, long? seen) => Math.Max(seen ?? 1, Fit(player, 1));

    /// <summary>More chips, or free spins at a larger bet: each kind grows in its own way, and of most there is as much for everybody.</summary>
    public Reward Fit(Player player, Reward reward) => Enlarge(reward, _host.UsualBets.FactorFor(player));

    /// <summary>The same for a size that was noted when the player saw it.</summary>
    public Reward Enlarge(Reward reward, long size) => _enlargers.TryGetValue(reward.Kind, out var enlarge) ? enlarge(reward, size) : reward;

    public Reward[] Fit(Player player, Reward[] rewards) => Array.ConvertAll(rewards, reward => Fit(player, reward));

    /// <summary>What the house gives for coming and for rising: loyal players get more of it.</summary>
    public long Raise(Player player, long chips) => chips + (long)(chips * ExtraChips(player));

    /// <summary>Gives the player what he has won. The client hears of it at once, or after the time that its screen needs to show it.</summary>
    public void Book(Player player, Reward reward, TimeSpan tellAfter = default) => Book(player, [reward], tellAfter);

    public void Book(Player player, IEnumerable<Reward> rewards, TimeSpan tellAfter = default)
    {
        var kinds = new HashSet<string>();
        foreach (var reward in rewards)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(reward.Amount);
            if (!_kinds.TryGetValue(reward.Kind, out var book)) throw new ArgumentException($"Nothing here can use \"{reward.Kind}\".");
            Booking?.Invoke(reward);
            book(player, reward);
            _host.Presents.Add(player, reward);
            kinds.Add(reward.Kind);
        }
        Tell(player, kinds, tellAfter);
    }

    public long Balance(Player player, string kind) => KindOf(kind) switch
    {
        Chips => player.Chips,
        Jokers => player.Jokers,
        var other => _host.Database.One("select amount from goods where player = $1 and kind = $2", row => row.GetInt64(0), player.Id, other),
    };

    /// <summary>Takes the amount, or nothing at all when the player has too little.</summary>
    public bool TryPay(Player player, string kind, long amount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(amount);
        var paid = KindOf(kind) switch
        {
            Chips => player.TryPay(amount),
            Jokers => player.TryPayJokers(amount),
            var other => amount == 0 || _host.Database.Run(
                "update goods set amount = amount - $3 where player = $1 and kind = $2 and amount >= $3", player.Id, other, amount) > 0,
        };
        if (paid) Tell(player, new HashSet<string> { KindOf(kind) }, default);
        return paid;
    }

    /// <summary>As <see cref="TryPay"/>; who has too little is refused, and nothing of the call is kept.</summary>
    public void Pay(Player player, string kind, long amount)
    {
        if (!TryPay(player, kind, amount)) throw new Refusal(Refusal.NotAllowed, $"There is not enough of \"{kind}\".");
    }

    internal static string KindOf(string name) => name.ToLowerInvariant() switch
    {
        "jokers" or "jackpotjoker" => Jokers,
        "secondarycurrency" => Trophies,
        var kind => kind,
    };

    private void Tell(Player player, IReadOnlySet<string> kinds, TimeSpan after)
    {
        if (after < ShowTime) after = ShowTime;
        if (after == default) Tell(player, kinds);
        else _host.After(after, () => Tell(_host.Players.Find(player.Id)!, kinds));
    }

    private void Tell(Player player, IReadOnlySet<string> kinds)
    {
        // The chips of a present come with the heartbeat that names it: until then no purse rises without a reason.
        if (!_host.Presents.IsGathering) _host.Push.SendWallet(player);
        foreach (var kind in kinds)
            if (_tellers.TryGetValue(kind, out var tell)) tell(player);
    }
}

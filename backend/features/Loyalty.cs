/*
 * Adds up points for rounds, payments and rewards, and derives a player's level, with its
 * benefits, from the total. Register has to run first: it sets the host and gives other features
 * functions that look up the player's tier anew at each call. The total and the months of gift and
 * offer form one Standing, read by Find and replaced whole by Keep. The level is not stored in it
 * but worked out by LevelFor, so a change to the tiers also moves players who already have points.
 * Clients read the state in the heartbeat and hear of a new level by a push from Earn.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Bets and payments give points, and points lift a player from stone to stone. Each brings him more of everything, and
/// every month a gift and an offer.
/// </summary>
public sealed class Loyalty : IFeature
{
    public const string Points = "loyaltypoints";

    /// <summary>
    /// A paid round with a bet of 2,300 chips brings 10 + 4 = 14 points before the tier's extra;
    /// the division drops the rest.
    /// </summary>
    private const int PointsForRound = 10, ChipsForPoint = 500, DaysInMonth = 30;

    /// <summary>The digits of its name are its price, for clients read it there.</summary>
    private const string Offer = "loyalty-offer-499";
    /// <summary>
    /// In cents; DescribeOffer shows it as 4.99. It has to change together with the digits in the
    /// name above.
    /// </summary>
    private const int OfferPrice = 499;

    /// <summary>
    /// A player's level is an index into this table, and so is a game's UnlockGroup. Points must
    /// rise from row to row and start at 0, or LevelFor finds a wrong tier or none. Chips, Shop and
    /// Status are shares, 0.05 being 5 per cent, while Jackpot is in whole per cent.
    /// </summary>
    private static readonly Tier[] Tiers =
    [
        new("none", 0, 0, 0, 0, 0),
        new("quartz", 1_500, 0.02, 0.02, 0, 5),
        new("amber", 4_000, 0.05, 0.05, 0, 15),
        new("opal", 9_000, 0.1, 0.1, 0.05, 25),
        new("jade", 20_000, 0.15, 0.15, 0.1, 35),
        new("sapphire", 45_000, 0.25, 0.2, 0.15, 45),
        new("ruby", 100_000, 0.4, 0.3, 0.2, 60, HasAdviser: true),
        new("emerald", 220_000, 0.6, 0.4, 0.25, 75, HasAdviser: true),
        new("diamond", 500_000, 1, 0.5, 0.3, 100, HasAdviser: true),
    ];

    private FeatureHost _host = null!;

    /// <summary>A player got so many points, his extra ones included.</summary>
    public event Action<Player, long>? Earned;

    /// <param name="Jackpot">Per cent by which the player's own jackpot grows faster.</param>
    private sealed record Tier(string Name, int Points, double Chips, double Shop, double Status, int Jackpot, bool HasAdviser = false);

    /// <param name="Gift">The month whose gift he has taken, by its beginning.</param>
    /// <param name="Offer">The month whose offer he has bought.</param>
    /// <param name="GiftBefore">As <paramref name="Gift"/>, the time before: a machine's clock that is put back opens no month again.</param>
    private sealed record Standing(long Points = 0, long Gift = 0, long Offer = 0, long GiftBefore = 0);

    public void Register(FeatureHost host)
    {
        _host = host;
        // Points handed out as a reward take the same way as those from play, so the tier's extra
        // comes on top: a reward of 2,000 becomes 2,200 for a jade player.
        host.Goods.Own(Points, (player, reward) => Earn(player, reward.Amount));
        host.Goods.ExtraChips = player => TierOf(player).Chips;
        host.Feature<Shop>().ExtraChips = player => TierOf(player).Shop;
        // The wheel wants whole per cent, so amber's 0.05 becomes 5. Rounding comes before the
        // cast, which would cut a product just below a whole number down by one.
        host.Feature<MagicWheel>().LoyaltyBonus = player => (int)Math.Round(100 * TierOf(player).Chips);
        host.Feature<Orvanta>().LoyaltyBonus = player => TierOf(player).Jackpot;
        host.Feature<Games>().Opening += (player, game) =>
        {
            if (game.UnlockGroup > LevelFor(Find(player).Points)) throw new Refusal(Refusal.NotAllowed, $"{game.Title} opens with the status {Tiers[game.UnlockGroup].Name}.");
        };
        host.RoundPlayed += round =>
        {
            // The points count at once; only the news of a new level waits, so that it doesn't
            // come before the reels have stopped.
            if (!round.IsFree) Earn(round.Player, PointsForRound + round.Bet / ChipsForPoint, FeatureHost.TimeForReels);
        };
        // One point for each cent: a payment of 4.99 brings 499 before the extra.
        host.PaymentMade += payment => Earn(payment.Player, payment.Cents);
        host.Sales.Sell(Offer, OfferPrice, sale =>
        {
            // Noting the month is what makes DescribeOffer stop showing the offer until the next
            // one begins.
            Keep(sale.Player, Find(sale.Player) with { Offer = Month });
            return OfferedGoods(sale.Player);
        });
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            heartbeat["loyalty"] = Json.ToNode(Describe(call.Player));
            heartbeat["loyaltyLevelUp"] = 0;
            if (DescribeOffer(call.Player) is { } offer) heartbeat["loyaltyOffer"] = Json.ToNode(offer);
            heartbeat["loyaltyLayers"] = Json.ToNode(DescribeGift(call.Player));
        };
        host.Answer("loyalty/allDetails", _ => new { loyaltyData = Tiers.Select((_, level) => Details(level)) });
        host.Answer("loyalty/claimSurprise", Claim);
    }

    private Reward[] OfferedGoods(Player player) => [Reward.Chips(_host.Goods.Fit(player, 1_200_000)), new Reward(Points, 2_000)];

    /// <summary>
    /// A month is a period of 30 of the host's days, not one of the calendar. Its beginning in Unix
    /// seconds serves as its name and is only compared for equality.
    /// </summary>
    private long Month => _host.StartOf(_host.Day * DaysInMonth).ToUnixTimeSeconds();

    private Standing Find(Player player) => _host.Players.Recall<Standing>(player, nameof(Loyalty)) ?? new Standing();

    private void Keep(Player player, Standing standing) => _host.Players.Remember(player, nameof(Loyalty), standing);

    /// <summary>
    /// The last tier whose threshold is reached: 3,999 points give 1, 4,000 give 2. Points below 0
    /// would give -1, which is no valid index.
    /// </summary>
    private static int LevelFor(long points) => Array.FindLastIndex(Tiers, tier => tier.Points <= points);

    public bool HasAdviser(Player player) => TierOf(player).HasAdviser;

    private Tier TierOf(Player player) => Tiers[LevelFor(Find(player).Points)];

    /// <summary>
    /// The extra follows the tier held before these points, even if they lift the player higher,
    /// and its fraction is dropped: 14 points at jade become 14 + 1 = 15. The total stops at
    /// int.MaxValue, but Earned reports the points before that cut. Its listeners already find the
    /// new total saved. A jump over several tiers sends one push, with the level reached.
    /// </summary>
    private void Earn(Player player, long points, TimeSpan tellAfter = default)
    {
        var standing = Find(player);
        var before = LevelFor(standing.Points);
        points += (long)(points * Tiers[before].Status);
        standing = standing with { Points = Math.Min(int.MaxValue, standing.Points + points) };
        Keep(player, standing);
        Earned?.Invoke(player, points);
        var level = LevelFor(standing.Points);
        if (level == before) return;
        void Tell() => _host.Push.Send(player.Id, "suite", "loyalty", new { level });
        if (tellAfter > default(TimeSpan)) _host.After(tellAfter, Tell);
        else Tell();
    }

    // ---- the monthly gift

    private bool HasGift(Player player) => Find(player) is var standing && LevelFor(standing.Points) > 0 && standing.Gift != Month && standing.GiftBefore != Month;

    /// <summary>
    /// The chips grow with the square of the level, before Fit adapts them to the player: level 3
    /// starts from 225,000 chips and brings 4 jokers.
    /// </summary>
    private Reward[] GiftFor(Player player, int level) => [Reward.Chips(_host.Goods.Fit(player, 25_000L * level * level)), Reward.Jokers(1 + level)];

    /// <summary>Pays once a month, however often it is asked for.</summary>
    private object Claim(Call call)
    {
        var player = call.Player;
        if (!HasGift(player)) return new { };
        var standing = Find(player);
        // Saved before the goods are booked, so whatever the booking sets off already finds the
        // gift taken. The old month moves to GiftBefore, which HasGift checks too.
        Keep(player, standing with { Gift = Month, GiftBefore = standing.Gift });
        _host.Goods.Book(player, GiftFor(player, LevelFor(standing.Points)));
        return new { };
    }

    // ---- what clients read

    private Dictionary<string, object> Details(int level) => new()
    {
        ["name"] = Tiers[level].Name,
        ["points"] = Tiers[level].Points,
        ["bonus_level_hourly_dlb"] = Tiers[level].Chips,
        ["bonus_purchase"] = Tiers[level].Shop,
        ["bonus_loyalty_points"] = Tiers[level].Status,
        ["bonus_personal_jackpot"] = Tiers[level].Jackpot / 100d,
        ["special_slots"] = _host.Feature<Games>().Special.Any(game => game.UnlockGroup <= level),
        ["special_jackpots"] = false,
        ["phone_service"] = Tiers[level].HasAdviser,
        ["monthly_surprise"] = level > 0,
        ["status_drop"] = false,
        ["status_drop_threshold"] = 0,
    };

    /// <summary>
    /// Here "points" is the threshold of the tier and "currentPoints" what the player has.
    /// </summary>
    private Dictionary<string, object> Describe(Player player)
    {
        var points = Find(player).Points;
        return new(Details(LevelFor(points))) { ["level"] = LevelFor(points), ["currentPoints"] = points };
    }

    /// <summary>
    /// Null without a tier or once this month's offer is bought; the heartbeat then leaves the key
    /// out.
    /// </summary>
    private object? DescribeOffer(Player player)
    {
        var standing = Find(player);
        return LevelFor(standing.Points) == 0 || standing.Offer == Month ? null
            : new { slug = Offer, price = OfferPrice / 100m, currency = "EUR", priceFormat = "{0} €", goods = OfferedGoods(player) };
    }

    /// <summary>
    /// Holds one entry or none. The goods come from GiftFor, as in Claim, so a player who rises
    /// before claiming gets the gift of the higher level.
    /// </summary>
    private object[] DescribeGift(Player player)
    {
        if (!HasGift(player)) return [];
        var standing = Find(player);
        var level = LevelFor(standing.Points);
        return [new { type = "monthly-surprise", data = new { level, collectedPoints = standing.Points, details = new { items = GiftFor(player, level) } } }];
    }
}

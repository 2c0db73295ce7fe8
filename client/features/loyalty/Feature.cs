/*
 * Keeps the player's loyalty status and turns it into names, progress figures, offers and a
 * monthly gift for the rest of the client. Two sources feed it: a request fills the table of
 * levels, while each heartbeat brings the player's own state to SetLoyaltyData, which hands the
 * pieces to the Parse methods. The table may arrive later than the first heartbeat, so what reads
 * it must also work without it. When a gift has been taken, ForgetGift notes a news count by which
 * SetLoyaltyData recognises heartbeats that are too old to be believed about gifts and layers.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.LevelUp;
using Source.Features.Loyalty.Network;
using Source.Features.Loyalty.Network.Response;
using Source.Network.Endpoints.Heartbeat;
using OfferType = Source.Features.Loyalty.Scenes.LoyaltyOfferScene.OfferType;

namespace Source.Features.Loyalty;

/// <summary>What a level brings; parts of one, 0.15 for 15 %.</summary>
public record struct LoyaltyAdvantages(
    float ExtraChips, float ShopBonus, float StatusPoints, float PersonalJackpot, bool MonthlyGift, bool VipSupport, bool SpecialSlots, bool SpecialJackpots);

/// <summary>An empty one has no rewards.</summary>
public record struct LoyaltyOffer(
    OfferType OfferType, string? OfferSlug, List<RewardHelper.Reward>? Rewards, int MissingPoints, int CurrentLevel, int CollectedPoints, int NewLevel, int PriceTier);

public record struct MonthlyGift(List<RewardHelper.Reward> Rewards);

/// <summary>The player's loyalty status, from 0 (none) to 8, and what it brings him.</summary>
public sealed class Feature() : BaseFeature<Feature>("loyalty"), ILevelBonus
{
    public const string OfferLayerAddress = "loyalty/scenes/LoyaltyOffer", OverviewAddress = "loyalty/scenes/Loyalty";

    private const string GiftAddress = "loyalty/scenes/LoyaltyGift", GiftType = "monthly-surprise";

    /// <summary>
    /// The index is the level, so the order matters and the last index is the highest level that
    /// Known lets through.
    /// </summary>
    private static readonly string[] LoyaltyLevelSlugs = ["none", .. TextIcons.LoyaltySymbols];

    /// <summary>
    /// ForgetGift sets _newsAtClaim. If it is 7, a heartbeat with NewsBefore 6 has its layers
    /// ignored, and one with 7 is read again.
    /// </summary>
    private int _level, _points, _levelUpLoyaltyReward, _newsAtClaim;
    /// <summary>
    /// Null until LoadAsync has succeeded. The position in the list is the level.
    /// </summary>
    private List<AllDetailsResponse.LoyaltyLevelDetails>? _levels;

    public int Level { get => _level; set => Set(ref _level, value); }
    public int Points { get => _points; set => Set(ref _points, value); }
    public int LevelUpLoyaltyReward { get => _levelUpLoyaltyReward; set => Set(ref _levelUpLoyaltyReward, value); }

    /// <summary>
    /// Has a plain setter, as Offer and Gift do: unlike Level and Points, a change here is not
    /// announced until somebody calls SetDirty.
    /// </summary>
    public LoyaltyAdvantages Benefits { get; private set; }

    /// <summary>This month's; empty when there is none.</summary>
    public LoyaltyOffer Offer { get; private set; }

    /// <summary>This month's, as long as it waits.</summary>
    public MonthlyGift? Gift { get; private set; }
    /// <summary>
    /// One list for good, cleared and refilled in place, so whoever holds on to it sees it change
    /// with the next layers.
    /// </summary>
    public List<LoyaltyOffer> LoyaltyLayersOffers { get; } = [];

    public float ExtraChips => Benefits.ExtraChips;

    /// <summary>
    /// Marks the feature dirty on every assignment, even when the value stays the same.
    /// </summary>
    private void Set(ref int field, int value)
    {
        field = value;
        SetDirty();
    }

    // ---- names and levels

    /// <summary>A level that is new to this version is shown as the last one it knows.</summary>
    public static int Known(int level) => Math.Clamp(level, 0, LoyaltyLevelSlugs.Length - 1);

    public static string SlugOf(int level) => LoyaltyLevelSlugs[Known(level)];
    public static string GetLoyaltyLevelName(int level) => App.Instance.Localization.GetTranslatedText("loyalty." + SlugOf(level));
    public static string GetLoyaltyLevelIconAddress(int level) => "profile/loyalty/ico_" + SlugOf(level);

    /// <summary>The text that names a level.</summary>
    public static string TextOf(int level) => $"loyalty.level_{Known(level)}";

    public string LevelSlug => SlugOf(Level);
    public string LevelName => GetLoyaltyLevelName(Level);
    public string LevelIconAddress => GetLoyaltyLevelIconAddress(Level);

    public AllDetailsResponse.LoyaltyLevelDetails? GetLevelDetails(int level) => level < 0 ? null : _levels?.ElementAtOrDefault(level);

    /// <summary>
    /// The top is either the last level with a name here or the last in the loaded table. With five
    /// entries level 4 is the top, as 5 &lt;= 4 + 1, and level 3 is not. Before the table is there,
    /// only the first test counts.
    /// </summary>
    public bool UserIsMaxLevel => Level >= Known(int.MaxValue) || _levels != null && _levels.Count <= Level + 1;

    /// <summary>From so many on the next level is the player's; 0 as long as nobody knows.</summary>
    public int PointsToLevelUp => (GetLevelDetails(Level + 1) ?? GetLevelDetails(Known(int.MaxValue)))?.Points ?? 0;

    /// <summary>The part of the way that is done.</summary>
    public float Progress => UserIsMaxLevel ? 1 : PointsToLevelUp > 0 ? (float)Points / PointsToLevelUp : 0;

    public string ProgressText => UserIsMaxLevel ? Points.ToChipString() : $"{Points.ToChipString()} / {PointsToLevelUp.ToChipString()}";

    // ---- its life

    protected override Task InitializeAsync()
    {
        // The task returned below is already complete, so nobody who awaits it may count on the
        // table being there.
        Learn(LoadAsync);
        App.Instance.Data.HeartbeatReceived += SetLoyaltyData;
        App.Instance.Socket.AddParser("suite_user_loyalty", new LoyaltyParser());
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "loyalty/teaser/Feature Teaser");

    protected override bool HasUserNotification() => Gift != null;

    private async Task<bool> LoadAsync()
    {
        // An answer without levels leaves the old table in place and reports failure to the
        // caller.
        if (await new AllDetailsRequest().RequestAsync() is not { LoyaltyData: { } levels }) return false;
        _levels = levels;
        SetDirty();
        return true;
    }

    // ---- what the heartbeat tells

    public void SetLoyaltyData(HeartbeatRequest request)
    {
        if (request.ObjectResponse is not { } heartbeat) return;
        // One that was on its way while the player took his gift still offers it.
        if (request.NewsBefore >= _newsAtClaim) ParseLayers(heartbeat["loyaltyLayers"] as JArray);
        ParseLoyalty(heartbeat);
        // Unlike the layers, the offer is replaced each time: a heartbeat without one clears it.
        ParseOffer(heartbeat["loyaltyOffer"] as JObject);
        SetDirty();
    }

    private void ParseLoyalty(JObject heartbeat)
    {
        // Only a whole number counts; a missing, null or otherwise typed entry keeps the last
        // reward.
        if (heartbeat["loyaltyLevelUp"] is JValue { Type: JTokenType.Integer } reward) LevelUpLoyaltyReward = (int)reward;
        if (heartbeat["loyalty"] is not JObject entry || entry.ToObject<LoyaltyResponseData>() is not { } loyalty) return;
        (Level, Points) = (loyalty.Level, loyalty.CurrentPoints);
        // Level must be set before this, because one of the benefits is worked out from it and not
        // read from the entry.
        Benefits = new LoyaltyAdvantages(
            loyalty.BonusLevelHourlyDlb, loyalty.BonusPurchase, loyalty.BonusLoyaltyPoints, LoyaltyResponseData.OrvantaBenefit(Level),
            loyalty.MonthlySurprise, loyalty.PhoneService, loyalty.SpecialSlots, loyalty.SpecialJackpots);
    }

    /// <summary>
    /// No entry gives the default, whose Rewards are null; an offer without goods has an empty list
    /// instead. Readers must expect both.
    /// </summary>
    private void ParseOffer(JObject? entry) => Offer = entry?.ToObject<LoyaltyOfferResponseData>() is { } offer
        ? new LoyaltyOffer { OfferSlug = offer.Slug, PriceTier = offer.Slug.ToInt(), Rewards = ToRewards(offer.Goods) }
        : default;

    private static List<RewardHelper.Reward> ToRewards(List<SerializedReward>? goods) => [.. (goods ?? []).Select(reward => reward.ToReward())];

    private void ParseLayers(JArray? layers)
    {
        // Without news all is as before.
        if (layers is not { Count: > 0 }) return;
        // Layers that do arrive are the whole truth: a gift or an offer that is not among them is
        // gone.
        LoyaltyLayersOffers.Clear();
        Gift = null;
        foreach (var layer in layers.OfType<JObject>())
        {
            // A gift layer without items still becomes a gift with no rewards. It counts as a
            // notification, but is not suggested below.
            if (layer.ReadText("type") == GiftType) Gift = new MonthlyGift(ToRewards(layer.ToObject<LoyaltyGiftResponseData>()?.Data?.Details?.Items));
            else if (ReadOffer(layer) is { } offer) LoyaltyLayersOffers.Add(offer);
        }
        // The condition reads Gift when it is called, not now, so a gift taken in the meantime no
        // longer qualifies.
        if (Gift is { Rewards.Count: > 0 }) App.Instance.Scenes.Conductor.Suggest(Unasked.Gift, GiftAddress, new SceneParameter("gift", Gift), () => Gift != null);
    }

    private static LoyaltyOffer? ReadOffer(JObject layer)
    {
        if (layer["data"] is not JObject data || layer.ToObject<LoyaltyLayersOfferResponseData>()?.Data is not { } offer) return null;
        // Some layers carry slug and goods one step deeper. Only those two come from there; points
        // and levels are still read from the layer's own data.
        if (data["goods"] == null && data["specialOffer"] is JObject special)
            (offer.Slug, offer.Goods) = (special.ReadText("slug"), special["goods"]?.ToObject<List<SerializedReward>>() ?? []);
        var type = layer.ReadText("type") switch
        {
            "level-dropped" => OfferType.StateDown,
            "regulation-drop" => OfferType.HoldState,
            "regulation-offer" => OfferType.LastChance,
            _ => OfferType.Default,
        };
        return new LoyaltyOffer(type, offer.Slug, ToRewards(offer.Goods), offer.MissingPoints, offer.CurrentLevel, offer.CollectedPoints, offer.NewLevel, offer.Slug.ToInt());
    }

    public void OpenGift() => App.Instance.Scenes.ShowPopupScene(GiftAddress, new SceneParameter("gift", Gift));

    /// <summary>It is the player's; the next one is a new surprise.</summary>
    internal void ForgetGift()
    {
        (Gift, _newsAtClaim) = (null, App.Instance.Data.User.NoteNews());
        SetDirty();
    }

    public void OpenOfferLayer() => App.Instance.Scenes.ShowPopupScene(OfferLayerAddress);
    public void OpenOverview() => App.Instance.Scenes.ShowOverlayScene(OverviewAddress);
}

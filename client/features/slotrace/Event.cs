/*
 * Holds the ladder of rewards and reports it, with the player's flag count, through
 * RewardsUpdated. The ladder comes from the initial data, from RequestLevelRewards or from the
 * answer to a collected step, and each time goes through SetLevelRewards. The flags themselves
 * stay in the inventory, whose ItemAdded is followed while the event is active.
 */
using Source.Data.Inventory;
using Source.Events.Competition2Shared;
using Source.Events.Competition2Shared.Endpoints;
using LevelReward = Source.Events.Competition2Shared.Endpoints.InitDataResponse.LevelReward;

namespace Source.Events.SlotRace;

/// <summary>Five laps beside the player's game. They bring flags, and flags climb a ladder of rewards.</summary>
public sealed class Event() : CompetitionEvent<Event>("slotrace", "SLOT-RACE", LogTag)
{
    public const string LogTag = "event_slotrace", HelpScene = "slotrace/Help", LadderScene = "slotrace/Flag Bonus";

    /// <summary>
    /// Both the key of the flags in the inventory and the item type that OnItemAdded waits for.
    /// </summary>
    private const string Flags = "slot-race";
    /// <summary>
    /// Seconds RefreshAfterCollect waits before it asks for the ladder. The session is reloaded
    /// only once that ladder has arrived.
    /// </summary>
    private const double BeforeRefresh = 0.5;

    // Whoever holds it sees every change.
    private readonly List<LevelReward> _levelRewards = [];

    /// <summary>The ladder or the player's flags may have changed.</summary>
    public event Action<List<LevelReward>, long>? RewardsUpdated;

    public static long FlagCount => App.Instance.Data.User.Inventory.GetAvailableAs<long>(Flags);

    public List<LevelReward> Rewards => _levelRewards;

    protected override bool HasUserNotification() => base.HasUserNotification() || _levelRewards.Exists(reward => reward.IsCollectable);

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        // Deactivate takes this back. Activating twice without it would report each new flag
        // twice.
        App.Instance.Data.User.Inventory.ItemAdded += OnItemAdded;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Data.User.Inventory.ItemAdded -= OnItemAdded;
    }

    private void OnItemAdded(InventoryItem item)
    {
        // The ladder is the same as before; only the count is new.
        if (item.Type == Flags) RewardsUpdated?.Invoke(_levelRewards, FlagCount);
    }

    protected override void OnInitialData(InitDataResponse answer) => SetLevelRewards(answer.Config.Rewards);

    public void SetLevelRewards(List<LevelReward> rewards)
    {
        // The list is refilled, not replaced, so that its holders keep seeing the current ladder.
        // Never pass Rewards itself in: it would be emptied before it is copied.
        _levelRewards.Clear();
        _levelRewards.AddRange(rewards);
        RewardsUpdated?.Invoke(_levelRewards, FlagCount);
    }

    /// <summary>
    /// The ladder is stored and RewardsUpdated raised before onLoaded runs.
    /// </summary>
    public void RequestLevelRewards(Action<List<LevelReward>>? onLoaded = null, Action? onFailed = null) => new InitDataRequest().ForceRequest(answer =>
    {
        SetLevelRewards(answer.Config.Rewards);
        onLoaded?.Invoke(_levelRewards);
    }, _ => onFailed?.Invoke());

    /// <summary>Whether the backend has paid it.</summary>
    public async Task<bool> CollectLevelReward(int rewardLevel)
    {
        // No answer means not paid. Otherwise the check below looks at the ladder that the
        // request's HandleResponse has stored: if no step is marked collected right after one was,
        // the ladder has begun anew.
        if (await new Network.CollectLevelRequestRequest(rewardLevel).RequestAsync() == null) return false;
        // The highest step takes the flags with it, and the ladder begins anew.
        if (!_levelRewards.Exists(reward => reward.IsCollected)) App.Instance.Session.Reload(true);
        return true;
    }

    /// <summary>The flags of a race are booked: ladder and inventory catch up.</summary>
    public void RefreshAfterCollect() => this.DelayAction(() => RequestLevelRewards(_ => App.Instance.Session.Reload(false)), BeforeRefresh);

    /// <summary>
    /// The key is passed by ref, so the caller goes on with the remapped one.
    /// </summary>
    public override void HandleReward(ref string key, SerializedReward serializedReward) => RewardHelper.RemapKey(ref key, "avatar", "cosmetic");

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "slotrace/teaser/EventFeature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "slotrace/teaser/EventBar Teaser");
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "slotrace/teaser/GameViewTeaser");
    public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, "slotrace/teaser/Big Teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "slotrace/teaser/Slotrace Tab");
}

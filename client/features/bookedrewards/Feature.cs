using Outdated.BookedRewards;
using Source.Core.Data.Inventory;
using Source.Features.NativeOffers.Network.Requests;

namespace Source.Features.BookedRewards;

/// <summary>Tells the player what he got while he was away, or elsewhere: his inventory keeps it until he has seen it.</summary>
public sealed class Feature() : BaseFeature<Feature>("bookedrewards")
{
    private const string Item = "booked-rewards";

    /// <summary>The first are known to the purse. The others a heartbeat that was on its way may still name.</summary>
    private readonly HashSet<int> _heldBack = [], _seen = [];

    /// <summary>What the last heartbeat named.</summary>
    private static IEnumerable<InventoryPlusItem> Presents => App.Instance.Data.User.Inventory.Available.OfType<InventoryPlusItem>().Where(item => item.Type == Item);

    private InventoryPlusItem[] Waiting => [.. Presents.Where(present => !_seen.Contains(present.Id))];

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += _ =>
        {
            // The backend may not have heard of it.
            foreach (var present in Presents.Where(present => _seen.Contains(present.Id))) Confirm(present);
            Suggest();
        };
        Suggest();
        return Task.CompletedTask;
    }

    /// <summary>
    /// What waits comes together; what came while such a window is open, with the next heartbeat. What the player has seen on another
    /// device is not named any more.
    /// </summary>
    private void Suggest()
    {
        var (scenes, presents) = (App.Instance.Scenes, Waiting);
        if (presents.Length == 0 || scenes.IsSceneOpen(BookedRewardsScene.Address)) return;
        if (!scenes.Conductor.IsWaiting(BookedRewardsScene.Address)) _heldBack.Clear();
        App.Instance.Purse.HoldBackForPopup(BookedRewardsScene.Address, RewardsIn(presents.Where(present => _heldBack.Add(present.Id))), mayBeCounted: true);
        scenes.Conductor.Suggest(Unasked.Win, BookedRewardsScene.Address, new SceneParameter("rewards", RewardsIn(presents)) { ["late"] = true },
            isWanted: () => presents.All(present => Waiting.Any(still => still.Id == present.Id)), shown: _ => Array.ForEach(presents, NoteSeen));
    }

    /// <summary>The screen of an event that is over was still open, and has shown him the same.</summary>
    public void NoteSeen(IEnumerable<RewardHelper.Reward> shown)
    {
        var seen = SumsOf(shown);
        if (Array.Find(Waiting, present => SumsOf(RewardsIn([present])).SetEquals(seen)) is not { } same) return;
        NoteSeen(same);
        Suggest();
    }

    private void NoteSeen(InventoryPlusItem present)
    {
        if (_seen.Add(present.Id)) Confirm(present);
    }

    private static void Confirm(InventoryPlusItem present) => _ = BaseRequest.SendUnaskedAsync(() => new TrackOfferImpressionRequest($"{present.Id}").RequestAsync());

    private static HashSet<(string Key, long Amount)> SumsOf(IEnumerable<RewardHelper.Reward> rewards) =>
        [.. rewards.GroupBy(reward => reward.Key, (key, same) => (key, same.Sum(reward => reward.Amount)))];

    private static List<RewardHelper.Reward> RewardsIn(IEnumerable<InventoryPlusItem> presents) =>
        [.. presents.SelectMany(present => present.Value["rewards"]?.ToObject<SerializedReward[]>() ?? []).Together().Select(reward => reward.ToReward())];
}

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

    /// <summary>What screens have shown since the last heartbeat. The next one may name it.</summary>
    private readonly List<(int News, HashSet<(string Key, long Amount)> Sums)> _shown = [];

    /// <summary>What the last heartbeat named.</summary>
    private static IEnumerable<InventoryPlusItem> Presents => App.Instance.Data.User.Inventory.Available.OfType<InventoryPlusItem>().Where(item => item.Type == Item);

    private InventoryPlusItem[] Waiting => [.. Presents.Where(present => !_seen.Contains(present.Id))];

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += heartbeat =>
        {
            // The backend may not have heard of it.
            foreach (var present in Presents.Where(present => _seen.Contains(present.Id))) Confirm(present);
            Recognize();
            // One that was on its way does not know of it yet.
            _shown.RemoveAll(shown => shown.News <= heartbeat.NewsBefore);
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

    /// <summary>A screen has just shown this to the player, and lets it fly. If it is a present, he is not told of it again.</summary>
    public void NoteSeen(IEnumerable<RewardHelper.Reward> shown)
    {
        _shown.Add((App.Instance.Data.User.NoteNews(), SumsOf(shown)));
        Recognize();
        Suggest();
    }

    private void Recognize() => _shown.RemoveAll(shown =>
    {
        if (Array.Find(Waiting, present => SumsOf(RewardsIn([present])).SetEquals(shown.Sums)) is not { } same) return false;
        NoteSeen(same);
        if (_heldBack.Remove(same.Id)) App.Instance.Purse.LetGoForPopup(BookedRewardsScene.Address, RewardsIn([same]));
        return true;
    });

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

/*
 * Shows a single booster from the inventory and passes taps and purchases on to it. The booster is
 * looked up anew on each use and not kept, so the event handlers ignore what they are given and
 * simply refresh. Subscriptions last from OnEnable to OnDisable.
 */
using Source.Features.BoosterInventoryV2;
using Source.Features.BoosterInventoryV2.Components;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Events.SpinCup.Views.Components;

/// <summary>The booster that doubles points: a tap starts it, or leads to more spins of it.</summary>
public sealed class BoosterPrefab : Component
{
    private const string Strength = "2";

    public BoosterItemV2? boosterItemView;

    /// <summary>
    /// This Feature belongs to the booster inventory. While it is null Booster is null too, and the
    /// view stays hidden.
    /// </summary>
    private static Feature? Inventory => Feature.Instance;
    private static BoosterData? Booster => Inventory?.GetBooster(BoosterTypes.SpincupBooster, Strength);

    protected override void OnEnable()
    {
        boosterItemView!.OnTap += Start;
        boosterItemView.OnBuy += Buy;
        if (Inventory is { } inventory)
        {
            inventory.OnBoosterStatusChanged += OnStatusChanged;
            inventory.OnBoosterSpinsDecreased += OnSpinsDecreased;
            inventory.Updated += OnUpdated;
        }
        // Runs even without an inventory, and catches up on changes that came while the component
        // was disabled.
        Refresh();
    }

    protected override void OnDisable()
    {
        boosterItemView!.OnTap -= Start;
        boosterItemView.OnBuy -= Buy;
        if (Inventory is not { } inventory) return;
        inventory.OnBoosterStatusChanged -= OnStatusChanged;
        inventory.OnBoosterSpinsDecreased -= OnSpinsDecreased;
        inventory.Updated -= OnUpdated;
    }

    private void OnStatusChanged(Dictionary<string, CategoryData> categories) => Refresh();
    private void OnSpinsDecreased(List<BoosterData> boosters) => Refresh();
    private void OnUpdated(Feature inventory) => Refresh();

    private void Refresh()
    {
        var booster = Booster;
        boosterItemView!.SceneObject.SetActive(booster != null);
        boosterItemView.Initialize(booster);
    }

    private static void Start(BoosterItemV2 item)
    {
        // Only a booster with the status Open is activated; in any other state the tap does
        // nothing. The answer is not awaited.
        if (Booster is { Status: BoosterStatus.Open } booster) _ = Inventory!.SendActivateUserBoosterRequest(booster.Type!, booster.Multiplier!);
    }

    private static void Buy(BoosterItemV2 item, BoosterPurchaseTypes purchaseType) => Inventory!.OpenBuySpinsLayer(item.Data!, purchaseType);
}

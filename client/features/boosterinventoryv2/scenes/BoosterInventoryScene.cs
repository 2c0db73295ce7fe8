/*
 * Runs the booster screen from its opening to its end. Initialize subscribes to the inventory and
 * to payments, then leads through the splash screen on a first visit and the check for free
 * boosters to BuildRows, which fills the shelves once. From then on inventory updates refresh the
 * shelves and the still, and a started booster is poured. Three flags keep this order, because
 * answers and closing layers may call back at any time, even when the scene is closing.
 */
using Source.Core.Payment;
using Source.Features.BoosterInventoryV2.Components;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Scenes;

/// <summary>The potion shelf: what the player has, what runs, and what more of it costs.</summary>
public sealed class BoosterInventoryScene : SceneController
{
    public const string HeaderAddress = "boosterinventoryv2/Images/v3/topbar";

    public CategoriesController? categoriesController;
    public BoosterSale? boosterSale;
    public SkinableImage? header;
    public Jukebox? jukebox;

    /// <summary>What runs, large.</summary>
    public Still? still;

    private string? _startCategory;
    private bool _hasRows, _isReady, _isReloading;

    private static Feature Inventory => Feature.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        _startCategory = parameter.GetValueAs<string>("startCategory");
        Inventory.OnBoosterStatusChanged += UpdateBoostersStatus;
        Inventory.Updated += UpdateInventoryData;
        App.Instance.Payment.Success += OnPaymentSuccess;
        SetUpSale();
        // Nothing is known to run yet, so the still shows its empty state until BuildRows.
        still!.Show(null);
        if (LocalStorage.GetPlayerPref(Feature.VisitedKey, 0) != 0) CheckFreeBoosters();
        else
        {
            Inventory.OpenSplashscreenLayer(CheckFreeBoosters);
            LocalStorage.SetPlayerPref(Feature.VisitedKey, 1);
        }
    }

    /// <summary>What is for free comes before what costs something.</summary>
    private void CheckFreeBoosters()
    {
        if (!this.IsAlive() || IsClosing) return;
        _ = Inventory.SendFreeBoostersRequest(boosters =>
        {
            if (!this.IsAlive() || IsClosing) return;
            if (boosters.Count == 0) BuildRows();
            else Inventory.OpenFreeBoostersLayer(boosters, BuildRows);
        });
    }

    private void BuildRows()
    {
        // Several paths lead here: the closed layer, the answer without free boosters, and the
        // update after a load. The flags let only one of them build, and none once a reload has
        // begun.
        if (!this.IsAlive() || IsClosing || _isReloading || _hasRows) return;
        // Set before the load below, because UpdateInventoryData builds the rows only when this is
        // true.
        _isReady = true;
        if (Inventory.BoosterCategories is not { } boosters)
        {
            _ = Inventory.Load(true, null, ModifiedBy.Get); // the rows follow
            return;
        }
        _hasRows = true;
        categoriesController!.Initialize(boosters, _startCategory, jukebox);
        // A booster running in the start category goes first, then any other that runs; with
        // neither, null leaves the still empty.
        still!.Show(Inventory.GetActiveBoosterFromCategory(_startCategory ?? "") ?? Inventory.ActiveBoosters.FirstOrDefault());
    }

    private void SetUpSale()
    {
        header?.Address = Feature.HasSaleBooster ? HeaderAddress + "-sale" : HeaderAddress;
        boosterSale!.Initialize(Feature.HasSaleBooster ? Inventory.BoosterCategories!.Sale : null);
    }

    private void UpdateInventoryData(Feature inventory)
    {
        // Alone in a developer's window it is no overlay, and simply goes on.
        if (inventory.Reasons.Contains(ModifiedBy.BookFreeBoosters) && App.Instance.Scenes.IsOverlayVisible())
        {
            // Set before the reload, so that a callback still to come doesn't build rows in the
            // scene that is being replaced.
            _isReloading = true;
            App.Instance.Scenes.ReloadCurrentOverlayScene();
            return;
        }
        SetUpSale();
        if (!_hasRows)
        {
            // Data that comes while free boosters are still being checked waits: BuildRows reads
            // it from the inventory later.
            if (_isReady) BuildRows();
            return;
        }
        // One update may carry several reasons, and a purchase among them outweighs the rest: with
        // Get and Purchase the shelves are told Unlock, and the sound of buying plays.
        bool isBought = inventory.Reasons.Any(reason => reason is ModifiedBy.Purchase or ModifiedBy.Unlock);
        categoriesController!.UpdateView(inventory.BoosterCategories!.DataByType, isBought ? ModifiedBy.Unlock : inventory.ModifiedBy);
        still!.Refresh();
        if (isBought) categoriesController.PlaySfx("booster_buy", false);
    }

    private void UpdateBoostersStatus(Dictionary<string, CategoryData> categories)
    {
        if (!_hasRows) return;
        categoriesController!.UpdateView(categories, ModifiedBy.Select);
        // Pours the first running booster among the changed categories; when none of them runs,
        // the still stays as it is.
        if (categories.Values.Select(category => category.GetActiveBooster()).FirstOrDefault(booster => booster != null) is { } started) still!.Pour(started);
        categoriesController.PlaySfx("booster_active", false);
    }

    /// <summary>
    /// Fetches the inventory anew after a payment; the reason Purchase is what UpdateInventoryData
    /// treats as bought.
    /// </summary>
    private void OnPaymentSuccess(StoreProduct product) => _ = Inventory.SendGetUserBoosterRequest(null, ModifiedBy.Purchase);

    public void OnTapInfo() => Inventory.OpenInfoLayer();

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        _ = Inventory.SendGetUserBoosterRequest(null, ModifiedBy.Get);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The app or the feature may already be gone when the scene is destroyed, hence the
        // checks. Handlers left behind would be called on a dead scene.
        if (App.Instance is { } app) app.Payment.Success -= OnPaymentSuccess;
        if (Inventory is not { } inventory) return;
        inventory.OnBoosterStatusChanged -= UpdateBoostersStatus;
        inventory.Updated -= UpdateInventoryData;
    }
}

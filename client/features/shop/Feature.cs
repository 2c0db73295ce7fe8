using Source.Core.Payment;
using Source.Features.Shop.Network;
using Source.Features.Shop.Scenes;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.Shop;

/// <summary>What is doubled during a happy hour.</summary>
public enum PaymentMultipliers { Chips, Jokers, FreeSpins }

/// <summary>The service behind the shop: it fetches the catalogue and its prices, and knows the happy hours.</summary>
public sealed class Feature() : BaseFeature<Feature>("shop")
{
    private const string Retry = "shoploadproducts-retry";
    private const int MostTries = 3;
    private const double AfterStart = 10;

    /// <summary>Seconds between a failed load of the prices and the next one, at least 2.</summary>
    public int productLoadRetryDelay = 2;

    private readonly OrderedDictionary<PaymentMultipliers, HeartbeatResponse.Multiplier> _activePaymentMultipliers = [];
    private int _loads;

    public event Action<ShopInitDataResponse>? ShopDataLoaded;

    /// <summary>The catalogue could not be had; a screen that waits for it offers another try.</summary>
    public event Action? ShopDataFailed;

    public event Action<StoreProduct[]>? PricePointsLoaded;

    public static string CouponSceneAddress => "shop/Scenes/RedeemCoupon";

    /// <summary>Those that run at this moment.</summary>
    public IReadOnlyDictionary<PaymentMultipliers, HeartbeatResponse.Multiplier> ActivePaymentMultipliers
    {
        get
        {
            foreach (var kind in _activePaymentMultipliers.Where(entry => !entry.Value.Active).Select(entry => entry.Key).ToArray()) _activePaymentMultipliers.Remove(kind);
            return _activePaymentMultipliers;
        }
    }

    public bool AnyPaymentMultisActive => ActivePaymentMultipliers.Count > 0;

    private static PaymentManager Payment => App.Instance.Payment;

    public static void OpenShop(ShopCategory goTo) => App.Instance.Scenes.ShowOverlayScene(SceneHelper.Shop,
        goTo == ShopCategory.None ? null : new SceneParameter("goto", goTo.ToString().ToLowerInvariant()));

    /// <summary>Leads to a shelf of the shop that the player is looking at.</summary>
    /// <returns>Whether he is.</returns>
    public static bool GoTo(string category)
    {
        if (Scene.FindAnywhere<ShopScene>() is not { IsClosing: false, SceneObject.ActiveInHierarchy: true } shop) return false;
        shop.HandleMessage(new SceneParameter("goto", category));
        return true;
    }

    public HeartbeatResponse.Multiplier? GetItemMultiplier(ShopCategory itemCategory) => itemCategory switch
    {
        ShopCategory.Deal or ShopCategory.Chips => ActivePaymentMultipliers.GetValueOrDefault(PaymentMultipliers.Chips),
        ShopCategory.Joker => ActivePaymentMultipliers.GetValueOrDefault(PaymentMultipliers.Jokers),
        ShopCategory.FreeSpins => ActivePaymentMultipliers.GetValueOrDefault(PaymentMultipliers.FreeSpins),
        _ => null,
    };

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;
        // The store's prices should be there when the shop opens, but the lobby needs none.
        this.DelayAction(() => Learn(LoadAsync), AfterStart);
        return Task.CompletedTask;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (!App.Instance.IsAlive()) return;
        App.Instance.Data.HeartbeatReceived -= OnHeartbeatReceived;
        App.Instance.Payment?.Initialized -= LoadShopData;
    }

    // ---- the catalogue and its prices

    public void LoadShopData() => _ = LoadAsync();

    /// <returns>Whether the catalogue is there.</returns>
    private async Task<bool> LoadAsync()
    {
        this.ClearDelayedActionWithId(Retry);
        Payment.Initialized -= LoadShopData;
        // Somebody else may be asking the same: whoever waits here needs an answer of his own, and the newest one counts.
        int load = ++_loads;
        var data = await new ShopInitDataRequest().ForceRequestAsync();
        if (load != _loads) return true;
        if (data == null)
        {
            ShopDataFailed.InvokeEach();
            return false;
        }
        ShopDataLoaded.InvokeEach(data);
        if (Payment.IsInitialized) LoadProducts(GetPricePoints(data), 1);
        else
        {
            Payment.Initialized -= LoadShopData;
            Payment.Initialized += LoadShopData;
        }
        return true;
    }

    public static List<(int PricePoint, bool IsOffer)> GetPricePoints(ShopInitDataResponse data) =>
    [
        .. data.CustomShopItems.Select(pack => pack.PriceTier)
            .Concat(data.Chips.Concat(data.Joker).Concat(data.SpecialSpins).Concat(data.FreeSpins).Concat(data.Subscriptions).Select(pack => pack.PriceTier))
            .Select(tier => (tier, true)),
    ];

    /// <summary>Each load has tries of its own, and all products that one of them lacks are one failure.</summary>
    private void LoadProducts(List<(int, bool)> pricePoints, int attempt)
    {
        bool hasFailed = false;
        Payment.LoadProducts(pricePoints, products => PricePointsLoaded.InvokeEach(products), () =>
        {
            if (hasFailed || !this.IsAlive()) return;
            hasFailed = true;
            if (attempt < MostTries) this.DelayActionWithId(Retry, () => LoadProducts(pricePoints, attempt + 1), Math.Max(2, productLoadRetryDelay));
        });
    }

    // ---- happy hours

    private void OnHeartbeatReceived(HeartbeatRequest heartbeat)
    {
        if (heartbeat.Response is not { } answer) return;
        CheckHappyHourPopup(answer);
        _activePaymentMultipliers.Clear();
        Take(PaymentMultipliers.Chips, answer.PaymentMulti);
        Take(PaymentMultipliers.Jokers, answer.JokerMulti);
        Take(PaymentMultipliers.FreeSpins, answer.FreespinsMulti);
        SetDirty();
    }

    private void Take(PaymentMultipliers kind, HeartbeatResponse.Multiplier? multiplier)
    {
        if (multiplier is { Active: true }) _activePaymentMultipliers.Add(kind, multiplier);
    }

    /// <summary>Tells the player of a happy hour when it begins, unless another one runs already.</summary>
    private void CheckHappyHourPopup(HeartbeatResponse answer)
    {
        if (AnyPaymentMultisActive) return;
        if (answer.PaymentMulti is { Active: true, HasChipsBoosterActive: true } chips) Announce("shop/Scenes/HappyHourChips", chips);
        else if (answer.JokerMulti is { Active: true } jokers && answer.Events.Exists(entry => entry.EventType == "joker-sale")) Announce("shop/Scenes/HappyHourJoker", jokers);
    }

    private static void Announce(string popup, HeartbeatResponse.Multiplier multiplier) =>
        App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, popup, new SceneParameter("multiplier", multiplier), () => multiplier.Active);
}

using System.Globalization;
using Source.Core.KpiManagement;
using Source.Core.Network;
using Source.Network.Endpoints.Purchase;
using Source.Network.Endpoints.Purchase.Response;
using static Source.Core.KpiManagement.KpiManager;
using static Source.Core.KpiManagement.TrackingData;

namespace Source.Core.Payment;

/// <summary>
/// The one way to buy something for money: the backend hears what is wanted, the store takes the payment, the backend credits the
/// goods for the store's receipt, and only then is the purchase confirmed. What is paid stays at the store until that has happened.
/// </summary>
public sealed partial class PaymentManager : IStoreListener
{
    private const string Tag = "payment";
    private const string LastInitKey = "payment_initialized";
    private const string Subscription = "daily_login_bonus_chips_medium";

    /// <summary>Another account got the goods already.</summary>
    private const int UsedElsewhere = 422;

    /// <summary>Seconds of silence after the store's dialog has closed.</summary>
    internal static int StorePatience { get; set; } = 15;

    /// <summary>The backend will never accept such a receipt.</summary>
    private static readonly int[] FinalErrors = [400, 421, UsedElsewhere, 436, 999];

    // The store runs once in the process and outlives reloads of the application.
    private static PaymentManager? _current;
    private static IStoreController? _controller;
    private static IStoreExtensions? _extensions;
    private static Relay? _relay;

    private readonly HashSet<string> _closing = [];
    private Attempt? _attempt;
    private bool _nonInitErrorThrown;
    private int _failedStarts, _failedCloses;

    public PaymentManager()
    {
        _current = this;
        App.AppStartupFinished += () => App.Instance.DelayAction(SettleWaiting, 0.5);
        if (!IsInitialized && !IsInitializing) Initialize();
        else Log.Breadcrumb($"PaymentManager Constructor skipped! IsInitialized: {IsInitialized}, IsInitializing: {IsInitializing}");
    }

    /// <summary>Makes the store of this platform.</summary>
    public static Func<IStore> Store { get; set; } = static () => new LocalStore();

    /// <summary>The store is being asked whether it is there.</summary>
    public static bool IsInitializing { get; private set; }

    public bool IsInitialized => _controller != null;

    /// <summary>The store takes no money: it is there for trying out.</summary>
    public static bool WindowsMockBillingEnabled => _controller is LocalStore;

    /// <summary>From the tap to the end of the payment: another purchase has to wait.</summary>
    public bool IsPurchasing => _attempt != null;

    /// <summary>The store is there, now or after it was away.</summary>
    public event Action? Initialized;

    /// <summary>The backend has credited a purchase, perhaps one from before a restart.</summary>
    public event Action<StoreProduct>? Success;

    /// <summary>The store or the backend has ended a purchase without goods.</summary>
    public event Action<StoreProduct>? Fail;

    /// <summary>A purchase that was begun is over, however it ended; comes for each one. Screens free their buttons.</summary>
    public event Action<string>? Ended;

    /// <summary>Begins anew with another store; for tests.</summary>
    internal static void Forget() => (_current, _controller, _extensions, _relay, IsInitializing) = (null, null, null, null, false);

    // ---- the store comes up

    private void Initialize()
    {
        IsInitializing = true;
        Log.Breadcrumb("InitKelvoPurchasing()");
        try
        {
            Store().Start([new(StoreHelper.GetProductIdentifier(299, true), ProductType.Consumable), new(Subscription, ProductType.Subscription)], _relay = new Relay());
        }
        catch (Exception e)
        {
            Log.Error(e, Tag);
            OnInitializeFailed(StoreFailure.Unavailable);
        }
    }

    public void OnInitialized(IStoreController controller, IStoreExtensions extensions)
    {
        (_controller, _extensions) = (controller, extensions);
        LocalStorage.Settings.Set(LastInitKey, UnixTime.Now.ToString("g", CultureInfo.GetCultureInfo("de-DE")));
        LocalStorage.Settings.Save();
        Log.Breadcrumb("Payment Controller initialized successful!");
        Track(KpiEvent.PaymentControllerInitialized);
        IsInitializing = false;
        _failedStarts = 0;
        Initialized?.Invoke();
        Restore();
    }

    /// <summary>A store that is away may come back: the player need not start again for it.</summary>
    public void OnInitializeFailed(StoreFailure reason)
    {
        Track(KpiEvent.PaymentControllerNotInitializedYet, ("info", "OnInitializeFailed"), ("error", reason.ToString()),
            ("lastSuccessfulInit", LocalStorage.Settings.Get(LastInitKey) ?? "never"));
        IsInitializing = false;
        if (!App.Instance.IsAlive()) return;
        App.Instance.DelayActionWithId("store", () =>
        {
            if (!IsInitialized && !IsInitializing) Initialize();
        }, Later(_failedStarts++));
    }

    private void Restore() => _extensions!.RestoreTransactions(isRestored =>
    {
        Log.Breadcrumb(isRestored ? "Successfully restored products (if there were any)" : "Failed restored products");
        if (!isRestored && App.Instance.IsAlive()) App.Instance.DelayActionWithId("restore", Restore, 30);
    });

    private static double Later(int failures) => Math.Min(60, 2 << Math.Min(failures, 5));

    // ---- a purchase

    /// <summary>Buys a product. It returns at once; what comes of it tell the events, and the player hears it in any case.</summary>
    /// <param name="shopItemSlug">What the backend sells, or nothing when a cart says it.</param>
    public async void Purchase(string storeProductId, string? shopItemSlug, string? shoppingCartId, bool showSummaryOnSuccess, bool isSubscription)
    {
        Log.Breadcrumb("Purchase Product:", Notes(("storeProductId", storeProductId), ("shopItemSlug", shopItemSlug),
            ("shoppingCartId", shoppingCartId), ("isSubscription", isSubscription)));
        if (_controller == null)
        {
            const string text = "Payment Controller is not initialized yet (Purchase)";
            if (_nonInitErrorThrown) Log.Breadcrumb(text);
            else Log.Error(text, Tag);
            _nonInitErrorThrown = true;
            if (!IsInitializing) Initialize();
            Tell("payment.store_away");
            Raise(Ended, storeProductId);
            return;
        }
        if (string.IsNullOrEmpty(storeProductId))
        {
            Log.Error("Blocked Purchase with empty storeProductId", Tag);
            Raise(Ended, "");
            return;
        }
        // Two taps are one purchase.
        if (_attempt != null)
        {
            Log.Breadcrumb("Another purchase is running: " + _attempt.ProductId);
            return;
        }
        var attempt = _attempt = new Attempt(storeProductId, shopItemSlug, shoppingCartId, showSummaryOnSuccess, isSubscription);
        try
        {
            if (await FetchAsync(new(storeProductId, isSubscription ? ProductType.Subscription : ProductType.Consumable)) is { } failure)
            {
                Log.Error($"Product '{storeProductId}' could not be fetched: {failure}", Tag);
                Tell("payment.store_away");
                End(attempt);
            }
            else if (!IsOver) await OnFetchSuccess(attempt);
        }
        catch (Exception e)
        {
            Log.Error(Secrets.Describe(e), Tag);
            End(attempt);
        }
    }

    private static Task<StoreFailure?> FetchAsync(ProductDefinition product)
    {
        var done = new TaskCompletionSource<StoreFailure?>(TaskCreationOptions.RunContinuationsAsynchronously);
        _controller!.Fetch([product], () => done.TrySetResult(null), failure => done.TrySetResult(failure));
        return done.Task;
    }

    private async Task OnFetchSuccess(Attempt attempt)
    {
        if (Find(attempt.ProductId) is not { } product)
        {
            Log.Error($"Product '{attempt.ProductId}' could not be fetched: {StoreFailure.UnknownProduct}", Tag);
            Tell("payment.not_for_sale");
            End(attempt);
            return;
        }
        Log.Breadcrumb($"Purchase product fetched. Has Receipt: '{product.HasReceipt}' Id '{attempt.ProductId}' ");
        if (product.HasReceipt && !string.IsNullOrEmpty(product.TransactionId))
        {
            Log.Breadcrumb($"Product already purchased, consuming this and not purchasing new '{product.TransactionId}'");
            await HandlePurchasedProduct(product, attempt.Slug, attempt.Cart);
            return;
        }
        var open = new PurchasePlayStoreOpenRequest(product, attempt.Slug, attempt.Cart);
        Track(KpiEvent.PaymentOpenRequestSent, ("store_product", attempt.ProductId), ("shop_item_slug", attempt.Slug), ("shopping_cart_id", attempt.Cart),
            ("isSubscription", attempt.IsSubscription.ToString()));
        var opened = await open.RequestAsync();
        if (IsOver) return;
        if (opened == null)
        {
            // Of a broken connection the player knows already.
            if (open.Error is not { HttpStatus: -1 }) Tell("payment.not_for_sale");
            End(attempt);
            return;
        }
        _controller!.InitiatePurchase(product);
        WaitForStore(attempt, product);
    }

    /// <summary>The player may take his time in the store's dialog. Once it has closed, the store has to say something.</summary>
    private void WaitForStore(Attempt attempt, StoreProduct product)
    {
        int silence = 0;
        App.Instance.DelayActionWithId("purchase", () =>
        {
            if (_attempt != attempt || _closing.Count > 0) return;
            silence = _controller is { IsAsking: true } ? 0 : silence + 1;
            if (silence < StorePatience) return;
            Log.Error("Purchase failed: the store does not answer", Tag);
            Tell("payment.no_answer");
            SettleLater(30);
            Raise(Fail, product);
            End(attempt);
        }, 1, loops: -1);
    }

    public PurchaseProcessingResult ProcessPurchase(PurchaseEventArgs e)
    {
        _ = HandlePurchasedProduct(e.PurchasedProduct, null, null);
        return PurchaseProcessingResult.Pending;
    }

    public void OnPurchaseFailed(StoreProduct product, StoreFailure reason)
    {
        if (reason == StoreFailure.UserCancelled) Log.Breadcrumb($"OnPurchaseFailed: {reason}");
        else
        {
            Log.Error($"Purchase failed: {reason}", Tag);
            Tell(reason == StoreFailure.Unavailable ? "payment.no_answer" : "payment.failed");
            if (reason == StoreFailure.Unavailable) SettleLater(30);
        }
        Raise(Fail, product);
        // The store may say it when the player has given up waiting, and buys something else.
        End(AttemptFor(product));
    }

    // ---- what was paid

    /// <summary>Everything that was paid and not credited yet. Only a signed-in player can get it.</summary>
    private void SettleWaiting()
    {
        if (IsOver || _controller == null) return;
        foreach (var product in _controller.Products.Where(product => product.HasReceipt)) _ = HandlePurchasedProduct(product, null, null);
        // The store may know of more: its answer to a payment can get lost.
        Restore();
    }

    private void SettleLater(double seconds) => App.Instance.DelayActionWithId("settle", SettleWaiting, seconds);

    /// <summary>The application began anew, perhaps with another player: what was under way here is his successor's to finish.</summary>
    private bool IsOver => _current != this;

    private async Task HandlePurchasedProduct(StoreProduct product, string? shopItemSlug, string? shoppingCartId)
    {
        // Before that nobody is there who could get the goods; afterwards SettleWaiting finds them.
        if (App.Instance is not { StartUp.IsStarted: true, Session.SessionId.Length: > 0 })
        {
            End(AttemptFor(product));
            return;
        }
        var purchase = product.TransactionId!;
        if (!_closing.Add(purchase)) return;
        try
        {
            await App.Instance.Socket.ReconnectSocketAsync(3);
            if (IsOver) return;
            var close = new PurchasePlayStoreCloseRequest(product);
            var answer = await close.RequestAsync();
            if (IsOver) return;
            if (answer != null) OnCloseSuccess(answer, product, AttemptFor(product), shopItemSlug, shoppingCartId);
            else if (close.Error is { } error) OnCloseError(error, product, AttemptFor(product));
        }
        catch (Exception e)
        {
            Log.Error(Secrets.Describe(e), Tag);
        }
        finally
        {
            _closing.Remove(purchase);
            End(AttemptFor(product));
        }
    }

    private void OnCloseSuccess(ClosePurchaseResponse response, StoreProduct product, Attempt? attempt, string? shopItemSlug, string? shoppingCartId)
    {
        var id = product.Definition.StoreSpecificId;
        bool showSummary = attempt?.ShowSummary ?? true, wasSubscription = attempt?.IsSubscription ?? false;
        Log.Breadcrumb("Purchase Product Done", Notes(("productIdentifier", id), ("goods", response.Goods.Count > 0 ? response.Goods : null),
            ("transactionId", response.TransactionId),
            ("shopItemSlug", shopItemSlug), ("shoppingCartId", shoppingCartId), ("show summery layer", showSummary), ("wasSubscription", wasSubscription)));
        _failedCloses = 0;
        if (showSummary) App.Instance.Scenes.Helper.ShowShopPurchaseResult(response, wasSubscription);
        _controller!.ConfirmPendingPurchase(product);
        Log.Breadcrumb("Purchase Pre-Success");
        Raise(Success, product);
        Log.Breadcrumb("Purchase Post-Success");
        _ = App.Instance.Data.ContentControl.ReloadClustersAsync();
        var price = product.Metadata?.LocalizedPrice ?? 0;
        Track(KpiEvent.Payment, new AppsFlyerData(price, product.Metadata?.IsoCurrencyCode ?? "", id, ""),
        [
            ("revenue", (double)price), ("currency", product.Metadata?.IsoCurrencyCode), ("store_product", id),
            ("shop_item_slug", shopItemSlug), ("shopping_cart_id", shoppingCartId),
        ]);
        if (response.Goods.Count == 0) return;
        Log.Print($"Found {response.Goods.Count} rewards:", Tag);
        foreach (var reward in response.Goods) Log.Print(reward.ToJson(), Tag);
    }

    private void OnCloseError(RequestError error, StoreProduct product, Attempt? attempt)
    {
        Track(KpiEvent.PaymentBackendCloseFailed, ("error_code", error.ErrorStatusCode));
        // The same numbers are HTTP statuses, too: what a proxy or a broken server says must not cost the player his purchase.
        bool isFinal = error.HttpStatus == 200 && FinalErrors.Contains(error.ErrorStatusCode);
        if (isFinal) _controller!.ConfirmPendingPurchase(product);
        else SettleLater(15 + Later(_failedCloses++));
        Log.Error("PurchaseFailed (Close Call): " + error.Message, Tag);
        // Later attempts run unseen until one succeeds.
        if (!isFinal && attempt == null && _failedCloses > 1) return;
        Tell(!isFinal ? "payment.later" : error.ErrorStatusCode == UsedElsewhere ? "payment.credited" : "payment.refused");
        Raise(Fail, product);
    }

    // ---- both

    private void End(Attempt? attempt)
    {
        if (attempt == null || _attempt != attempt) return;
        _attempt = null;
        if (App.Instance.IsAlive()) App.Instance.ClearDelayedActionWithId("purchase");
        Raise(Ended, attempt.ProductId);
    }

    private Attempt? AttemptFor(StoreProduct product) => _attempt?.ProductId == product.Definition.Id ? _attempt : null;

    /// <summary>One listener's fault keeps neither the others nor the purchase from their end.</summary>
    private static void Raise<T>(Action<T>? listeners, T about)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(about);
            }
            catch (Exception e)
            {
                Log.Error(e, Tag);
            }
    }

    private static void Tell(string slug)
    {
        if (App.Instance is { StartUp.IsStarted: true } app)
            app.Scenes.ShowPopupScene("payment/scenes/news", new SceneParameter("ErrorMessage", app.Localization.GetTranslatedText(slug)));
    }

    private static StoreProduct? Find(string id) => _controller?.Products.FirstOrDefault(product => product.Definition.StoreSpecificId == id && product.AvailableToPurchase);

    private static void Track(KpiEvent what, params (string Name, object? Value)[] parameters) => Track(what, new AppsFlyerData(""), parameters);

    private static void Track(KpiEvent what, AppsFlyerData attribution, (string Name, object? Value)[] parameters)
    {
        var analytics = new FirebaseAnalyticsData();
        foreach (var (name, value) in parameters)
            if (value is long or int) analytics.AddParameter(name, Convert.ToInt64(value));
            else if (value is double number) analytics.AddParameter(name, number);
            else if (value?.ToString() is { Length: > 0 } text) analytics.AddParameter(name, text);
        App.Instance.KpiManager.Track(what, new TrackingData(attribution, analytics));
    }

    private static Dictionary<string, object?> Notes(params (string Name, object? Value)[] notes) =>
        notes.Where(note => note.Value is not (null or "")).ToDictionary(note => note.Name, note => note.Value);

    /// <summary>One purchase from the tap on. Its wishes hold for it alone.</summary>
    private sealed record Attempt(string ProductId, string? Slug, string? Cart, bool ShowSummary, bool IsSubscription);

    /// <summary>The store keeps the listener that it began with; whoever is responsible now hears it.</summary>
    private sealed class Relay : IStoreListener
    {
        // A store that was begun anew has nothing more to say.
        private PaymentManager? Current => _relay == this ? _current : null;

        public void OnInitialized(IStoreController controller, IStoreExtensions extensions) => Current?.OnInitialized(controller, extensions);
        public void OnInitializeFailed(StoreFailure reason) => Current?.OnInitializeFailed(reason);
        public PurchaseProcessingResult ProcessPurchase(PurchaseEventArgs e) => Current?.ProcessPurchase(e) ?? PurchaseProcessingResult.Pending;
        public void OnPurchaseFailed(StoreProduct product, StoreFailure reason) => Current?.OnPurchaseFailed(product, reason);
    }
}

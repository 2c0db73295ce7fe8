/*
 * Requests wait as price points in a queue and go to the store in batches, with one fetch under
 * way at a time. LoadProducts answers at once when the catalogue already has everything; otherwise
 * CheckNextLoadProductsItem turns the whole queue into one batch and fetches the ids still
 * missing. EndLoading or FailLoading then answers that batch's callbacks, raises ProductsLoaded
 * and starts the next pass. All of this needs the store's controller, so calls that come earlier
 * are held back until Initialized.
 */
namespace Source.Core.Payment;

/// <summary>Brings products and their prices into the store's catalogue: what a screen asks for in one frame is one question.</summary>
public sealed partial class PaymentManager
{
    private readonly List<LoadingQueueItem> _productLoadingQueue = [];
    private bool _productsLoading;
    /// <summary>
    /// Fetches that failed in a row; it lengthens the pause before the next try, and a successful
    /// fetch sets it back to zero.
    /// </summary>
    private int _failedLoads;

    /// <summary>The catalogue may have changed; here is all of it.</summary>
    public event Action<StoreProduct[]>? ProductsLoaded;

    /// <param name="onLoadFailed">Runs once for each product that the store doesn't have, and once when it can't be asked.</param>
    public void LoadProducts(IEnumerable<(int PriceTier, bool IsOffer)> pricePoints, Action<StoreProduct[]>? onProductsLoaded, Action? onLoadFailed)
    {
        if (_controller == null)
        {
            // Until the store is up the caller hears nothing, not even a failure. Retry has to
            // unsubscribe itself, or each later Initialized would run the same request again.
            Initialized += Retry;
            Log.Breadcrumb("Payment Controller is not initialized yet (LoadProducts) - retrying as soon as payment controller is initialized");
            return;
        }
        var item = new LoadingQueueItem([.. pricePoints], onProductsLoaded, onLoadFailed);
        // With nothing missing the callback runs before this method returns, so callers must be
        // ready for it at once.
        if (item.FindMissing().Length == 0)
        {
            onProductsLoaded?.Invoke(AllProducts);
            return;
        }
        if (_productsLoading) Log.Warning("LoadProducts is currenctly running. Sending to queue", Tag);
        _productLoadingQueue.Add(item);
        // Only the first item schedules a pass; what is added before it runs joins the same batch.
        // During a fetch none is scheduled, because the end of the fetch looks at the queue
        // itself.
        if (!_productsLoading && _productLoadingQueue.Count == 1) App.Instance.DelayAction(CheckNextLoadProductsItem, 0);

        void Retry()
        {
            Initialized -= Retry;
            LoadProducts(pricePoints, onProductsLoaded, onLoadFailed);
        }
    }

    public void LoadProduct(int pricePoint, bool isOffer, Action<StoreProduct>? onProductLoaded, Action? onProductLoadFailed) =>
        Load(pricePoint, isOffer, StoreHelper.GetProductIdentifier(pricePoint, isOffer), onProductLoaded, onProductLoadFailed);

    /// <param name="isSubscriptionProduct">Makes no difference: prices are those of the tier.</param>
    public void LoadProduct(string productIdentifier, Action<StoreProduct>? onProductLoaded, Action? onProductLoadFailed, bool isSubscriptionProduct) =>
        Load(StoreHelper.GetPriceTier(productIdentifier, true), true, productIdentifier, onProductLoaded, onProductLoadFailed);

    /// <summary>A product that can be bought; none as long as the store has not told of it.</summary>
    public StoreProduct? GetProduct(string identifier)
    {
        if (_controller == null) Log.Breadcrumb("Payment Controller is not initialized yet (GetProduct)");
        return Find(identifier);
    }

    /// <summary>
    /// The store is asked by tier, but success is judged by the identifier: if the tier leads to
    /// another product, the fetch may succeed and onFailed still runs.
    /// </summary>
    private void Load(int pricePoint, bool isOffer, string product, Action<StoreProduct>? onLoaded, Action? onFailed) =>
        LoadProducts([(pricePoint, isOffer)], _ =>
        {
            if (GetProduct(product) is { } loaded) onLoaded?.Invoke(loaded);
            else onFailed?.Invoke();
        }, onFailed);

    /// <summary>Asks the store for everything that waits, unless a question is on its way.</summary>
    private void CheckNextLoadProductsItem()
    {
        if (_productsLoading || _productLoadingQueue.Count == 0) return;
        Log.Print("LoadProducts from queue", Tag);
        LoadingQueueItem[] batch = [.. _productLoadingQueue];
        _productLoadingQueue.Clear();
        // Missing ids are worked out anew, since an earlier fetch may have brought some after the
        // item was queued.
        string[] ids = [.. batch.SelectMany(item => item.FindMissing()).Distinct()];
        if (ids.Length == 0)
        {
            foreach (var item in batch) item.ProductsLoadedCallback?.Invoke(AllProducts);
            CheckNextLoadProductsItem();
            return;
        }
        _productsLoading = true;
        Log.Print("Start fetching Products: " + string.Join(',', ids), Tag);
        _controller!.Fetch([.. ids.Select(id => new ProductDefinition(id, ProductType.Consumable))], () => EndLoading(batch, ids), failure => FailLoading(batch, failure));
    }

    private void EndLoading(LoadingQueueItem[] batch, string[] ids)
    {
        // Cleared before any callback runs, else the pass at the end would return at once and
        // leave the queue waiting.
        _productsLoading = false;
        _failedLoads = 0;
        // A fetch can succeed without bringing every product, because the store leaves out unknown
        // ones silently.
        string[] missing = [.. ids.Where(id => Find(id) == null)];
        if (missing.Length == 0) Log.Breadcrumb("Products Loaded Successfully " + string.Join(',', ids));
        else
        {
            Log.Breadcrumb(" Original Products Loaded Products: " + string.Join(',', ids));
            Log.Breadcrumb("LoadProducts Actual Loaded", ids.Except(missing).ToDictionary(id => id, id => (object?)Find(id)!.ToString()));
            Log.Breadcrumb("LoadProducts Actual Failed", missing.ToDictionary(id => id, _ => (object?)"no productData"));
            Log.Error("LoadProducts - Fetched Products has error after fetching.");
        }
        foreach (var item in batch)
        {
            // An item succeeds only as a whole: with three price points and one missing, the
            // loaded callback stays silent and the failure callback runs once. A price point named
            // twice counts twice.
            int lacking = item.FindMissing().Length;
            if (lacking == 0) item.ProductsLoadedCallback?.Invoke(AllProducts);
            for (int i = 0; i < lacking; i++) item.LoadFailedCallback?.Invoke();
        }
        ProductsLoaded?.Invoke(AllProducts);
        CheckNextLoadProductsItem();
    }

    /// <summary>
    /// Answers each item with one failure, however many products it wanted, then asks again without
    /// callbacks, so later success shows only through ProductsLoaded. The pauses are 10, 12, 16,
    /// 24, 40 and then 68 seconds.
    /// </summary>
    private void FailLoading(LoadingQueueItem[] batch, StoreFailure failure)
    {
        _productsLoading = false;
        Log.Error("Products could not be fetched:" + failure, Tag);
        foreach (var item in batch) item.LoadFailedCallback?.Invoke();
        ProductsLoaded?.Invoke(AllProducts);
        CheckNextLoadProductsItem();
        // Whoever has given up by then still hears that the products are there.
        if (App.Instance.IsAlive())
            App.Instance.DelayAction(() => LoadProducts(batch.SelectMany(item => item.PricePoints).Distinct(), null, null), 8 + Later(_failedLoads++));
    }

    /// <summary>
    /// Unlike Find, this doesn't filter by AvailableToPurchase, so receivers may meet products
    /// without Metadata.
    /// </summary>
    private static StoreProduct[] AllProducts => [.. _controller!.Products];

    private sealed record LoadingQueueItem((int Tier, bool IsOffer)[] PricePoints, Action<StoreProduct[]>? ProductsLoadedCallback, Action? LoadFailedCallback)
    {
        /// <summary>
        /// Looks into the catalogue on each call, so the result shrinks as products arrive.
        /// </summary>
        public string[] FindMissing() => [.. PricePoints.Select(point => StoreHelper.GetProductIdentifier(point.Tier, point.IsOffer)).Where(id => Find(id) == null)];
    }
}

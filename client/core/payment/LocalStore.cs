using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Core.Payment;

/// <summary>How the player lets a test payment end.</summary>
public enum StoreAnswer { Pay, Cancel, Fail, Silence }

/// <summary>The store beside the local backend, where payments cost nothing: the player says in its dialog how each shall end.</summary>
public sealed class LocalStore : IStore, IStoreController, IStoreExtensions
{
    private const string Tag = "payment";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(7);

    private readonly Dictionary<string, StoreProduct> _products = [];
    private readonly HashSet<string> _confirmed = [];
    private IStoreListener _listener = null!;

    /// <summary>Asks the player how the payment shall end.</summary>
    public static Action<StoreProduct, Action<StoreAnswer>> Ask { get; set; } = ShowDialog;

    public IReadOnlyList<StoreProduct> Products => [.. _products.Values];
    public bool IsAsking => Dialog.IsAlive();

    /// <summary>The dialog as long as it is open.</summary>
    internal static Component? Dialog { get; set; }

    public static void ShowDialog(StoreProduct product, Action<StoreAnswer> answer) =>
        App.Instance.Scenes.ShowPopupScene("localstore/scenes/payment", new SceneParameter { ["product"] = product, ["answer"] = answer });

    public async void Start(IReadOnlyList<ProductDefinition> products, IStoreListener listener)
    {
        _listener = listener;
        if (await LoadAsync(products)) listener.OnInitialized(this, this);
        else listener.OnInitializeFailed(StoreFailure.Unavailable);
    }

    public async void Fetch(IReadOnlyList<ProductDefinition> products, Action fetched, Action<StoreFailure> failed)
    {
        if (await LoadAsync(products)) fetched();
        else failed(StoreFailure.Unavailable);
    }

    public void InitiatePurchase(StoreProduct product)
    {
        if (IsAsking) _listener.OnPurchaseFailed(product, StoreFailure.AlreadyPaying);
        else Ask(product, answer => End(product, answer));
    }

    public async void ConfirmPendingPurchase(StoreProduct product)
    {
        if (product.TransactionId is not { } purchase) return;
        _confirmed.Add(purchase);
        product.Receipt = null; // what it was called is still asked for
        // What stays unconfirmed is handed over again, and the backend knows it.
        if (!await ConfirmAsync(purchase)) Log.Warning("The store could not be told that a purchase is settled.", Tag);
    }

    private static async Task<bool> ConfirmAsync(string purchase) => await PostAsync<JObject>("confirm", new { Customer, purchase }) != null;

    public async void RestoreTransactions(Action<bool> answered)
    {
        var unconfirmed = await LoadUnconfirmedAsync();
        answered(unconfirmed != null);
        HandOver(unconfirmed ?? []);
    }

    private void End(StoreProduct product, StoreAnswer answer)
    {
        if (answer == StoreAnswer.Pay) PayAsync(product);
        else if (answer != StoreAnswer.Silence) _listener.OnPurchaseFailed(product, answer == StoreAnswer.Fail ? StoreFailure.Declined : StoreFailure.UserCancelled);
    }

    private async void PayAsync(StoreProduct product)
    {
        // The same attempt again costs nothing: the store knows it.
        var attempt = Guid.NewGuid().ToString("N");
        // A list of what is unconfirmed may bring this purchase before its own answer does.
        HashSet<string> earlier = [.. _confirmed];
        PurchaseRecord? paid = null;
        for (int tries = 0; paid == null && tries < 3; tries++)
        {
            paid = await PostAsync<PurchaseRecord>("pay", new { Customer, product = product.Definition.Id, attempt });
            if (paid is not { IsWhole: true }) paid = null;
            if (paid == null || !earlier.Contains(paid.Id)) continue;
            // The store never heard that this earlier one is settled, and gives it in place of a new one.
            await ConfirmAsync(paid.Id);
            paid = null;
        }
        if (paid == null) _listener.OnPurchaseFailed(product, StoreFailure.Unavailable);
        else HandOver([paid]);
    }

    private void HandOver(List<PurchaseRecord> purchases)
    {
        // A list that was asked for earlier may still name what is settled by now.
        foreach (var purchase in purchases.Where(purchase => !_confirmed.Contains(purchase.Id)))
        {
            if (!_products.TryGetValue(purchase.Product, out var product)) _products[purchase.Product] = product = new StoreProduct(new(purchase.Product, ProductType.Consumable));
            product.TransactionId = purchase.Id;
            product.Receipt = new { Payload = new { json = purchase.Receipt, signature = purchase.Signature }.ToJson() }.ToJson();
            if (_listener.ProcessPurchase(new(product)) == PurchaseProcessingResult.Complete) ConfirmPendingPurchase(product);
        }
    }

    private async Task<bool> LoadAsync(IReadOnlyList<ProductDefinition> wanted)
    {
        if (await PostAsync<ProductList>("products", new { products = wanted.Select(product => product.Id) }) is not { Products: { } found }) return false;
        foreach (var record in found.OfType<ProductRecord>())
        {
            if (wanted.FirstOrDefault(definition => definition.Id == record.Id) is not { } definition) continue;
            if (!_products.TryGetValue(definition.Id, out var product)) _products[definition.Id] = product = new StoreProduct(definition);
            product.Metadata = new(record.Cents / 100m, record.Currency, record.Title);
            product.AvailableToPurchase = true;
        }
        return true;
    }

    private async Task<List<PurchaseRecord>?> LoadUnconfirmedAsync() =>
        (await PostAsync<PurchaseList>("unconfirmed", new { Customer }))?.Purchases?.FindAll(static purchase => purchase is { IsWhole: true });

    /// <summary>Purchases belong to the device, whoever plays. The store need not know the secret that signs guests in.</summary>
    private static string Customer => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("localstore/" + App.Instance.Device.NativeId)));

    /// <summary>None when the store cannot be reached, and when its answer makes no sense: whoever asked must hear that in either case.</summary>
    private static async Task<T?> PostAsync<T>(string what, object call) where T : class
    {
        var address = new Uri($"{App.Instance.Config.ApiServiceUrl}/localstore/{what}");
        var answer = await Http.Shared.PostAsync(address, Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(call)), "application/json", Patience);
        try
        {
            return answer.IsSuccess ? ExactJson.Read<T>(answer.Text) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private sealed record ProductList(List<ProductRecord?>? Products);

    private sealed record ProductRecord(string Id, int Cents, string Currency, string Title);

    private sealed record PurchaseList(List<PurchaseRecord>? Purchases);

    private sealed record PurchaseRecord(string Id, string Product, string Receipt, string Signature)
    {
        public bool IsWhole => this is { Id: not null, Product: not null, Receipt: not null, Signature: not null };
    }
}

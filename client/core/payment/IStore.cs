namespace Source.Core.Payment;

/// <summary>What a store has for sale, and what it is: a subscription is paid every month.</summary>
public enum ProductType { Consumable, NonConsumable, Subscription }

/// <summary>Why the store could not do something.</summary>
public enum StoreFailure { Unavailable, UnknownProduct, AlreadyPaying, Declined, UserCancelled }

/// <param name="Id">The same everywhere: the client has no names of its own for products.</param>
public sealed record ProductDefinition(string Id, ProductType Type)
{
    public string StoreSpecificId => Id;
}

/// <summary>How the store presents a product to this player.</summary>
public sealed record ProductMetadata(decimal LocalizedPrice, string IsoCurrencyCode, string LocalizedTitle, string LocalizedDescription = "")
{
    /// <summary>"9.99 €", written as the player's present language does.</summary>
    public string LocalizedPriceString =>
        string.Create(App.Instance.Localization.CultureInfo, $"{LocalizedPrice:0.00} {(IsoCurrencyCode == "EUR" ? "€" : IsoCurrencyCode)}");
}

/// <summary>A product in the store's catalogue. While a payment for it waits to be confirmed, it has a receipt.</summary>
public sealed class StoreProduct(ProductDefinition definition)
{
    public ProductDefinition Definition => definition;
    public ProductMetadata? Metadata { get; set; }
    public bool AvailableToPurchase { get; set; }
    public string? TransactionId { get; set; }

    /// <summary>Proves the payment: a JSON text whose "Payload" holds "json" and "signature". Never log it.</summary>
    public string? Receipt { get; set; }
    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);

    /// <summary>For logs: everything but the receipt.</summary>
    public override string ToString() => new { Definition, Metadata, AvailableToPurchase, TransactionId }.ToJson();
}

/// <summary>A store on the player's device. Everything it tells arrives on the main thread.</summary>
public interface IStore
{
    void Start(IReadOnlyList<ProductDefinition> products, IStoreListener listener);
}

/// <summary>Hears what the store does by itself.</summary>
public interface IStoreListener
{
    void OnInitialized(IStoreController controller, IStoreExtensions extensions);
    void OnInitializeFailed(StoreFailure reason);

    /// <summary>Something was paid, now or before the last restart. The store keeps it until it is confirmed.</summary>
    PurchaseProcessingResult ProcessPurchase(PurchaseEventArgs e);
    void OnPurchaseFailed(StoreProduct product, StoreFailure reason);
}

public enum PurchaseProcessingResult { Complete, Pending }

public sealed record PurchaseEventArgs(StoreProduct PurchasedProduct);

public interface IStoreController
{
    IReadOnlyList<StoreProduct> Products { get; }

    /// <summary>The store's own dialog is open: the player decides, however long he takes.</summary>
    bool IsAsking { get; }

    /// <summary>Adds products to the catalogue. Those that the store doesn't know stay away without a failure.</summary>
    void Fetch(IReadOnlyList<ProductDefinition> products, Action fetched, Action<StoreFailure> failed);
    void InitiatePurchase(StoreProduct product);
    void ConfirmPendingPurchase(StoreProduct product);
}

public interface IStoreExtensions
{
    /// <summary>Hands over once more what was paid and not confirmed.</summary>
    void RestoreTransactions(Action<bool> answered);
}

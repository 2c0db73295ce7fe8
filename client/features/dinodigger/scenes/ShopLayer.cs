/*
 * Fills a fixed row of shop items with the offers it is given and turns a tap on one into a
 * purchase request. A tapped ShopItem raises the static OnBuyItem with its offer; ShopLayer,
 * subscribed from Initialize until OnDestroy, closes itself and passes the offer on to the event.
 * It also closes without a purchase once the dig is over.
 */
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Scenes.GameShop;

/// <summary>Sells shovels and detectors for jokers.</summary>
public sealed class ShopLayer : SceneController
{
    public List<ShopItem> items = [];

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValue("items", out var value)) return;
        var offers = value as List<ShopData> ?? throw new ArgumentException("itemsData is null");
        // Offers and items are paired by index, so the scene needs exactly as many items as there
        // are offers.
        if (offers.Count != items.Count) throw new ArgumentException($"Items size mismatch! {offers.Count} != {items.Count}");
        for (int i = 0; i < offers.Count; i++) items[i].Initialize(offers[i]);
        ShopItem.OnBuyItem += BuyItem;
        Event.Instance?.KeepInformed(this, OnUpdated);
    }

    private void OnUpdated(Event dig)
    {
        // Over while the player was thinking.
        if (!dig.IsActive || dig.Data is { Status: GameStatus.RewardOpen or GameStatus.GameQuit }) CloseScene();
    }

    private void BuyItem(ShopData item)
    {
        if (IsClosing) return; // tapped twice
        CloseScene();
        // The request goes out only when TryJokerBailout, given the price, returns false.
        if (!App.Instance.Data.User.TryJokerBailout(item.Price, () => { })) Event.Instance.SendBuyGameItemRequest(item);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The event is static and outlives this layer; left subscribed, a destroyed layer would
        // still be called on later taps.
        ShopItem.OnBuyItem -= BuyItem;
    }
}

/// <summary>A number of shovels or detectors, and what they cost.</summary>
public sealed class ShopItem : Component
{
    private const string _iconAddressPrefix = "dinodigger/Images/buylayer";

    public SkinableImage? itemIcon;
    public SkinableText? itemName, itemPrice;

    private ShopData? _data;

    public static event Action<ShopData>? OnBuyItem;

    public void Initialize(ShopData? data)
    {
        if (data == null) return;
        _data = data;
        // Any type other than the shovel's is named as a detector. The amount picks the wording
        // too: 1 takes the singular text, 3 the plural.
        itemName!.Value = $"{data.Amount.ToCountText()} {(data.Type == ShopData.Shovel ? GetShovelName(data.Amount) : GetDetectorName(data.Amount))}";
        itemPrice!.Value = $"{data.Price}";
        itemIcon!.Address = $"{_iconAddressPrefix}/{data.Type}";
    }

    public void OnTapBuy()
    {
        if (_data != null) OnBuyItem?.Invoke(_data);
    }

    public static string GetShovelName(int amount) => App.Instance.Localization.GetTranslatedText(amount > 1 ? "dinodigger.shovels" : "dinodigger.shovel");
    public static string GetDetectorName(int amount) => App.Instance.Localization.GetTranslatedText(amount > 1 ? "dinodigger.detectors" : "dinodigger.detector");
}

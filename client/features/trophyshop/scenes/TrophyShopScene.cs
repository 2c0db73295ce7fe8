/*
 * Hangs the goods of the trophy shop as paintings, sells them and replaces them when their time is
 * up. Initialize takes the goods from the scene parameter, LaunchTrophyShop builds an item for
 * each, and a repeating RefreshTimer counts down until ShowNewGoods requests the next goods and
 * launches again. Purchases and wallet changes rebuild nothing: they update _availableTrophies or
 * _shownWallet, and RefreshItems passes both on to the existing items.
 */
using Source.Core.L10n;
using Source.Features.TrophyShop.Components;
using Source.Features.TrophyShop.Network.Request;
using Source.Features.TrophyShop.Network.Response;

namespace Source.Features.TrophyShop.Scenes;

/// <summary>The gallery: who taps a painting sees its back, and takes it home for trophies.</summary>
public sealed class TrophyShopScene : SceneController
{
    public TrophyShopItem? itemPrefab;

    /// <summary>Holds the walls; each has a <see cref="Hook"/> for every painting.</summary>
    public SceneObject? container;
    public SceneObject? wall;
    public SkinableText? userTrophyAmount;
    public LocalizedText? remainingTimeText;
    public EnterAnimationData itemsAnimation;

    /// <summary>From here the paintings fly to their hooks.</summary>
    public Transform? centerPosition;

    private readonly List<TrophyShopItem> _trophyShopItems = [];
    private GetItemsResponse _availableTrophies = null!;
    private TimeSpan? _remainingTime;
    private int _shownWallet;
    /// <summary>
    /// True from the request for new goods until the delay after its answer is over, so the timer
    /// can't start a second request meanwhile.
    /// </summary>
    private bool _isLoading;

    public Camera? LayerCamera => Camera;

    private static Feature Trophies => Feature.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueAs<GetItemsResponse>("items") is not { } items)
        {
            CloseScene();
            return;
        }
        // Set before the calls below: LaunchTrophyShop and the timer's instant first run both read
        // it.
        _availableTrophies = items;
        Trophies.KeepInformed(this, OnWalletChanged);
        LaunchTrophyShop();
        this.DelayAction(RefreshTimer, 1, loops: -1, instant: true);
    }

    public void LaunchTrophyShop()
    {
        container!.DestroyChildren();
        _trophyShopItems.Clear();
        _shownWallet = Trophies.Wallet;
        userTrophyAmount?.Value = $"{_shownWallet.ToChipString()} {TextIcons.Trophy}";
        foreach (var item in _availableTrophies.Items) CreateItem(item, _shownWallet);
        this.DelayActionByFrame(PlayEnterAnimation);
    }

    public void CreateItem(GetItemsResponse.Info itemInfo, int trophyAmount)
    {
        // The number of items made so far is the next free hook, so each item must join the list
        // before the next one is created.
        var item = itemPrefab!.Copy(FindHook(_trophyShopItems.Count));
        item.Box.StretchToParent();
        item.Initialize(trophyAmount, itemInfo, itemsAnimation, LayerCamera);
        item.BuyConfirmationScreenActivated += OnBuyConfirmationScreenActivated;
        item.InfoScreenActivated += OnBuyConfirmationScreenActivated;
        item.OnBuyItem += OnItemBought;
        _trophyShopItems.Add(item);
    }

    /// <summary>What doesn't fit on one wall hangs on the next.</summary>
    private SceneObject FindHook(int place)
    {
        // Places count from 0 across all walls. With 6 hooks to a wall, place 6 finds too few,
        // adds a wall and takes hooks[6], the first of the new one. The wall needs at least one
        // Hook, or this never ends.
        while (true)
        {
            var hooks = container!.GetComponentsInChildren<Hook>(includeInactive: true);
            if (place < hooks.Count) return hooks[place].SceneObject;
            wall!.Copy(container).SetActive(true);
        }
    }

    public void PlayEnterAnimation()
    {
        foreach (var item in _trophyShopItems) item.PlayEnterAnimation(centerPosition!.Position, null, rotate: false, runImmediately: false);
    }

    /// <summary>Whoever has too few trophies sees where there are more.</summary>
    public void ShowMedals() => App.Instance.Scenes.ShowOverlayScene("achievements/scenes/achievements");

    /// <summary>Only one painting shows its back; the one that turns now has not come so far.</summary>
    public void OnBuyConfirmationScreenActivated()
    {
        foreach (var item in _trophyShopItems) item.ResetToFrontView();
    }

    public void OnItemBought(BuyItemResponse updateData)
    {
        if (_availableTrophies.Items.Find(item => item.Id == updateData.Id) is not { } bought) return;
        bought.AmountBought = updateData.NewAmountBought;
        // _shownWallet gets the value first, so OnWalletChanged sees no difference if the wallet
        // reports this change, and the refresh below, which knows the bought item, is the only
        // one.
        Trophies.Wallet = _shownWallet = updateData.NewTrophyAmount;
        userTrophyAmount?.Value = $"{_shownWallet} {TextIcons.Trophy}";
        RefreshItems(bought.Id);
    }

    /// <summary>The wallet may be known only after the goods.</summary>
    private void OnWalletChanged(Feature feature)
    {
        if (feature.Wallet == _shownWallet || IsClosing) return;
        _shownWallet = feature.Wallet;
        userTrophyAmount?.Value = $"{_shownWallet.ToChipString()} {TextIcons.Trophy}";
        RefreshItems(null);
    }

    /// <summary>
    /// With null for bought only the wallet has changed: no id equals null, so no item is told that
    /// it was just bought.
    /// </summary>
    private void RefreshItems(int? bought)
    {
        foreach (var item in _trophyShopItems)
            if (_availableTrophies.Items.Find(info => info.Id == item.ItemId) is { } info) item.Refresh(_shownWallet, info, info.Id == bought);
    }

    // ---- time

    public void RefreshTimer()
    {
        _remainingTime = UnixTime.ToDateTime(UnixTime.FromMilliseconds(_availableTrophies.RemainingTime)) - App.Instance.Data.ServerTime;
        var left = _remainingTime.Value;
        remainingTimeText?.SceneObject.Parent!.SetActive(left > TimeSpan.Zero);
        if (left <= TimeSpan.Zero)
        {
            ShowNewGoods();
            return;
        }
        var texts = App.Instance.Localization;
        // Hours is what remains beside the whole days: 49 hours left give 2 days and 01:00:00,
        // exactly 24 give the singular and 00:00:00. Under a day this part is empty.
        var days = left.Days > 0 ? $" {left.Days} {texts.GetTranslatedText(left.Days > 1 ? "events.days" : "events.day")}" : "";
        remainingTimeText?.Text = texts.GetTranslatedText("premiumshop.shop_refresh", new TextReplacement("timeleft", days))
            + $" {left.Hours:d2}:{left.Minutes:d2}:{left.Seconds:d2}";
    }

    /// <summary>The next exhibition begins, but not under the player's hands.</summary>
    private void ShowNewGoods()
    {
        // Returning only postpones the change: the timer comes here again on its next run, until
        // the player has finished.
        if (_isLoading || _trophyShopItems.Exists(item => item.IsBusy || item.BuyConfirmationScreenActive)) return;
        _isLoading = true;
        new GetItemsRequest(isAskedByPlayer: false).Request(items =>
        {
            if (!this.IsAlive() || IsClosing) return;
            LookAgainLater();
            // The same end time means that the server still offers the old goods; they stay on the
            // wall, and the timer may ask again after the delay.
            if (items.RemainingTime == _availableTrophies.RemainingTime) return;
            _availableTrophies = items;
            LaunchTrophyShop();
        }, _ => LookAgainLater());

        void LookAgainLater()
        {
            if (this.IsAlive()) this.DelayAction(() => _isLoading = false, 10);
        }
    }
}

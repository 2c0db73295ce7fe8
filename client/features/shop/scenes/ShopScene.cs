/*
 * Builds the shop's row of cards from the catalogue and keeps the sidebar in step with it.
 * Initialize subscribes to the shop's events and calls Load; OnShopDataLoaded then empties the
 * row, builds it shelf by shelf and has Reveal show it three frames later. Half a second after
 * that the sidebar is freed and the wanted shelf is scrolled to. Store prices come by an event of
 * their own and are laid over the cards present. Purchases, new multipliers and the end of a happy
 * hour ask for the catalogue again, which runs the same path. Leave takes the subscriptions back.
 */
using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Core.Payment;
using Source.Features.Shop.Components;
using Source.Features.Shop.Components.Sidebar;
using Source.Features.Shop.Network;
using Source.Features.Shop.PaymentBar;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.Shop.Scenes;

/// <summary>The shop: one long row of cards, shelf after shelf. A new catalogue builds it anew.</summary>
public sealed class ShopScene : SceneController
{
    /// <summary>
    /// BonusTimer serves two waits, the retry after a failed load and the reload at a happy hour's
    /// end. A catalogue that arrives clears it, whichever had set it.
    /// </summary>
    private const string LoaderTimer = "loader", SidebarTimer = "updateSidebar", BonusTimer = "BonusUpdater";
    private const float ScrollbarDelay = 0.5f, ScrollTime = 1;

    private enum ScrollDirection { Idle, Left, Right }

    /// <summary>Cards that need nothing of the catalogue: the daily gift, payment boxes.</summary>
    public List<SceneObject> prefixCustomCards = [], suffixCustomCards = [];
    public List<ShopCategoryData> categoriesData = [];
    public HorizontalLayoutGroup? contentLayoutGroup;
    public ScrollView? scrollView;
    public ShopSidebar? sideBar;
    public CanvasGroup? loader;
    public Bar? paymentBar;
    public SceneObject? redeemCouponButton, videoAdsButton;

    /// <summary>Says that the catalogue could not be had, and offers another try.</summary>
    public SceneObject? failed;
    public bool animateOnlyFavCards = true;

    /// <summary>Seconds from one lit button to the next.</summary>
    public float buyBtnAnimationDelay = 0.25f;

    /// <summary>
    /// Sorted by the enum's numbers, which therefore decide the order of the shelves on screen; the
    /// order of categoriesData does not matter.
    /// </summary>
    private static readonly ShopCategory[] CategoriesOrder = [.. Enum.GetValues<ShopCategory>().Order()];

    private readonly List<IShopCard> _items = [];
    /// <summary>
    /// Made from categoriesData at first use and kept, so entries added later are not seen. Two
    /// entries of the same category would make ToDictionary throw.
    /// </summary>
    private Dictionary<ShopCategory, ShopCategoryData>? _categoriesMap;
    private float _centerItemOffset, _categoryOffset, _lastContentPos;
    /// <summary>
    /// The first is false while the list scrolls by itself, so that the sidebar does not flicker
    /// through the shelves passed on the way. The second keeps Reveal, which runs after each
    /// catalogue, from adding the scroll handler twice.
    /// </summary>
    private bool _canUpdateSidebar, _listensToScroll;
    /// <summary>
    /// What was running when the row was built; OnMultipliersChanged compares against it.
    /// </summary>
    private PaymentMultipliers[] _shownMultipliers = [];
    /// <summary>
    /// The last wish for a shelf. It is not cleared once fulfilled, so a row built anew opens there
    /// again.
    /// </summary>
    private SceneParameter _sceneParameter = [];

    private static Feature Shop => Feature.Instance;
    private SceneObject Content => contentLayoutGroup!.SceneObject;
    private Dictionary<ShopCategory, ShopCategoryData> CategoriesMap => _categoriesMap ??= categoriesData.ToDictionary(data => data.category);

    public override void Initialize(SceneParameter parameter)
    {
        _sceneParameter = parameter;
        if (Shop == null)
        {
            CloseScene();
            return;
        }
        // Each subscription made in this method has its counterpart in Leave. One added here must
        // be removed there too, or its event would go on calling a closed scene.
        App.Instance.Payment.Success += OnPurchased;
        CollectAnimationHandler.OnCollectStart += LockList;
        CollectAnimationHandler.OnCollectComplete += FreeList;
        Shop.ShopDataLoaded += OnShopDataLoaded;
        Shop.ShopDataFailed += OnShopDataFailed;
        Shop.PricePointsLoaded += OnPricePointsLoaded;
        Shop.Updated += OnMultipliersChanged;
        _centerItemOffset = scrollView!.Box.Size.X / 2;
        Load();
        redeemCouponButton?.SetActive(App.Instance.Data.RemoteConfig.ShopCanRedeemCoupon && App.Instance.Scenes.DoesSceneExist(Feature.CouponSceneAddress));
        sideBar!.OnSelectCategory += OnTapSidebarButton;
        // Until Reveal frees the sidebar, a tap is only remembered as the shelf to open at.
        _canUpdateSidebar = sideBar.Interactable = false;
        sideBar.PreInitialize();
        _categoryOffset = sideBar.UpdateSize();
        var viewport = scrollView.Viewport ?? scrollView.Box;
        // The viewport begins where the sidebar ends: with a sidebar 120 wide its left edge moves
        // in by 120. The width is added to what is there, so this may run only once per scene.
        viewport.OffsetMin += new Vector2(_categoryOffset, 0);
    }

    /// <summary>Also the button of the message that it failed.</summary>
    public void Load()
    {
        failed?.SetActive(false);
        loader!.SceneObject.SetActive(true);
        loader.Alpha = 0;
        // The loader is active at once but transparent for 0.3 seconds, so a quick answer does not
        // make it flash. Reveal and OnShopDataFailed clear the timer.
        this.DelayActionWithId(LoaderTimer, () => loader.Alpha = 1, 0.3);
        Shop.LoadShopData();
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        Leave();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Leave();
    }

    /// <summary>
    /// Runs when closing is requested and again on destruction. Removing a handler that is no
    /// longer there does nothing, so the second run does no harm.
    /// </summary>
    private void Leave()
    {
        CollectAnimationHandler.OnCollectStart -= LockList;
        CollectAnimationHandler.OnCollectComplete -= FreeList;
        // The two static events above need neither app nor shop and are released first. What
        // follows needs both, and Initialize may have given up because there was no shop.
        if (App.Instance is not { } app || Shop == null) return;
        app.Payment.Success -= OnPurchased;
        Shop.ShopDataLoaded -= OnShopDataLoaded;
        Shop.ShopDataFailed -= OnShopDataFailed;
        Shop.PricePointsLoaded -= OnPricePointsLoaded;
        Shop.Updated -= OnMultipliersChanged;
        sideBar?.OnSelectCategory -= OnTapSidebarButton;
    }

    /// <summary>
    /// While a collect animation runs the player cannot drag the list.
    /// </summary>
    private void LockList() => scrollView!.Enabled = false;
    private void FreeList() => scrollView!.Enabled = true;

    public void OnTapCouponButton() => App.Instance.Scenes.ShowPopupScene(Feature.CouponSceneAddress);

    public void OnTapVideoButton() => App.Instance.VideoAds.StartRewardedVideo(Placement.Default, showLimitWarning: true);

    /// <summary>The plus of a purse leads to its shelf, here as everywhere.</summary>
    public override void HandleMessage(SceneParameter parameter)
    {
        // A message without a known shelf changes nothing, not even the wish remembered so far.
        if (ParseCategory(parameter) is not { } category) return;
        _sceneParameter = parameter;
        sideBar!.Tap(category);
    }

    private void OnPurchased(StoreProduct product) => Shop.LoadShopData();

    // ---- the list

    private void OnShopDataFailed()
    {
        if (IsClosing) return;
        // A further failure comes back here, so the tries go on at five-second gaps until a
        // catalogue arrives.
        if (_items.Count > 0)
        {
            // Cards that are there already stay, but not for long: what they say may be over.
            this.DelayActionWithId(BonusTimer, Shop.LoadShopData, 5);
            return;
        }
        this.ClearDelayedActionWithId(LoaderTimer);
        loader!.SceneObject.SetActive(false);
        failed?.SetActive(true);
    }

    private void OnShopDataLoaded(ShopInitDataResponse data)
    {
        if (IsClosing || !this.IsAlive()) return;
        this.ClearDelayedActionWithId(BonusTimer);
        failed?.SetActive(false);
        _shownMultipliers = [.. Shop.ActivePaymentMultipliers.Keys];
        // Hidden while it is rebuilt; Reveal shows it again.
        Content.SetActive(false);
        Content.DestroyChildren();
        _items.Clear();
        // Drops the destroyed headline and cards of each shelf. ScrollToCategory and the sidebar
        // taps would otherwise reach for objects that are gone.
        foreach (var section in categoriesData) (section.DivInstance, _) = (null, section.Cards.RemoveAll(_ => true));
        ShowPaymentBar(data);
        foreach (var card in prefixCustomCards) this.InstantiateAndSkin(card, Content);
        // A category without an entry in categoriesData is passed over; one without records gets
        // neither cards nor headline.
        foreach (var category in CategoriesOrder)
            if (CategoriesMap.TryGetValue(category, out var section)) Build(section, RecordsOf(category, data));
        foreach (var card in suffixCustomCards) this.InstantiateAndSkin(card, Content);
        this.DelayActionByFrame(Reveal, 3);
        sideBar!.Initialize(data);
        ReloadAfterMultipliers();
    }

    private void ShowPaymentBar(ShopInitDataResponse data)
    {
        bool isOn = data.PaymentBar is { Enabled: true };
        paymentBar!.SceneObject.SetActive(isOn);
        if (!isOn) return;
        paymentBar.Set(data.PaymentBar!);
        // OfType also drops the entries that have no reward.
        var gifts = data.PaymentBar!.Rewards.Select(entry => entry.Reward?.ToReward()).OfType<RewardHelper.Reward>().ToList();
        if (gifts.Count == 0 || BonusCollectScene.IsCollecting) return;
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, BonusCollectScene.Address, new SceneParameter("rewards", gifts), () => this.IsAlive(), over: this);
    }

    /// <summary>
    /// A guard that fails falls through to the empty default: subscriptions on an iPhone and the
    /// high roller shelf for other players yield no records, and so no headline. The records are
    /// plain objects, so each must suit the card prefab of its shelf.
    /// </summary>
    private static IEnumerable<object> RecordsOf(ShopCategory category, ShopInitDataResponse data) => category switch
    {
        ShopCategory.Deal => data.CustomShopItems,
        ShopCategory.Chips => data.Chips,
        ShopCategory.Joker => data.Joker,
        ShopCategory.Subscription when !Device.RunningOnIphone => data.Subscriptions,
        ShopCategory.SpecialSpins => data.SpecialSpins,
        ShopCategory.FreeSpins => data.FreeSpins,
        ShopCategory.HighRoller when App.Instance.Data.User.IsHighroller => data.Highroller.Where(offer => offer.Enabled),
        _ => [],
    };

    private void Build(ShopCategoryData section, IEnumerable<object> records)
    {
        var cards = new List<IShopCard>();
        SceneObject? divider = null;
        foreach (var record in records)
        {
            // Made with the first record, so an empty shelf shows no headline.
            divider ??= this.InstantiateAndSkin(section.divider!, Content);
            var instance = this.InstantiateAndSkin(section.cardPrefab!, Content);
            try
            {
                var card = instance.GetComponent<IShopCard>()!;
                card.Initialize(record);
                // _items counts across all shelves, so the buttons light up one after another
                // along the whole row: with three cards before it, a card waits 0.75 seconds at
                // the default delay.
                if (card.BuyButtonFxClock is { } clock) clock.initialDelay = buyBtnAnimationDelay * _items.Count;
                cards.Add(card);
                _items.Add(card);
            }
            catch (Exception e)
            {
                // One record that makes no sense must not cost the player all the others.
                Log.Error(e, this, "shop");
                // The instance already hangs in the row and would stay there as a blank card. If
                // Initialize threw, it is in neither list, and the next card takes its place in
                // the count.
                instance.Destroy();
            }
        }
        section.DivInstance = divider;
        section.Initialize(cards);
        // The prefix cards were put in before, so the headline of the deals is moved in front of
        // them: gift, headline, deal becomes headline, gift, deal.
        if (section.category == ShopCategory.Deal && divider != null) divider.SiblingIndex = 0;
    }

    private void OnPricePointsLoaded(StoreProduct[] products)
    {
        if (IsClosing) return;
        // ToDictionary throws on a repeated key, so of several products with one store id only the
        // first is kept.
        var byId = products.DistinctBy(product => product.Definition.StoreSpecificId).ToDictionary(product => product.Definition.StoreSpecificId);
        foreach (var card in _items)
            if (card.ProductIdentifier is { Length: > 0 } id && byId.TryGetValue(id, out var product)) card.SetProduct(product);
    }

    // ---- happy hours

    /// <summary>The cards lose their badges when the first happy hour ends.</summary>
    private void ReloadAfterMultipliers()
    {
        // Without a running multiplier there is no earliest end to look for.
        if (Shop.ActivePaymentMultipliers.Values is not { } running || !running.Any()) return;
        double seconds = (running.Min(multiplier => multiplier.ExpireDate) - App.Instance.Data.ServerTime).TotalSeconds;
        // Rounded down plus one, the reload falls after the end, by a second at most: 12.4 and 12
        // seconds both wait 13. The new catalogue leads here again and sets the timer for the next
        // end.
        if (seconds > 0) this.DelayActionWithId(BonusTimer, Shop.LoadShopData, Math.Floor(seconds) + 1);
    }

    /// <summary>One that begins while the player is looking doubles the amounts on the cards, too.</summary>
    private void OnMultipliersChanged(Feature shop)
    {
        // Only a multiplier not yet shown counts: from A to A and B reloads, from A to none does
        // not, as the timer sees to that. Without cards there is nothing to correct.
        if (_items.Count > 0 && shop.ActivePaymentMultipliers.Keys.Except(_shownMultipliers).Any()) shop.LoadShopData();
    }

    // ---- where the list stands

    private void Reveal()
    {
        if (IsClosing) return;
        this.ClearDelayedActionWithId(LoaderTimer);
        Content.SetActive(true);
        // Started together once the row is complete, so that the staggered delays count from the
        // same moment.
        foreach (var card in _items)
            if (card.BuyButtonFxClock is { } clock) clock.IsActive = true;
        loader!.SceneObject.SetActive(false);
        this.DelayActionWithId("start", () =>
        {
            sideBar!.Interactable = true;
            // Read only now, so a tap or message that came during loading still decides where the
            // list opens.
            var start = ParseCategory(_sceneParameter);
            if (start is { } wanted) sideBar.SelectButtonImmediately(wanted);
            else SelectVisibleCategory();
            FollowScrollingSoon();
            ScrollToCategory(start ?? CategoriesOrder[0], null);
            if (!_listensToScroll) scrollView!.ValueChanged.Add(_ => OnScroll());
            _listensToScroll = true;
        }, ScrollbarDelay);
    }

    /// <summary>
    /// TryParse also takes numbers: "400" gives FreeSpins, while "5" parses but is turned away by
    /// IsDefined.
    /// </summary>
    private static ShopCategory? ParseCategory(SceneParameter parameter) =>
        parameter.GetValueOrDefault("goto") is string name && Enum.TryParse<ShopCategory>(name, ignoreCase: true, out var category) && Enum.IsDefined(category) ? category : null;

    /// <summary>
    /// Counts from now: 0.5 seconds without an argument, 1.5 with ScrollTime.
    /// </summary>
    private void FollowScrollingSoon(float scrollTime = 0) => this.DelayActionWithId(SidebarTimer, () => _canUpdateSidebar = true, scrollTime + ScrollbarDelay);

    private void ScrollToCategory(ShopCategory category, Action? onComplete)
    {
        // A shelf without a headline is not on the row. Nothing scrolls, onComplete is not called
        // and the sidebar goes on following.
        if (!CategoriesMap.TryGetValue(category, out var section) || !section.DivInstance.IsAlive()) return;
        var favourite = section.Cards.Find(card => card.IsUserFav);
        _canUpdateSidebar = false;
        FollowScrollingSoon(ScrollTime); // also if the player takes the list into his hand on the way
        // A favourite card is brought to the middle; without one the headline goes to the left,
        // shifted by the sidebar's width.
        scrollView!.ScrollToChild(favourite?.RectTransform ?? section.DivInstance.Box, ScrollTime, Ease.InOutQuad,
            favourite == null ? TextAnchor.MiddleLeft : TextAnchor.MiddleCenter,
            () =>
            {
                onComplete?.Invoke();
                FollowScrollingSoon();
            }, favourite == null ? _categoryOffset : 0);
    }

    private void OnTapSidebarButton(ShopCategory targetCategory)
    {
        // Cards that are still on their way open there.
        if (!sideBar!.Interactable) _sceneParameter = new SceneParameter("goto", targetCategory.ToString());
        else ScrollToCategory(targetCategory, () =>
        {
            // Looked up when the scrolling ends, so it finds the cards that stand there then.
            var cards = CategoriesMap[targetCategory].Cards.Where(card => !animateOnlyFavCards || card.IsUserFav);
            foreach (var (i, card) in cards.Index()) card.PlaySelectedFx(i * 0.05f);
        });
    }

    private void OnScroll()
    {
        if (!_canUpdateSidebar || IsClosing) return;
        float position = Content.Box.AnchoredPosition.X, way = position - _lastContentPos;
        var direction = way switch { < -0.01f => ScrollDirection.Left, > 0.01f => ScrollDirection.Right, _ => ScrollDirection.Idle };
        // The last position is kept on purpose when the step is too small, so slow scrolling adds
        // up: three steps of 0.004 make 0.012 and count.
        if (direction == ScrollDirection.Idle) return;
        _lastContentPos = position;
        SelectVisibleCategory();
    }

    /// <summary>The shelf of which most is seen; of two the one further left. At the list's beginning it is the first, however short.</summary>
    private void SelectVisibleCategory()
    {
        if (Camera is not { } camera) return;
        if (_items.Count > 0 && scrollView!.NormalizedPosition.X < 0.001f)
        {
            sideBar!.SelectButtonImmediately(_items[0].Category);
            return;
        }
        // They stand in a row: nobody need look beyond the last one seen.
        var seen = _items.SkipWhile(card => !card.IsVisible(camera)).TakeWhile(card => card.IsVisible(camera)).GroupBy(card => card.Category).MaxBy(shelf => shelf.Count());
        // Deal, Chips, Chips selects Chips; Deal, Chips selects Deal, as MaxBy keeps the first of
        // equals. With no card in view the selection stays.
        if (seen != null) sideBar!.SelectButtonImmediately(seen.Key);
    }
}

/*
 * Leads the days from set-up to the last flight into the wallet. Initialize gives each item its
 * reward, remembers the day with subscriber extras and joins static events that OnDestroy leaves
 * again. A turned tile raises OnFlipped and OnItemFlipped starts the chips; the emitters report to
 * ChipsAnimationComplete, which starts one more flight for the extras or raises
 * OnChipsAnimationComplete. UpdateCollectScreen decides which button is seen and runs after
 * changes to data, a missed day or the feature.
 */
using System.Numerics;
using Source.AssetManagement.Assets;
using Source.Components.Particles;
using Source.Components.TopBar;
using Source.Features.DailyLoginBonus.Components.Items;
using Source.Features.DailyLoginBonus.Network.Responses;
using Source.Features.DailyLoginBonus.Scenes;

namespace Source.Features.DailyLoginBonus.Components.Pages;

/// <summary>The seven days. Their chips fly to the wallet, and after them what a subscriber gets besides.</summary>
public sealed class HomePage : BodyPage
{
    /// <summary>Where the wallet's figure stands depends on the words around it.</summary>
    private static readonly Dictionary<string, float> TargetByLanguage = new()
    {
        ["en"] = -57, ["pt-br"] = 141.5f, ["pl"] = 37.3f, ["es"] = -97.2f, ["cs"] = -132.4f, ["it"] = 117, ["tr"] = -129, ["ru"] = 279, ["sv"] = -57.4f,
        ["hu"] = 147.16f, ["fr"] = -197.5f, ["da"] = -77, ["de"] = -3, ["pt"] = -209.2f, ["nl"] = 103.6f, ["ro"] = -289,
    };

    /// <summary>Seconds until the first of the flying chips lands, and the last.</summary>
    private const float FirstLands = 0.7f, LastLands = 1.9f;

    public ParticlesEmitter? chipsEmitter, jokersEmitter;
    public MixedEmitter? mixedEmitter;

    /// <summary>Where everything flies to.</summary>
    public Box? targetAnimation;
    /// <summary>
    /// The order is the order of days: the first entry is day 1, and the last one gets the "week"
    /// track when it is collected.
    /// </summary>
    public List<BonusDayItem> items = [];
    public DefaultButton? screenCollectBtn;

    /// <summary>What the button brings.</summary>
    public LocalizedText? collectLabel;
    public SceneObject? collectBusy;

    /// <summary>In its place when today was missed; says what that costs.</summary>
    public DefaultButton? bringBackBtn;
    public LocalizedText? bringBackLabel;
    public Jukebox? jukebox;
    public Vector2 startScale = new(0.92f, 0.92f);
    public float speed = 0.28f;
    public Curve ease = Ease.OutBack;
    public bool fadeIn = true;
    public float delayAmongItems = 0.25f, delayAfterLoop = 4;

    /// <summary>
    /// One day at most is kept; if several have extras, the latest in the list wins.
    /// </summary>
    private BonusDayItem? _subscriptionItem;
    private Camera? _layerCamera;
    /// <summary>
    /// Set when the flight of the extras is prepared and not cleared again, so the next completion
    /// counts as the end.
    /// </summary>
    private bool _isLastFlight;

    /// <summary>All that was collected has flown.</summary>
    public event Action? OnChipsAnimationComplete;

    public bool HasCollectableItem => items.Exists(item => item.IsCollectable);

    private static Feature Feature => Feature.Instance;
    private Camera? LayerCamera => _layerCamera ??= SceneObject.GetComponentInParent<SceneController>()?.Camera;

    public void Initialize()
    {
        // Without rewards the page stops here: no item is set up, no event joined and no button
        // wired.
        if (Feature.Data?.Rewards is not { Count: > 0 })
        {
            Log.Error("feature data doesn't contains rewards.");
            return;
        }
        ForEachDay((item, day, reward) =>
        {
            item.Initialize(day, reward);
            // Extras are looked up by day number and matter just for days that already have a
            // reward.
            if (reward == null || Feature.Data.SubscriptionRewards?.GetValueOrDefault(day) is not { } extras) return;
            _subscriptionItem = item;
            item.AddSubscriptionRewards(extras);
        });
        // Has to come after the loop, which finds the subscription item.
        HoldSubscriptionBack();
        UpdateCollectScreen();
        SetupAnimPos();
        // One handler serves all three emitters, so a flight ends the same way whichever of them
        // played it.
        foreach (var emitter in new[] { chipsEmitter!, jokersEmitter!, mixedEmitter!.Animator }) emitter.onComplete.Add(ChipsAnimationComplete);
        BonusDayItem.OnFlipped += OnItemFlipped;
        BonusDayItem.OnUnlockMissedDay += UpdateCollectScreen;
        MainLayer.OnLateUpdate += UpdateData;
        MainLayer.OnAutoCollect += AutoCollectItem;
        Feature.KeepInformed(this, OnFeatureUpdated);
        screenCollectBtn!.Clicked += AutoCollectItem;
        bringBackBtn?.Clicked += () => items.Find(item => item.IsMissed)?.missedState!.OnTapYes();
        this.ClearAllDelayedActions();
        this.DelayActionByFrame(PlayEnterAnimation, 10);
    }

    protected override void OnDestroy()
    {
        // Static events outlive the page; left joined, they would keep it in memory and call into
        // a destroyed component.
        BonusDayItem.OnFlipped -= OnItemFlipped;
        BonusDayItem.OnUnlockMissedDay -= UpdateCollectScreen;
        MainLayer.OnLateUpdate -= UpdateData;
        MainLayer.OnAutoCollect -= AutoCollectItem;
    }

    private void ForEachDay(Action<BonusDayItem, int, DailyBonusReward?> show)
    {
        // Rewards are matched by position, not by key: with two rewards and seven items, days 1
        // and 2 get theirs and days 3 to 7 get null, which shows them as locked.
        var rewards = Feature.Data?.Rewards?.Values.ToArray() ?? [];
        foreach (var (i, item) in items.Index()) show(item, i + 1, rewards.ElementAtOrDefault(i));
    }

    public void UpdateData()
    {
        if (!MainLayer.IsCurrent(this)) return;
        ForEachDay((item, day, reward) => item.UpdateData(day, reward));
        UpdateCollectScreen();
    }

    private void OnFeatureUpdated(Feature feature) => UpdateCollectScreen();

    /// <summary>
    /// While a request runs both buttons are hidden, and the busy sign stands in for them if there
    /// is something to collect or buy back.
    /// </summary>
    public void UpdateCollectScreen()
    {
        bool isCollectable = HasCollectableItem, isMissed = items.Exists(item => item.IsMissed);
        screenCollectBtn!.SceneObject.SetActive(isCollectable && !Feature.IsBusy);
        bringBackBtn?.SceneObject.SetActive(isMissed && !Feature.IsBusy);
        collectBusy?.SetActive((isCollectable || isMissed) && Feature.IsBusy);
        bringBackLabel?.AddReplacement("amount", $"{Feature.Data?.JokerUnlockCosts}");
        if (items.Find(item => item.IsCollectable) is { } today) collectLabel?.AddReplacement("amount", today.Amount.ToChipString());
    }

    /// <summary>
    /// Called by the button and by MainLayer. A page that is not the current one stays silent, so
    /// one signal does not collect on several pages.
    /// </summary>
    public void AutoCollectItem()
    {
        if (!MainLayer.IsCurrent(this)) return;
        if (items.Find(item => item.IsCollectable) is { } today) today.CollectItem();
        else Log.Warning("Collectable item not found!");
    }

    public void SetupAnimPos()
    {
        var language = AssetManager.Locale.ToLanguageCode().ToLowerInvariant();
        Log.Print("Loca : " + language);
        // The table's keys are in lower case, hence the conversion above: "pt-BR" becomes "pt-br"
        // and gives 141.5. A language not in the table gives 0.
        targetAnimation!.AnchoredPosition = targetAnimation.AnchoredPosition with { X = TargetByLanguage.GetValueOrDefault(language) };
    }

    public void PlayEnterAnimation()
    {
        jukebox?.PlayTrack("intro");
        if (fadeIn)
        {
            CGroup.Alpha = 0;
            CGroup.FadeTo(1, speed).SetEase(ease);
        }
        Transform.LocalScale = new Vector3(startScale, 0);
        Transform.ScaleTo(Vector3.One, speed).SetEase(ease);
        StartRoutine(Glow());
    }

    /// <summary>A light runs over the days, again and again.</summary>
    private IEnumerator<Wait> Glow()
    {
        // Runs without end but gives up control at each wait. Seven items take 7 * 0.25 = 1.75 s,
        // and with the pause a round lasts 5.75 s; the last wait keeps the loop from spinning when
        // there are no items.
        while (true)
        {
            foreach (var item in items)
            {
                yield return Wait.Seconds(delayAmongItems);
                item.PlayGlowFx();
            }
            yield return Wait.Seconds(delayAfterLoop);
        }
    }

    // ---- what flies

    private Vector3 Target => new(targetAnimation!.Position.CalculateRelativeAnchoredPos(chipsEmitter!.holder, LayerCamera), 0);

    private void OnItemFlipped(BonusDayItem item)
    {
        // The event is static and may come from an item of another page. Passing this check also
        // proves that the list is not empty, so the last entry can be read.
        if (!items.Contains(item)) return;
        jukebox?.PlayTrack(item == items[^1] ? "week" : "coins");
        PlayChipsAnimation(item);
    }

    public void PlayChipsAnimation(BonusDayItem item)
    {
        if (targetAnimation == null) return;
        var way = item.ChipsAnimationData;
        // The fourth point of the item's own path is replaced by the wallet's place, worked out at
        // the moment of the flight. The emitter's plain Play takes flat points, so Z is dropped.
        chipsEmitter!.Play(Flat(way.a), Flat(way.b), Flat(way.c), Flat(Target));
        // With a subscriber's chips still to come the wallet counts all of them at the end.
        if (_isLastFlight || _subscriptionItem is not { SubscriptionChips: > 0 }) CountInWallet();
        static Vector2 Flat(Vector3 point) => new(point.X, point.Y);
    }

    public void PlayJokersAnimation(BonusDayItem item)
    {
        // Does not start the wallet's count: a joker-only subscriber has SubscriptionChips 0, so
        // the day's chips were counted in the first flight.
        if (targetAnimation != null) jokersEmitter!.PlayAndRotate(item.ChipsAnimationData with { d = Target }, item.ChipsRotationData);
    }

    public void PlayMixedAnimation(BonusDayItem item)
    {
        if (targetAnimation == null) return;
        mixedEmitter!.PlayAndRotate(item.ChipsAnimationData with { d = Target }, item.ChipsRotationData);
        CountInWallet();
    }

    private void CountInWallet() => App.Instance.Purse.Fill(Money.Chips, FirstLands, LastLands, this);

    /// <summary>The subscription has paid already; the wallet shows it when it comes flying.</summary>
    private void HoldSubscriptionBack()
    {
        // Chips are held back just while the day can still be collected; otherwise 0 is passed, as
        // no flight is to come.
        long chips = _subscriptionItem is { IsCollectable: true } item ? item.SubscriptionChips : 0;
        App.Instance.Purse.HoldBack(this, Money.Chips, chips);
    }

    /// <summary>Today's chips have flown. What a subscriber gets besides follows them.</summary>
    public void ChipsAnimationComplete()
    {
        // Without extras the first completion is the end. With extras the first one sets the flag
        // and starts the second flight, and the completion of that flight comes back here and
        // raises the event.
        if (_isLastFlight || _subscriptionItem is not { SubscriptionRewards: not SubscriptionRewards.None } item)
        {
            OnChipsAnimationComplete?.Invoke();
            return;
        }
        // Set before the flight starts, because PlayChipsAnimation reads it to decide that the
        // wallet may count now.
        _isLastFlight = true;
        this.DelayAction(() =>
        {
            item.TurnToSubscription();
            switch (item.SubscriptionRewards)
            {
                case SubscriptionRewards.Chips: PlayChipsAnimation(item); break;
                case SubscriptionRewards.Joker: PlayJokersAnimation(item); break;
                default: PlayMixedAnimation(item); break;
            }
        }, 0.1);
    }
}

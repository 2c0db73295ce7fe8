/*
 * Builds a shelf of booster tiles from a category and keeps it in step with later data. Initialize
 * must come first, then Generate makes the tiles, and UpdateView passes new states to those that
 * exist. Taps change nothing here: they go to Feature, and the look follows when new data arrives.
 * _selectedBooster is the tile shown as running, which SetSelectedBooster puts back to waiting
 * when another takes over.
 */
using System.Numerics;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>A shelf: one kind of booster from weak to strong. One of them runs at a time.</summary>
public class BoostersCategory : Component
{
    protected const string TextPrefix = "boosterinventoryv2.";

    private const string Entering = "entering";

    public ScrollView? scroll;

    /// <summary>Title and info button.</summary>
    public SceneObject? header;

    /// <summary>Where the boosters go.</summary>
    public SceneObject? holder;
    public SkinableText? titleTxt;
    public BoosterItemV2? boosterPrefab;
    public Bubble? bubble;

    /// <summary>Seconds between two that enter.</summary>
    public float enterAnimDelay = 0.2f;

    /// <summary>
    /// By multiplier, which is how UpdateItems finds the tile for new data.
    /// </summary>
    private readonly Dictionary<string, BoosterItemV2> _boostersMap = [];
    private BoosterItemV2? _selectedBooster;
    /// <summary>
    /// Set when more spins are asked for, before anything is paid, so it may name a booster that
    /// was not bought in the end.
    /// </summary>
    private BoosterData? _lastPurchasedBooster;

    /// <summary>A booster begins to enter.</summary>
    public event Action? OnItemEnter;

    public CategoryData? Data { get; private set; }
    public List<BoosterItemV2> Boosters { get; } = [];

    public void Initialize(CategoryData category)
    {
        (Data, _selectedBooster) = (category, null);
        Begin($"Category [{category.Type}]", "rewards." + category.Type);
        // Flat until PlayBoostersEnteringAnim unfolds it; after Generate(false) that call is still
        // needed for the header to show.
        header!.Transform.LocalScale = new Vector3(1, 0, 1);
    }

    protected void Begin(string name, string title)
    {
        SceneObject.Name = name;
        titleTxt!.Value = GetTitle(title);
        // Takes the notch off both sides. It subtracts from the current size, so a second call
        // narrows the row again.
        if (SceneObject.Children.FirstOrDefault()?.Box is { } row) row.Size -= new Vector2(2 * Device.NotchWidth, 0);
    }

    protected virtual string GetTitle(string slug) => App.Instance.Localization.GetTranslatedText(slug);

    /// <summary>
    /// Needs the Data that Initialize sets. Called again, it skips strengths that already have a
    /// tile and does not refresh them.
    /// </summary>
    public void Generate(bool playEnterAnimation)
    {
        foreach (var booster in Data!.Boosters!) CreateNewBoosterItem(booster, _boostersMap, "");
        scroll!.NormalizedPosition = Vector2.Zero;
        if (playEnterAnimation) PlayBoostersEnteringAnim();
    }

    /// <summary>Of two in the same strength only the first shows.</summary>
    protected virtual BoosterItemV2? CreateNewBoosterItem(BoosterData booster, Dictionary<string, BoosterItemV2> map, string description)
    {
        if (map.ContainsKey(booster.Multiplier ?? "")) return null;
        var item = map[booster.Multiplier ?? ""] = boosterPrefab!.Copy(holder!);
        item.Initialize(booster, description);
        item.OnTap += OnSelectItem;
        item.OnBuy += OnTapMoreSpins;
        Boosters.Add(item);
        // The tile looks active already; this records it, so that the next selection can unselect
        // it.
        if (booster.Status == BoosterStatus.Active) SetSelectedBooster(item, false);
        return item;
    }

    public void PlayBoostersEnteringAnim()
    {
        header!.Transform.ScaleTo(Vector3.One, 0.5).SetDelay(0.25).SetEase(Ease.OutBack);
        if (Boosters.Count == 0) return;
        int next = 0;
        // With three boosters and 0.2 seconds they enter at 0, 0.2 and 0.4. The third makes next
        // equal to Count and ends the loop, which would otherwise reach past the list.
        this.DelayActionWithId(Entering, () =>
        {
            Boosters[next++].PlayEnterAnimation();
            OnItemEnter?.Invoke();
            if (next == Boosters.Count) this.ClearDelayedActionWithId(Entering);
        }, enterAnimDelay, loops: -1, instant: true);
    }

    /// <summary>The one that ran before waits from now on, unless it is used up.</summary>
    public virtual void SetSelectedBooster(BoosterItemV2 item, bool playAnim)
    {
        // Unselect makes a tile Open, so one that already shows as None is left alone. If the new
        // booster comes earlier in the data than the used-up one, that one turns Open here first
        // and UpdateItems sets it to None when it gets there.
        if (_selectedBooster != item && _selectedBooster is { Status: BoosterStatus.Active } before) before.Unselect();
        _selectedBooster = item;
        item.Select(playAnim);
    }

    public virtual void UpdateView(CategoryData category, ModifiedBy modifiedBy) => UpdateItems(category, _boostersMap, modifiedBy);

    protected void UpdateItems(CategoryData category, Dictionary<string, BoosterItemV2> items, ModifiedBy modifiedBy)
    {
        foreach (var booster in category.Boosters ?? [])
        {
            // Updates make no tiles: a strength without one is passed over.
            if (!items.TryGetValue(booster.Multiplier ?? "", out var item)) continue;
            item.UpdateView(booster);
            bool plays = modifiedBy == ModifiedBy.Select || IsBought(booster, modifiedBy);
            // A selected or bought booster goes through even if its tile is active already, so
            // that the animation plays; otherwise only a tile that does not yet show as active
            // needs it.
            if (booster.Status == BoosterStatus.Active && (plays || item.Status != BoosterStatus.Active)) SetSelectedBooster(item, plays);
            else if (booster.Status != item.Status) item.DefineState(booster.Status);
        }
    }

    /// <summary>
    /// Compared by type and multiplier, since the data may hold a new object for the same booster
    /// after a reload.
    /// </summary>
    private bool IsBought(BoosterData booster, ModifiedBy modifiedBy) => modifiedBy is ModifiedBy.Unlock or ModifiedBy.Purchase
        && _lastPurchasedBooster is { } bought && (booster.Type, booster.Multiplier) == (bought.Type, bought.Multiplier);

    private static void OnSelectItem(BoosterItemV2 item)
    {
        // Only a waiting booster can be started; one that runs or has no spins sends nothing.
        if (item.Data is { Status: BoosterStatus.Open, Type: { } type, Multiplier: { } multiplier }) _ = Feature.Instance.SendActivateUserBoosterRequest(type, multiplier);
    }

    private void OnTapMoreSpins(BoosterItemV2 item, BoosterPurchaseTypes purchaseType)
    {
        _lastPurchasedBooster = item.Data;
        Feature.Instance.OpenBuySpinsLayer(item.Data!, purchaseType);
    }

    public virtual void OnTapInfo() => Explain(Data?.Type ?? "");

    protected void Explain(string type) => bubble?.Open(App.Instance.Localization.GetTranslatedText($"{TextPrefix}desc_{type}"));
}

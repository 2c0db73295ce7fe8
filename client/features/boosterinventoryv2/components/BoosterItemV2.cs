using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>A booster on its shelf: what it is, how many spins are left, and what more of them cost.</summary>
public sealed class BoosterItemV2 : Component
{
    public const string ActivatedBackgroundAddress = "boosterinventoryv2/Images/v3/item-bg-active";
    public const string NormalBackgroundAddress = "boosterinventoryv2/Images/v3/item-bg";

    private const float Asleep = 0.5f;

    public SkinableImage? background;
    public SpinCountDisplay? spinCountDisplay;
    public MoreSpinsButton? moreBtn;
    public BoosterIcon? boosterIcon;
    public DefaultButton? boosterBtn, infoBtn;
    public Bubble? infoBubble;
    public SceneObject? buyNowMessage, particles;

    /// <summary>The state changes the background; off where a screen has one of its own.</summary>
    public bool dynamicBackground = true;

    private string _description = "";
    private bool _isListening;

    /// <summary>One that waits was tapped.</summary>
    public event Action<BoosterItemV2>? OnTap;

    /// <summary>More spins are wanted.</summary>
    public event Action<BoosterItemV2, BoosterPurchaseTypes>? OnBuy;

    public BoosterData? Data { get; private set; }
    public BoosterPurchaseTypes PurchaseType { get; private set; }

    /// <summary>As which it shows.</summary>
    public BoosterStatus Status { get; private set; }

    /// <param name="description">Behind the info button; without one there is no such button.</param>
    public void Initialize(BoosterData? booster, string description = "")
    {
        if (booster == null) return;
        Data = booster;
        _description = description;
        spinCountDisplay?.Initialize(booster);
        OfferMore();
        if (booster.Buy != null) PurchaseType = booster.Buy.PurchaseType;
        DefineState(booster.Status);
        if (infoBubble != null) infoBtn?.SceneObject.SetActive(!string.IsNullOrEmpty(description));
        boosterIcon?.Reward = booster.ToReward();
        moreBtn?.Initialize(booster.Buy, PurchaseType);
        SceneObject.Name = $"Item [{booster.Type}, {booster.Multiplier}]";
        Listen();
    }

    /// <summary>Once: screens fill their tiles again and again.</summary>
    private void Listen()
    {
        if (_isListening) return;
        _isListening = true;
        infoBtn?.Clicked += () => infoBubble?.Open(_description);
        moreBtn?.Clicked += OnBuyBooster;
        boosterBtn?.Clicked += OnTapBooster;
    }

    public void DefineState(BoosterStatus status)
    {
        Status = status;
        bool isOwned = status != BoosterStatus.None, isActive = status == BoosterStatus.Active;
        spinCountDisplay?.Visibility = isOwned;
        buyNowMessage?.SetActive(!isOwned);
        particles?.SetActive(isActive);
        if (!isActive) boosterIcon?.StopAnimations();
        if (!dynamicBackground || background == null) return;
        background.Address = isActive ? ActivatedBackgroundAddress : NormalBackgroundAddress;
        if (background.GetComponent<CanvasGroup>() is { } group) group.Alpha = isOwned ? 1 : Asleep;
        if (background.GetComponent<ImageFX>() is not { } effect) return;
        if (isActive) effect.Play();
        else effect.Stop();
    }

    /// <summary>Takes new counts; the look stays.</summary>
    public void UpdateView(BoosterData booster)
    {
        Data = booster;
        spinCountDisplay?.UpdateSpinCount(booster);
        OfferMore();
    }

    /// <summary>A full bottle takes no more.</summary>
    private void OfferMore() => moreBtn?.SceneObject.SetActive(spinCountDisplay?.IsReachedMax != true);

    public void Select(bool playAnim)
    {
        DefineState(BoosterStatus.Active);
        if (playAnim) boosterIcon?.PlaySelectedAnimation();
    }

    public void Unselect() => DefineState(BoosterStatus.Open);

    public void PlayEnterAnimation() => SceneObject.Children.FirstOrDefault()?.PlayChildrenAnimations();

    private void OnTapBooster()
    {
        if (Data?.Status == BoosterStatus.None) OnBuyBooster();
        else if (Data?.Status == BoosterStatus.Open) OnTap?.Invoke(this);
    }

    private void OnBuyBooster()
    {
        if (spinCountDisplay?.IsReachedMax != true) OnBuy?.Invoke(this, PurchaseType);
    }
}

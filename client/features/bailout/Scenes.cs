/*
 * Shows the bailout and plays the effects for chips that were taken or bought. Initialize reads
 * the DataResponse from the scene parameter, CollectChips sends the request and tells whether it
 * succeeded, and Collected plays the effects, so it should be called only after a success. The
 * base scene closes when the chip animation ends. The double scene stays open, adds an OfferView
 * and listens to the payment after a tap on the buy button.
 */
using Source.Components.Particles;
using Source.Components.TopBar;
using Source.Components.Touch;

namespace Source.Features.Bailout;

/// <summary>The dog has brought free chips. It leaves when they have been taken.</summary>
public class BailoutBaseScene : SceneController
{
    public LocalizedText? chipsAmount;
    public DefaultButton? collectBtn;
    public FountainAnimation? chipsAnimator;
    public SceneObject? freeCheckmark;

    /// <summary>
    /// Stays null when the parameter was missing, although the type denies it. Initialize then only
    /// closes the scene, so a subclass must check this before it goes on.
    /// </summary>
    protected DataResponse Data { get; private set; } = null!;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("data", out DataResponse? data))
        {
            CloseScene();
            return;
        }
        Data = data;
        freeCheckmark?.SetActive(false);
        chipsAmount?.AddReplacement("amount", Data.Chips.ToChipString());
        _ = Jukebox.PlayOneShot("bailout/sounds/dog");
    }

    public Task<bool> CollectChips() => Feature.SendCollectBailoutRequest();

    /// <summary>Chips rain only when they were booked.</summary>
    public virtual void Collected()
    {
        Celebrate(freeCheckmark, collectBtn);
        // Sits here and not in Celebrate because the double scene shares Celebrate but must not
        // close by itself.
        chipsAnimator!.onComplete.Add(CloseScene);
    }

    protected void Celebrate(SceneObject? checkmark, DefaultButton? button)
    {
        checkmark?.SetActive(true);
        button?.SceneObject.SetActive(false);
        _ = Jukebox.PlayOneShot("bailout/sounds/barrel");
        chipsAnimator?.Play();
        // Switching off the button's object above doesn't remove its transform, so it can still be
        // passed on.
        App.Instance.Purse.Fly(Money.Chips, button?.Transform);
    }
}

/// <summary>Beside the free chips it offers the rest of its barrel. The player closes it himself.</summary>
public sealed class BailoutDoubleScene : BailoutBaseScene
{
    public OfferView? offerView;
    public BuyButton? buyBtn;
    public SceneObject? purchaseCheckmark;

    /// <summary>Where the chips are thrown up from, and its place for the free ones (x) and the bought ones (y).</summary>
    public Box? chipsStartPos;
    /// <summary>
    /// Two X coordinates rather than a point: with (-200, 200) free chips start at X -200 and
    /// bought ones at X 200, while the Y of chipsStartPos stays as it is.
    /// </summary>
    public System.Numerics.Vector2 startPositions;

    private bool _isListening;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        if (Data == null) return;
        purchaseCheckmark?.SetActive(false);
        offerView?.Initialize(Data.Offer);
        // Hidden without a price point, the same case in which OfferView.Initialize returns before
        // it fills anything.
        offerView?.SceneObject.SetActive(Data.Offer?.PricePoints is { Count: > 0 });
        buyBtn?.Clicked += OnTapBuy;
    }

    public override void Collected() => PlayCollectAnimation(true);

    /// <summary>
    /// Only listens and starts no payment itself. The flag keeps a second tap from subscribing
    /// twice, which would play the animation twice for one purchase.
    /// </summary>
    public void OnTapBuy()
    {
        if (_isListening) return;
        _isListening = true;
        App.Instance.Payment.Success += OnPaid;
        App.Instance.Payment.Ended += OnEnded;
    }

    /// <summary>
    /// Doesn't stop listening; that happens when the payment reports its end or the scene is
    /// destroyed.
    /// </summary>
    private void OnPaid(Core.Payment.StoreProduct product) => PlayCollectAnimation(false);

    private void OnEnded(string product) => StopListening();

    private void StopListening()
    {
        _isListening = false;
        // The app may already be gone when the scene is destroyed. Removing a handler that was not
        // added does nothing in C#, so OnDestroy can call this without a purchase.
        if (App.Instance is not { } app) return;
        app.Payment.Success -= OnPaid;
        app.Payment.Ended -= OnEnded;
    }

    private void PlayCollectAnimation(bool isFree)
    {
        if (chipsStartPos != null) chipsStartPos.AnchoredPosition = chipsStartPos.AnchoredPosition with { X = isFree ? startPositions.X : startPositions.Y };
        if (isFree) Celebrate(freeCheckmark, collectBtn);
        else Celebrate(purchaseCheckmark, buyBtn);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        StopListening();
    }
}

/// <summary>What the barrel holds, and its price.</summary>
public sealed class OfferView : Component
{
    public RewardSpawner? rewardSpawner;
    public LocalizedText? chipsAmountTxt;
    public BuyButton? buyBtn;

    public void Initialize(OfferData? offer)
    {
        // Takes the first price point and ignores the others. Without an offer or a price point
        // the view is left untouched.
        if (offer?.PricePoints is not [var price, ..]) return;
        var secondaries = price.Secondaries ?? [];
        var scale = GetRewardScale(secondaries.Count);
        foreach (var reward in secondaries) rewardSpawner!.SpawnReward(reward.ToReward()).Transform.LocalScale = scale;
        chipsAmountTxt?.AddReplacement("amount", (price.Primary?.Amount ?? 0).ToChipString());
        buyBtn?.SetBaseDataAndRetrievePrice(price.PriceMobile, offer.UniqueOfferSetId, price.ShoppingCartId);
    }

    /// <summary>
    /// More rewards are drawn smaller: up to 3 at full size, 4 at 0.9, and 5 or more at 0.75. Z
    /// stays 1.
    /// </summary>
    public static System.Numerics.Vector3 GetRewardScale(int rewards) => rewards switch
    {
        <= 3 => System.Numerics.Vector3.One,
        4 => new(0.9f, 0.9f, 1),
        _ => new(0.75f, 0.75f, 1),
    };
}

/// <summary>One reward of the offer.</summary>
public sealed class BailoutReward : RewardPrefab
{
    public AssetManagement.Assets.Skinable.SkinableText? amountTxt, nameTxt;

    protected override void SetText(RewardHelper.Reward reward)
    {
        amountTxt?.Value = "+" + reward.Amount.ToChipString();
        nameTxt?.Value = reward.Name;
    }
}

/*
 * Shows one price point: the main good with its former amount, the extra goods and the buy button.
 * Initialize passes the data down to these parts and leaves the button inactive and the main good
 * transparent. PlayEnterAnimation brings them in, and ShowButtonBadge comes last, when the
 * multipliers have settled.
 */
using Source.Components.Touch;
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.NativeOffers.Components;

/// <summary>One way to buy an offer: what it brings, and its price.</summary>
public sealed class PricePoint : Component
{
    public RewardSpawner? rewardSpawner;
    public BuyOfferButton? buyButton;
    public PrimaryOffer? primary;

    /// <param name="index">The best one stands last.</param>
    public void Initialize(PricePointData pricePointData, int index)
    {
        // The scene passes 1 for a point with the largest main good and 0 for the others.
        SceneObject.SiblingIndex = index;
        primary!.Initialize(pricePointData.Primary!);
        buyButton!.Initialize(pricePointData);
        rewardSpawner!.SpawnRewards(pricePointData.Secondaries.Select(good => good.ToReward()));
    }

    public void PlayEnterAnimation()
    {
        primary!.PlayEnterAnimation();
        buyButton!.PlayEnterAnimation();
        // Spawned rewards of other types are passed over, as they have no such entrance.
        foreach (var reward in rewardSpawner!.SpawnedRewards.OfType<OfferReward>()) reward.PlayEnterAnimation();
    }

    public void ShowButtonBadge() => buyButton!.PlayBadgeAnimation();
}

/// <summary>The main good, and how much of it there was before.</summary>
public sealed class PrimaryOffer : Component
{
    public WasAmountDisplay? wasAmount;
    public LocalizedText? chipsAmount;
    public CanvasGroup? group;

    public void Initialize(PrimaryOfferData data)
    {
        var reward = data.ToReward();
        // The key decides the wording, and any key not listed is worded as chips. The former
        // amount gets the same slug, so both read alike.
        var slug = reward.Key switch
        {
            "joker" or "jackpotjoker" => "native_offer.joker_amount",
            "loyaltypoints" => "native_offer.loyalty_amount",
            _ => "native_offer.chips_amount",
        };
        wasAmount!.UpdateView(data, slug);
        chipsAmount!.TranslationSlug = slug;
        chipsAmount.SetReplacements("amount", reward.AmountText, "", "");
        group!.Alpha = 0;
    }

    public void PlayEnterAnimation() => group!.FadeTo(1, 1);
}

/// <summary>The former amount, struck through.</summary>
public sealed class WasAmountDisplay : Component
{
    public LocalizedText? wasChipsAmount;
    public SceneObject? content;

    public void UpdateView(PrimaryOfferData data, string wasChipsSlug)
    {
        // Only a missing amount hides the display; a former amount of 0 is still shown.
        content!.SetActive(data.AmountWas != null);
        if (data.AmountWas is not { } amount) return;
        wasChipsAmount!.TranslationSlug = wasChipsSlug;
        wasChipsAmount.SetReplacements("amount", amount.ToChipString(), "", "");
    }
}

/// <summary>Buys a price point; its badge says how much more there is.</summary>
public sealed class BuyOfferButton : BuyButton
{
    public LocalizedText? percentageTxt;
    public CanvasGroup? badge;

    public void Initialize(PricePointData pricePointData)
    {
        SetBaseData(pricePointData.PriceMobile, pricePointData.UniqueOfferId, pricePointData.ShoppingCartId);
        int total = pricePointData.Multipliers!.Total;
        // With a total of 0 the badge stays inactive, and its later animation isn't seen.
        badge!.SceneObject.SetActive(total > 0);
        percentageTxt!.SetReplacements("amount", total.ToString(), "", "");
        SceneObject.SetActive(false);
    }

    public void PlayEnterAnimation()
    {
        SceneObject.SetActive(true);
        // The button becomes active here together with its badge, so the badge is made transparent
        // until PlayBadgeAnimation.
        badge!.Alpha = 0;
        Box.SetAnchorPosY(-200);
        Box.MoveYTo(63.5f, 0.5).SetEase(Ease.OutBack);
    }

    public void PlayBadgeAnimation()
    {
        // Starts at three times its size and shrinks while it fades in. The flash hangs on the
        // scaling, which takes longer than the fade.
        badge!.Transform.LocalScale = new System.Numerics.Vector3(3);
        badge.FadeTo(1, 0.25);
        badge.Transform.ScaleTo(1, 0.5).SetEase(Ease.OutBack).OnComplete(() => badge.SceneObject.GetComponent<Image>()?.Flash());
    }
}

/// <summary>One extra good that springs up.</summary>
public sealed class OfferReward : RewardItem
{
    public float animDelay;

    protected override void SetText(RewardHelper.Reward reward)
    {
        base.SetText(reward);
        // "500" becomes "+500"; an empty text stays empty instead of turning into a lone plus
        // sign.
        if (amount is { Value.Length: > 0 }) amount.Value = "+" + amount.Value;
    }

    public void PlayEnterAnimation()
    {
        Transform.LocalScale = System.Numerics.Vector3.Zero;
        // The goods spring up one after another: with an animDelay of 0.2 the one at index 2 waits
        // 0.2 + 0.15 * 2 = 0.5 seconds.
        Transform.ScaleTo(1, 0.5).SetEase(Ease.OutBack).SetDelay(animDelay + 0.15 * SceneObject.SiblingIndex);
    }
}

/// <summary>One extra good as a line of text.</summary>
public sealed class OfferItem : RewardPrefab
{
    public SkinableText? nameTxt;

    /// <summary>
    /// An amount text that is empty or "0" is left out, so that the name stands alone.
    /// </summary>
    protected override void SetText(RewardHelper.Reward reward) => nameTxt!.Value = reward.AmountText is "" or "0" ? reward.Name : $"{reward.Name} {reward.AmountText}";
}

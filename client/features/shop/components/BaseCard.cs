using Source.Components.Touch;
using Source.Core.Payment;
using Source.Features.Shop.Scenes;

namespace Source.Features.Shop.Components;

/// <summary>What all cards of the shop have in common.</summary>
public abstract class BaseCard : Component, IShopCard
{
    public List<ImageFX> selectedFx = [];
    public TweenAnimation? selectedTween;
    public BuyButton? buyButton;
    public SceneObject? bonusBadge;
    public SkinableText? bonusLabel;

    public ShopCategory Category
    {
        get;
        set
        {
            field = value;
            UpdateBonus();
        }
    }

    public string? ProductIdentifier => buyButton?.ProductIdentifier;
    public bool IsUserFav { get; protected set; }
    public Box RectTransform => Box;
    public virtual Clock? BuyButtonFxClock => buyButton?.SceneObject.GetComponent<Clock>();

    /// <summary>The part of the card that must be seen for the whole to count as seen.</summary>
    protected abstract Box Reference { get; }

    public virtual void Initialize<T>(T parameter) => Show(parameter!);

    protected abstract void Show(object record);

    public virtual void SetProduct(StoreProduct product) => buyButton?.SetPrizeLabel(product);

    public void PlaySelectedFx(float delay) => this.DelayAction(() =>
    {
        selectedTween?.Tween?.Restart();
        foreach (var effect in selectedFx) effect.Play();
    }, delay);

    public bool IsVisible(Camera layerCamera) => Reference.IsFullyVisibleFrom(layerCamera);

    /// <summary>"x2" while there is more of it than usual.</summary>
    public void UpdateBonus()
    {
        if (bonusBadge == null || bonusLabel == null) return;
        var multiplier = Feature.Instance?.GetItemMultiplier(Category);
        bonusBadge.SetActive(multiplier is { Value: > 1 });
        bonusLabel.Value = (multiplier?.Value ?? 1).ToFactorText();
    }
}

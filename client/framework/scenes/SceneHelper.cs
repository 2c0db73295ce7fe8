using Source.Data;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Core.SceneManagement;

/// <summary>Screens that many places open and that must look the same everywhere.</summary>
public class SceneHelper
{
    public const string Shop = "shop/Scenes/Shop";

    private static ScenesManager Scenes => App.Instance.Scenes;

    public bool HasShop => Scenes.DoesSceneExist(Shop);

    /// <summary>Opens the shop, if named on one of its tabs ("chips", "joker").</summary>
    public void ShowShop(string? goTo = null) =>
        Scenes.ShowOverlayScene(Shop, string.IsNullOrEmpty(goTo) ? null : new SceneParameter("goto", goTo), saveHistory: false);

    /// <summary>Thanks for a purchase that the backend has credited.</summary>
    public void ShowShopPurchaseResult(ClosePurchaseResponse finalResponse, bool wasSubscription = false)
    {
        if (!wasSubscription) Scenes.ShowPopupScene("shop/Scenes/Purchased/Purchased", new SceneParameter("purchaseResponse", finalResponse));
        else if (finalResponse.Goods.Exists(good => good.Type == "dlbJokerSubscription")) Scenes.ShowPopupScene("shop/scenes/subscription/jokers dbl purchased");
        else Scenes.ShowPopupScene("shop/scenes/subscription/chips dbl purchased");
    }

    public void ShowPaymentBarBonusReward(List<RewardHelper.Reward> rewardList) =>
        Scenes.ShowPopupScene("shop/Scenes/PaymentBarBonus/PaymentBarBonus", new SceneParameter("rewards", rewardList));

    public void CloseFeatureBarScene() => Scenes.CloseScene("featurebar/Scenes/FeatureBarScene", false);
}

using Outdated.BookedRewards;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Core.SceneManagement;

/// <summary>Screens that many places open and that must look the same everywhere.</summary>
public class SceneHelper
{
    public const string Shop = "shop/Scenes/Shop";

    private static ScenesManager Scenes => App.Instance.Scenes;

    public bool HasShop => Scenes.DoesSceneExist(Shop);

    /// <summary>Opens the shop, if named on one of its tabs ("chips", "joker").</summary>
    public void ShowShop(string? goTo = null)
    {
        // Who is there already walks to that tab.
        if (Scenes.IsSceneOpen(Shop) && Features.Shop.Feature.GoTo(goTo ?? "")) return;
        Scenes.ShowOverlayScene(Shop, string.IsNullOrEmpty(goTo) ? null : new SceneParameter("goto", goTo), saveHistory: false);
    }

    /// <summary>Thanks for a purchase that the backend has credited.</summary>
    public void ShowShopPurchaseResult(ClosePurchaseResponse finalResponse, bool wasSubscription = false)
    {
        var address = !wasSubscription ? "shop/Scenes/Purchased/Purchased"
            : finalResponse.Goods.Exists(good => good.Type == "dlbJokerSubscription") ? "shop/scenes/subscription/jokers dbl purchased"
            : "shop/scenes/subscription/chips dbl purchased";
        // Without the shop's own thanks the goods are celebrated as any other.
        if (!Scenes.DoesSceneExist(address)) BookedRewardsScene.Show(finalResponse.Goods);
        else Scenes.ShowPopupScene(address, wasSubscription ? null : new SceneParameter("purchaseResponse", finalResponse));
    }

    public void ShowPaymentBarBonusReward(List<RewardHelper.Reward> rewardList) =>
        Scenes.ShowPopupScene("shop/Scenes/PaymentBarBonus/PaymentBarBonus", new SceneParameter("rewards", rewardList));

    /// <summary>It must not come back either when the player closes what he opened from it.</summary>
    public void CloseFeatureBarScene()
    {
        const string bar = "featurebar/Scenes/FeatureBarScene";
        Scenes.ForgetOverlay(bar);
        Scenes.CloseScene(bar, false);
    }
}

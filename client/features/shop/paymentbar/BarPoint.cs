using System.Globalization;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Features.Shop.PaymentBar;

/// <summary>A gift on the bar, and what must be spent for it.</summary>
public sealed class BarPoint : Component
{
    public SkinableImage? rewardIcon;
    public SkinableText? rewardLabel;

    /// <summary>A small bar has no room for it.</summary>
    public SkinableText? targetPrice;
    public SceneObject? checkMarkIcon;

    public void Set(PaymentBarStatus status, PaymentBarStatus.StatusThreshold threshold)
    {
        bool isReached = threshold.Progress == 100;
        checkMarkIcon!.SetActive(isReached);
        targetPrice?.SceneObject.SetActive(!isReached);
        targetPrice?.Value = Bar.MoneyText(status, threshold, threshold.Amount.ToString(CultureInfo.InvariantCulture));
        if (threshold.Reward?.ToReward() is not { } reward) return;
        rewardIcon!.Address = reward.ImageAddress;
        rewardLabel?.Value = reward.AmountTextShort;
    }
}

/*
 * Fills in a reward's amount, long or short, and its name, and can give a chips reward a different
 * picture.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>A reward of the programme; its chips may come in a safe.</summary>
public sealed class ConfigurableRewardItem : RewardPrefab
{
    public bool shortAmount, replaceChipsIconWithSafe;
    public SkinableText? amount, itemName;

    protected override void SetImage(RewardHelper.Reward reward, bool clearExtensionContent)
    {
        // The base call comes first, so that whatever address it sets, the safe has the last word
        // for chips.
        base.SetImage(reward, clearExtensionContent);
        if (replaceChipsIconWithSafe && reward.Key == "chips") icon?.Address = "rewards/vip_reward_chips";
    }

    protected override void SetText(RewardHelper.Reward reward)
    {
        amount?.Value = shortAmount ? reward.AmountTextShort : reward.AmountText;
        itemName?.Value = reward.Name;
    }
}

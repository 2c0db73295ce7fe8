/*
 * Builds the picture's address by adding the reward's SubType to a fixed name, so a new subtype
 * needs a picture named to match.
 */
namespace Source.Events.DailyBonusCalendar.Components.IconExtensions;

/// <summary>Surprise boxes come in several sizes.</summary>
public sealed class MysteryBoxRewardIconExtension : RewardPrefabExtension
{
    public SkinableImage? icon;

    protected override void SetReward(RewardHelper.Reward reward) =>
        icon!.Address = Event.Instance.GetAssetAddressVariant("images/mysterybox/mystery_box" + reward.SerializedReward.SubType);
}

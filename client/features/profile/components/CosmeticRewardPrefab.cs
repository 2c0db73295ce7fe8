/*
 * Loads the look of a cosmetic reward and stretches it over the content box.
 */
using Source.Network.Endpoints.CosmeticItems;

namespace Source.Features.Profile.Components;

/// <summary>Shows something to wear among the rewards.</summary>
public sealed class CosmeticRewardPrefab : RewardPrefabExtension
{
    public SceneObject? content;

    protected override async void SetReward(RewardHelper.Reward reward)
    {
        content!.DestroyChildren();
        // The item is built from the reward's subtype alone and treated as a frame, whatever kind
        // it is.
        var shown = await Avatar.InstantiateCosmeticAsync(
            new AvatarCosmeticData { ItemSlug = reward.SerializedReward?.SubType, Group = AvatarCosmeticData.GroupType.Frame }, null);
        // The component may be destroyed during the wait; the loaded object has no parent yet and
        // must be removed by hand.
        if (!this.IsAlive())
        {
            shown.Destroy();
            return;
        }
        shown.SetParent(content, keepWorldPlace: false);
        (shown.Box.AnchorMin, shown.Box.AnchorMax) = (System.Numerics.Vector2.Zero, System.Numerics.Vector2.One);
        (shown.Box.OffsetMin, shown.Box.OffsetMax) = (System.Numerics.Vector2.Zero, System.Numerics.Vector2.Zero);
    }
}

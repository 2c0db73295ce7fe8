/*
 * Plays the opening of one box, either as the player's choice or as a missed one, which also
 * shrinks and darkens. Both ways share the routine Open and differ in movement and finish.
 */
namespace Source.Features.GiftBox.Components;

/// <summary>One of the boxes: its lid springs open and shows what it held.</summary>
public sealed class GiftBox : DefaultButton
{
    public RewardItem? rewardItem;
    public SkinableImage? bg;
    public SceneObject? gift, lid, glow, particles;

    public void Choose(RewardHelper.Reward reward) => StartRoutine(Open(reward, "near", isChosen: true));

    public void Miss(RewardHelper.Reward reward)
    {
        Transform.ScaleTo(0.9f, 0.2);
        bg?.ColorTo(new Color(0.5f, 0.5f, 0.5f), 0.5);
        StartRoutine(Open(reward, "down", isChosen: false));
    }

    private IEnumerator<Wait> Open(RewardHelper.Reward reward, string movement, bool isChosen)
    {
        // The reward is set first but becomes visible only after the box has moved and the lid has
        // had 0.2 seconds.
        rewardItem!.Reward = reward;
        yield return Wait.Until(StartRoutine(gift!.PlayAndWaitForChildrenAnimations(movement)));
        lid!.PlayChildrenAnimations();
        yield return Wait.Seconds(0.2);
        // Particles are for the chosen box alone, and only if the purse counts its reward as a
        // treasure.
        if (isChosen) particles?.SetActive(App.Instance.Purse.IsTreasure(reward));
        glow?.SetActive(true);
        rewardItem.SceneObject.SetActive(true);
        if (!isChosen) rewardItem.Transform.ScaleTo(0.8f, 0.2);
    }
}

/*
 * Plays the opening of a gift as a routine that the caller has to run to its end. Shaking, lid and
 * reward follow one another, each waiting for the animations before it, while the particles start
 * during the lid's. Open finally moves the reward one level up in the hierarchy, so it is meant to
 * run once for each box.
 */
namespace Source.Features.Highroller.Components;

/// <summary>A box that shakes and opens; what was in it rises out of it.</summary>
public sealed class Gift : Component
{
    private const string Near = "near";

    public RewardItem? rewardItem;
    public SceneObject? gift, lid, particles;

    /// <summary>Rays and confetti.</summary>
    public SceneObject[] party = [];

    public IEnumerator<Wait> Open(RewardHelper.Reward reward)
    {
        rewardItem!.Reward = reward;
        _ = Jukebox.PlayOneShot("highroller/sounds/gift_shake");
        yield return Wait.Until(StartRoutine(gift!.PlayAndWaitForChildrenAnimations(Near))!);
        // Started here but awaited only further down: with a lid tween of 0.4 seconds, the
        // particles come after 0.1 and the reward after about 0.4.
        var lidTweens = Play(lid!);
        _ = Jukebox.PlayOneShot("highroller/sounds/gift_open");
        yield return Wait.Seconds(0.1);
        particles!.SetActive(true);
        foreach (var thing in party) thing.SetActive(App.Instance.Purse.IsTreasure(reward));
        while (Array.Exists(lidTweens, tween => tween.IsPlaying)) yield return Wait.Frame;
        rewardItem.SceneObject.SetActive(true);
        var rewardTweens = Play(rewardItem.SceneObject);
        while (Array.Exists(rewardTweens, tween => tween.IsPlaying)) yield return Wait.Frame;
        // It has left the box, and no longer goes where that goes.
        rewardItem.SceneObject.SetParent(rewardItem.SceneObject.Parent!.Parent);
    }

    private static Tween[] Play(SceneObject part)
    {
        // Animations without a tween are dropped, and an empty array ends the caller's wait at
        // once.
        Tween[] tweens = [.. part.GetComponents<TweenAnimation>().Select(animation => animation.Tween).OfType<Tween>()];
        foreach (var tween in tweens) tween.Play();
        return tweens;
    }
}

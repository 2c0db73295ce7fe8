/*
 * Runs the opening of the chest as one timed routine. Play clears objects out of the way, holds
 * the won chips back and starts Open. That routine first darkens the room and fades the other
 * parts, then plays the chest animation, and spawns the rewards one by one only after it has
 * ended. The collect button comes after the last reward, so nothing can be collected halfway.
 */
namespace Source.Features.RuvezezsChest.Components;

/// <summary>The great moment: the room gets dark, the chest shakes and springs open, and the magpie shares.</summary>
public sealed class OpenSequence : Component
{
    public SkinableImage? chestImage;
    public Image? innerGlow;
    public SkinableSpriteSheetAnimator? animatedChest;
    public CanvasGroup? header, fadeToBlack, optionalParts;
    public SceneObject? outerGlow, chestShine, indicators, figure, collectPrompt;

    /// <summary>Plays when it is shown.</summary>
    public SceneObject? particles;
    public RewardSpawner? rewards;

    /// <summary>Brings them to the purse.</summary>
    public ChipsStream? chips;
    public DefaultButton? collectButton;
    public Jukebox? jukebox;

    /// <summary>They make room for the treasure.</summary>
    public TweenAnimation[] hideAnimations = [];
    public UpgradeChest? upgradeChest;
    public SceneObject[] objectsToHide = [];

    public void Play(List<RewardHelper.Reward> rewardsToDisplay)
    {
        foreach (var hidden in objectsToHide) hidden.SetActive(false);
        chips!.HoldBack(rewardsToDisplay); // they are booked already
        StartRoutine(Open(rewardsToDisplay));
    }

    public void ShowInvisibleObjects()
    {
        // Undoes only what Play hid through this list; the faded groups and the chest image stay
        // as they are.
        foreach (var hidden in objectsToHide) hidden.SetActive(true);
    }

    private IEnumerator<Wait> Open(List<RewardHelper.Reward> won)
    {
        jukebox!.FadeOut("Music", 3);
        chestShine!.SetActive(false);
        // Its first picture looks the same, so the chest never goes.
        animatedChest!.SceneObject.SetActive(true);
        FadeChest();
        fadeToBlack!.SceneObject.SetActive(true);
        fadeToBlack.FadeTo(1, 2).From(0);
        optionalParts!.FadeTo(0, 1).OnComplete(() => optionalParts!.SceneObject.SetActive(false));
        // Ends what still animates the header at its final value, so that it does not work against
        // the fade below.
        foreach (var running in Tween.Find(header!)) running.Complete();
        header!.FadeTo(0, 0.5);

        if (upgradeChest!.IsOpen) upgradeChest.Hide();
        foreach (var animation in hideAnimations)
        {
            // The pauses stagger the animations: with five of them the last starts after 0.5
            // seconds, and the chest springs open 1 second later.
            yield return Wait.Seconds(0.1);
            animation.Tween?.Restart();
        }
        yield return Wait.Seconds(1);

        animatedChest.Animate();
        jukebox.PlayTrack("Open");
        jukebox.PlayTrack("Reward");
        outerGlow!.SetActive(false);
        indicators!.SetActive(false);
        innerGlow!.SceneObject.SetActive(true);
        // Rises to 1 in a second, sinks to 0.3 in half a second, then swings between 0.3 and 0.5
        // without end.
        new Sequence().Append(innerGlow.FadeTo(1, 1).From(0)).Append(innerGlow.FadeTo(0.3f, 0.5)).OnComplete(() =>
            innerGlow.FadeTo(0.5f, 1).SetLoops(-1, LoopKind.Yoyo).SetEase(Ease.InOutSine));
        particles!.SetActive(true);

        yield return Wait.Seconds(0.5);
        figure!.SetActive(true);
        while (animatedChest.IsPlaying) yield return Wait.Frame;

        if (won.Count > 0)
        {
            // Three rewards take 1 + 3 × 0.3 = 1.9 seconds until the button shows; with none it
            // shows at once.
            yield return Wait.Seconds(1);
            foreach (var reward in won)
            {
                rewards!.SpawnReward(reward);
                yield return Wait.Seconds(0.3);
            }
        }
        collectButton!.SceneObject.SetActive(true);
        collectButton.Interactable = true;
        yield return Wait.Seconds(2);
        collectPrompt!.SetActive(true);
    }

    private void FadeChest() => (chestImage!.GetComponent<CanvasGroup>() ?? chestImage!.SceneObject.AddComponent<CanvasGroup>()).FadeTo(0, 1);
}

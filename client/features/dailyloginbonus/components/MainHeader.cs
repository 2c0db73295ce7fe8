/*
 * Keeps the header's title and its two buttons in step with the feature. Initialize shows the info
 * button, hides the back button and registers UpdateHeaderData with the feature, whose callback
 * chooses the title anew. ShowBackBtn and ShowInfoBtn cross-fade the two buttons through Swap.
 */
namespace Source.Features.DailyLoginBonus.Components;

/// <summary>What is to be done today, and the way to the explanation and back.</summary>
public sealed class MainHeader : Component
{
    private const string CollectableMessageSlug = "dailyLoginBonus.title_collectable";
    private const string MissedDayMessageSlug = "dailyLoginBonus.title_missed";
    private const string GenericMessageSlug = "dailyLoginBonus.title_generic";

    public CanvasGroup? backBtnCg, infoBtnCg;
    public LocalizedText? subTitleTxt;
    public float transitionSpeed = 0.25f;

    public void Initialize()
    {
        (backBtnCg!.Alpha, infoBtnCg!.Alpha) = (0, 1);
        backBtnCg.SceneObject.SetActive(false);
        infoBtnCg.SceneObject.SetActive(true);
        Feature.Instance.KeepInformed(this, UpdateHeaderData);
    }

    public void UpdateHeaderData(Feature feature) => UpdateMessage();

    public void UpdateMessage()
    {
        if (Feature.Instance.Data is not { } data) return;
        // A collectable reward outranks a missed day: with both true the collectable title is
        // shown and no joker amount is filled in.
        bool isMissed = !Feature.Instance.HasCollectableReward && data.DayMissed;
        subTitleTxt!.TranslationSlug = Feature.Instance.HasCollectableReward ? CollectableMessageSlug : isMissed ? MissedDayMessageSlug : GenericMessageSlug;
        if (isMissed && data.JokerUnlockCosts is { } cost) subTitleTxt.AddReplacement("amount", $"{cost}");
    }

    public void ShowBackBtn() => Swap(backBtnCg!, infoBtnCg!);
    public void ShowInfoBtn() => Swap(infoBtnCg!, backBtnCg!);

    private void Swap(CanvasGroup shown, CanvasGroup hidden)
    {
        // Fades still running on both groups are killed first; otherwise an earlier hide could
        // complete later and switch off the button that is now being shown.
        Tween.Find(shown).ForEach(tween => tween.Kill());
        Tween.Find(hidden).ForEach(tween => tween.Kill());
        shown.SceneObject.SetActive(true);
        shown.FadeTo(1, transitionSpeed);
        hidden.FadeTo(0, transitionSpeed).OnComplete(() => hidden.SceneObject.SetActive(false));
    }
}

/*
 * Runs one island of the road, from locked to reached to collected. RoadmapList copies it, calls
 * SetData, sets Level and then calls Activate, which needs the data to choose between the collect
 * button and the way to the feature. A tap on collect only sends the request; the island changes
 * when the controller's event comes back through OnCollectResponse. Meanwhile a repeating check
 * shows the texts near the middle of the view, and Minimize and Unminimize move the picture as the
 * token comes and goes.
 */
using System.Numerics;
using Source.Features.LevelRoadmap.Network.Model;

namespace Source.Features.LevelRoadmap.Components;

/// <summary>A level at which a feature waits: an island with its picture, a reward, and the way to the feature.</summary>
public sealed class MilestoneItem : RoadStop
{
    private const string LastSlug = "fabulous-las-rivaz";
    internal const string Pictures = "levelroadmap/images/milestones/";

    /// <summary>How far from the middle of the view its texts still show.</summary>
    private const float MiddleOfView = 250;

    private const double MoveTime = 0.5, TextFadeIn = 0.25, TextFadeOut = 0.125, LightTime = 1;

    /// <summary>Places of the picture: above the token's head, beside a text that is hidden, and alone.</summary>
    private const float High = 375, Beside = 325, Low = 120;

    private static readonly string[] Islands = ["palm", "tower", "arch"];

    public SkinableImage? featureImage;
    public Box? featureContainer;
    public SkinableImage? activeBg, inactiveBg, finalBg, checkmarkImage, lockImage;
    public CanvasGroup? textbox;
    public SkinableText? header, desc;
    public LocalizedText? level;
    public CanvasGroup? toFeatureBtn;
    public SkinableText? toFeatureTxt;
    public CanvasGroup? collectBtn;
    public RewardItem? reward;

    /// <summary>
    /// The very object that lies in the controller's Milestones when the road is built, not a copy.
    /// A later answer fills a new map, while the island keeps this one.
    /// </summary>
    private Item? featureData;
    private bool _isTextboxShown, _isTextboxAnimating, _isLastMilestone, _isReached;
    /// <summary>
    /// Read once in OnCreate, so a level gained while the road is open does not change which island
    /// counts as the token's.
    /// </summary>
    private int _userLevel;

    private static LevelRoadmapDataController Data => Feature.Instance.DataController!;

    /// <summary>
    /// An item without rewards has nothing to collect, so its way opens as soon as the level is
    /// reached.
    /// </summary>
    private bool HasOpenReward => featureData is { Collected: false, Rewards.Count: > 0 };

    public override int Level
    {
        get => base.Level;
        set
        {
            base.Level = value;
            level!.AddReplacement("level", $"{value}");
            // The level picks the shape, so an island looks the same on each visit: 10 % 3 is 1, a
            // tower, and 12 % 3 is 0, a palm.
            activeBg!.Address = inactiveBg!.Address = "levelroadmap/islands/" + Islands[value % Islands.Length];
        }
    }

    protected override void OnCreate()
    {
        textbox!.Alpha = 0;
        Show(toFeatureBtn!, false);
        collectBtn!.SceneObject.SetActive(false);
        checkmarkImage!.SetAlpha(0);
        activeBg!.SetAlpha(0);
        _userLevel = App.Instance.Data.User.Level;
        Data.CollectDataReceived += OnCollectResponse;
        // Repeats without end, because the island passes the middle by scrolling, which sends it
        // no event.
        this.DelayAction(UpdateTextbox, 0.25, loops: -1);
    }

    protected override void OnDestroy()
    {
        // The controller belongs to the feature and not to the road's scene, so without this it
        // would go on calling a destroyed island. Instance is checked for null here because the
        // feature may be gone first.
        if (Feature.Instance?.DataController is { } data) data.CollectDataReceived -= OnCollectResponse;
    }

    /// <summary>What is not seen takes no taps.</summary>
    private static void Show(CanvasGroup button, bool visible)
    {
        // A fade still running would go on writing its own alpha over the one set here.
        Tween.Find(button).ForEach(tween => tween.Kill());
        (button.Alpha, button.BlocksInput) = (visible ? 1 : 0, visible);
    }

    public void SetData(Item feature)
    {
        featureData = feature;
        _isLastMilestone = feature.Slug == LastSlug;
        // Null or empty rewards leave the reward item with null, and OnCollectResponse then lets
        // nothing fly.
        reward!.Set(feature.Rewards is [{ } first, ..] ? first.ToReward() : null);
        finalBg!.SceneObject.SetActive(_isLastMilestone);
        foreach (var part in new Component[] { activeBg!, inactiveBg! }) part.SceneObject.SetActive(!_isLastMilestone);
        featureContainer!.SceneObject.SetActive(!_isLastMilestone);
        if (_isLastMilestone) finalBg.Address = Pictures + LastSlug;
        else featureImage!.Address = Pictures + feature.Slug;
        if (feature.Slug == "magic-wheel") this.DelayAction(UpdateWheelTimer, 1, loops: -1, instant: true);
        if (feature.Slug == "daily-login-bonus") this.DelayAction(UpdateDLBTimer, 1, loops: -1, instant: true);
        header!.Value = feature.Name ?? "";
        desc!.Value = feature.Description ?? "";
    }

    /// <summary>
    /// Without an instance of the feature, the button counts as ready and shows no time.
    /// </summary>
    public void UpdateWheelTimer() => ShowTime(MagicBonusWheel.Feature.Instance?.IsCollectAble ?? true, MagicBonusWheel.Feature.Instance?.TimeUntilCollect ?? default);
    public void UpdateDLBTimer() => ShowTime(DailyLoginBonus.Feature.Instance?.HasCollectableReward ?? true, DailyLoginBonus.Feature.Instance?.TimeUntilNextCollect ?? default);

    private void ShowTime(bool isReady, TimeSpan left)
    {
        toFeatureBtn!.SceneObject.GetComponentInChildren<DefaultButton>(includeInactive: true)!.Disabled = !isReady;
        toFeatureTxt!.Value = isReady ? App.Instance.Localization.GetTranslatedText("levelroadmap.check_it_out") : left.Formatted(true, true);
    }

    public override void Activate(bool activate)
    {
        // False changes nothing, since OnCreate has already given the island its unreached look.
        if (!activate) return;
        // Must be set before Show below, because CanOpen reads it.
        _isReached = true;
        activeBg!.FadeTo(1, LightTime);
        checkmarkImage!.FadeTo(1, LightTime);
        inactiveBg!.FadeTo(0, LightTime);
        lockImage!.FadeTo(0, LightTime);
        collectBtn!.SceneObject.SetActive(HasOpenReward);
        Show(toFeatureBtn!, !HasOpenReward && CanOpen);
    }

    /// <summary>Nothing lies behind the last one, and some features are still to come.</summary>
    private bool CanOpen => _isReached && !_isLastMilestone && Feature.CanOpen(featureData?.Slug);

    // ---- the token comes and goes

    public void Minimize() => MakeRoom(High, 0.4f, 20, -34);
    public void Unminimize() => MakeRoom(Low, 0.8f, 40, -14);

    /// <summary>
    /// The last milestone is left out, as SetData has hidden its picture container.
    /// </summary>
    private void MakeRoom(float height, float scale, float headerHeight, float textHeight)
    {
        if (_isLastMilestone) return;
        MovePicture(height, new Vector3(scale, scale, 1));
        header!.Box.MoveYTo(headerHeight, MoveTime);
        desc!.Box.MoveYTo(textHeight, MoveTime);
    }

    private void MovePicture(float height, Vector3 scale)
    {
        featureContainer!.MoveYTo(height, MoveTime);
        featureContainer!.ScaleTo(scale, MoveTime);
    }

    // ---- its texts

    public void UpdateTextbox() =>
        ShowHideTextBox(Math.Abs(Transform.Position.X - SceneObject.Scene!.GetSceneLoader()!.Transform.Position.X) < MiddleOfView);

    public void ShowHideTextBox(bool show)
    {
        // A change asked for during a fade is dropped, not queued. The next repeat of
        // UpdateTextbox asks again, so the texts still end up in the right state.
        if (show == _isTextboxShown || _isTextboxAnimating) return;
        (_isTextboxShown, _isTextboxAnimating) = (show, true);
        textbox!.FadeTo(show ? 1 : 0, show ? TextFadeIn : TextFadeOut).OnComplete(() => _isTextboxAnimating = false);
        // On the token's island the picture also moves: up and small while the texts show, lower
        // and larger while they are hidden.
        if (Level == _userLevel && !_isLastMilestone) MovePicture(show ? High : Beside, new Vector3(show ? 0.4f : 0.8f));
    }

    // ---- taps

    public void OnClick()
    {
        if (CanOpen) Feature.Instance.OpenFeatureBySlug(featureData!.Slug);
    }

    /// <summary>
    /// The result tells only whether an answer came; what the island shows changes in
    /// OnCollectResponse.
    /// </summary>
    public Task<bool> OnCollectClick() => Data.RequestCollect(Level);

    public void OnCollectResponse(int collectedLevel)
    {
        // The event reaches every living island, so each one lets through only its own level.
        if (collectedLevel != Level) return;
        // RequestCollect marks the entry in the controller's present map, which after a newer
        // answer is another object than the one held here.
        featureData!.Collected = true;
        if (reward!.Reward is { } won) App.Instance.Purse.Fly(reward.Transform, [won]);
        // While it fades it takes no second tap.
        collectBtn!.BlocksInput = false;
        collectBtn.FadeTo(0, MoveTime).OnComplete(() => collectBtn.SceneObject.SetActive(false));
        // A second tap was meant for the reward, not for the way that appears in its place.
        if (CanOpen) toFeatureBtn!.FadeTo(1, MoveTime).OnComplete(() => toFeatureBtn!.BlocksInput = true);
    }
}

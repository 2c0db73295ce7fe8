using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Calendar;

/// <summary>A day whose door lives: it waits, is locked or stands open, and opens once its reward was taken.</summary>
public class AnimationDayPrefab : BaseDayPrefab
{
    /// <summary>Whose pictures the figure wears: those of its day, those that the look names for the day, or its own.</summary>
    public enum AnimationLoadMode { DayIndex, Custom, None, AnimationOnly }

    /// <summary>What it plays by itself. Only the first follows the day's state.</summary>
    public enum AutoAnimationMode { IdleOpenOpened = 0, Idle = 2, IdleInactive = 3 }

    private const string RefreshTimer = "refresh";
    private const double OpeningTime = 3;

    public AnimationLoadMode animationLoadMode;
    public AutoAnimationMode autoAnimationMode;
    public Figure? skeletonAnimation;

    /// <summary>A clip's name is the prefix, one of the animations, and the suffix of the day's state.</summary>
    public string animationPrefix = "", idleAnimationSuffix = "", openAnimationSuffix = "", openedIdleAnimationSuffix = "", idleInactiveAnimationSuffix = "";
    public string idleAnimation = "", openAnimation = "", openedIdleAnimation = "";

    /// <summary>The look's name for the day takes the place of the animations above.</summary>
    public bool useDayConfigCustomAnimationName;
    public DayIndexer? indexer;

    /// <summary>The day's number as long as the tile is too far from the middle to live.</summary>
    public DayIndexer? farIndexer;
    public SkinableImage? milestone;

    private string _customAnimationSlug = "";
    private bool _animationIsSet, _isAnimationPlaying;
    private Figure? _copy;

    /// <summary>Otherwise the figure stands still.</summary>
    [Authored]
    public bool IsAnimationPlaying
    {
        get => _isAnimationPlaying;
        set
        {
            _isAnimationPlaying = value;
            if (skeletonAnimation.IsAlive()) skeletonAnimation!.Speed = value ? 1 : 0;
        }
    }

    // ---- what it shows

    public override void Initialize(DataResponse.DayConfig data, DaysManager daysManager, bool reinitialize)
    {
        base.Initialize(data, daysManager, reinitialize);
        farIndexer?.Index = data.Day + 1;
    }

    public override void OnVisible(bool reinitialize)
    {
        base.OnVisible(reinitialize);
        if (Data is not { } day) return;
        skeletonAnimation?.SceneObject.SetActive(true);
        if (!reinitialize && _animationIsSet) return;
        _animationIsSet = true;
        ShowMilestone(day.MilestoneMultiplier);
        indexer?.Index = day.Day + 1;
        if (animationLoadMode != AnimationLoadMode.None)
            SetAnimation(DaysManager?.DayConfig?.CustomDayAnimations.FirstOrDefault(custom => custom.Day == day.Day)?.AnimationName ?? "");
    }

    public override void OnHidden() => skeletonAnimation?.SceneObject.SetActive(false);

    private void ShowMilestone(int multiplier)
    {
        milestone?.SceneObject.SetActive(multiplier > 1);
        if (multiplier > 1) milestone?.Address = $"{Event.GetAssetAddressVariant("images/calendar/milestone")}-{multiplier}x";
    }

    public virtual async void SetAnimation(string customAnimation)
    {
        _customAnimationSlug = customAnimation;
        var folder = animationLoadMode switch
        {
            AnimationLoadMode.DayIndex => $"{Data!.Day}",
            AnimationLoadMode.Custom => customAnimation,
            _ => "",
        };
        // What the folder lacks stays as the template has it.
        if (folder != "" && skeletonAnimation != null) await skeletonAnimation.DressAsync(Event.GetAssetAddressVariant("spine/day/" + folder));
        if (!this.IsAlive()) return;
        IsAnimationPlaying = _isAnimationPlaying;
        if (autoAnimationMode == AutoAnimationMode.IdleOpenOpened)
            PlayAnimation(GetFullAnimationNameByState(useDayConfigCustomAnimationName ? customAnimation : ""), true);
    }

    public string GetFullAnimationNameByState(string customAnimationName)
    {
        string Named(string otherwise) => customAnimationName != "" ? customAnimationName : otherwise;
        return animationPrefix + Data?.Status switch
        {
            DataResponse.DayConfig.RewardState.Open => Named(idleAnimation) + idleAnimationSuffix,
            DataResponse.DayConfig.RewardState.Purchased => Named(openedIdleAnimation) + openedIdleAnimationSuffix,
            _ => Named(idleAnimation) + idleInactiveAnimationSuffix,
        };
    }

    public void PlayAnimation(string animationName, bool loop, Action? callback = null)
    {
        if (skeletonAnimation.IsAlive() && animationName != "") skeletonAnimation!.Play(animationName, callback, loop);
    }

    // ---- opening

    public override void OnTapBuyButton()
    {
        if (Data == null) return;
        Forget();
        Event.DayPurchased += OnDayPurchased;
        Event.DayCollected += OnDayCollected;
        // At a second tap the popup may still be on its way to take over the first copy.
        if (!_copy.IsAlive() || _copy!.SceneObject.Parent != SceneObject) _copy = MakeCopy();
        Event.ShowBuyDayConfirm(Data, _copy, false);
    }

    /// <summary>The door as it stands here, for the popup: unseen until that shows it.</summary>
    private Figure? MakeCopy()
    {
        if (!skeletonAnimation.IsAlive()) return null;
        var copy = skeletonAnimation!.Copy(SceneObject);
        (copy.GetComponent<CanvasGroup>() ?? copy.SceneObject.AddComponent<CanvasGroup>()).Alpha = 0;
        copy.Speed = 1;
        if (autoAnimationMode == AutoAnimationMode.IdleOpenOpened && GetFullAnimationNameByState(_customAnimationSlug) is var name && copy.Has(name)) copy.Play(name, loop: true);
        return copy;
    }

    private void OnDayPurchased(DataResponse.DayConfig record)
    {
        if (record.Day != Data?.Day) return;
        Event.DayPurchased -= OnDayPurchased;
        Initialize(record, DaysManager!, true);
    }

    private void OnDayCollected(DataResponse.DayConfig record)
    {
        if (record.Day != Data?.Day) return;
        Event.DayCollected -= OnDayCollected;
        if (autoAnimationMode != AutoAnimationMode.IdleOpenOpened) return;
        var name = useDayConfigCustomAnimationName && _customAnimationSlug != "" ? _customAnimationSlug : openAnimation;
        if (name == "")
        {
            Event.SetDirty();
            return;
        }
        PlayAnimation(animationPrefix + name + openAnimationSuffix, false);
        SoundController.PlayOpenDay();
        this.DelayActionWithId(RefreshTimer, Event.SetDirty, OpeningTime);
    }

    private void Forget()
    {
        Event?.DayPurchased -= OnDayPurchased;
        Event?.DayCollected -= OnDayCollected;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Forget();
    }
}

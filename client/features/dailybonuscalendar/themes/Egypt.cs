using Source.Components.Particles;
using Source.Events.DailyBonusCalendar.Components.Calendar;
using Source.Events.DailyBonusCalendar.Components.Layout;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Themes.Egypt;

/// <summary>A chamber of the tomb. Door, room and pillars lie behind it, in layers of their own.</summary>
public sealed class EgyptDayPrefab : BaseDayPrefab
{
    private DataResponse.DayConfig.RewardState _previousState = DataResponse.DayConfig.RewardState.Open;

    /// <summary>The day has begun while the player was looking.</summary>
    public bool WasLocked { get; private set; }

    public string? RoomSlug => Chamber?.roomSlug;
    public string? TreasurePrefix => Chamber?.treasurePrefix;

    private EgyptDayConfigInspectorWrapper? Chamber => (DaysManager?.DayConfig as EgyptDayConfig)?.dayConfig.Find(chamber => chamber.Day == Data?.Day);

    public override void Initialize(DataResponse.DayConfig data, DaysManager daysManager, bool reinitialize)
    {
        WasLocked = reinitialize && _previousState == DataResponse.DayConfig.RewardState.Locked && data.Status == DataResponse.DayConfig.RewardState.Open;
        _previousState = data.Status;
        base.Initialize(data, daysManager, reinitialize);
    }

    public override void OnTapBuyButton()
    {
        base.OnTapBuyButton();
        EgyptSoundController.Click();
        EgyptSoundController.PopUp();
    }

    public override void OnTapReward()
    {
        base.OnTapReward();
        EgyptSoundController.Click();
    }

    public override void OnTapLockedDay()
    {
        base.OnTapLockedDay();
        EgyptSoundController.Click();
    }
}

/// <summary>Which chamber and which treasure each day has.</summary>
public sealed class EgyptDayConfig : DayConfig
{
    /// <summary>The first one belongs to the first day, and so on.</summary>
    public List<EgyptDayConfigInspectorWrapper> dayConfig = [];

    protected override void OnEnable()
    {
        base.OnEnable();
        for (int i = 0; i < dayConfig.Count; i++) dayConfig[i].Day = i;
    }
}

public sealed class EgyptDayConfigInspectorWrapper
{
    public string roomSlug = "", treasurePrefix = "";

    internal int Day { get; set; }
}

/// <summary>A layer's part that does something when the door of its day is paid: only the one in the middle hears of it.</summary>
public abstract class EgyptBackgroundItem : ParallaxSnapBackgroundItem
{
    protected EgyptDayPrefab? EgyptItem => Item as EgyptDayPrefab;
    protected bool IsBought => Item?.Data is { Status: DataResponse.DayConfig.RewardState.Purchased };

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        base.ItemChanged(newItem, isCenter);
        Event.Instance.DayPurchased -= OnDayPurchased;
        if (isCenter && newItem != null) Event.Instance.DayPurchased += OnDayPurchased;
    }

    protected override void OnDestroy() => Event.Instance?.DayPurchased -= OnDayPurchased;

    private void OnDayPurchased(DataResponse.DayConfig record)
    {
        if (record.Day == Item?.Data?.Day) Open(record);
    }

    protected abstract void Open(DataResponse.DayConfig record);
}

/// <summary>Two leaves that slide apart.</summary>
public sealed class SlidingDoor(Func<(Box Left, Box Right)> leaves)
{
    private readonly List<Tween> _tweens = [];

    public void Stand(float amount)
    {
        Stop();
        leaves().Left.SetAnchorPosX(-amount);
        leaves().Right.SetAnchorPosX(amount);
    }

    public void Slide(float amount, float seconds)
    {
        Stop();
        _tweens.Add(leaves().Left.MoveXTo(-amount, seconds).SetEase(Ease.InQuad));
        _tweens.Add(leaves().Right.MoveXTo(amount, seconds).SetEase(Ease.InQuad));
    }

    private void Stop()
    {
        _tweens.ForEach(tween => tween.Kill());
        _tweens.Clear();
    }
}

/// <summary>The door of a chamber. Light shines through it until it is open.</summary>
public sealed class DoorBackgroundItem : EgyptBackgroundItem
{
    private const string Timer = "open";

    public CanvasGroup? openHighlight;
    public SceneObject? doorOpenEffect;
    public Box? doorLeft, doorRight;

    /// <summary>Seconds that it takes, and how far each leaf goes.</summary>
    public float doorSpeed = 1.2f, openAmount = 250;

    private Tween? _light;

    private SlidingDoor Door => field ??= new SlidingDoor(() => (doorLeft!, doorRight!));

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        base.ItemChanged(newItem, isCenter);
        this.ClearDelayedActionWithId(Timer);
        doorOpenEffect?.SetActive(false);
        if (IsBought) OpenImmediately();
        else CloseImmediately();
    }

    /// <summary>Hidden on its way, it has lost its timer.</summary>
    protected override void OnEnable()
    {
        if (IsBought) OpenImmediately();
    }

    protected override void Open(DataResponse.DayConfig record) => this.DelayActionWithId(Timer, () =>
    {
        doorOpenEffect?.SetActive(true);
        OpenDoor();
    }, 1);

    public override void SnappedComplete()
    {
        if (IsCenterItem && EgyptItem is { WasLocked: true }) EgyptSoundController.NewDoor();
    }

    public void OpenImmediately()
    {
        Shine(0, 0);
        Door.Stand(openAmount);
    }

    public void CloseImmediately()
    {
        Shine(1, 0);
        Door.Stand(0);
    }

    public void OpenDoor()
    {
        Shine(0, 1.4, 0.3);
        Door.Slide(openAmount, doorSpeed);
    }

    public void CloseDoor()
    {
        Shine(1, 1);
        Door.Slide(0, doorSpeed);
    }

    private void Shine(float alpha, double seconds, double delay = 0)
    {
        _light?.Kill();
        if (seconds == 0) openHighlight?.Alpha = alpha;
        else _light = openHighlight?.FadeTo(alpha, seconds).SetDelay(delay).SetEase(Ease.InQuad);
    }
}

/// <summary>The stone around a door, which the templates may open.</summary>
public sealed class WallBackgroundItem : ParallaxSnapBackgroundItem
{
    public Box? doorLeft, doorRight;
    public float doorSpeed = 1.2f, openAmount = 250;

    private SlidingDoor Door => field ??= new SlidingDoor(() => (doorLeft!, doorRight!));

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        base.ItemChanged(newItem, isCenter);
        CloseImmediately();
    }

    public void OpenImmediately() => Door.Stand(openAmount);
    public void CloseImmediately() => Door.Stand(0);
    public void OpenDoor() => Door.Slide(openAmount, doorSpeed);
    public void CloseDoor() => Door.Slide(0, doorSpeed);
}

/// <summary>The chamber behind the door, with its treasure. Once the door is paid the player goes in, the treasure opens, and he gets what is in it.</summary>
public sealed class RoomBackgroundItem : EgyptBackgroundItem
{
    private const string Timer = "treasure";
    private const double TimeAtTheDoor = 1.2, TimeInTheRoom = 0.3, TimeForTheTreasure = 4;

    public SkinableImage? roomBg;

    /// <summary>The treasure: one figure whose clips begin with the name of each.</summary>
    public Figure? skeletonAnimation;
    public ParallaxZoomer? parallaxZoomer;
    public SceneObject? purchaseContent;
    public RewardItem? purchaseRewardItem;
    public FountainAnimation? fountainAnimation;

    /// <summary>Paid, and its reward not shown yet.</summary>
    private DataResponse.DayConfig? _opening;

    /// <summary>Who turned to another view on the way in has ended the timers; he gets his reward when he comes back.</summary>
    protected override void OnEnable()
    {
        if (_opening == null) return;
        PlayTreasure("_open-idle", true);
        Give();
    }

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        Give(); // to who walks on before the treasure is open
        base.ItemChanged(newItem, isCenter);
        this.ClearDelayedActionWithId(Timer);
        skeletonAnimation!.SceneObject.SetActive(newItem != null);
        if (newItem == null)
        {
            roomBg!.Address = "";
            skeletonAnimation.Rest();
            skeletonAnimation.Speed = 0;
            ShowReward();
            return;
        }
        if (IsBought) ShowRoom();
        skeletonAnimation.Speed = 1;
        PlayTreasure(IsBought ? "_open-idle" : "_closed", true);
        ShowReward();
    }

    private void ShowRoom() => roomBg!.Address = EgyptItem?.RoomSlug is { } room ? Event.Instance.GetAssetAddressVariant("images/calendar/parallax/" + room) : "";

    private void PlayTreasure(string state, bool loop, Action? then = null)
    {
        if (EgyptItem?.TreasurePrefix is { } treasure) skeletonAnimation!.Play(treasure + state, then, loop);
        else then?.Invoke();
    }

    private void ShowReward()
    {
        purchaseContent!.SetActive(IsBought);
        purchaseRewardItem!.Set(IsBought ? Item!.Data!.Reward?.ToReward() : null);
    }

    public override void OnMove() => skeletonAnimation!.Speed = 1;

    public override void SnappedComplete()
    {
        if (!IsCenterItem) skeletonAnimation!.Speed = 0;
    }

    // ---- the way in; its steps end with the screen

    protected override void Open(DataResponse.DayConfig record)
    {
        _opening = record;
        ShowRoom();
        skeletonAnimation!.SceneObject.SetActive(true);
        skeletonAnimation.Speed = 1;
        EgyptSoundController.ZoomIn();
        Then(TimeAtTheDoor, () =>
        {
            parallaxZoomer!.ZoomIn();
            Then(TimeInTheRoom, () =>
            {
                PlayTreasure("_open", false, () => PlayTreasure("_open-idle", true));
                Then(TimeForTheTreasure, Celebrate);
            });
        });
    }

    private void Then(double seconds, Action step) => this.DelayActionWithId(Timer, step, seconds);

    private void Celebrate()
    {
        EgyptSoundController.ShowReward();
        if (fountainAnimation == null)
        {
            Give();
            return;
        }
        fountainAnimation.SceneObject.SetActive(true);
        fountainAnimation.onComplete.Remove(Give);
        fountainAnimation.onComplete.Add(Give);
        fountainAnimation.Play();
    }

    private void Give()
    {
        if (_opening is not { } day) return;
        _opening = null;
        EgyptSoundController.Collect();
        Event.Instance.DayCollected -= OnDayCollected;
        Event.Instance.DayCollected += OnDayCollected;
        Event.Instance.ShowBuyDayConfirm(day, true);
    }

    private void OnDayCollected(DataResponse.DayConfig record)
    {
        Event.Instance.DayCollected -= OnDayCollected;
        ShowReward();
        parallaxZoomer!.ZoomOut(false);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.DayCollected -= OnDayCollected;
    }
}

/// <summary>Pillars beside the door, with the plate of a milestone and a scarab that opens its wings when the door is paid.</summary>
public sealed class PillarBackgroundItem : EgyptBackgroundItem
{
    private const string Timer = "scarab";

    /// <summary>Flames and the like: they burn while the player walks, and beside the door at which he stands.</summary>
    public List<SkinableSpriteSheetAnimator> animations = [];
    public Figure? skeletonAnimation;
    public SkinableImage? milestone;

    private CanvasGroup? Scarab => field ??= skeletonAnimation?.GetComponent<CanvasGroup>();

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        base.ItemChanged(newItem, isCenter);
        Scarab?.Alpha = 0;
        bool isMilestone = newItem?.Data is { Milestone: true };
        milestone?.SceneObject.SetActive(isMilestone);
        if (isMilestone) milestone?.Address = Event.Instance.GetAssetAddressVariant("images/calendar/schild-main-x" + newItem!.Data!.MilestoneMultiplier);
    }

    public override void OnMove() => animations.ForEach(animation => animation.Animate());

    public override void SnappedComplete()
    {
        if (!IsCenterItem) animations.ForEach(animation => animation.StopAnimation());
    }

    protected override void Open(DataResponse.DayConfig record)
    {
        if (skeletonAnimation == null) return;
        skeletonAnimation.Speed = 1;
        skeletonAnimation.Rest();
        skeletonAnimation.Play("scarab-open", loop: false);
        Scarab?.Alpha = 1;
        this.DelayActionWithId(Timer, () =>
        {
            Scarab?.Alpha = 0;
            skeletonAnimation.Speed = 0;
        }, 1.2);
    }
}

/// <summary>A pillar close to the eye: the faster the player walks the more of it he sees.</summary>
public class FrontPillarBackgroundItem : ParallaxSnapBackgroundItem
{
    public CanvasGroup? blurryPillar;

    /// <summary>In hundreds of units a second: at this speed it shows fully.</summary>
    public float blurryIntensity = 20;

    protected override void OnCreate()
    {
        ParallaxHorizontalList.VelocityChanged += OnVelocityChanged;
        blurryPillar!.Alpha = 0;
    }

    protected override void OnDestroy() => ParallaxHorizontalList.VelocityChanged -= OnVelocityChanged;

    public virtual void OnVelocityChanged(float velocity) => blurryPillar!.Alpha = Math.Clamp(Math.Abs(velocity) / Math.Max(0.01f, blurryIntensity) / 100, 0, 1);
}

/// <summary>The number above the door.</summary>
public sealed class DayIndexBackgroundItem : ParallaxSnapBackgroundItem
{
    public DayIndexer? dayIndexer;

    public override void ItemChanged(BaseDayPrefab? newItem, bool isCenter)
    {
        base.ItemChanged(newItem, isCenter);
        dayIndexer!.SceneObject.SetActive(newItem != null);
        dayIndexer.Index = newItem?.Data is { } day ? day.Day + 1 : 0;
        dayIndexer.StopIdle();
    }

    public override void SnappedComplete()
    {
        if (IsCenterItem) dayIndexer!.StartIdle();
    }
}

/*
 * Runs the popup of one door, from its price to its reward. Initialize either shows the reward at
 * once or places the door and its price. A tap on the buy button goes through Event.BuyDay, and
 * the DayPurchased event leads to OnDayPurchased, which plays the door's clip and then calls
 * ShowReward. Chips are held back before the reward shows, and closing collects it, even in the
 * middle of the clip.
 */
using Source.Components.Particles;
using Source.Components.SwitchView;
using Source.Events.DailyBonusCalendar.Components;
using Source.Events.DailyBonusCalendar.Components.Calendar;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>A door comes forward: first what it costs, then what was behind it.</summary>
public sealed class BuyDayScene : SceneController
{
    /// <summary>Otherwise the look shows the reward in its own way.</summary>
    public bool autoShowRewardAfterCollect = true;

    /// <summary>The place for the door as it stood among the days.</summary>
    public SceneObject? animationContent;

    /// <summary>The door's clip before the reward shows.</summary>
    public string opening = "";
    public SkinableText? buyAmountLabel;
    public LocalizedText? desc;
    public SwitchViewController? buyContent;
    public BuyDayRewardView? rewardContent;
    public AnimatorEngine? rewardParticles;

    /// <summary>It shines behind the open door.</summary>
    public SceneObject? light;

    /// <summary>What was behind the door flies into the purse when the popup closes.</summary>
    public ChipsStream? chips;

    public SceneObject? buyButton;

    private int _day;
    /// <summary>
    /// True while the door's clip plays. It keeps a calendar change from closing the popup, and
    /// tells OnRequestCloseScene that the reward has not been shown yet.
    /// </summary>
    private bool _isOpening;

    private static Event Calendar => Event.Instance;

    /// <summary>
    /// Looked up anew at each read, because an answer from the backend replaces the data; it can
    /// turn null while the popup is open.
    /// </summary>
    private DataResponse.DayConfig? Config => Calendar.FindDay(_day);

    public override void Initialize(SceneParameter parameter)
    {
        _day = parameter.GetValueAs<int>("day");
        var animation = parameter.GetValueAs<Figure>("animation");
        if (Config is not { } day)
        {
            CloseScene();
            return;
        }
        SoundController.PlayDayClick();
        if (parameter.GetValueAs<bool>("showRewardInstantly"))
        {
            // On this path the door is not placed in the popup, so the figure handed over is
            // destroyed here.
            animation?.SceneObject.Destroy();
            HoldBack(day);
            ShowReward();
            return;
        }
        if (animation.IsAlive())
        {
            animation!.SceneObject.SetParent(animationContent, keepWorldPlace: false);
            animation.GetComponent<CanvasGroup>()?.Alpha = 1;
        }
        desc?.SetReplacements("amount", day.Prize.ToChipString(), "", "");
        buyAmountLabel!.Value = day.Prize.ToChipString();
        // The next calendar has another door for this day. What he has paid stays before him.
        int end = Calendar.Data!.Calendar.End;
        Calendar.KeepInformed(this, calendar =>
        {
            // Closes only while the price is still showing, not during the clip or once the reward
            // is up.
            if (calendar.Data!.Calendar.End != end && !_isOpening && !rewardContent!.IsActive) CloseScene();
        });
    }

    public async Task<bool> OnTapBuyButton()
    {
        if (Config is not { } day) return false;
        // A balance equal to the price is enough. With too little the result is true although
        // nothing was bought; false means a missing day or a purchase that failed.
        if (Calendar.Data!.Collectables.Amount < day.Prize)
        {
            CloseScene();
            Calendar.ShowCurrencyBailout();
            return true;
        }
        // Listens only around the purchase. The handler and the closing also unsubscribe, which is
        // harmless, as removing an absent handler does nothing.
        Calendar.DayPurchased += OnDayPurchased;
        bool isBought = await Calendar.BuyDay(day.Day);
        Calendar.DayPurchased -= OnDayPurchased;
        return isBought;
    }

    private async void OnDayPurchased(DataResponse.DayConfig record)
    {
        if (record.Day != _day) return;
        Calendar.DayPurchased -= OnDayPurchased;
        if (!autoShowRewardAfterCollect)
        {
            CloseScene();
            return;
        }
        HoldBack(record);
        // Without a door, or without that clip on it, the reward shows at once.
        if (animationContent?.GetComponentInChildren<Figure>() is { } door && door.Has(opening))
        {
            _isOpening = true;
            buyButton?.SetActive(false);
            desc?.SceneObject.SetActive(false);
            SoundController.PlayOpenDay();
            await door.PlayAsync(opening);
            // The popup may have closed during the clip. The flag then stays true, so nothing more
            // is shown here and the closing has done the collecting.
            if (!this.IsAlive() || IsClosing) return;
            _isOpening = false;
        }
        ShowReward();
    }

    private void HoldBack(DataResponse.DayConfig day)
    {
        if (day.Reward is { } reward) chips?.HoldBack([reward.ToReward()]);
    }

    public void ShowReward()
    {
        if (Config is not { } day) return;
        light?.SetActive(true);
        rewardContent!.Activate(day);
        if (rewardParticles == null) return;
        rewardParticles.SceneObject.SetActive(true);
        rewardParticles.Play();
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        Calendar.DayPurchased -= OnDayPurchased;
        // Closed in mid-clip, ShowReward has not run, so the day is collected through Event
        // instead.
        if (_isOpening && Config is { } day) Calendar.CollectDay(day);
        rewardContent!.Collect();
    }
}

/*
 * Drives the calendar's smaller popups, each a scene of its own that reads its parameters or
 * Event's data in Initialize. They share no state with each other; what leads further, such as the
 * currency shop or the pass offer, goes through Event. The pass reward and the reminder show
 * values from the backend's data, while the help only keeps its dots in step with the pages.
 */
using Source.Components.Touch;
using Source.Events.DailyBonusCalendar.Components;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>Tells when a door opens.</summary>
public sealed class LockedDayScene : SceneController
{
    public LocalizedText? desc;

    public override void Initialize(SceneParameter parameter)
    {
        // The pattern fails for a missing day as well as for one already active; the text then
        // stays as the scene has it.
        if (Event.Instance.Data is not { } data || parameter.GetValueAs<DataResponse.DayConfig>("dayConfig") is not { Active: false } day) return;
        desc!.TranslationSlug = Event.Instance.GetLocalizedTextSlugVariant("this_door_closed_wait", true);
        desc.SetReplacements("date", data.Calendar.GetCalendarDayDate(day.Day).DateFormatted(), "", "");
    }
}

/// <summary>The player has too little for what he wants, and hears where there is more.</summary>
public sealed class NotEnoughCurrencyScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void OnTapButton()
    {
        // A second tap during the closing must not open the shop again.
        if (IsClosing) return;
        CloseScene();
        Event.Instance.ShowCurrencyShop();
    }
}

/// <summary>What the pass has brought.</summary>
public sealed class CollectPlusScene : SceneController
{
    public SceneObject? ticketReward;
    public SkinableText? ticketRewardLabel;
    public RewardSpawner? rewardSpawner;

    /// <summary>It is booked already, and flies when the popup closes.</summary>
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueAs<DataResponse.PlusSerializedReward>("reward") is not { } record)
        {
            CloseScene();
            return;
        }
        var reward = record.ToReward();
        // Tickets are known by the start of the converted reward's key, in lower case, and use
        // their own label instead of the spawner.
        bool isTicket = reward.Key.StartsWith("raffle", StringComparison.Ordinal);
        if (isTicket) ticketRewardLabel!.Value = $"{reward.Amount.ToCountText()} {reward.Name}";
        else if (record.Rewards is { } inside) rewardSpawner!.SpawnRewards(inside);
        else rewardSpawner!.SpawnReward(reward);
        // Inner rewards, when present, are held back in place of the outer one, so the same
        // winnings are not counted by both.
        chips?.HoldBack(record.Rewards?.Select(one => one.ToReward()) ?? [reward]);
        rewardSpawner!.SceneObject.SetActive(!isTicket);
        ticketReward!.SetActive(isTicket);
        SoundController.Play(SoundController.DefaultSounds.ShowDayReward, false);
    }

    public void OnTapCollectButton() => CloseScene();
}

/// <summary>How the calendar goes, page by page.</summary>
public sealed class HelpScene : SceneController
{
    public enum HelpLayerScreen { HowTo, Raffle, Talents }

    public PageView? scrollSnap;

    /// <summary>One for each page.</summary>
    public List<SwapButton> dots = [];

    public override void Initialize(SceneParameter parameter)
    {
        // The enum's order is the page order: HowTo is 0, Raffle 1, Talents 2. Moving a page means
        // moving its entry too. Without the parameter the start page stays as set.
        if (parameter.TryGetValueAs("startscreen", out HelpLayerScreen screen)) scrollSnap!.StartPage = (int)screen;
        scrollSnap!.PageChanged.Add(ShowPage);
        // Called once by hand, so that the dots are right before the first page change.
        ShowPage(scrollSnap.Page);
    }

    private void ShowPage(int page)
    {
        for (int i = 0; i < dots.Count; i++) dots[i].Active = i == page;
    }
}

/// <summary>The calendar's last days, and with them the last chance for the pass.</summary>
public sealed class ReminderScene : SceneController
{
    public LocalizedText? timerLabel;

    /// <summary>
    /// Runs at once and then every second without end, so the label is not blank for the first
    /// second.
    /// </summary>
    public override void Initialize(SceneParameter parameter) => this.DelayAction(ShowTime, 1, loops: -1, instant: true);

    private void ShowTime()
    {
        // The time left is reckoned from the server's time, not the device's clock. Without data
        // the old text stays until a later tick.
        if (Event.Instance.Data is { } data) timerLabel!.SetReplacements("timeleft", (data.Calendar.EndDateTime - App.Instance.Data.ServerTime).ToTimeLeftText(), "", "");
    }

    public void OnTapBuyButton() => Event.Instance.ShowPlusLayer();
}

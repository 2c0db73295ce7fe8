using System.Globalization;
using Source.Components.SwitchView;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Calendar;

/// <summary>A day's number, drawn in the digits of the look.</summary>
public sealed class DayIndexer : Component
{
    public SkinableImage? leftDigit, rightDigit;

    /// <summary>They light up while the day rests in the middle.</summary>
    public ImageFX? leftEffect, rightEffect;

    private int _index;

    public int Index
    {
        get => _index;
        set => UpdateDigitsAddress(_index = value);
    }

    /// <summary>There is room for two digits.</summary>
    public void UpdateDigitsAddress(int number)
    {
        var digits = number.ToString(CultureInfo.InvariantCulture);
        bool hasTwo = number >= 10;
        leftDigit?.SceneObject.SetActive(hasTwo);
        if (hasTwo) leftDigit?.Address = AddressOf(digits[0]);
        rightDigit?.Address = AddressOf(hasTwo ? digits[1] : digits[^1]);
    }

    private static string AddressOf(char digit) => $"{Event.Instance.GetAssetAddressVariant("images/calendar/numbers/number")}_{digit}";

    public void StartIdle()
    {
        leftEffect?.Play();
        rightEffect?.Play();
    }

    public void StopIdle()
    {
        leftEffect?.Stop();
        rightEffect?.Stop();
    }
}

/// <summary>What was behind the door, and what the pass adds to it.</summary>
public sealed class BuyDayRewardView : SwitchViewController
{
    private const double PauseBeforeCollect = 0.6;

    public RewardItem? rewardItem;

    /// <summary>In its place for tickets of the raffle.</summary>
    public SceneObject? ticketReward;
    public LocalizedText? ticketRewardLabel;

    public SceneObject? plusContent;
    public SkinableImage? plusLockIcon;
    public SceneObject? plusActive, plusInactive, plusUnlockButton;
    public RewardItem? plusReward;

    /// <summary>It stands where the price was.</summary>
    public DefaultButton? collectButton;

    private DataResponse.DayConfig? _dayConfig;

    protected override void OnCreate() => Event.Instance.KeepInformed(this, ShowPass);

    public void Activate(DataResponse.DayConfig dayConfig)
    {
        Activate(false);
        _dayConfig = dayConfig;
        bool isTicket = dayConfig.IsTicketReward;
        if (dayConfig.Reward?.ToReward() is { } reward)
        {
            if (isTicket)
            {
                ticketRewardLabel!.Prefix = reward.AmountText + "x ";
                ticketRewardLabel.TranslationSlug = reward.TranslationSlug;
            }
            else rewardItem!.Reward = reward;
        }
        ticketReward?.SetActive(isTicket);
        rewardItem?.SceneObject.SetActive(!isTicket);
        ShowPass(Event.Instance);
        plusContent?.SetActive(dayConfig.PlusReward.Reward != null);
        plusReward?.Reward = dayConfig.PlusReward.Reward?.ToReward();
        // The second of two quick taps on the price must not take the reward away unseen.
        collectButton?.Interactable = false;
        this.DelayAction(() => collectButton?.Interactable = true, PauseBeforeCollect);
        SoundController.Play(SoundController.DefaultSounds.ShowDayReward, false);
    }

    /// <summary>It may be bought from here.</summary>
    private void ShowPass(Event calendar)
    {
        bool hasPass = calendar.Data is { Plus.Bought: true };
        plusActive?.SetActive(hasPass);
        plusInactive?.SetActive(!hasPass);
        plusLockIcon?.SceneObject.SetActive(!hasPass);
        plusUnlockButton?.SetActive(!hasPass);
    }

    public void OnTapCollectButton()
    {
        Collect();
        App.Instance.Scenes.CloseScene(SceneObject.Scene!.GetSceneController()!, true);
    }

    /// <summary>However the page is left, the door behind it opens.</summary>
    internal void Collect()
    {
        if (_dayConfig is not { } day) return;
        _dayConfig = null;
        Event.Instance.CollectDay(day);
    }

    public void OnTapUnlockPlusButton() => Event.Instance.ShowPlusLayer();
}

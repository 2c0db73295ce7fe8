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

    /// <summary>The busy one stands in the other's place while the backend is asked.</summary>
    public SceneObject? buyButton, buyBusy;

    private int _day;
    private bool _isOpening;

    private static Event Calendar => Event.Instance;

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
            animation?.SceneObject.Destroy();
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
    }

    public async void OnTapBuyButton()
    {
        if (IsClosing || Config is not { } day || buyBusy is { ActiveSelf: true }) return;
        if (Calendar.Data!.Collectables.Amount < day.Prize)
        {
            CloseScene();
            Calendar.ShowCurrencyBailout();
            return;
        }
        ShowBusy(true);
        Calendar.DayPurchased += OnDayPurchased;
        await Calendar.BuyDay(day.Day);
        Calendar.DayPurchased -= OnDayPurchased;
        if (this.IsAlive()) ShowBusy(false);
    }

    private void ShowBusy(bool isBusy)
    {
        buyButton?.SetActive(!isBusy && !_isOpening);
        buyBusy?.SetActive(isBusy);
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
        if (animationContent?.GetComponentInChildren<Figure>() is { } door && door.Has(opening))
        {
            _isOpening = true;
            desc?.SceneObject.SetActive(false);
            SoundController.PlayOpenDay();
            await door.PlayAsync(opening);
            if (!this.IsAlive() || IsClosing) return;
            _isOpening = false;
        }
        ShowReward();
    }

    public void ShowReward()
    {
        if (Config is not { } day) return;
        rewardContent!.Activate(day);
        if (rewardParticles == null) return;
        rewardParticles.SceneObject.SetActive(true);
        rewardParticles.Play();
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        Calendar.DayPurchased -= OnDayPurchased;
        if (_isOpening && Config is { } day) Calendar.CollectDay(day);
        rewardContent!.Collect();
    }
}

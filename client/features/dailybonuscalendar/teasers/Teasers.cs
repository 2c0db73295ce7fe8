/*
 * Entry points that lead from the lobby or a running game to the calendar. The game teaser also
 * mirrors currency and trophies, following the event's Updated from Activate until Close or
 * OnDestroy.
 */
using Source.Events.DailyBonusCalendar.Scenes;

namespace Source.Events.DailyBonusCalendar.Teaser;

/// <summary>Leads to the calendar.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void Clicked()
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        Event.Instance.ShowCalendar(true);
    }
}

/// <summary>The bookmark beside a running game. It is too narrow for all the days that are left.</summary>
public sealed class TabTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Core.Teasers.Teaser teaser)
    {
        // Cleared before the base initializes, so that the base finds no countdown to fill.
        countDownContent = null;
        base.Initialize(teaser);
    }
}

/// <summary>The calendar beside a running game.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public SkinableText? currencyAmount, trophyStorageAmount;

    private static Event Calendar => Event.Instance;

    public override void Activate()
    {
        base.Activate();
        // Drawn once by hand, since Updated reports only later changes.
        OnUpdated(Calendar);
        Calendar.Updated += OnUpdated;
    }

    public override void Close()
    {
        base.Close();
        Calendar.Updated -= OnUpdated;
    }

    /// <summary>
    /// Covers a teaser destroyed without Close; removing a handler twice does no harm. The event
    /// itself may already be gone, hence the null check.
    /// </summary>
    protected override void OnDestroy() => Calendar?.Updated -= OnUpdated;

    public void OnUpdated(Event calendar)
    {
        // Without data the labels keep their last numbers.
        if (calendar.Data is not { } data) return;
        currencyAmount!.Value = data.Collectables.Amount.ToChipString();
        trophyStorageAmount!.Value = $"{TalentsFactoryHelper.TrophiesCollectable}/{data.Secondary.StorageMaxAmount}";
    }

    public void OnTabToEvent() => Calendar.ShowCalendar(true);
    public void OnTapInfo() => Calendar.ShowHelpLayer(HelpScene.HelpLayerScreen.HowTo);
    public void OnTapCurrency() => Calendar.ShowCurrencyShop();
}

/*
 * Keeps the small displays around the calendar in step with the event's data: purse, trophy
 * workshop, pass and the greeting for new currency. Widgets based on CalendarWidget register for
 * updates once on creation and draw only when data is there, while PlusOfferButton does the same
 * by hand. The workshop display asks anew every second instead, and the greeting listens only
 * while it is enabled. Taps are handed on to the event or to the trophy shop.
 */
namespace Source.Events.DailyBonusCalendar.Components.Calendar;

/// <summary>Something on the calendar's screen that follows its state.</summary>
public abstract class CalendarWidget : Component
{
    protected static Event Calendar => Event.Instance;

    protected override void OnCreate()
    {
        Calendar.KeepInformed(this, OnUpdated);
        // Draws what is already known, so the widget need not wait for the next update.
        OnUpdated(Calendar);
    }

    private void OnUpdated(Event calendar)
    {
        if (calendar.Data is { } data) Show(data);
    }

    protected abstract void Show(Network.DataResponse.Data data);
}

/// <summary>How much the player has of what doors cost.</summary>
[Requires(typeof(DefaultButton))]
public sealed class CurrencyStatus : CalendarWidget
{
    public SkinableText? label;

    protected override void Show(Network.DataResponse.Data data) => label!.Value = data.Collectables.Amount.ToChipString();

    public void OpenShopOverlay() => Calendar.ShowCurrencyShop();
}

/// <summary>The workshop at a glance.</summary>
public sealed class TalentsStatus : Component
{
    public SkinableText? amountLabel;
    public LocalizedText? speedLabel;
    public ProgressBar? progressBar;
    public SkinableText? timerLabel;
    public SceneObject? fullState;

    /// <summary>
    /// Time left and progress change without any update of the event, so they are polled; the first
    /// pass comes at once.
    /// </summary>
    protected override void OnEnable() => this.DelayActionWithId("tick", Show, 1, loops: -1, instant: true);

    private void Show()
    {
        if (Event.Instance.Data is not { Secondary: var factory }) return;
        var speed = $"{factory.AmountPerHour.ToString(App.Instance.Localization.CultureInfo)} {TextIcons.Trophy}/ ";
        // Written only when the text differs, as this runs every second and the rate seldom
        // changes.
        if (speedLabel != null && speedLabel.Prefix != speed) speedLabel.Prefix = speed;
        amountLabel!.Value = $"{TalentsFactoryHelper.TrophiesCollectable}/{factory.StorageMaxAmount}";
        bool isFull = TalentsFactoryHelper.IsStorageFull;
        timerLabel!.SceneObject.SetActive(!isFull);
        fullState!.SetActive(isFull);
        if (!isFull) timerLabel.Value = TalentsFactoryHelper.NextTrophyReadyIn.Formatted(true, true);
        // A full storage has no next trophy to wait for: the bar is empty and the timer hidden.
        progressBar!.Progress = isFull ? 0 : TalentsFactoryHelper.ProgressToNextTrophy;
    }
}

/// <summary>Leads to the pass, and shows who has it.</summary>
public sealed class PlusOfferButton : DefaultButton
{
    public SceneObject? button, checkmark;

    protected override void OnCreate()
    {
        base.OnCreate();
        Event.Instance.KeepInformed(this, Show);
        Show(Event.Instance);
    }

    private void Show(Event calendar)
    {
        // Missing data counts as not bought, so the offer is shown until the data says otherwise.
        bool isBought = calendar.Data is { Plus.Bought: true };
        button?.SetActive(!isBought);
        checkmark?.SetActive(isBought);
    }

    protected override void ActualClick() => Event.Instance.ShowPlusLayer();
}

/// <summary>Leads to where trophies are spent.</summary>
[Requires(typeof(DefaultButton))]
public sealed class TrophyShopButton : Component
{
    public void OpenTrophyShop() => Source.Features.TrophyShop.Feature.Instance.OpenMainLayer();
}

/// <summary>Greets what comes into the purse. Who gets back only what he has spent hears nothing.</summary>
public sealed class CollectCurrencyAnimation : Component
{
    private const string Timer = "logo";

    public SceneObject? currencyIcon, featureLogo;

    /// <summary>
    /// The highest amount seen so far, not the current one; spending never lowers it. From 100 down
    /// to 60 and back to 100 stays silent, 120 plays and becomes the new mark.
    /// </summary>
    private int _amount;

    private ImageFX? Logo => field ??= featureLogo?.GetComponent<ImageFX>();

    protected override void OnStart() => _amount = Event.Instance.Data?.Collectables.Amount ?? 0;

    protected override void OnEnable() => Event.Instance.Updated += OnUpdated;

    /// <summary>
    /// The event may already be gone when this is disabled, hence the null check that OnEnable
    /// lacks.
    /// </summary>
    protected override void OnDisable() => Event.Instance?.Updated -= OnUpdated;

    private void OnUpdated(Event calendar)
    {
        if (calendar.Data is not { Collectables.Amount: var amount } || amount <= _amount) return;
        _amount = amount;
        PlayAnimation();
    }

    public void PlayAnimation()
    {
        // Without the icon the logo stays still, too.
        if (currencyIcon == null) return;
        currencyIcon.PlayChildrenAnimations();
        featureLogo?.PlayChildrenAnimations();
        this.DelayActionWithId(Timer, () => Logo?.Play(), 1.1);
    }
}

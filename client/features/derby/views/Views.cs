/*
 * Holds the derby's screens from entry to finish: choosing a stake, waiting, countdown and result.
 * The first two read the stake from the event's Service and send the player's choice back through
 * it. The countdown runs by timers that start when it is enabled, and closes itself. The finish
 * only picks a picture by the player's place.
 */
using Source.AssetManagement.Assets;
using Source.Components.SwitchView;
using Source.Core.Data;
using Source.Events.Competition2Shared;

namespace Source.Events.Derby.Views;

/// <summary>The way in: for a stake, or for free.</summary>
public sealed class OptInView : SwitchViewController
{
    public SkinableText? wagerAmountLabel;

    /// <summary>Covers the stake's button, and says that there are too few chips.</summary>
    public SceneObject? wagerGreyOutButton;

    private static Service Service => Event.Instance.Service!;
    private static bool CanPay => App.Instance.Data.User.WalletChips >= Service.WagerAmount;

    protected override void OnEnable()
    {
        // The balance can change while the view is open, so each update of the user works out anew
        // whether he can pay. OnDisable takes the handler off again.
        App.Instance.Data.User.Updated += OnUserUpdated;
        Refresh();
    }

    protected override void OnDisable() => App.Instance?.Data.User.Updated -= OnUserUpdated;

    private void OnUserUpdated(UserData user) => Refresh();

    public void Refresh()
    {
        wagerGreyOutButton?.SetActive(!CanPay);
        wagerAmountLabel?.Value = Service.WagerAmount.ToChipString() + TextIcons.Chip(SkinManager.ActiveSkin);
    }

    public void OnTapWagerButton()
    {
        // Asks again at the tap, since the grey cover is only a picture of the last refresh.
        if (CanPay) Service.SendBetCommand(true);
    }

    public void OnTapNoWagerButton() => Service.SendBetCommand(false);
}

/// <summary>He has entered, and may still leave.</summary>
public sealed class PaidView : SwitchViewController
{
    /// <summary>Says that the stake comes back.</summary>
    public SkinableText? getWagerBack;

    public override void Activate(bool instant)
    {
        // Without a stake there is nothing to give back, so the label is set before the view comes
        // in.
        getWagerBack?.SceneObject.SetActive(Event.Instance.Service!.WagerAmount > 0);
        base.Activate(instant);
    }

    public void OnTapButton() => Event.Instance.Service!.SendCancelCommand();
}

/// <summary>Ready, and go.</summary>
public sealed class CountdownView : SwitchViewController
{
    private const double Beat = 1, GoAt = 2.1, EndAt = 3.1;

    public SceneObject? readyLabel, goLabel;

    protected override void OnEnable()
    {
        // An earlier run ends with "go" showing and "ready" hidden, so both are put back first.
        goLabel?.SetActive(false);
        readyLabel?.SetActive(true);
        this.DelayAction(Punch, Beat, loops: 2, instant: true);
        // Both this delay and the next count from enabling, not from each other: "go" comes at 2.1
        // and the view closes at 3.1, which leaves it one second.
        this.DelayAction(() =>
        {
            readyLabel?.SetActive(false);
            goLabel?.SetActive(true);
            goLabel?.PlayChildrenAnimations("go");
            Play("derby/sounds/go");
        }, GoAt);
        this.DelayAction(() => Deactivate(false), EndAt);
    }

    private void Punch()
    {
        readyLabel?.PlayChildrenAnimations("punch");
        Play("derby/sounds/countdown");
    }

    private static void Play(string sound) => _ = Jukebox.PlayOneShot(sound);
}

/// <summary>The race is over; the result comes in a moment.</summary>
public sealed class FinishView : SwitchViewController
{
    public SkinableImage? placeIcon;

    /// <summary>
    /// Place 2 gives "derby/game/vrk_rank2"; without a player of his own the picture is that of
    /// place 1.
    /// </summary>
    protected override void OnActivated(bool wasInstant) => placeIcon?.Address = "derby/game/vrk_rank" + (Event.Instance.UserPlayer?.Place ?? 1);
}

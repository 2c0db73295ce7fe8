/*
 * Shows the screens around a spin round: waiting, counting down and the result. The countdown
 * inherits the wallet display and derives its clock from the server time, not from counted ticks.
 * The result screen remembers the trophies won, since the tap that collects them comes later.
 */
using Competitions2;
using Source.Components.SwitchView;
using Source.Components.TopBar;
using Gallery = Source.Features.TrophyShop.Feature;

namespace Source.Events.SpinCup.Views;

/// <summary>The player waits, and sees his trophies meanwhile.</summary>
public class MatchingView : SwitchViewController
{
    public SkinableText? amountLabel;

    protected override void OnActivated(bool wasInstant) => amountLabel?.Value = $"{(Gallery.Instance?.Wallet ?? 0).ToChipString()} {TextIcons.Trophy}";

    public void OnTapShop() => Gallery.Instance.OpenMainLayer();
}

/// <summary>The same, with the time until the round begins.</summary>
public sealed class CountDownView : MatchingView
{
    public SkinableText? timeLabel;

    private DateTime _endTime;
    private int _secondsLeft;

    /// <summary>
    /// The seconds are stored first because OnEnable reads them. An active view restarts its clock
    /// by calling OnEnable directly.
    /// </summary>
    public void Activate(int secondsLeft)
    {
        _secondsLeft = secondsLeft;
        if (IsActive) OnEnable();
        else Activate(false);
    }

    protected override void OnEnable()
    {
        _endTime = App.Instance.Data.ServerTime.AddSeconds(_secondsLeft);
        if (_secondsLeft > 0) this.DelayActionWithId("time", ShowTime, 1, loops: _secondsLeft, instant: true);
        // With zero seconds no repeating action is started, so this call is what writes the label.
        if (_secondsLeft <= 1) ShowTime();
    }

    private void ShowTime()
    {
        // An end two seconds in the past would give minus two; it is shown as zero.
        var left = _endTime - App.Instance.Data.ServerTime;
        timeLabel?.Value = (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true);
    }
}

/// <summary>The result of a round.</summary>
public sealed class PendingView : SwitchViewController
{
    public SkinableText? placeLabel, amountLabel;

    /// <summary>For who has won trophies, and for who has not.</summary>
    public SceneObject? collect, goOn;

    private long _trophies;

    /// <summary>Without a result there is nothing to show, and nothing to wait for.</summary>
    public void Activate(ClientReward? reward)
    {
        Activate(false);
        if (reward == null)
        {
            // Cleared before the collect call, so that the command is sent but no trophies of an
            // earlier result fly.
            _trophies = 0;
            OnTapCollect();
            return;
        }
        placeLabel?.Value = reward.Place ?? "";
        amountLabel?.Value = $"{reward.Reward} {TextIcons.Trophy}";
        _trophies = reward.Reward.ToLong();
        bool hasWon = _trophies > 0;
        collect?.SetActive(hasWon);
        goOn?.SetActive(!hasWon);
        _ = Jukebox.PlayOneShot(hasWon ? "spincup/sounds/win" : "spincup/sounds/round_over");
    }

    public void OnTapCollect()
    {
        // Sent for a win and a loss alike; only the flight of trophies depends on the amount.
        Event.Instance.Service?.SendCollectCommand();
        if (_trophies > 0) App.Instance.Purse.Fly(Money.Trophies, amountLabel?.Transform, _trophies);
    }
}

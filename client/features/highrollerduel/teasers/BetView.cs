/*
 * Lets the player pick one of three stakes, then shows that the paid stake is waiting for a rival.
 * A tap on a stake locks the buttons and sends the bet through the event's service; the view does
 * not move on by itself, but waits for new stakes or its own deactivation. Cancelling is likewise
 * spent after one tap, until the next activation.
 */
using Source.AssetManagement.Assets;
using Source.Components.SwitchView;

namespace Source.Events.HighrollerDuel.Teasers;

/// <summary>Three stakes to choose from.</summary>
public sealed class BetView : SwitchViewController
{
    public DefaultButton? highBet, midBet, lowBet;
    public SkinableText? highLabel, midLabel, lowLabel;

    /// <summary>Says why nothing comes of a tap.</summary>
    public LocalizedText? hint;

    private long _highBet, _midBet, _lowBet;
    private bool _isWaiting;

    private DefaultButton[] Buttons => [highBet!, midBet!, lowBet!];

    /// <summary>Whoever sees new stakes after he has chosen one was refused.</summary>
    /// <param name="bets">At least three, the highest first.</param>
    public void Activate(List<long> bets, bool instant)
    {
        (_highBet, _midBet, _lowBet) = (bets[0], bets[1], bets[2]);
        foreach (var (label, bet) in ((SkinableText?[])[highLabel, midLabel, lowLabel]).Zip(bets)) label!.Value = $"{TextIcons.Chip(SkinManager.ActiveSkin)} {bet.ToChipString()}";
        // IsActive and the waiting flag still describe the time before this call, so this must run
        // ahead of SetWaiting and Activate. An open view that was not waiting keeps its hint.
        if (!IsActive) Say("highrollerduel.choose");
        else if (_isWaiting) Say("highrollerduel.refused");
        SetWaiting(false);
        Activate(instant);
    }

    public void OnTapHighBet() => Bet(_highBet);
    public void OnTapMidBet() => Bet(_midBet);
    public void OnTapLowBet() => Bet(_lowBet);

    private void Bet(long amount)
    {
        if (_isWaiting) return;
        // A stake equal to the wallet passes: with 500 chips a bet of 500 is sent, while 501 only
        // changes the hint and leaves the buttons usable.
        if (App.Instance.Data.User.WalletChips < amount)
        {
            Say("highrollerduel.too_few_chips");
            return;
        }
        SetWaiting(true);
        Event.Instance.Service!.SendBetCommand(amount);
    }

    private void SetWaiting(bool isWaiting)
    {
        _isWaiting = isWaiting;
        foreach (var button in Buttons) button.Disabled = isWaiting;
    }

    private void Say(string slug) => hint!.TranslationSlug = slug;

    protected override void OnDeactivated(bool wasInstant) => SetWaiting(false);
}

/// <summary>The stake is paid; somebody to duel with is looked for.</summary>
public sealed class PaidView : SwitchViewController
{
    public DefaultButton? discontinueBtn;

    public override void Activate(bool instant)
    {
        discontinueBtn!.Disabled = false;
        discontinueBtn.SceneObject.SetActive(true);
        base.Activate(instant);
    }

    /// <summary>Somebody was found.</summary>
    public void ActivateNotCancelable()
    {
        Activate(false);
        // Must follow Activate, which shows the button again.
        discontinueBtn!.SceneObject.SetActive(false);
    }

    public void OnTapDiscontinue()
    {
        if (discontinueBtn!.Disabled) return;
        discontinueBtn.Disabled = true;
        Event.Instance.Service!.SendCancelCommand();
    }
}

/*
 * Counts up the chips won and lets the player claim them. OnActivated hides or resets the parts
 * before the view comes in, and OnEnterComplete then reveals them and starts the count. OnTapClaim
 * only reports whether the backend accepted; Celebrate is the separate step that sends the chips
 * flying and raises OnClaim, on which GameScene closes.
 */
using Source.Components.TopBar;
using Source.Events.RichSpoils.Scenes.Audio;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Claim;

/// <summary>What the player has won. It stays until the backend has booked it.</summary>
public sealed class ClaimView : CustomSwitchViewController
{
    /// <summary>Seconds.</summary>
    private const double CountTime = 2, CountDelay = 0.3;

    public DefaultButton? claimBtn;
    public Image? chipsIcon;
    public SkinableText? winAmountTxt;
    public SceneObject? claimTxt, amountHolder, rays;

    /// <summary>The player's own suitcase; it opens in the clip "open".</summary>
    public Figure? suitcase;

    /// <summary>The player has his chips.</summary>
    public event Action? OnClaim;

    protected override void OnActivated(bool wasInstant)
    {
        // Made transparent rather than inactive; the end of the count restores the alpha.
        chipsIcon!.Color = chipsIcon.Color.WithAlpha(0);
        winAmountTxt!.Value = "0";
        claimTxt!.SetActive(false);
        rays!.SetActive(App.Instance.Purse.IsTreasure(Event.Instance.Data!.Chips));
        claimBtn!.SceneObject.SetActive(false);
        _ = suitcase!.DressAsync($"richspoils/cases/{Event.Instance.OwnLeather}");
    }

    protected override void OnEnterComplete()
    {
        PlayAnimations(claimTxt!);
        PlayAnimations(claimBtn!.SceneObject);
        suitcase!.Play("open");
        SoundController.Play(SfxMapping.DealCoinUpUp);
        // Starts after 0.3 seconds and runs for 2. The easing is fast first and slow last: of 1000
        // chips, about 875 show at half time.
        TavoUtils.TweenBetween(0, Event.Instance.Data!.Chips, CountTime, Ease.OutCubic, chips => winAmountTxt!.Value = chips.ToChipString())
            .SetDelay(CountDelay).SetTarget(winAmountTxt!).OnComplete(() =>
            {
                SoundController.Play(SfxMapping.DealCoinsKling);
                chipsIcon!.Color = chipsIcon.Color.WithAlpha(1);
                PlayAnimations(amountHolder!);
            });
    }

    public Task<bool> OnTapClaim() => Event.Instance.SendClaimRequest();

    public void Celebrate()
    {
        App.Instance.Purse.Fly(Money.Chips, winAmountTxt!.Transform);
        OnClaim?.Invoke();
    }
}

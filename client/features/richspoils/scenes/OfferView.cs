/*
 * Stages the banker's offer in two steps. Activation draws a name and puts the pieces out of
 * sight; once the view has come in, the car light flashes while the sum counts up from 0. The end
 * of that count calls ShowButtons, which brings the chips and then the two buttons. A tap on
 * either one plays a sound and hands back the task of the request it sends through Event.Instance.
 */
using System.Numerics;
using Source.Events.RichSpoils.Scenes.Audio;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Offer;

/// <summary>The banker drives up and names a sum for the player's own suitcase.</summary>
public sealed class OfferView : CustomSwitchViewController
{
    /// <summary>Seconds.</summary>
    private const double OfferIncrementSpeed = 2, CountDelay = 0.3, WaitCarLight = 0.4, HolderTime = 0.3;

    private const int TurnOnAmount = 2;

    /// <summary>Names, so they are the same in all languages.</summary>
    private static readonly string[] MafiaNames =
    [
        "Velvet Vince", "Nickel Nora", "Silk Silvio", "Foggy Fran", "Two-Hat Tobias", "Madame Marble", "Whispering Walt", "Dockside Dora", "Lucky Lorenz",
        "Peppermint Pete", "The Duchess", "Cufflink Carl", "Midnight Mabel", "Rubber-Stamp Ruben", "Olive Oleg", "Ginger Greta", "Slow Sam", "Professor Plaid",
        "Harbour Hank", "Pearl Paloma", "Umbrella Otto", "Sugar Sid", "Countess Coin", "Tap-Dance Theo", "Bowtie Bela", "Moonlight Mo", "Grandma Gold",
    ];

    public SceneObject? carLight, offerHolder;
    public Image? chipsIcon;
    public ImageFX? lightFx;
    public LocalizedText? mafiaOfferTxt;
    public SkinableText? offerTxt;
    public DefaultButton? takeOfferBtn, rejectOfferBtn;

    protected override void OnActivated(bool wasInstant)
    {
        mafiaOfferTxt!.SetReplacements("name", MafiaNames[Random.Shared.Next(MafiaNames.Length)], "", "");
        mafiaOfferTxt.SceneObject.SetActive(false);
        offerHolder!.SetActive(false);
        carLight!.SetActive(false);
        chipsIcon!.Color = chipsIcon.Color.WithAlpha(0);
        // Nothing else in this class sets this scale back, so the animations that ShowButtons
        // plays have to do it.
        foreach (var button in new[] { takeOfferBtn!, rejectOfferBtn! }) button.Transform.LocalScale = Vector3.Zero;
    }

    protected override void OnEnterComplete()
    {
        // With no data or no offer in it nothing starts, and the view stays as OnActivated left
        // it, without buttons to tap.
        if (Event.Instance.Data is not { IsOffer: true } data) return;
        SoundController.Play(SfxMapping.DealCar);
        StartRoutine(FlashCarLight());
        PlayAnimations(offerHolder!);
        PlayAnimations(mafiaOfferTxt!.SceneObject);
        // Stands there during the delay of 0.3 s; with 2 s of counting the buttons' turn comes
        // after about 2.3 s.
        offerTxt!.Value = "0";
        // No curve that swings back: for a moment it would offer more than the banker pays.
        TavoUtils.TweenBetween(0, data.OfferValue, OfferIncrementSpeed, Ease.OutCubic, chips => offerTxt.Value = chips.ToChipString())
            .SetDelay(CountDelay).SetTarget(offerTxt).OnComplete(ShowButtons);
    }

    /// <summary>
    /// Two flashes with 0.4 s after each keep the light on for about 0.8 s, so it is dark again
    /// long before the count ends.
    /// </summary>
    private IEnumerator<Wait> FlashCarLight()
    {
        carLight!.SetActive(true);
        for (int i = 0; i < TurnOnAmount; i++)
        {
            lightFx!.Play();
            yield return Wait.Seconds(WaitCarLight);
        }
        carLight.SetActive(false);
    }

    private void ShowButtons()
    {
        SoundController.Play(SfxMapping.DealCoinsKling);
        chipsIcon!.Color = chipsIcon.Color.WithAlpha(1);
        // The holder shrinks from 1.5 to its own size first; the buttons wait for its end.
        offerHolder!.Transform.ScaleTo(1, HolderTime).From(new Vector3(1.5f)).OnComplete(() =>
        {
            SoundController.Play(SfxMapping.DealButtonWush);
            PlayAnimations(takeOfferBtn!.SceneObject);
            PlayAnimations(rejectOfferBtn!.SceneObject);
        });
    }

    public Task<bool> OnTapTake()
    {
        SoundController.PlayRandomDealAcceptLaugh();
        return Event.Instance.SendTakeOfferRequest();
    }

    public Task<bool> OnTapReject()
    {
        SoundController.Play(SfxMapping.DealDecideHmm);
        return Event.Instance.SendRejectOfferRequest();
    }
}

using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Data;
using Source.Features.JackpotBet;
using Source.Network.Endpoints.Games;
using Source.Utils;

namespace Source.Features.JokerJackpot;

/// <summary>Offers spins for the jackpot first. Who wants none plays without it.</summary>
public sealed class JokerJackpotBetSelect : JackpotBetSelect
{
    public SceneObject? buyView, betView;
    public LocalizedText? offer;
    public DefaultButton? buyButton, continueButton;

    public override void Setup(Game game, PlayResponse.PlaySessionData sessionData, Action<long> betSelectCallback)
    {
        base.Setup(game, sessionData, betSelectCallback);
        buyButton!.Clicked += Buy;
        continueButton!.Clicked += () => OnSelectBet(0);
        var joker = sessionData.Jackpots?.FirstOrDefault()?.Joker;
        offer?.SetReplacements("spins", joker?.Config?.Spins.ToString(), "jokerAmount", joker?.Config?.Cost.ToString());
        offer?.Suffix = " " + TextIcons.JokerBig;
        ShowOffer(joker is not { Activated: true });
    }

    /// <summary>All bets play for the jackpot while there are spins for it.</summary>
    protected override void SetBetSizes() => SetBetSizes(_ => (false, false));

    /// <summary>Without bets to choose from the game starts with its own.</summary>
    private void ShowOffer(bool isOffered)
    {
        buyView?.SetActive(isOffered);
        betView?.SetActive(!isOffered);
        if (!isOffered && SessionData.SuggestedBetSizes is not { Count: > 0 }) OnSelectBet(0);
    }

    private void Buy()
    {
        buyButton!.Interactable = false;
        Feature.Instance.BuyJokerJackpotSpins(Game, data =>
        {
            if (this.IsAlive() && data.Activated) ShowOffer(false);
        }, () => { });
        // Whatever comes of it: after a while, and behind the offer of more jokers, it can be tapped again.
        this.DelayAction(() => buyButton!.Interactable = true, 1);
    }
}

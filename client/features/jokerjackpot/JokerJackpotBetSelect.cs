using Source.Features.JackpotBet;
using Source.Network.Endpoints.Games;

namespace Source.Features.JokerJackpot;

/// <summary>Spins for this jackpot cost jokers.</summary>
public sealed class JokerJackpotBetSelect : SpinOfferBetSelect
{
    protected override void SetupOffer(JackpotConfig? jackpot)
    {
        var joker = jackpot?.Joker;
        offer?.SetReplacements("spins", joker?.Config?.Spins.ToString(), "jokerAmount", joker?.Config?.Cost.ToString());
        offer?.Suffix = " " + TextIcons.JokerBig;
        ShowOffer(joker is not { Activated: true });
    }

    protected override void Buy()
    {
        buyButton!.Interactable = false;
        Feature.Instance.BuyJokerJackpotSpins(Game, data =>
        {
            if (this.IsAlive() && data.Activated) ShowOffer(false);
        });
        // Whatever comes of it: after a while, and behind the offer of more jokers, it can be tapped again.
        this.DelayAction(() => buyButton.Interactable = true, 1);
    }
}

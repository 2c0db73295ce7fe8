using Source.Network.Endpoints.Games;

namespace Source.Features.JackpotBet;

/// <summary>Offers spins for the jackpot before the bets. Who wants none plays without it.</summary>
public abstract class SpinOfferBetSelect : JackpotBetSelect
{
    public SceneObject? buyView, betView;
    public LocalizedText? offer;
    public DefaultButton? buyButton, continueButton;

    public override void Setup(Game game, PlayResponse.PlaySessionData sessionData, Action<long> betSelectCallback)
    {
        base.Setup(game, sessionData, betSelectCallback);
        buyButton!.Clicked += Buy;
        continueButton!.Clicked += () => OnSelectBet(0);
        SetupOffer(sessionData.Jackpots?.FirstOrDefault());
    }

    protected abstract void SetupOffer(JackpotConfig? jackpot);
    protected abstract void Buy();

    /// <summary>Bought spins play for the jackpot whatever the bet.</summary>
    protected override void SetBetSizes() => SetBetSizes(_ => (false, false));

    /// <summary>Without bets to choose from the game starts with its own.</summary>
    protected void ShowOffer(bool isOffered)
    {
        buyView?.SetActive(isOffered);
        betView?.SetActive(!isOffered);
        if (!isOffered && SessionData.SuggestedBetSizes is not { Count: > 0 }) OnSelectBet(0);
    }
}

/*
 * Extends the bet choice with the game's first jackpot: the base Setup stores the game and calls
 * the overridden SetBetSizes, which marks and locks bets, and only afterwards are the jackpot
 * displays and the minimum bet filled in.
 */
using Source.Network.Endpoints.Games;

namespace Source.Features.JackpotBet;

/// <summary>Shows the game's jackpots, and which bets play for them.</summary>
public class JackpotBetSelect : BetSelect
{
    public LocalizedText? maxBetFlag, description;

    /// <summary>Takes the description's place while the jackpot waits for the player's next levels.</summary>
    public LocalizedText? levelHint;
    public JackpotAmountDisplay[] jackpotAmountDisplays = [];

    public override void Setup(Game game, PlayResponse.PlaySessionData sessionData, Action<long> betSelectCallback)
    {
        base.Setup(game, sessionData, betSelectCallback);
        SetupJackpot();
    }

    private void SetupJackpot()
    {
        description?.AddReplacement("minBet", (Game.Jackpots.FirstOrDefault()?.MinBetAmount ?? 0).ToChipString());
        foreach (var (display, jackpot) in jackpotAmountDisplays.Zip(Game.Jackpots)) display.Jackpot = jackpot;
    }

    protected override void SetBetSizes()
    {
        var jackpot = Game.Jackpots.FirstOrDefault() is { Active: true } active ? active : null;
        if (jackpot != null) maxBetFlag?.TranslationSlug = "jackpot.type_jackpot";
        // Without an active jackpot the comparison with null is false, so nothing is locked and
        // the description stays.
        bool isLocked = App.Instance.Data.User.Level < jackpot?.MinUserLevel;
        // With a minimum bet of 1000, a bet of 500 stays an ordinary chip, while 1000 and 5000
        // count as jackpot bets.
        SetBetSizes(bet => jackpot != null && bet >= jackpot.MinBetAmount ? (true, isLocked) : (false, false));
        levelHint?.SceneObject.SetActive(isLocked);
        description?.SceneObject.SetActive(!isLocked);
        if (isLocked) levelHint?.AddReplacement("level", jackpot!.MinUserLevel.ToString());
    }
}

using Source.Features.GoldenSlot;
using Source.Network.Endpoints.Games;

namespace Source.Features.JackpotBet;

/// <summary>Lays out the bets that the backend suggests, one chip for each.</summary>
public class BetSelect : Component
{
    public GoldenSlotBuyIcon? goldenIcon;

    /// <summary>Stands where others have a jackpot.</summary>
    public RemoteImage? gamePicture;

    /// <summary>In the order in which they stand; those without a bet go.</summary>
    public BetOption[] betOptions = [];

    public Game Game { get; set; } = null!;
    public PlayResponse.PlaySessionData SessionData { get; set; } = null!;
    public Action<long>? BetSelectCallback { get; set; }

    public virtual void Setup(Game game, PlayResponse.PlaySessionData sessionData, Action<long> betSelectCallback)
    {
        (Game, SessionData, BetSelectCallback) = (game, sessionData, betSelectCallback);
        goldenIcon?.Game = game;
        _ = gamePicture?.LoadUrl(game.RoundThumbnailUrl);
        SetBetSizes();
    }

    protected virtual void SetBetSizes() => SetBetSizes(_ => (false, false));

    /// <param name="judge">Whether a bet plays for the jackpot, and whether it is not open to the player yet.</param>
    protected void SetBetSizes(Func<long, (bool IsJackpot, bool IsLocked)> judge)
    {
        var bets = SessionData.SuggestedBetSizes ?? [];
        for (int i = 0; i < betOptions.Length; i++)
        {
            if (i >= bets.Count)
            {
                betOptions[i].Remove();
                continue;
            }
            long bet = bets[i];
            var (isJackpot, isLocked) = judge(bet);
            betOptions[i].SetBetOption(bet, isJackpot, isLocked);
            betOptions[i].Clicked += () => OnSelectBet(bet);
        }
    }

    public void OnSelectBet(long bet) => BetSelectCallback?.Invoke(bet);
}

/*
 * Wraps one JackpotConfig record and sorts it into a JackpotType. Slug, Active and Amount go
 * straight to the record, so what GamesManager writes here is seen by whoever else holds the same
 * record. Joker and Jumbo are taken over once, when the wrapper is built.
 */
using Source.Network.Endpoints.Games;

namespace Source.Core.Data;

public enum JackpotType { Jackpot, JokerJackpot, ClubJackpot, MegaJackpot, JumboJackpot, HighrollerJackpot }

/// <summary>One jackpot of a game.</summary>
public sealed class Jackpot(JackpotConfig jackpotConfig)
{
    public string? Slug => jackpotConfig.Slug;
    public bool Active { get => jackpotConfig.Active; set => jackpotConfig.Active = value; }

    /// <summary>Shared by all views of the same record.</summary>
    public long Amount { get => jackpotConfig.Amount; set => jackpotConfig.Amount = value; }
    public int MinBetAmount => jackpotConfig.MinBetAmount;
    public int MinUserLevel => jackpotConfig.MinUserLevel;
    /// <summary>
    /// Null when the record had no joker block at construction. Putting another object here changes
    /// this wrapper only, not the record.
    /// </summary>
    public JackpotJoker? Joker { get; set; } = jackpotConfig.Joker is { } joker ? JackpotJoker.FromResponse(joker) : null;
    public JackpotConfig.JumboData? Jumbo { get; set; } = jackpotConfig.Jumbo;

    public JackpotType Type
    {
        get
        {
            // Worked out anew at each read, so an unmatched type logs its warning each time. The
            // style counts only for "internal": with an unknown or missing style that is a plain
            // Jackpot, while "jumbo" with style "highroller" stays a JumboJackpot.
            switch (jackpotConfig.Type, jackpotConfig.Style)
            {
                case ("internal", "highroller"): return JackpotType.HighrollerJackpot;
                case ("internal", "mega-jackpot"): return JackpotType.MegaJackpot;
                case ("internal", _): return JackpotType.Jackpot;
                case ("joker", _): return JackpotType.JokerJackpot;
                case ("club-jackpot", _): return JackpotType.ClubJackpot;
                case ("jumbo", _): return JackpotType.JumboJackpot;
                default:
                    Log.Warning($"The Jackpot for {Slug} has no matching Jackpot Style! Returning default Jackpot.");
                    return JackpotType.Jackpot;
            }
        }
    }
}

/// <summary>Spins for a joker jackpot, bought with jokers.</summary>
public sealed class JackpotJoker
{
    public int JokerCost { get; set; }
    public int SpinsForJoker { get; set; }
    public int RemainingSpins { get; set; }
    public int TotalSpins { get; set; }
    public bool Activated { get; set; }
    public bool Expired { get; set; }
    public string? Game { get; set; }

    /// <summary>
    /// Copies the numbers, so later changes to them here do not reach the record. A joker block
    /// without Config gives 0 for both JokerCost and SpinsForJoker.
    /// </summary>
    public static JackpotJoker FromResponse(JackpotConfig.JokerData config) => new()
    {
        JokerCost = config.Config?.Cost ?? 0,
        SpinsForJoker = config.Config?.Spins ?? 0,
        RemainingSpins = config.RemainingSpins,
        TotalSpins = config.TotalSpins,
        Activated = config.Activated,
        Expired = config.Expired,
        Game = config.GameSlug,
    };
}

namespace Source.Features.BoosterInventoryV2.Network;

public enum BoosterStatus
{
    /// <summary>The player has no spins of it.</summary>
    None = 0,

    /// <summary>It has spins and waits.</summary>
    Open = 1,
    Active = 2,
}

/// <summary>What a change of the inventory came from; screens refresh accordingly.</summary>
public enum ModifiedBy { Get, Unlock, BookFreeBoosters, SpinsCountChanged, SocketUpdate, Select, Purchase }

public enum BoosterPurchaseTypes { None, RealMoney, Jokers, Chips }

/// <summary>What boosters multiply. Other features find theirs by these names.</summary>
public static class BoosterTypes
{
    public const string XpBooster = "xp-booster";
    public const string PjpBooster = "personal-jackpot-booster";
    public const string SpincupBooster = "spincup-booster";
    public const string DbcBooster = "daily-bonus-calendar-booster";
    public const string PlusCalendarBooster = "plus-calendar-booster";
    public const string Bingo2Booster = "bingo2-booster";
    public const string StadiumBuddiesBooster = "stadium-buddies-booster";
    public const string ClubsChallengeBooster = "clubs-challenge-booster";
    public const string JackpotBooster = "jackpot-booster";
    public const string SymbolsBooster = "symbols-booster";
    public const string PiggyBankBooster = "piggy-bank-booster";
    public const string ClubsLevelBooster = "clubs-level-booster";
    public const string SpinomenalBooster = "spinomenal-booster";
    public const string CardWorldsBooster = "card-worlds-booster";
    public const string GamomatBooster = "gamomat-booster";
}

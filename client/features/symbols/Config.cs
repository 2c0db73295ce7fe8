using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols;

/// <summary>The settings of the album.</summary>
public sealed class Config
{
    public int MaxCollectableAmount { get; init; }
    public int PremiumSlotAmount { get; init; } = 5;

    /// <summary>The smallest bet with which a player takes part in a race.</summary>
    public Dictionary<string, long> RaceToMinBet { get; } = [];

    public ConfigResponse.CardSlotExtension? CardSlotExtension { get; init; }

    public int FreeCollectableAmount => CardSlotExtension is { Active: true } ? MaxCollectableAmount - PremiumSlotAmount : MaxCollectableAmount;
}

using System.Text.Json.Serialization;

namespace Backend.Core;

/// <summary>
/// Anything a player can get, in the form in which all answers show it. Features keep it as it is in their notes, and
/// <see cref="Goods"/> books it.
/// </summary>
public sealed record Reward(string Type, long Amount = 1)
{
    public string? SubType { get; init; }
    public string? Slug { get; init; }

    /// <summary>A factor as text: "2", "1.5".</summary>
    public string? Multiplier { get; init; }

    /// <summary>Seconds that it lasts.</summary>
    public int? Duration { get; init; }
    public string? Data { get; init; }
    public string? Value { get; init; }
    public string? Extra { get; init; }
    public string? Theme { get; init; }

    /// <summary>Under the type "currency" this says which.</summary>
    public string? Currency { get; init; }

    /// <summary>Under the type "inventory" this says what.</summary>
    public string? InventoryItem { get; init; }

    public static Reward Chips(long amount) => new(Goods.Chips, amount);

    public static Reward Jokers(int amount) => new(Goods.Jokers, amount);

    public static Reward Trophies(int amount) => new(Goods.Trophies, amount);

    /// <summary>What it is, whichever of the ways to write it was taken.</summary>
    [JsonIgnore]
    public string Kind => Goods.KindOf(Type.ToLowerInvariant() switch
    {
        "currency" => Currency ?? "",
        "inventory" => InventoryItem ?? "",
        _ => Type,
    });
}

/*
 * Keeps the boosters of one kind and finds them by strength or by status. The lookup by strength
 * uses a map that is built at the first need and then kept, so Remap has to run after the list
 * changes.
 */
namespace Source.Features.BoosterInventoryV2.Network;

/// <summary>One kind of booster in all its strengths.</summary>
public sealed class CategoryData
{
    private Dictionary<string, BoosterData>? _byMultiplier;

    public List<BoosterData>? Boosters { get; set; }
    public string? Type { get; set; }

    /// <summary>Others are not shown.</summary>
    public bool Enabled { get; set; }
    public int CategoryId { get; set; }

    public BoosterData? this[string multiplier]
    {
        get
        {
            if (_byMultiplier == null) Remap();
            return _byMultiplier!.GetValueOrDefault(multiplier);
        }
    }

    /// <summary>
    /// Gives null, not an empty list, when Boosters is null.
    /// </summary>
    public List<BoosterData>? this[BoosterStatus status] => Boosters?.FindAll(booster => booster.Status == status);

    public BoosterData? GetActiveBooster() => Boosters?.Find(booster => booster.Status == BoosterStatus.Active);

    public void Remap()
    {
        _byMultiplier = [];
        // Of two boosters with the same multiplier the first in the list counts; a missing
        // multiplier is filed under "".
        foreach (var booster in Boosters ?? []) _byMultiplier.TryAdd(booster.Multiplier ?? "", booster);
    }

    public void UpdateSpinsCount(BoosterData booster)
    {
        if (this[booster.Multiplier ?? ""] is not { } known)
        {
            Log.Error($"Error while updating booster spins count [{booster.Type}]-[x {booster.Multiplier}]");
            return;
        }
        (known.Multiplier, known.SpinCount, known.StatusString) = (booster.Multiplier, booster.SpinCount, booster.StatusString);
    }
}

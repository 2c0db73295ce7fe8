using Backend.Core;

namespace Benchmarks.Economy;

/// <summary>What came from where. Prices count against what their feature gives.</summary>
internal sealed class Ledger
{
    public const string Reels = "~reels", FreeSpins = "~free spins", Levels = "~levels", LeftJokers = "~jokers";

    private readonly List<(string Owner, string Kind, double Amount)> _open = [];

    public Dictionary<(string Owner, string Kind), double> Sums { get; private set; } = [];
    public double Staked { get; set; }

    /// <summary>Whose call is being answered: the compiler may have left its feature out of the stack.</summary>
    public string Caller { get; set; } = "core";

    public void Add(string owner, string kind, double amount) => _open.Add((owner, kind, amount));

    public double Booked(string kind) => _open.Where(entry => entry.Kind == kind).Sum(entry => entry.Amount);

    /// <summary>What was refused never happened.</summary>
    public void TakeBack() => _open.Clear();

    public void Close()
    {
        foreach (var (owner, kind, amount) in _open) Sums[(owner, kind)] = Sums.GetValueOrDefault((owner, kind)) + amount;
        _open.Clear();
    }

    public double Of(string owner, string kind = Goods.Chips) => Sums.GetValueOrDefault((owner, kind));

    public double All(string kind = Goods.Chips) => Sums.Where(sum => sum.Key.Kind == kind).Sum(sum => sum.Value);

    /// <summary>Per cent of all stakes.</summary>
    public double Percent(double chips) => 100 * chips / Staked;

    public void Clear()
    {
        Close();
        (Sums, Staked) = ([], 0);
    }
}

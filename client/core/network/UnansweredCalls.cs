using Source.Utils;

namespace Source.Core.Network;

/// <summary>
/// Numbers of calls that nobody has answered: the backend may have done them. Who wants the same again soon means the same call,
/// so it goes out with the same number; later it is a new wish, for by then he has seen what he has.
/// </summary>
internal sealed class UnansweredCalls
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(1);

    private readonly List<(string Id, string Number, DateTime Time)> _calls = [];

    /// <summary>Also when the clock was set back since: otherwise a wish of tomorrow would pass for one of today.</summary>
    private static bool IsOld(DateTime time) => (UnixTime.Now - time).Duration() > Lifetime;

    public void Add(string id, string number)
    {
        Remove(number);
        _calls.Add((id, number, UnixTime.Now));
    }

    public void Remove(string number) => _calls.RemoveAll(call => call.Number == number || IsOld(call.Time));

    /// <returns>The number of a call that asked for the same, if there is one. It is nobody else's then.</returns>
    public string? Take(string id)
    {
        var number = _calls.Find(call => call.Id == id && !IsOld(call.Time)).Number;
        if (number != null) Remove(number);
        return number;
    }
}

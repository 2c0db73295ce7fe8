/*
 * Holds the last known state of the chest, which Fill overwrites in place. Counts and waiting
 * times are worked out from it on each read, the latter against the server's clock.
 */
using Source.Features.RuvezezsChest.Network.Response;

namespace Source.Features.RuvezezsChest;

/// <summary>The player's chest and its tasks, as the backend last told them.</summary>
public sealed class RuvezezsChest
{
    public int Id { get; private set; }
    public int ProgressInPercent { get; private set; }

    /// <summary>One of <see cref="Components.ChestSkins"/>.</summary>
    public int IsUpgraded { get; private set; }
    public DateTime LockedUntil { get; private set; }
    public DateTime CanChangeTaskAfter { get; private set; }
    public List<Task> Tasks { get; } = [];

    /// <summary>
    /// Zero or less once the lock is open.
    /// </summary>
    public TimeSpan CanBeOpenedIn => LockedUntil - App.Instance.Data.ServerTime;
    public TimeSpan TaskCanBeChangedIn => CanChangeTaskAfter - App.Instance.Data.ServerTime;
    public int CompletedTasksCount => Tasks.Count(task => task.Finished);
    /// <summary>
    /// Also true while there are no tasks at all, when CompletedTasksCount is 0.
    /// </summary>
    public bool Completed => Tasks.TrueForAll(task => task.Finished);

    /// <summary>For the chest's three locks.</summary>
    public bool[] CompletedTasksOrdered => [.. Enumerable.Range(0, 3).Select(place => Tasks.ElementAtOrDefault(place) is { Finished: true })];

    internal void Fill(ChestResponse.Chest data)
    {
        (Id, IsUpgraded, ProgressInPercent) = (data.Id, data.IsUpgraded, (int)data.Progress);
        (LockedUntil, CanChangeTaskAfter) = (UnixTime.ToDateTime(data.LockedUntil), UnixTime.ToDateTime(data.CanChangeTaskAfter));
        // An answer without a task list keeps the old tasks; an empty list removes them.
        if (data.Tasks == null) return;
        Tasks.Clear();
        // Make gives null for tasks it can't describe. OfType drops those, so later tasks move up
        // a place, and with them their locks.
        Tasks.AddRange(data.Tasks.Select(Task.Make).OfType<Task>());
    }
}

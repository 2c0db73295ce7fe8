using Source.Events.OrvantaLeague.Network;

namespace Source.Events.OrvantaLeague.Components;

public enum EntryType { Goal = 0, User = 1 }

/// <summary>One line of the board: a player, or a goal that lies between them.</summary>
/// <param name="Amount">By this they are sorted.</param>
public sealed record Entry(EntryType Type, int Rank, long Amount, BookingGoal? Goal, User? User)
{
    public bool IsPlayer => User != null && User.Id == App.Instance.UserId;
}

/// <summary>The board's lines around the player's own.</summary>
public sealed class Listing : Component
{
    private const int Neighbours = 3, FromTop = 7, FromBottom = 6;
    private const double TurnTime = 2, BeforeShrink = 1.2, ShrinkTime = 0.5;

    /// <summary>Says that it goes on below.</summary>
    public SceneObject? bottomBlurLayer;
    public ListUserEntry? userEntry, playerEntry;
    public GoalEntry? goalEntry;
    public TransitionAnimation? transition;

    private ListUserEntry? _player;

    public void UpdateLeaderBoard(List<BookingGoal>? goals, List<User>? users)
    {
        if (_player != null && users?.Find(user => user.Id == App.Instance.UserId) is { } player && player.Rank != _player.Rank) Turn(_player, player);
        foreach (var row in SceneObject.Children.ToArray()) row.Destroy();
        _player = null;
        var entries = Select(goals, users);
        foreach (var entry in entries)
        {
            if (entry.Type == EntryType.Goal) goalEntry!.Copy(SceneObject).SetEntry(entry);
            else
            {
                var row = (entry.IsPlayer ? playerEntry : userEntry)!.Copy(SceneObject);
                row.SetEntry(entry);
                if (entry.IsPlayer) _player = row;
            }
        }
        bottomBlurLayer?.SetActive(entries.Count > 0 && !entries[^1].IsPlayer);
    }

    /// <summary>The old line stays where it was for a moment, counts to the new place and makes room.</summary>
    private void Turn(ListUserEntry old, User player)
    {
        if (transition == null) return;
        old.SceneObject.SetParent(transition.SceneObject);
        if (player.Rank < old.Rank) transition.AnimateDown(TurnTime);
        else transition.AnimateUp(TurnTime);
        old.UpdateUser(player);
        old.DelayAction(() => old.Transform.ScaleTo(old.Transform.LocalScale with { Y = 0 }, ShrinkTime).OnComplete(() => old.SceneObject.Destroy()), BeforeShrink);
    }

    /// <summary>The best first. An open goal stands above players with just its amount, a reached one below them.</summary>
    public static List<Entry> Select(List<BookingGoal>? goals, List<User>? users)
    {
        var entries = (goals ?? []).Select(goal => new Entry(EntryType.Goal, 0, goal.Goal.Amount - (goal.State == BookingGoal.Finished ? 1L : 0), goal, null))
            .Concat((users ?? []).Select(user => new Entry(EntryType.User, user.Rank, user.Amount, null, user)))
            .OrderByDescending(entry => entry.Amount).ThenBy(entry => entry.Rank).ToList();
        int at = entries.FindIndex(entry => entry.IsPlayer);
        if (at < 0) return entries;
        if (at < Neighbours) return [.. entries.Take(FromTop)];
        return at <= entries.Count - 1 - Neighbours ? entries.GetRange(at - Neighbours, 2 * Neighbours + 1) : [.. entries.TakeLast(FromBottom)];
    }
}

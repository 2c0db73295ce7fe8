using System.Text.Json.Nodes;

namespace Backend.Core;

/// <summary>
/// What players got while nobody could show it to them: they were away, or elsewhere. It is theirs at once, and each present
/// lies in the inventory that heartbeats tell of until the player has seen it.
/// </summary>
public sealed class Presents
{
    private readonly FeatureHost _host;
    private List<(string Player, Reward Reward)>? _gathered;

    internal Presents(FeatureHost host)
    {
        _host = host;
        // Clients know by the numbers what they have shown, so none is given twice.
        host.Database.Run("create table if not exists presents (id integer primary key autoincrement, player text not null, rewards text not null)");
        host.Database.Run("create index if not exists presents_player on presents (player)");
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            var waiting = host.Database.All("select id, rewards from presents where player = $1 order by id",
                row => new { category = "plus", id = row.GetInt64(0), rewards = JsonNode.Parse(row.GetString(1)) }, call.Player.Id);
            if (waiting.Count > 0) heartbeat["user"]!["inventory"]!["available"]!["booked-rewards"] = Json.ToNode(waiting);
        };
    }

    internal bool IsGathering => _gathered != null;

    /// <summary>
    /// Whatever is booked meanwhile comes as a present. For all that a player gets without a tap of his own. One inside another makes a
    /// present of its own.
    /// </summary>
    public void Gather(Action book)
    {
        var around = _gathered;
        _gathered = [];
        try
        {
            book();
            foreach (var present in _gathered.GroupBy(booked => booked.Player, booked => booked.Reward))
                _host.Database.Run("insert into presents (player, rewards) values ($1, $2)", present.Key, Json.Write(present));
        }
        finally
        {
            _gathered = around;
        }
    }

    /// <summary>The player has seen it, and is not told again.</summary>
    public void NoteSeen(Player player, string? id) =>
        _host.Database.Run("delete from presents where player = $1 and id = $2", player.Id, long.TryParse(id, out long number) ? number : 0);

    internal void Forget(Player player) => _host.Database.Run("delete from presents where player = $1", player.Id);

    internal void Add(Player player, Reward reward)
    {
        if (reward.Amount > 0) _gathered?.Add((player.Id, reward));
    }
}

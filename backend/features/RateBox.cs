using Backend.Core;

namespace Backend.Features;

/// <summary>Asks players who know the game what they think of it, and keeps their answers.</summary>
public sealed class RateBox : IFeature
{
    private const int LongestText = 2000, FirstLevel = 5;

    public void Register(FeatureHost host)
    {
        host.Database.Run("create table if not exists feedback (time integer not null, player text not null, origin text not null, text text not null)");
        host.Database.Run("create index if not exists feedback_player on feedback (player)");
        host.RunEvent(call => call.Player.Level < FirstLevel || HasAnswered(host, call.Player) ? null : new RunningEvent("ratebox", host.Today, host.Tomorrow, new { })
        {
            Teasers = new { _rotationteaser = new[] { new { asset = "rate", prefab = "ratebox/teaser/rate", priority = 210, hideCountDown = true } } },
        });
        host.Answer("feedback", call =>
        {
            var text = call.RequiredText("feedback");
            host.Database.Run("insert into feedback (time, player, origin, text) values ($1, $2, $3, $4)",
                host.Now.ToUnixTimeSeconds(), call.Player.Id, Short(call.Text("origin") ?? "", 40), Short(text, LongestText));
            return null;
        });
        // Nothing that he wrote outlives its author.
        host.Players.Deleting += player => host.Database.Run("delete from feedback where player = $1", player.Id);
    }

    private static bool HasAnswered(FeatureHost host, Player player) =>
        host.Database.One("select origin from feedback where player = $1 limit 1", row => row.GetString(0), player.Id) != null;

    private static string Short(string text, int length) => text.Length > length ? text[..length] : text;
}

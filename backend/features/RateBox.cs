using Backend.Core;

namespace Backend.Features;

/// <summary>Keeps what players think of the game.</summary>
public sealed class RateBox : IFeature
{
    private const int LongestText = 2000;

    public void Register(FeatureHost host)
    {
        host.Database.Run("create table if not exists feedback (time integer not null, player text not null, origin text not null, text text not null)");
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

    private static string Short(string text, int length) => text.Length > length ? text[..length] : text;
}

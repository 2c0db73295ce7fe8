using Backend.Core;

namespace Backend.Features;

/// <summary>Tells players with an older client of the newest one, and thanks those who fetch it.</summary>
public sealed class Updates : IFeature
{
    private const string Name = "updates";
    private const int Thanks = 25_000;

    public void Register(FeatureHost host)
    {
        if (host.Options.Newest is not var (newest, mustHave)) return;
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            if (!Version.TryParse(call.Text("version"), out var own)) return;
            if (own < newest)
            {
                host.Players.Remember(call.Player, Name, new Offer(newest.ToString()));
                heartbeat["update"] = Json.ToNode(new
                {
                    currentVersion = newest.ToString().Replace('.', '_'),
                    force = mustHave,
                    versionUpgrade = new { reward = new { chips = Thanks }, upgraded = false },
                });
            }
            else if (host.Players.Recall<Offer>(call.Player, Name) is { } offer && own >= Version.Parse(offer.Version))
            {
                host.Players.Forget(Name, call.Player);
                host.Goods.Book(call.Player, [Reward.Chips(Thanks)]);
            }
        };
    }

    private sealed record Offer(string Version);
}

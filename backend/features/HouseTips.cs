using Backend.Core;

namespace Backend.Features;

/// <summary>Recommends games in the lobby's window, and tells what nobody would guess. The client has a template for each tip.</summary>
public sealed class HouseTips : IFeature
{
    private static readonly string[] Tips = ["dragon", "koi", "favourites", "orchard"];

    public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("housetips", host.Today, host.Tomorrow, new { })
    {
        // Behind whatever an event has to say.
        Teasers = new { _rotationteaser = Tips.Select(tip => new { asset = tip, prefab = "lobby/teaser/" + tip, priority = 200, hideCountDown = true }) },
    });
}

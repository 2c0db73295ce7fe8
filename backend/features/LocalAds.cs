using Backend.Core;

namespace Backend.Features;

/// <summary>Says which clip an advertising video shows: every player sees them in turn.</summary>
public sealed class LocalAds : IFeature
{
    /// <summary>Games of the lobby, each with a clip of its own.</summary>
    private static readonly string[] Clips = ["dragon-lantern", "midnight-orchard", "koi-garden", "velvet-sevens", "captains-crumbs"];

    public void Register(FeatureHost host) => host.Answer("ads/next", call =>
    {
        var seen = host.Players.Recall<Seen>(call.Player, nameof(LocalAds))?.Count ?? 0;
        host.Players.Remember(call.Player, nameof(LocalAds), new Seen(seen + 1));
        return new { clip = Clips[seen % Clips.Length] };
    });

    private sealed record Seen(int Count);
}

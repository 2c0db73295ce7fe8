using Backend.Core;

namespace Backend.Features;

/// <summary>Hears where the player is and what he does. No offer runs yet, so the notes have no consequence.</summary>
public sealed class Offers : IFeature
{
    public void Register(FeatureHost host) => host.Answer("offers/trigger", _ => null);
}

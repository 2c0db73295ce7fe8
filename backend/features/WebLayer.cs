using Backend.Core;

namespace Backend.Features;

/// <summary>Web pages that the client shows in the middle of the game: "weblayer/hello.html".</summary>
public sealed class WebLayer : IFeature
{
    public void Register(FeatureHost host) => host.Serve("/weblayer", Path.Combine(AppContext.BaseDirectory, "weblayer"));
}

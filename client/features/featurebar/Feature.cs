namespace Source.Features.FeatureBar;

/// <summary>Leads to all features while a game runs.</summary>
public sealed class Feature() : BaseFeature<Feature>("featurebar")
{
    protected override Task InitializeAsync() => Task.CompletedTask;
}

namespace Source.Features.HallOfFame;

/// <summary>Keeps the name of a feature that backends may still switch.</summary>
public sealed class Feature() : BaseFeature<Feature>("halloffame")
{
    protected override Task InitializeAsync() => Task.CompletedTask;
}

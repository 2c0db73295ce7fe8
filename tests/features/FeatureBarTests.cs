/*
 * Checks how a page of the feature bar spreads teasers over its lines and clears them when the
 * feature withdraws them. The layouts are written here as small templates, and a feature of three
 * teasers supplies the content. Each teaser carries its name as a parameter, from which the
 * arrangement is read back as text.
 */
using Engine;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Teasers;
using Source.Features.FeatureBar.Components;
using Tests.Core;

namespace Tests.Features;

public class FeatureBarTests
{
    private sealed class Pond() : BaseFeature<Pond>("pond")
    {
        protected override Task InitializeAsync() => Task.CompletedTask;
        /// <summary>
        /// Each address must match a key in the dictionary of layouts below, or the teaser has
        /// nothing to show.
        /// </summary>
        public override List<Teaser> GetFeatureTeaser() => [.. new[] { "first", "second", "third" }.Select((name, i) => CreateTeaser(TeaserType.Feature, "pond/" + name, i))];
    }

    [Fact]
    public void APageFillsItsLinesInTurnAndLetsGoOfWhatLeaves()
    {
        const string line = """<box><HorizontalLayoutGroup /></box>""";
        var files = new[] { "first", "second", "third" }.ToDictionary(name => "pond/" + name,
            name => $"""<template><box><DefaultButton /><DefaultTeaser teaserParam="{name}" /></box></template>""");
        // The page begins inactive, so the teasers are handed over before it is switched on. It
        // has two lines to fill.
        files["pond/page"] = $"""<template><box active="false"><Page content="#lines" loaderPrefab="pond/loader" /><box name="lines">{line}{line}</box></box></template>""";
        files["pond/loader"] = "<template><box /></template>";
        using var world = new ClientWorld(files) { Mode = StartUp.Mode.AwakeAfterStartup, Features = { typeof(Pond) } };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();

        var page = ClientWorld.Await(Source.AssetManagement.Assets.AssetManager.InstantiateSkinnedAssetAsync("pond/page", null, world))!.GetComponent<Page>()!;
        foreach (var teaser in Pond.Instance.GetFeatureTeaser()) page.AddTeaser(teaser);
        Assert.Equal((6, 3), (page.CalculateTeaserSpace(), page.TotalAvailableTeaserSpace));
        page.SceneObject.SetActive(true);
        // A bar parts the lines. A tile without a teaser in it shows as "…", so the wait below
        // lasts until the three real ones stand there.
        string Shown() => string.Join(" | ", page.content!.Children.Select(
            place => string.Join(' ', place.Children.Select(tile => tile.GetComponent<DefaultTeaser>()?.teaserParam ?? "…"))));
        ClientWorld.RunUntil(() => Shown() == "second | first third");

        Pond.Instance.AddTeaser();
        Pond.Instance.RemoveTeaser();
        ClientWorld.RunFrame();
        // Both lines are still there, but empty.
        Assert.Equal(" | ", Shown());
    }
}

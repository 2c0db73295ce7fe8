/*
 * Scrolls a lobby of 60 games to and fro, once with a feature that announces forty teasers and
 * once with no feature at all, and compares the middle frame times. Each measurement starts a
 * lobby of its own, because the features are fixed when its backend starts, and disposes of it
 * before it returns.
 */
using Backend.Core;
using Engine;
using Source.Core.Teasers;

namespace Benchmarks;

/// <summary>However much is going on, the lobby stays as fast as it is without.</summary>
internal static class TeaserCases
{
    private const int Frames = 200;

    public static readonly BenchCase[] All =
    [
        new("teasers: a frame of the scrolling lobby with 40 of them against one without", 1.15, () => BenchCase.InTurns(() => Scroll(new Forty()), () => Scroll())),
    ];

    /// <summary>The time of the middle frame.</summary>
    private static double Scroll(params IFeature[] samples)
    {
        using var lobby = new LobbyRun(60, options => options with { Features = samples });
        LobbyRun.Uncover();
        for (int i = 0; i < 120; i++) Loop.RunFrame(1 / 60.0);
        // Without this check a lobby whose teasers failed to load would pass as a fast one. The
        // empty run has nothing to wait for and skips it.
        if (samples.Length > 0 && lobby.List.SceneObject.GetComponentsInChildren<DefaultTeaser>().Count < 10) throw new InvalidOperationException("The teasers did not come.");
        // The speed is set anew in each frame, so the list does not slow down; it turns round
        // every 50 frames.
        return LobbyRun.Watch(Frames, i => lobby.List.Velocity = new(i % 100 < 50 ? -900 : 900, 0)).Order().ElementAt(Frames / 2);
    }

    private sealed class Forty : IFeature
    {
        /// <summary>
        /// Ten entries for one prefab, with assets numbered 0 to 9; the four kinds below make
        /// forty.
        /// </summary>
        private static object[] Ten(string prefab) => [.. Enumerable.Range(0, 10).Select(i => new { asset = prefab + i, prefab, priority = i })];

        public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("forty", host.Today, host.Tomorrow, new { })
        {
            Teasers = new
            {
                _rotationteaser = Ten("lobby/teaser/dragon"), _lobbyteaser = Ten("samples/teaser/lobby"),
                _barteaser = Ten("samples/teaser/bar"), _featureteaser = Ten("samples/teaser/feature"),
            },
        });
    }
}

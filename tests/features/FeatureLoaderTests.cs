/*
 * Checks when the download popup shows, what it counts and when it goes. The downloads are task
 * sources that the tests finish or fail by hand, with fixed byte counts as their progress. A
 * helper sets the culture, because the popup's text contains decimal numbers.
 */
using System.Globalization;
using Engine;
using Source.Core;
using Source.Features.FeatureLoader.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class FeatureLoaderTests
{
    [Fact]
    public void TheDownloadPopupFollowsAllDownloadsAndGoesWithTheLast()
    {
        using var world = new PlayWorld();
        using var culture = new Culture("en-GB");
        var (first, second) = (new TaskCompletionSource<Bundle[]>(), new TaskCompletionSource<Bundle[]>());
        App.Instance.ShowFeatureLoader([new("first", 3_000_000, () => 234_567, first.Task), new("second", 2_000_000, () => 0, second.Task)], ["wheel", "bingo"]);
        FeatureLoaderScene? Popup() => ClientWorld.FindScreen<FeatureLoaderScene>();
        // 234,567 of 3,000,000 + 2,000,000 bytes make 0.23 of 5.00 MB, or 4.7 percent, shown as 5.
        ClientWorld.RunUntil(() => Popup()?.progressText?.Value == "0.23 / 5.00 MB");
        Assert.Equal(("5%", "wheel bingo "), (Popup()!.progressPercent!.Value, Popup()!.bundlesText!.Value));

        second.SetException(new IOException("No connection."));
        // A failed download counts as done: 234,567 + 2,000,000 of 5,000,000 bytes are 44.7
        // percent.
        ClientWorld.RunUntil(() => Popup()!.progressPercent!.Value == "45%");
        first.SetResult([]);
        ClientWorld.RunUntil(() => Popup() == null, 0.05);
    }

    [Fact]
    public void TheSmallRestOfALargeDownloadIsNotShown()
    {
        using var world = new PlayWorld();
        var (large, small) = (new TaskCompletionSource<Bundle[]>(), new TaskCompletionSource<Bundle[]>());
        App.Instance.DecideShowFeatureLoader([new("large", 3_000_000, () => 0, large.Task), new("small", 900, () => 0, small.Task)], []);
        // Done before a frame has run, so 900 bytes are all that is left to wait for.
        large.SetResult([]);
        for (int i = 0; i < 50; i++) ClientWorld.RunFrame(0.05);
        Assert.Null(ClientWorld.FindScreen<FeatureLoaderScene>());
    }

    /// <summary>A machine that writes as in another country.</summary>
    internal sealed class Culture : IDisposable
    {
        private readonly CultureInfo _before = CultureInfo.CurrentCulture;

        /// <summary>
        /// Sets the default for other threads as well, since work may go on there.
        /// </summary>
        public Culture(string name) => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = new(name);

        public void Dispose() => (CultureInfo.DefaultThreadCurrentCulture, CultureInfo.CurrentCulture) = (null, _before);
    }
}

/*
 * Feeds the download popup with two tasks and a byte counter that the test controls, and reads its
 * texts after each change until it closes by itself. The invariant culture keeps the decimal point
 * in those texts.
 */
using System.Globalization;
using Engine;
using Source.Core;
using Source.Features.FeatureLoader.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

public class FeatureLoaderTests
{
    [Fact]
    public void ALargeDownloadShowsItsProgressAndLeavesWhenAllIsThere()
    {
        using var world = new PlayWorld();
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        TaskCompletionSource<Bundle[]> first = new(), second = new();
        long received = 0;
        List<AssetDownload> downloads = [new("a", 3_000_000, () => received, first.Task), new("b", 2_000_000, () => 0, second.Task)];
        FeatureLoaderScene? Popup() => App.Instance.Scenes.SceneHandles.Select(handle => handle.Controller).OfType<FeatureLoaderScene>().FirstOrDefault();
        App.Instance.ShowFeatureLoader(downloads, ["a", "b"]);
        ClientWorld.RunUntil(() => Popup() is { IsActiveAndEnabled: true });
        // 1,234,567 of 3,000,000 + 2,000,000 bytes are 24.7 percent, shown as 25%.
        received = 1_234_567;
        ClientWorld.RunFrame();
        var popup = Popup()!;
        Assert.Equal(("1.23 / 5.00 MB", "25%", "a b "), (popup.progressText!.Value, popup.progressPercent!.Value, popup.bundlesText!.Value));

        // A failed download counts as finished with its full size: 1,234,567 + 2,000,000 gives
        // 3.23 MB. It must not keep the popup open either.
        second.SetException(new IOException());
        ClientWorld.RunFrame();
        Assert.Equal("3.23 / 5.00 MB", popup.progressText.Value);
        first.SetResult([]);
        ClientWorld.RunUntil(() => Popup() == null);
        CultureInfo.CurrentCulture = before;
    }
}

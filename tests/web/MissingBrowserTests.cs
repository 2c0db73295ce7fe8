using Engine;
using Source.Components.Misc;
using Tests.Engine;

namespace Tests.Web;

public class MissingBrowserTests : WorldTest
{
    private readonly string? _chosen = InstalledBrowser.Chosen;

    public override void Dispose()
    {
        InstalledBrowser.Chosen = _chosen;
        Launcher.SharesMemory = OperatingSystem.IsLinux();
        base.Dispose();
    }

    [Fact]
    public void WithoutABrowserEveryAddressIsAnswered()
    {
        InstalledBrowser.Chosen = "/no/such/browser";
        var screen = new SceneObject("screen");
        screen.AddComponent<Canvas>().Camera = screen.AddComponent<Camera>();
        var view = new SceneObject("view", screen).AddComponent<NativeWebView>();
        int finished = 0, failed = 0;
        view.LoadingFinished += () => finished++;
        view.LoadingFailed += () => failed++;
        Frames(3);
        Assert.Equal((1, 1), (finished, failed));
        view.LoadUrl("https://example.org/");
        Frames(3);
        Assert.Equal((2, 2), (finished, failed));
        Assert.NotNull(view.Problem);
    }

    [Fact]
    public void ABrowserThatDoesNotStartSaysWhy()
    {
        if (OperatingSystem.IsWindows()) return;
        // Knows none of the switches, and tells how to learn more.
        InstalledBrowser.Chosen = "/bin/cat";
        var start = Launcher.StartAsync(100, 100);
        for (var patience = new Patience(); !start.IsCompleted && patience.Wait();) Frames(1);
        Assert.Contains("--help", start.Exception?.InnerException?.Message);
    }
}

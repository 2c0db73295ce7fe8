/*
 * Drives the web view against a browser path that does not exist, and the launcher against a shell
 * script that merely prints to stderr and ends. Both tests replace the static
 * InstalledBrowser.Chosen, so Dispose has to put it back for whatever runs afterwards.
 */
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
        // One attempt is counted before LoadUrl is called. The counters are not reset, so the
        // second address brings both to 2.
        Frames(3);
        Assert.Equal((1, 1), (finished, failed));
        view.LoadUrl("https://example.org/");
        Frames(3);
        Assert.Equal((2, 2), (finished, failed));
        Assert.NotNull(view.Problem);
    }

    [Theory]
    [InlineData("[7:7:1225/071010.614055:ERROR:zygote_host_impl_linux.cc:130] No usable sandbox! Install it.", "No usable sandbox! Install it.")]
    [InlineData("[7:7:1225/071010.614055:FATAL:gpu_data_manager_impl_private.cc(415)] GPU process isn't usable.", "GPU process isn't usable.")]
    [InlineData("", "The browser is gone.")]
    public void ABrowserThatDoesNotStartSaysWhy(string line, string why)
    {
        if (OperatingSystem.IsWindows()) return;
        var browser = InstalledBrowser.Chosen = Path.GetTempFileName();
        // The bus error is printed last yet is not the expected reason. With an empty first line
        // nothing else is left, and the general message is expected.
        File.WriteAllText(browser, $"""
            #!/bin/sh
            echo "{line}" >&2
            echo '[7:9:1225/071010.614056:ERROR:dbus/bus.cc:405] Failed to connect to the bus' >&2
            """);
        File.SetUnixFileMode(browser, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        var start = Launcher.StartAsync(100, 100);
        for (var patience = new Patience(); !start.IsCompleted && patience.Wait();) Frames(1);
        File.Delete(browser);
        // A task wraps its error in an AggregateException, hence InnerException. If patience ran
        // out, this is null and the comparison fails.
        Assert.Equal(why, start.Exception?.InnerException?.Message);
    }
}

using Engine;
using Source.Components.Misc;
using Tests.Engine;

namespace Tests.Web;

public class MissingBrowserTests : WorldTest
{
    [Fact]
    public void WithoutABrowserEveryAddressIsAnswered()
    {
        var chosen = InstalledBrowser.Chosen;
        InstalledBrowser.Chosen = "/no/such/browser";
        try
        {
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
        finally
        {
            InstalledBrowser.Chosen = chosen;
        }
    }
}

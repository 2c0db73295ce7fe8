/*
 * Opens pages of a local TestSite in a real browser and checks them through the drawn picture, the
 * events they raise and the results of scripts. Open starts a page, shows it in a WebView and
 * records its events in _heard; Load, Hear and Run then wait by way of Until, which keeps drawing
 * frames on the test's thread. Open must come before the other helpers, because it sets _page and
 * _view.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;
using Tests.Drawing;

namespace Tests.Web;

/// <summary>Real pages in the installed browser, seen through a window in memory.</summary>
public sealed class WebPageTests : PictureTest
{
    private readonly TestSite _site = new();
    /// <summary>
    /// Load steps, reasons of failure, posted messages, dialogs, windows and crashes in the order
    /// they came. Hear takes entries off the front.
    /// </summary>
    private readonly List<string> _heard = [];
    private WebView _view = null!;
    private WebPage _page = null!;

    /// <summary>
    /// The condition is tested first, so one that already holds costs no frame. The explanation is
    /// built when patience runs out, and so shows the state at that moment.
    /// </summary>
    private static void Until(Func<bool> condition, Func<string>? explain = null)
    {
        for (var patience = new Patience(); !condition();)
        {
            if (!patience.Wait(5)) throw new TimeoutException(explain?.Invoke() ?? "It never came true.");
            Frames(1);
        }
    }

    private void Open(string path, string body)
    {
        // A browser does not send the part after '#', so the body for 'game#rules' has to be
        // stored under 'game'.
        _site.Pages[path.Split('#')[0]] = body;
        _view = Add<WebView>(Root, 0, 0, 800, 600);
        var opening = WebPage.OpenAsync(800, 600);
        Until(() => opening.IsCompleted);
        _view.Page = _page = opening.Result;
        // The handlers are attached before Load, so that no event of the first load is missed.
        // Updated steps are left out.
        _page.LoadChanged += (step, _) => { if (step != LoadStep.Updated) _heard.Add(step.ToString()); };
        _page.LoadFailed += (_, why) => _heard.Add(why);
        _page.MessageReceived += _heard.Add;
        _page.DialogShown += text => _heard.Add("dialog " + text);
        _page.WindowRequested += address => _heard.Add("window " + address);
        _page.Crashed += () => _heard.Add("crash");
        Load(path);
    }

    private void Load(string path)
    {
        _page.Load(_site.Address + path);
        Hear("Finished");
        // Until a page was drawn once, the browser throws its input away.
        Run("new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => done(1))))");
    }

    /// <summary>Waits for something and forgets all that came before it.</summary>
    private void Hear(string what)
    {
        // Calls in a row also check the order: with 'a', 'b', 'c' heard, Hear("b") leaves 'c', and
        // a later Hear("a") waits for a new one.
        Until(() => _heard.Contains(what), () => $"Waited for '{what}', heard: {string.Join(", ", _heard)}");
        _heard.RemoveRange(0, _heard.IndexOf(what) + 1);
    }

    /// <summary>The pages' own colour. The empty page before them is white.</summary>
    private bool IsRed => Seen(100, 0) is { R: > 0.9f, G: < 0.1f };
    private bool IsGreen => Seen(100, 0) is { R: < 0.1f, G: > 0.9f };

    private string? Run(string script)
    {
        var value = _page.RunScriptAsync(script);
        // Waiting through Until keeps frames going while the script runs. A script that returns a
        // promise is waited for until the promise is settled, which the tests use as a delay.
        Until(() => value.IsCompleted);
        return value.Result;
    }

    public override void Dispose()
    {
        // The page is still null when a test fails before Open has set it.
        _page?.Dispose();
        _site.Dispose();
        Launcher.SharesMemory = OperatingSystem.IsLinux();
        base.Dispose();
    }

    [BrowserTheory]
    [InlineData(true)]
    [InlineData(false)]
    public void APageIsSeenAndTakesAllInput(bool sharedMemory)
    {
        // True keeps the platform's setting and false turns sharing off. The setting is static, so
        // Dispose restores it.
        Launcher.SharesMemory &= sharedMemory;
        Open("game", """
            <input id=field style="position:fixed;left:0;top:0;width:200px;height:40px">
            <div style="height:3000px"></div>
            <script>
              const colour = c => document.body.style.background = c;
              onmousedown = e => { colour('#0f0'); postToClient('pressed'); }; onmouseup = e => { colour('#00f'); postToClient(`mouse ${e.clientX} ${e.clientY} ${e.isTrusted}`) };
              addEventListener('touchstart', e => postToClient(`touch ${e.touches[0].clientX}`));
              onwheel = e => postToClient('wheel ' + Math.sign(e.deltaY));
              onkeydown = e => postToClient('down ' + e.code); onkeyup = e => postToClient('up ' + e.code);
            </script>
            """);
        Until(() => IsRed);

        // The view's middle is 400, 300 in the page. The client counts y upwards and the page
        // downwards, so this offset arrives as 500, 250.
        var place = ScriptedInput.PlaceOf(_view.Box) + new Vector2(100, 50);
        Input.PressPointer(place);
        Hear("pressed"); // whoever reads of a failure learns whether the tap was lost or the picture
        Until(() => IsGreen);
        Input.ReleasePointer(place);
        Until(() => Seen(100, 0) is { G: < 0.1f, B: > 0.9f });
        Hear("mouse 500 250 true");
        Input.TurnWheel(place, new Vector2(0, -1));
        Hear("wheel 1");

        // This lands at 100, 20 in the page, inside the field of 200 by 40, and gives it the
        // keyboard.
        ScriptedInput.Click(ScriptedInput.PlaceOf(_view.Box) + new Vector2(-300, 280));
        ScriptedInput.Type("aé");
        ScriptedInput.Press(Key.Backspace);
        // Once the last key is up, the earlier ones have been handled too, so the value can be
        // read: 'é' is deleted and 'a' stays.
        Hear("up Backspace");
        Assert.Equal("a", Run("field.value"));

        // Pointer 1 reaches the page as a touch, whereas the pointer used above came as a mouse.
        Input.PressPointer(place, 1);
        Input.ReleasePointer(place, 1);
        Hear("touch 500");
    }

    [BrowserTheory]
    [InlineData(true)]
    [InlineData(false)]
    public void ThePresentLookOfAPageIsSeenHoweverMuchItChangedBefore(bool sharedMemory)
    {
        Launcher.SharesMemory &= sharedMemory;
        Open("game", """
            <script>
              const change = async (...colours) => {
                for (const colour of colours) {
                  document.body.style.background = colour;
                  await new Promise(drawn => setTimeout(drawn, 100));
                }
              };
            </script>
            """);
        Until(() => IsRed);
        // Meanwhile the client draws no frame.
        Task.Run(() => _page.RunScriptAsync("change('#00f', '#0ff', '#00f', '#0ff', '#0f0')")).Wait();
        Until(() => IsGreen);
        _page.Visible = false;
        // The picture seen before has no red, and red comes last of the five colours. Seeing it
        // therefore shows that the page's present look arrived after it became visible again.
        Run("change('#00f', '#0ff', '#00f', '#0ff', '#f00')");
        _page.Visible = true;
        Until(() => IsRed);
    }

    [BrowserFact]
    public void EscapeLeadsOutOfAPageThatHasNoUseForIt()
    {
        Open("game", "<button id=bet>Bet</button><dialog id=rules>Rules</dialog><script>rules.onclose = () => postToClient('closed')</script>");
        Focus.Current = _view.SceneObject;
        Run("rules.showModal()");
        // The open dialog uses up this Escape, so the focus must stay on the view. The empty
        // script after it lets more frames pass before that is checked.
        ScriptedInput.Press(Key.Escape);
        Hear("closed");
        Run("0");
        Assert.Equal(_view.SceneObject, Focus.Current);

        var outside = Add<TextField>(Root, 0, 320, 100, 40).SceneObject;
        outside.AddComponent<HitArea>();
        Run("bet.focus()");
        // With the dialog closed the page has no use for the key, so the focus moves to the field
        // outside. The button loses it as well: BODY is what a document names when no element has
        // the focus.
        ScriptedInput.Press(Key.Escape);
        Until(() => Focus.Current == outside);
        Assert.Equal("BODY", Run("document.activeElement.tagName"));
    }

    [BrowserFact]
    public void APageThatCannotBeLoadedSaysWhy()
    {
        Open("game", "here");
        foreach (var (address, why) in new[]
        {
            (_site.Address + "missing", "HTTP 404"), ("http://127.0.0.1:1/", "net::ERR_UNSAFE_PORT"), ("http://nowhere.invalid/", "net::ERR_NAME_NOT_RESOLVED"),
            ("file:///etc/hostname", "Only web pages can be shown."),
        })
        {
            // Load is called directly here because the helper would wait for 'Finished'. 'Failed'
            // is recorded before the reason, so the two must be heard in this order.
            _page.Load(address);
            Hear("Failed");
            Hear(why);
        }
        Load("game");
        // A page's own script may not lead to a file either; the old text shows that the page
        // stayed.
        Run("location = 'file:///etc/hostname'");
        Assert.Equal("here", Run("document.body.innerText"));
    }

    [BrowserTheory]
    [InlineData("about:blank")]
    [InlineData("before")]
    public void APageThatComesAfterTheNextWasAskedForIsNotTheNext(string before)
    {
        _site.Pages["before"] = "before";
        Open("game", "game");
        _site.Pages["next"] = "next";
        // Not waited for, so the next load starts while this one may still be under way. If its
        // end were taken for the end of 'next', the text read below would be wrong.
        _page.Load(before == "before" ? _site.Address + before : before);
        Load("next");
        Assert.Equal("next", Run("document.body.innerText"));
        Run("postToClient('heard')");
        Hear("heard");
    }

    [BrowserTheory]
    [InlineData("game#rules")]
    [InlineData("game#bonus")]
    public void APageIsLoadedAnewWhateverFollowsItsAddress(string next)
    {
        Open("game#rules", "here");
        // A global variable lives as long as its document. If just the fragment were followed, it
        // would survive and typeof would not answer 'undefined'.
        Run("kept = true");
        Load(next);
        Assert.Equal("undefined " + next, Run("typeof kept + ' game' + location.hash"));
    }

    [BrowserFact]
    public void NothingThatAPageOpensStopsIt()
    {
        _site.Pages["inner"] = "<script>window.postToClient?.('inner')</script>";
        // Both names lead to the same server, but localhost is another origin than 127.0.0.1. The
        // page thus holds one foreign frame and one of its own.
        Open("game", $$"""
            <iframe src="http://localhost:{{_site.Port}}/inner"></iframe><iframe src="/inner"></iframe><a id=link target=_blank rel=noopener href=/inner>link</a>
            <script>
              onmousedown = () => { open('https://example.invalid/'); document.body.style.background = '#0f0'; };
              document.onvisibilitychange = () => postToClient(document.visibilityState);
            </script>
            """);
        // 'on' is posted last, so hearing it proves that none of the calls before it blocked the
        // script. 'no' is posted because confirm returns false.
        Run("alert('Hello'); confirm('Sure?') || postToClient('no'); prompt('Name?'); print(); open('/inner'); link.click(); postToClient('on')");
        Hear("dialog Hello");
        Hear("no");
        Hear("on");
        Assert.Equal("visible", Run("new Promise(r => setTimeout(() => r(document.visibilityState), 200))"));

        // A window that the player's own press opens is closed again, and the page is as it was.
        Run("kept = true");
        ScriptedInput.Click(_view.Box);
        Hear("window https://example.invalid/");
        Until(() => IsGreen);
        _page.Visible = false;
        Hear("hidden");
        // What hides it has been drawn by then, and is never seen.
        Run("new Promise(done => setTimeout(done, 300))");
        _page.Visible = true;
        // Ends at green once 'visible' was heard, or at once on a picture strong in red, such as
        // white. The assertion below then fails on such a flash, where waiting for green alone
        // would overlook it.
        Until(() => IsGreen ? _heard.Contains("visible") : Seen(100, 0).R > 0.9f);
        Assert.True(IsGreen);
        Hear("visible");
        Assert.Equal("True", Run("kept"));
        // Any further load, crash, window or message would still be in the list.
        Assert.Equal([], _heard);
    }

    [BrowserFact]
    public void AHiddenPageRestsAndAMutedOneIsSilent()
    {
        Open("game", """
            <iframe id=plain sandbox=allow-same-origin></iframe>
            <script>
              const tone = new Audio(), own = new Audio(); own.muted = true; tone.play().catch(() => {}); own.play().catch(() => {});
              document.onvisibilitychange = () => postToClient(document.visibilityState);
            </script>
            """);
        _page.Visible = false;
        Hear("hidden");
        _page.Visible = true;
        Hear("visible");

        // A frame without scripts still has the browser's own look at an element.
        const string Silent = """
            var real = Object.getOwnPropertyDescriptor(plain.contentWindow.HTMLMediaElement.prototype, 'muted').get;
            [tone.muted, own.muted, real.call(tone), real.call(own)].join();
            """;
        _page.Muted = true;
        // The page reads back what it set itself, false and true, while the browser's own getter
        // shows both silenced. After unmuting, the element that the page muted stays muted.
        Assert.Equal("false,true,true,true", Run(Silent));
        _page.Muted = false;
        Assert.Equal("false,true,false,true", Run(Silent));
    }

    [BrowserFact]
    public void AKilledBrowserComesBackWithItsPageUntilItIsGivenUp()
    {
        Open("game", "here");
        // The page comes back after three kills, for times 3, 2 and 1. The fourth, at 0, ends in
        // 'Failed'.
        for (int times = 3; times >= 0; times--)
        {
            int before = _page.ProcessId;
            using (var process = Process.GetProcessById(before)) process.Kill();
            Hear("crash");
            Hear(times > 0 ? "Finished" : "Failed");
            Assert.NotEqual(before, _page.ProcessId);
            if (times > 0) Assert.Equal("here", Run("document.body.innerText"));
        }
    }

    [BrowserFact]
    public void APageOpensAlsoWhereTheFolderForPassingFilesHasALongName()
    {
        var usual = Environment.GetEnvironmentVariable("TMPDIR");
        // Pads the path to 90 characters: '/tmp/' would be followed by 85 times 'x'. The variable
        // holds for the whole process, so it is restored even when the test fails.
        Environment.SetEnvironmentVariable("TMPDIR", Directory.CreateDirectory(Path.GetTempPath().PadRight(90, 'x')).FullName);
        try
        {
            Open("game", "here");
            Assert.Equal("here", Run("document.body.innerText"));
        }
        finally
        {
            Environment.SetEnvironmentVariable("TMPDIR", usual);
        }
    }

    [BrowserFact]
    public void AClosedPageLeavesNothingBehind()
    {
        static string[] Profiles() => Directory.GetDirectories(BrowserProcess.Home, $"pageview-{Environment.ProcessId}-*");
        // A client that an earlier test ended may still be closing its own.
        var others = Profiles();
        Open("game", "here");
        int process = _page.ProcessId;
        Assert.NotEmpty(Profiles().Except(others));
        _page.Dispose();
        // The folder may go some time after Dispose has returned, so its removal is waited for.
        // GetProcessById throws when no process with that number runs.
        Until(() => !Profiles().Except(others).Any());
        Assert.Throws<ArgumentException>(() => Process.GetProcessById(process));
    }
}

public class WebViewPlaceTests
{
    /// <summary>
    /// The area has the proportion 2. At 1.5 the height limits: 500 * 1.5 = 750 wide, with 125 left
    /// on either side. At 4 the width limits: 1000 / 4 = 250 high, with 125 above and below. A
    /// proportion of -1 fills the area.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, 0, 1000, 500)]
    [InlineData(1.5f, 125, 0, 750, 500)]
    [InlineData(4, 0, 125, 1000, 250)]
    public void APageKeepsItsProportionInTheMiddle(float proportion, float x, float y, float width, float height) =>
        Assert.Equal(new Rect(x, y, width, height), Source.Components.Misc.NativeWebView.GetAspectRatioRect(new Rect(0, 0, 1000, 500), proportion));
}

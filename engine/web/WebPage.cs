using System.Text.Json;

namespace Engine;

/// <summary>Where a page's loading stands.</summary>
public enum LoadStep { Started, Updated, Finished, Failed }

/// <summary>
/// A web page, drawn by the player's own browser. The page can reach nothing but the web: no files, downloads, windows or questions of
/// the browser. When the browser breaks down it is started again and the page loaded anew. All calls and events: main thread.
/// </summary>
public sealed partial class WebPage : IDisposable
{
    private const int MostRestarts = 3, SpareWidth = 1280, SpareHeight = 720;

    /// <summary>Seconds after which a page that came back counts as sound again. Its way back may take longer on a busy machine.</summary>
    private const double Sound = 30;
    private static readonly TimeSpan LongestChange = TimeSpan.FromSeconds(3);

    private static Task<(BrowserProcess Browser, IPictureSource Pictures, string Target, string Session)>? _spare;

    private readonly HashSet<string> _sessions = [];
    private BrowserProcess? _browser;
    private IPictureSource? _pictures;
    private string _target = "", _session = "";
    private int _width, _height, _changes, _restarts;

    /// <summary>Since when the page is whole; not yet, while it loads after a breakdown.</summary>
    private double _wholeSince = double.PositiveInfinity;
    private bool _isDisposed, _isMuted, _isChanging;

    private WebPage(int width, int height) => (_width, _height) = (width, height);

    /// <summary>Whether <see cref="GetReady"/> does anything: a program that shows many pages wants it.</summary>
    public static bool KeepsBrowserReady { get; set; }

    /// <summary>Starts a browser for the next page to come. Nobody else has used it: what one page leaves behind goes with its browser.</summary>
    public static void GetReady()
    {
        if (KeepsBrowserReady && InstalledBrowser.Find() != null) _spare ??= Launcher.StartAsync(SpareWidth, SpareHeight);
    }

    private static async Task<(BrowserProcess Browser, IPictureSource Pictures, string Target, string Session)> TakeBrowserAsync(int width, int height)
    {
        if (_spare is { } spare)
        {
            _spare = null;
            try
            {
                var ready = await spare;
                if (!ready.Browser.Exited.IsCompleted) return ready;
                ready.Pictures.Dispose();
                _ = ready.Browser.EndAsync();
            }
            catch (BrowserException e)
            {
                LogConsole.Warning("The browser that was kept ready did not start: " + e.Message);
            }
        }
        return await Launcher.StartAsync(width, height);
    }

    /// <summary>Starts a browser with an empty page of that many pixels.</summary>
    /// <exception cref="BrowserException">There is none, or it does not start.</exception>
    public static async Task<WebPage> OpenAsync(int width, int height)
    {
        var page = new WebPage(width, height);
        await page.StartAsync();
        Loop.ReadInput += page.TakePicture;
        return page;
    }

    /// <summary>The browser ended without being asked. The page comes back by itself.</summary>
    public event Action? Crashed;

    /// <summary>The number of the browser's process.</summary>
    public int ProcessId => _browser?.Id ?? 0;

    /// <summary>Width and height in pixels.</summary>
    public System.Numerics.Vector2 Size => new(_width, _height);

    /// <summary>Takes all sound from the page; it does not notice.</summary>
    public bool Muted
    {
        get => _isMuted;
        set
        {
            if (_isMuted == value) return;
            _isMuted = value;
            foreach (var session in _sessions) Mute(session);
        }
    }

    public void Resize(int width, int height)
    {
        if ((width, height) == (_width, _height) || width < 1 || height < 1) return;
        (_width, _height) = (width, height);
        _pictures?.Resize(width, height);
        if (Picture != null) _ = WaitForNewLookAsync();
    }

    /// <summary>The browser fills its new size, or shows a page again, only after some pictures. Until then the old one stays.</summary>
    private async Task WaitForNewLookAsync()
    {
        int change = ++_changes;
        _isChanging = true;
        var script = string.Create(System.Globalization.CultureInfo.InvariantCulture, $$"""
            new Promise(done => {
              const step = () => Math.abs(innerWidth * devicePixelRatio - {{_width}}) < 2 && Math.abs(innerHeight * devicePixelRatio - {{_height}}) < 2
                ? requestAnimationFrame(() => requestAnimationFrame(() => done(1))) : requestAnimationFrame(step);
              step();
            })
            """);
        await Task.WhenAny(RunScriptAsync(script), Task.Delay(LongestChange));
        if (change == _changes) _isChanging = false;
    }

    /// <summary>What the page looks like; nothing before its first picture and while the browser starts again.</summary>
    public Texture? Picture { get; private set; }

    /// <summary>A page draws as often as the client: the next picture comes when this one was taken. Also when nothing shows it, else it would stand still.</summary>
    private void TakePicture()
    {
        GiveUpSilentPage();
        if (!_isVisible || _pictures == null) return;
        if (_isChanging || _isCovered)
        {
            _pictures.Skip();
            return;
        }
        bool isNew = _pictures.TryTake(out var picture);
        // Until the first page is there, there is only an empty one.
        if (Picture == null ? _isLoading || picture == null : !isNew) return;
        Picture = picture;
        Redraw.Request();
    }

    private async Task StartAsync()
    {
        var (browser, pictures, target, session) = await TakeBrowserAsync(_width, _height);
        if (_isDisposed)
        {
            pictures.Dispose();
            _ = browser.EndAsync();
            return;
        }
        (_browser, _pictures, _target, _session) = (browser, pictures, target, session);
        pictures.Resize(_width, _height);
        browser.Tools.Happened += Forward;
        browser.Tools.Post("Browser.setDownloadBehavior", new { behavior = "deny" });
        browser.Tools.Post("Target.setDiscoverTargets", new { discover = true });
        Prepare(session);
        Post("Emulation.setFocusEmulationEnabled", new { enabled = true });
        _ = RestartAfterAsync(browser);
        // The first page lives in another process than this empty one. It inherits only what has arrived here by then.
        await browser.Tools.CallAsync("Runtime.evaluate", new { expression = "0" }, session);
    }

    /// <summary>The page itself and every frame from another site are told apart by sessions; each needs the same.</summary>
    private void Prepare(string session)
    {
        _sessions.Add(session);
        Post("Page.enable", null, session);
        Post("Runtime.enable", null, session);
        Post("Network.enable", null, session);
        Post("Runtime.addBinding", new { name = DialogFunction }, session);
        Post("Runtime.addBinding", new { name = LeaveFunction }, session);
        Post("Page.addScriptToEvaluateOnNewDocument", new { source = Launcher.PageScript, runImmediately = true }, session);
        if (_isMuted) Mute(session);
        Post("Page.setInterceptFileChooserDialog", new { enabled = true }, session);
        Post("Fetch.enable", new { patterns = new[] { new { urlPattern = "file://*" } } }, session);
        Post("Target.setAutoAttach", new { autoAttach = true, waitForDebuggerOnStart = true, flatten = true }, session);
        if (session == _session) Post("Runtime.addBinding", new { name = MessageFunction }, session);
    }

    /// <summary>Counts for the present document and for all later ones.</summary>
    private void Mute(string session) =>
        Post("Page.addScriptToEvaluateOnNewDocument", new { source = $"muteFromClient({(_isMuted ? "true" : "false")})", runImmediately = true }, session);

    private void Post(string command, object? parameters = null, string? session = null) => _browser?.Tools.Post(command, parameters, session ?? _session);

    private async Task RestartAfterAsync(BrowserProcess browser)
    {
        await browser.Exited;
        if (_isDisposed) return;
        _pictures?.Dispose();
        (_pictures, Picture, _browser) = (null, null, null);
        _sessions.Clear();
        (_cover, _isCovered) = (null, false);
        _ = browser.EndAsync();
        if (!MayComeBack()) return;
        try
        {
            await StartAsync();
        }
        catch (BrowserException e)
        {
            Fail(e.Message);
            return;
        }
        _ = FollowVisibility();
        LoadAgain();
    }

    /// <summary>A page that breaks down again and again is given up.</summary>
    private bool MayComeBack()
    {
        _isLoading = _address != null;
        Crashed?.Invoke();
        if (_isDisposed) return false;
        if (Time.SinceStart - _wholeSince > Sound) _restarts = 0;
        _wholeSince = double.PositiveInfinity;
        if (_restarts == MostRestarts)
        {
            Fail("The page ends again and again.");
            return false;
        }
        _restarts++;
        return true;
    }

    /// <summary>Ends the browser. Its process and its profile are gone a moment later, at the latest when the program ends.</summary>
    public void Dispose()
    {
        if (_isDisposed) return;
        _isDisposed = true;
        Loop.ReadInput -= TakePicture;
        _pictures?.Dispose();
        Picture = null;
        if (_browser == null) return;
        _browser.Tools.Happened -= Forward;
        _ = _browser.EndAsync();
    }

    // ---- what the browser says

    /// <summary>From the browser's thread to ours.</summary>
    private void Forward(string happening, string? session, JsonElement parameters)
    {
        if (happening == "Page.screencastFrame") return;
        var copy = parameters.Clone();
        MainThread.Post(() =>
        {
            if (!_isDisposed && _browser != null) Hear(happening, session, copy);
        });
    }

    private void Hear(string happening, string? session, JsonElement about)
    {
        bool isPage = session == _session;
        switch (happening)
        {
            case "Page.javascriptDialogOpening": HearDialog(about.GetProperty("type").GetString()!, about.GetProperty("message").GetString()!, session); break;
            case "Page.windowOpen": HearWindow(about.GetProperty("url").GetString()!, about.GetProperty("userGesture").GetBoolean()); break;
            case "Target.targetCreated": HearNewWindow(about.GetProperty("targetInfo")); break;
            case "Fetch.requestPaused": Post("Fetch.failRequest", new { requestId = about.GetProperty("requestId").GetString(), errorReason = "AccessDenied" }, session); break;
            case "Target.attachedToTarget" when session != null:
                string frame = about.GetProperty("sessionId").GetString()!;
                Prepare(frame);
                Post("Runtime.runIfWaitingForDebugger", null, frame);
                break;
            case "Target.detachedFromTarget": _sessions.Remove(about.GetProperty("sessionId").GetString()!); break;
            case "Inspector.targetCrashed" when isPage:
                if (MayComeBack()) LoadAgain();
                break;
            case "Runtime.executionContextCreated" when isPage: HearContext(about.GetProperty("context")); break;
            case "Runtime.bindingCalled" when about.GetProperty("name").GetString() == DialogFunction: DialogShown?.Invoke(about.GetProperty("payload").GetString()!); break;
            case "Runtime.bindingCalled" when about.GetProperty("name").GetString() == LeaveFunction: EscapeLeft?.Invoke(); break;
            case "Runtime.bindingCalled" when isPage: HearMessage(about); break;
            default: HearLoading(happening, isPage, about); break;
        }
    }
}

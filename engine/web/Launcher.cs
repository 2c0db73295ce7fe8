namespace Engine;

/// <summary>Brings a browser to the point where a page can be loaded.</summary>
internal static class Launcher
{
    private static readonly string[] Switches =
    [
        "--no-first-run", "--no-default-browser-check", "--hide-scrollbars", "--disable-pinch",
        "--disable-background-networking", "--disable-component-update", "--disable-sync", "--disable-extensions", "--disable-default-apps",
        "--disable-breakpad", "--disable-crash-reporter", "--password-store=basic", "--use-mock-keychain",
        "--deny-permission-prompts", "--disable-notifications", "--autoplay-policy=no-user-gesture-required",
        "--disable-features=Translate,MediaRouter,OptimizationHints,AutofillServerCommunication,"
            // Getting ready for an address bar that nobody sees, and for further pages, is a third of the start.
            + "WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,SpareRendererForSitePerProcess",
        // Whoever asked for a page that failed decides whether it is tried again.
        "--disable-auto-reload",
        // The page must not slow down because no real window shows it.
        "--disable-background-timer-throttling", "--disable-renderer-backgrounding", "--disable-backgrounding-occluded-windows",
        // Games that draw in three dimensions also run without a graphics card.
        "--enable-unsafe-swiftshader",
    ];

    private static readonly TimeSpan FirstAnswer = TimeSpan.FromSeconds(30), FirstPicture = TimeSpan.FromSeconds(5);
    private static bool _wasLate;

    /// <summary>Whether this system's browser may draw through shared memory; settled by the first one that ends or refuses, or the second late one in a row.</summary>
    internal static bool SharesMemory { get; set; } = OperatingSystem.IsLinux();

    public static string PageScript => field ??= ReadPageScript();

    private static string ReadPageScript()
    {
        using var file = new StreamReader(typeof(Launcher).Assembly.GetManifestResourceStream("Engine.web.page.js")!);
        return file.ReadToEnd();
    }

    /// <summary>Runs beside the main thread: starting a process takes several frames.</summary>
    public static Task<(BrowserProcess Browser, IPictureSource Pictures, string Target, string Session)> StartAsync(int width, int height)
    {
        string program = InstalledBrowser.Find() ?? throw new BrowserMissingException();
        return Task.Run(async () =>
        {
            if (SharesMemory && await TryShareMemoryAsync(program, width, height) is { } started) return started;
            string profile = BrowserProcess.MakeProfile();
            var browser = BrowserProcess.Start(program, profile, SwitchesFor(width, height, "--headless"), null);
            var (target, session) = await AttachAsync(browser);
            return (browser, new ScreenCast(browser.Tools, session, width, height), target, session);
        });
    }

    private static async Task<(BrowserProcess, IPictureSource, string, string)?> TryShareMemoryAsync(string program, int width, int height)
    {
        string profile = BrowserProcess.MakeProfile(), address = Path.Combine(profile, "display");
        var display = new WaylandDisplay(address, width, height);
        var browser = BrowserProcess.Start(program, profile, SwitchesFor(width, height, "--ozone-platform=wayland", "--kiosk"), address);
        bool hasEnded;
        string why;
        try
        {
            var (target, session) = await AttachAsync(browser);
            for (long end = Environment.TickCount64 + (long)FirstPicture.TotalMilliseconds; Environment.TickCount64 < end && !browser.Exited.IsCompleted; await Task.Delay(10))
                if (display.HasPicture)
                {
                    _wasLate = false;
                    return (browser, display, target, session);
                }
            hasEnded = browser.Exited.IsCompleted;
            why = hasEnded ? "The browser ended." : $"No picture came within {FirstPicture.TotalSeconds} seconds.";
        }
        catch (DevToolsException e)
        {
            (hasEnded, why) = (true, e.Message);
        }
        display.Dispose();
        _ = browser.EndAsync();
        // It ended because the program does.
        if (BrowserProcess.AreClosed) return null;
        // One that is only late, on a busy machine, may be in time for the next page. Where none ever is, pages stop waiting for it.
        SharesMemory &= !hasEnded && !_wasLate;
        _wasLate = true;
        LogConsole.Warning("Pictures of a web page come the slower way, not through shared memory: " + why);
        return null;
    }

    private static IEnumerable<string> SwitchesFor(int width, int height, params string[] more)
    {
        List<string> all = [.. Switches, .. more, $"--window-size={width},{height}", "about:blank"];
        if (BrowserProcess.MustRunWithoutSandbox) all.Add("--no-sandbox");
        // Without a card it would look for one, fail, and draw a second later.
        if (!GlTarget.HasCard) all.Add("--disable-gpu");
        return all;
    }

    private static async Task<(string Target, string Session)> AttachAsync(BrowserProcess browser)
    {
        // One that hangs would let its page load for ever: it is ended, and fails like any other that did.
        using var silence = new CancellationTokenSource(FirstAnswer);
        using var end = silence.Token.Register(() => _ = browser.EndAsync());
        try
        {
            return await FindPageAsync(browser);
        }
        catch (DevToolsException e)
        {
            // Only the browser knows what it lacks, such as a sandbox where the system forbids one.
            var complaint = await browser.ReadComplaintAsync();
            _ = browser.EndAsync();
            throw complaint == "" ? e : new DevToolsException(complaint);
        }
    }

    private static async Task<(string Target, string Session)> FindPageAsync(BrowserProcess browser)
    {
        string? target = null;
        foreach (var info in (await browser.Tools.CallAsync("Target.getTargets")).GetProperty("targetInfos").EnumerateArray())
            if (info.GetProperty("type").GetString() == "page") target = info.GetProperty("targetId").GetString();
        target ??= (await browser.Tools.CallAsync("Target.createTarget", new { url = "about:blank" })).GetProperty("targetId").GetString()!;
        var attached = await browser.Tools.CallAsync("Target.attachToTarget", new { targetId = target, flatten = true });
        return (target, attached.GetProperty("sessionId").GetString()!);
    }
}

using System.Text.Json;

namespace Engine;

/// <content>Addresses, scripts and messages.</content>
public sealed partial class WebPage
{
    /// <summary>What a page calls to send a text to the client.</summary>
    public const string MessageFunction = "postToClient";

    private const string EmptyPage = "about:blank", GivenUp = "net::ERR_ABORTED";
    private static readonly TimeSpan AfterRefusal = TimeSpan.FromMilliseconds(50);

    /// <summary>Seconds without a word from the network after which a page that is still loading has failed.</summary>
    internal static double LongestSilence { get; set; } = 25;

    private string? _address, _document, _origin, _speaker;
    private bool _isLoading, _isAsked;
    private int _loads, _requests, _answered, _speakerContext;
    private double _lastHeard;

    /// <summary>Where the loading stands, and how far it is, from 0 to 1.</summary>
    public event Action<LoadStep, float>? LoadChanged;

    /// <summary>The address that could not be loaded, and why. Comes after the matching <see cref="LoadChanged"/>.</summary>
    public event Action<string, string>? LoadFailed;

    /// <summary>The page sent a text. Only documents from the site that the client itself loaded are heard.</summary>
    public event Action<string>? MessageReceived;

    /// <summary>Run in the page whenever its elements are there.</summary>
    public List<string> PageLoadScripts { get; } = [];

    public string Address => _address ?? "";

    /// <summary>Only the web can be loaded, and the empty page.</summary>
    public void Load(string address)
    {
        _address = address;
        if (address != EmptyPage && !(Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https"))
        {
            Begin();
            Fail("Only web pages can be shown.");
            return;
        }
        LoadAgain();
    }

    public void Reload()
    {
        if (_address != null) LoadAgain();
    }

    private async void LoadAgain()
    {
        if (_address is not { } address || _browser is not { } browser) return;
        _isAsked = true;
        int load = ++_loads;
        Begin();
        try
        {
            var answer = await NavigateAsync();
            // While the browser puts a page of its own in the place of one that has failed, it gives up the next before asking for it.
            while (IsWanted() && _document == null && WhyNot(answer) == GivenUp)
            {
                await Task.Delay(AfterRefusal);
                if (IsWanted()) answer = await NavigateAsync();
            }
            if (!IsWanted()) return;
            // Some refusals, as of a forbidden port, are only told here.
            if (WhyNot(answer) is { } why)
            {
                if (why != GivenUp) Fail(why);
            }
            // Where only what follows the "#" is new, or nothing is, the browser keeps the old page, and may still know it by the old address.
            else if (!answer.TryGetProperty("loaderId", out _))
                Post("Runtime.evaluate", new { expression = $"location.replace({JsonSerializer.Serialize(address)}); location.reload()" });
        }
        catch (DevToolsException)
        {
            // The browser is gone; its restart loads the page.
        }

        Task<JsonElement> NavigateAsync() => browser.Tools.CallAsync("Page.navigate", new { url = address }, _session);
        static string? WhyNot(JsonElement answer) => answer.TryGetProperty("errorText", out var why) ? why.GetString() : null;

        // The page may already be tried again, or another one asked for, or nobody waits any more.
        bool IsWanted() => _isLoading && !_isDisposed && _loads == load && _address == address && browser == _browser;
    }

    /// <summary>Runs a script now and gives its value as text; nothing when it fails or has none.</summary>
    public async Task<string?> RunScriptAsync(string script)
    {
        if (_browser is not { } browser) return null;
        try
        {
            var answer = await browser.Tools.CallAsync("Runtime.evaluate", new { expression = script, returnByValue = true, awaitPromise = true }, _session);
            if (!answer.TryGetProperty("exceptionDetails", out _)) return answer.GetProperty("result").TryGetProperty("value", out var value) ? value.ToString() : null;
        }
        catch (DevToolsException)
        {
        }
        return null;
    }

    private void Begin()
    {
        (_isLoading, _document, _requests, _answered, _lastHeard) = (true, null, 0, 0, Time.SinceStart);
        LoadChanged?.Invoke(LoadStep.Started, 0);
    }

    private void Fail(string why)
    {
        if (!_isLoading) return;
        _isLoading = false;
        LoadChanged?.Invoke(LoadStep.Failed, 1);
        LoadFailed?.Invoke(Address, why);
    }

    private void GiveUpSilentPage()
    {
        if (_isLoading && _browser != null && Time.SinceStart - _lastHeard > LongestSilence) Fail("The page does not come.");
    }

    private void HearLoading(string happening, bool isPage, JsonElement about)
    {
        _lastHeard = Time.SinceStart;
        switch (happening)
        {
            case "Network.requestWillBeSent":
                if (isPage && IsPageItself(about) && about.GetProperty("type").GetString() == "Document")
                {
                    // The page may also lead elsewhere by itself.
                    if (!_isLoading) Begin();
                    _document = about.GetProperty("requestId").GetString();
                }
                _requests++;
                break;
            case "Network.responseReceived" when IsDocument(about):
                int status = about.GetProperty("response").GetProperty("status").GetInt32();
                if (status >= 400) Fail($"HTTP {status}");
                break;
            case "Network.loadingFailed" when IsDocument(about):
                // Given up for another page.
                if (!(about.TryGetProperty("canceled", out var canceled) && canceled.GetBoolean())) Fail(about.GetProperty("errorText").GetString()!);
                break;
            case "Network.loadingFinished" or "Network.loadingFailed":
                _answered++;
                if (_isLoading) LoadChanged?.Invoke(LoadStep.Updated, Math.Min(0.95f, (float)_answered / Math.Max(1, _requests)));
                break;
            case "Page.frameNavigated" when isPage && _isAsked && about.GetProperty("frame") is var frame && IsAskedFor(frame):
                _origin = OriginOf(frame.GetProperty("url").GetString()!);
                _isAsked = false;
                break;
            case "Page.domContentEventFired" when isPage && !_isAsked:
                foreach (var script in PageLoadScripts) Post("Runtime.evaluate", new { expression = script });
                break;
            case "Page.loadEventFired" when isPage && !_isAsked && _isLoading:
                (_isLoading, _wholeSince) = (false, Time.SinceStart);
                LoadChanged?.Invoke(LoadStep.Finished, 1);
                break;
        }
    }

    /// <summary>The browser's first empty page, or one that was given up, may still come after the next was asked for.</summary>
    private bool IsAskedFor(JsonElement frame) => frame.GetProperty("id").GetString() == _target
        && (_address == EmptyPage ? frame.GetProperty("url").GetString() == EmptyPage : frame.GetProperty("loaderId").GetString() == _document);

    private bool IsPageItself(JsonElement about) => about.TryGetProperty("frameId", out var frame) && frame.GetString() == _target;

    private bool IsDocument(JsonElement about) => _document != null && about.GetProperty("requestId").GetString() == _document;

    private static string OriginOf(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) ? uri.GetLeftPart(UriPartial.Authority) : "";

    private void HearContext(JsonElement context)
    {
        var data = context.GetProperty("auxData");
        if (data.GetProperty("isDefault").GetBoolean() && IsPageItself(data))
            (_speakerContext, _speaker) = (context.GetProperty("id").GetInt32(), context.GetProperty("origin").GetString());
    }

    private void HearMessage(JsonElement about)
    {
        if (about.GetProperty("executionContextId").GetInt32() == _speakerContext && _speaker == _origin) MessageReceived?.Invoke(about.GetProperty("payload").GetString()!);
    }
}

using System.Globalization;
using System.Numerics;

namespace Source.Components.Misc;

/// <summary>A web page that fills a box of the interface, if wanted at a fixed proportion.</summary>
public class NativeWebView : Component
{
    private const string EmptyPage = "about:blank";
    private const int FrameRate = 60, FrameRateWithPage = 30, TimeToBuildUp = 800, LongestMessage = 300;
    private const double TimeBetweenMessages = 15;
    private const string AdjustVolumeJS = "document.querySelectorAll('video, audio').forEach(mediaElement => mediaElement.volume = {0})";

    /// <summary>The box that the page fills; without it the component's own.</summary>
    public Box? viewport;
    public string initialUrl = "";

    /// <summary>Width over height; negative for none.</summary>
    public float aspectRatio = -1;

    /// <summary>Whether a touch on a text field of the page opens the system's keyboard.</summary>
    public bool showNativeKeyboard = true;
    public float volume = 1;

    private readonly List<string> _pageLoadScripts = [];
    private WebView? _view;
    private WebPage? _page;
    private Rect _desiredWebViewArea;
    private double _nextMessage;
    private bool _initializing, _initialized, _failed, _wasSeen;

    /// <summary>A load has ended, well or badly: whoever waits for it may go on.</summary>
    public event Action? LoadingFinished;
    public event Action? LoadingFailed;
    public event Action<string>? MessageEmitted;

    public Box Viewport
    {
        get => viewport ??= Box;
        set => viewport = value;
    }

    public float AspectRatio
    {
        get => aspectRatio < 0 ? -1 : aspectRatio;
        set => aspectRatio = value < 0 ? -1 : value;
    }

    public bool ShowNativeKeyboard
    {
        get => showNativeKeyboard;
        set
        {
            showNativeKeyboard = value;
            if (_view != null) _view.TakesText = value;
        }
    }

    public float Volume
    {
        get => volume;
        set
        {
            volume = Math.Clamp(value, 0, 1);
            AdjustVolume();
        }
    }

    /// <summary>Why there is no page to see, in a few technical words; none while all is well.</summary>
    public string? Problem { get; private set; }

    /// <summary>One that is hidden from the start opens no page before somebody shows it or gets it ready.</summary>
    public bool HasBegun => _initializing;

    /// <summary>A first page is there and has had time to build itself up, or it will never be there.</summary>
    public bool IsSettled { get; private set; }

    /// <summary>Where the page is drawn.</summary>
    public Box? PageBox => _view?.Box;

    /// <summary>What the page looks like, or looked like when it was hidden.</summary>
    public Texture? Picture => _page?.Picture;

    protected override void OnStart() => _ = InitializeAsync();

    protected override void OnEnable()
    {
        Loop.TargetFrameRate = FrameRateWithPage;
        _wasSeen |= _initialized;
        if (_page != null) _page.Visible = true;
    }

    protected override void OnDisable()
    {
        Loop.TargetFrameRate = FrameRate;
        // A page that nobody has seen yet still gets ready, which it would not do in the dark.
        if (_page != null && _wasSeen) _page.Visible = false;
    }

    protected override void OnFrame()
    {
        if (_page != null) Resize(false);
    }

    protected override void OnDestroy()
    {
        AudioManager.Instance.MutedChanged -= FollowMute;
        _page?.Dispose();
    }

    /// <summary>Also while the page is hidden: its music goes on.</summary>
    private void FollowMute()
    {
        _page!.Muted = AudioManager.Instance.Muted;
        AdjustVolume();
    }

    /// <summary>Gets the page ready. When that fails, <see cref="Problem"/> says why.</summary>
    public async Task InitializeAsync()
    {
        if (_initializing) return;
        (_initializing, _failed) = (true, false);
        var area = GetAspectRatioRect(GetViewportRect(Viewport), AspectRatio);
        WebPage page;
        try
        {
            page = await WebPage.OpenAsync(Math.Max(1, (int)area.Width), Math.Max(1, (int)area.Height));
        }
        catch (BrowserException e)
        {
            // The next address tries again: the player may have installed a browser meanwhile.
            (_initializing, _failed) = (false, true);
            // Whoever gave the address may begin to listen only after the call.
            await Task.Yield();
            if (this.IsAlive()) OnFailed(initialUrl, e.Message);
            return;
        }
        if (!this.IsAlive())
        {
            page.Dispose();
            return;
        }
        _page = page;
        _page.Muted = AudioManager.Instance.Muted;
        AudioManager.Instance.MutedChanged += FollowMute;
        _page.PageLoadScripts.AddRange(_pageLoadScripts);
        _page.LoadChanged += OnLoadChanged;
        _page.LoadFailed += OnFailed;
        _page.MessageReceived += EmitMessage;
        _page.DialogShown += OnAlert;
        _page.WindowRequested += address => Window.OpenOutside(address);
        _view = new SceneObject("[Editor WebView]", SceneObject).AddComponent<WebView>();
        (_view.Page, _view.TakesText) = (_page, showNativeKeyboard);
        Resize(false);
        _initialized = true;
        _wasSeen = IsActiveAndEnabled;
        if (initialUrl.Length > 0) _page.Load(initialUrl);
    }

    public void LoadUrl(string url)
    {
        Problem = null;
        if (_page != null) _page.Load(url);
        else
        {
            initialUrl = url;
            if (_failed) _ = InitializeAsync();
        }
    }

    public void Reload()
    {
        Problem = null;
        _page?.Reload();
    }

    public void Show() => SceneObject.SetActive(true);
    public void Hide() => SceneObject.SetActive(false);

    /// <summary>Runs in every page from the next load on.</summary>
    public void AddPageLoadScript(string script)
    {
        if (_pageLoadScripts.Contains(script)) return;
        _pageLoadScripts.Add(script);
        _page?.PageLoadScripts.Add(script);
    }

    public void RemovePageLoadScript(string script)
    {
        _pageLoadScripts.Remove(script);
        _page?.PageLoadScripts.Remove(script);
    }

    public void RemoveAllPageLoadScript()
    {
        _pageLoadScripts.Clear();
        _page?.PageLoadScripts.Clear();
    }

    public void Reset()
    {
        RemoveAllPageLoadScript();
        LoadUrl(EmptyPage);
    }

    protected void EmitMessage(string message) => MessageEmitted?.Invoke(message);

    /// <summary>The page has something to say. One that has ever more leaves the player time to go.</summary>
    protected virtual void OnAlert(string message)
    {
        if (Time.SinceStart < _nextMessage) return;
        _nextMessage = Time.SinceStart + TimeBetweenMessages;
        var words = string.Join(' ', message.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
        if (words.Length > LongestMessage) words = words[..LongestMessage] + "…";
        App.Instance.Scenes.ShowPopupScene("common/scenes/Message", new SceneParameter("ErrorMessage", words));
    }

    private void AdjustVolume()
    {
        float heard = AudioManager.Instance.Muted ? 0 : volume;
        _ = _page?.RunScriptAsync(string.Format(CultureInfo.InvariantCulture, AdjustVolumeJS, heard));
    }

    private async void OnLoadChanged(LoadStep step, float progress)
    {
        if (step != LoadStep.Finished) return;
        AdjustVolume();
        LoadingFinished?.Invoke();
        await Task.Delay(TimeToBuildUp);
        IsSettled = true;
    }

    private void OnFailed(string address, string why)
    {
        (Problem, IsSettled) = (why, true);
        // What follows the question mark opens the player's game to anybody.
        Log.Error($"WebView loading '{address.Split('?')[0]}' failed: {why}", "webview");
        LoadingFinished?.Invoke();
        LoadingFailed?.Invoke();
    }

    // ---- place

    /// <summary>Brings the page to the place and size of its viewport.</summary>
    /// <param name="force">Also when nothing seems to have changed.</param>
    public void Resize(bool force)
    {
        if (_page == null) return;
        var area = GetAspectRatioRect(GetViewportRect(Viewport), AspectRatio);
        if (area == _desiredWebViewArea && !force) return;
        _desiredWebViewArea = area;
        _page.Resize((int)area.Width, (int)area.Height);
        // On whole pixels, where the page's own are copied as they are.
        var center = area.Center with { Y = Display.PixelHeight - area.Center.Y };
        var world = CameraOf(Viewport)?.ScreenToWorld(center) ?? center;
        _view!.Box.Size = area.Size / Display.Scale;
        _view.Transform.Position = new Vector3(world, _view.Transform.Position.Z);
    }

    private static Camera? CameraOf(Box box) => box.SceneObject.GetComponentInParent<Canvas>(includeInactive: true)?.Root.Camera;

    /// <summary>A box in whole pixels of the window, counted from the upper left corner.</summary>
    public static Rect GetViewportRect(Box viewportArea)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        viewportArea.GetWorldCorners(corners);
        var (min, max) = (corners[0], corners[2]);
        if (CameraOf(viewportArea) is { } camera) (min, max) = (camera.WorldToScreen(min), camera.WorldToScreen(max));
        else Log.Error("There is no Camera for your canvas!");
        return new Rect(MathF.Round(min.X), MathF.Round(Display.PixelHeight - max.Y), MathF.Round(max.X - min.X), MathF.Round(max.Y - min.Y));
    }

    /// <summary>The largest rectangle of a proportion in the middle of another.</summary>
    public static Rect GetAspectRatioRect(Rect availableViewport, float desiredAspectRatio)
    {
        if (desiredAspectRatio < 0) return availableViewport;
        var size = availableViewport.Size;
        size = desiredAspectRatio < size.X / size.Y
            ? size with { X = MathF.Round(size.Y * desiredAspectRatio) }
            : size with { Y = MathF.Round(size.X / desiredAspectRatio) };
        var shift = (availableViewport.Size - size) / 2;
        return new Rect(availableViewport.Min + new Vector2(MathF.Round(shift.X), MathF.Round(shift.Y)), size);
    }
}

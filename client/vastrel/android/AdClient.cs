/*
 * Joins one native ad object to .NET events. The constructor hands this proxy to a create
 * function, which builds the native ad with the proxy as its listener; the library then calls the
 * lower-case methods, and these raise the matching events. Subclasses send their commands through
 * Ad.
 */
using Plugins.NativeLibrary;
using Vastrel.Ads.Api;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives one ad of the library, and passes on what that tells.</summary>
public abstract class AdClient : PlatformProxy, IAdClient
{
    private readonly VastrelAdsErrorUtils _errorUtils;

    /// <summary>
    /// The base constructor runs first, so the proxy is set up when create passes it on. Ad is set
    /// only after create has returned.
    /// </summary>
    protected AdClient(string listener, Func<PlatformProxy, PlatformObject> create, VastrelAdsErrorUtils errorUtils) : base(listener) =>
        (Ad, _errorUtils) = (create(this), errorUtils);

    protected PlatformObject Ad { get; }

    public event EventHandler<EventArgs>? OnAdLoaded;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    public event EventHandler<EventArgs>? OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    public event EventHandler<EventArgs>? OnAdClosed;
    public event EventHandler<EventArgs>? OnAdLeftApplication;

    /// <summary>
    /// The native ad is destroyed before its handle is disposed, since the call needs the handle.
    /// No command may follow.
    /// </summary>
    public void Destroy()
    {
        Ad.Call("destroy");
        Ad.Dispose();
    }

    // The library calls these, on its own thread.
    public void onAdLoaded() => OnAdLoaded?.Invoke(this, EventArgs.Empty);
    /// <summary>
    /// The native error is read here, on the calling thread, so handlers receive plain strings.
    /// Without a subscriber it is not read at all.
    /// </summary>
    public void onAdFailedToLoad(PlatformObject error) => OnAdFailedToLoad?.Invoke(this, _errorUtils.CreateFromJavaObject(error));
    public void onAdDisplayed() => OnAdDisplayed?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToDisplay(PlatformObject error) => OnAdFailedToDisplay?.Invoke(this, _errorUtils.CreateFromJavaObject(error));
    public void onAdClosed() => OnAdClosed?.Invoke(this, EventArgs.Empty);
    public void onAdLeftApplication() => OnAdLeftApplication?.Invoke(this, EventArgs.Empty);
}

/*
 * Loads a teaser's picture from the configured address and keeps spinner, retry sign and taps in
 * step with the outcome. Initialize, a change of locale and a tap after a failure all go through
 * LoadPicture, and the result arrives in OnPictureLoaded. There _loadFailed is set, which Clicked
 * reads to decide whether to load again.
 */
using System.Globalization;
using Source.AssetManagement.Assets;

namespace Source.Features.RemoteTeaser;

/// <summary>A teaser whose whole picture comes from the backend.</summary>
public sealed class RemoteImageTeaser : CountDownTeaser
{
    /// <summary>Seen while the picture loads, and when it could not be had.</summary>
    public SceneObject? spinner, retry;
    public RemoteImage? remoteImage;

    private bool _loadFailed;

    private RemoteTeaserConfig? Config => (AssociatedTeaserable as DynamicRemoteTeaserable)?.Config;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        if (Config is not { } config) return;
        (teaserAction, teaserParam) = (config.Action ?? "", config.Param ?? "");
        if (string.IsNullOrEmpty(config.Asset))
        {
            Log.Warning("Remote Image Teaser initializing is missing Asset Url!", "eventsystem");
            return;
        }
        // Subscribed before the first load, so that its result cannot be missed.
        remoteImage!.OnLoaded += OnPictureLoaded;
        LoadPicture();
        // Reached only with a config and an asset, which LoadPicture takes for granted. OnDestroy
        // removes the handler.
        AssetManager.LocaleChanged += OnLocaleChanged;
        // Zero leaves the countdown where it is.
        if (config.CountDownPosition != 0) SetCountdownPosition(config.CountDownPosition);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        AssetManager.LocaleChanged -= OnLocaleChanged;
    }

    /// <summary>Without an action a tap can only try again what failed.</summary>
    protected override void Clicked()
    {
        if (_loadFailed) LoadPicture();
    }

    private void OnLocaleChanged(CultureInfo _) => LoadPicture();

    private void LoadPicture()
    {
        spinner?.SetActive(true);
        retry?.SetActive(false);
        _ = remoteImage!.LoadUrl(Config!.Asset!.Replace("{locale}", App.Instance.Localization.Locale));
    }

    private void OnPictureLoaded(bool succeeded)
    {
        _loadFailed = !succeeded;
        if (!this.IsAlive()) return;
        spinner?.SetActive(false);
        retry?.SetActive(!succeeded);
    }
}

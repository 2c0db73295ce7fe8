/*
 * Dresses the loading screen for the device's language, then follows the client's start until the
 * lobby can be seen. OnCreate picks the pictures and subscribes to the start-up's progress;
 * OnDestroy unsubscribes. A progress report only hands the bar a new value, and OnFrame copies the
 * bar's own percentage into the text. OnFrame also watches for the lobby and then fades the
 * curtain, once.
 */
namespace Source.Components.Scenes.Loading;

/// <summary>What the player sees while the client starts: its pictures in his language, and honest progress.</summary>
public class LoadingScene : SceneController
{
    public ProgressBar? progressBar;
    public Text? percentText;

    /// <summary>Server, version and step, for developers: players of the live one see only the bar.</summary>
    public Text? statusText;

    /// <summary>Fades away when the lobby stands behind it.</summary>
    public CanvasGroup? curtain;

    /// <summary>Shows on every server but the live one.</summary>
    public SceneObject? stagingWarnColor;
    public Image? backgroundImage, splashImage, logo, progressBarBackground, progressBarFiller, progressBarMask;
    public List<LoadingScreenAssets> loadingScreenAssets = [];

    protected override void OnCreate()
    {
        Skin();
        if (progressBar != null) progressBar.MoveSpeed = 0.5f;
        if (App.Instance is not { } app) return;
        app.StartUp.Progress += OnProgress;
        bool isLive = app.Config.ApiServer == ApiServiceConfig.Server.LIVE;
        stagingWarnColor?.SetActive(!isLive);
        statusText?.SceneObject.SetActive(!isLive);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The start-up's event would otherwise keep hold of this screen and call it after its end.
        if (App.Instance is { } app) app.StartUp.Progress -= OnProgress;
    }

    public override void Initialize(SceneParameter parameter) { }

    public void OnProgress(LoadingProgress progress)
    {
        if (progressBar != null) progressBar.Progress = progress.Progress;
        if (statusText != null) statusText.Value = progress.Message;
    }

    // The bar glides to each new value; the figure beside it goes along.
    protected override void OnFrame()
    {
        if (percentText != null && progressBar != null) percentText.Value = progressBar.ProgressInPercent.ToPercentText();
        if (curtain == null || App.Instance is not { Scenes: { AreBaseScenesLoaded: true, IsLobbySceneActive: true } }) return;
        curtain.FadeTo(0, 0.4).SetDelay(0.5);
        // Forgetting the curtain makes the check above return from now on; otherwise each further
        // frame would start another fade.
        curtain = null;
    }

    private void Skin()
    {
        if (loadingScreenAssets.Count == 0) return;
        var language = Enum.TryParse(Device.LocaleLong, out DeviceLanguage known) ? known : DeviceLanguage.en_GB;
        // The first match in list order wins. de_DE is 1, so a set needs the bit 1 << 1 = 2; a
        // mask of -1 has every bit, so such a set hides those after it.
        var assets = loadingScreenAssets.Find(a => a.TargetLanguages.Contains(language));
        if (assets == null)
        {
            Log.Error($"No LoadingScreenAssets found for '{Device.LocaleLong}'! Using first instead.");
            assets = loadingScreenAssets[0];
        }
        Show(backgroundImage, assets.backgroundImage, nativeSize: false);
        Show(splashImage, assets.splashImage);
        Show(logo, assets.logo);
        Show(progressBarBackground, assets.progressBarBackground);
        Show(progressBarFiller, assets.progressBarFiller);
        Show(progressBarMask, assets.progressBarMask);
        if (backgroundImage?.Sprite is { } picture && backgroundImage.GetComponent<AspectRatioFitter>() is { } fitter)
            fitter.AspectRatio = picture.Size.X / picture.Size.Y;

        void Show(Image? image, List<LocalizedSprite> pictures, bool nativeSize = true)
        {
            if (image == null) return;
            // A missing language falls back to the English picture; with neither, the image is
            // switched off instead of being drawn without a sprite.
            image.Sprite = LoadingScreenAssets.GetImage(pictures, language);
            image.Enabled = image.Sprite != null;
            if (nativeSize && image.Enabled) image.SetNativeSize();
        }
    }
}

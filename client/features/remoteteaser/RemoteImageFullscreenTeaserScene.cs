/*
 * Puts a backend-configured picture on screen as an overlay, but only after its files have loaded
 * once. PreloadAndShow tries the pictures, then suggests the scene with the config stored under
 * the Parameter key. Initialize reads the config back under that key and builds its URLs from the
 * same two suffix properties, so a renamed suffix changes the preload and the display together.
 */
namespace Source.Features.RemoteTeaser;

/// <summary>A picture of the backend that fills the window, with a button that does what the backend says.</summary>
public sealed class RemoteImageFullscreenTeaserScene : SceneController
{
    private const string Address = "teaser/Fullscreen Teaser Remote Image Scene", Parameter = "teaserConfig";

    public DefaultButton? button;
    public RemoteImage? background, buttonPicture;

    public static string BackgroundURLSuffix => $"/bg_{App.Instance.Localization.Locale}.png";
    public static string ButtonURLSuffix => $"/button_{App.Instance.Localization.Locale}.png";

    /// <summary>Shows it when all its pictures are on the device; with one missing it stays away.</summary>
    public static async void PreloadAndShow(RemoteTeaserConfig config)
    {
        // The button picture counts only when there is an action: asset "a" with locale "en" and
        // no action asks for "a/bg_en.png" alone.
        string[] pictures = [config.Asset + BackgroundURLSuffix, .. string.IsNullOrEmpty(config.Action) ? Array.Empty<string>() : [config.Asset + ButtonURLSuffix]];
        foreach (var picture in await Task.WhenAll(pictures.Select(App.Instance.RemoteAssets.LoadAsync)))
        {
            if (picture == null) return;
            picture.Dispose();
        }
        // The end time is tested in a callback, so it is compared with the server's clock whenever
        // that is called, not now.
        if (App.Instance is { } app) app.Scenes.Conductor.Suggest(Unasked.News, Address, new SceneParameter(Parameter, config),
            () => config.EndDateTime > app.Data.ServerTime, ScenesManager.SceneType.Overlay);
    }

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs<RemoteTeaserConfig>(Parameter, out var config)) return;
        _ = background!.LoadUrl(config.Asset + BackgroundURLSuffix);
        bool hasAction = !string.IsNullOrEmpty(config.Action);
        button!.SceneObject.SetActive(hasAction);
        if (!hasAction) return;
        _ = buttonPicture!.LoadUrl(config.Asset + ButtonURLSuffix);
        button.Clicked += () => TeaserActionsManager.GetAction(config.Action)(config.Param);
    }
}

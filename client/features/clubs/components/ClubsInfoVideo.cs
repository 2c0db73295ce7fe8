/*
 * Whenever it is enabled, it looks up the video for the player's long locale, then for the
 * fallback locale, and loads it as an embedded player that starts by itself. With neither entry
 * nothing is loaded.
 */
using Source.Core.Localization;

namespace Source.Features.Clubs.Components;

/// <summary>Plays the film that explains the clubs, in the player's language.</summary>
public sealed class ClubsInfoVideo : NativeWebView
{
    protected override void OnEnable()
    {
        base.OnEnable();
        var videos = App.Instance.Data.RemoteConfig.ClubsHelpVideoIDs;
        var video = videos.GetValueOrDefault(App.Instance.Localization.LocaleLong) ?? videos.GetValueOrDefault(LocalizationManager.FallbackLocaleLong);
        if (video != null) LoadUrl(TavoUtils.YoutubeVideoIDtoEmbeddedURL(video, autoPlay: true, fullscreen: false, controls: false));
    }
}

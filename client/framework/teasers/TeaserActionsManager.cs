/*
 * Turns an action name, set on a teaser's widget, into a delegate that takes one optional string.
 * DefaultTeaser asks GetAction for it on a tap and calls it at once with its own parameter. Names
 * and delegates stand in one table; entries that show a screen go through Open, which first asks
 * whether that screen exists. A name the table lacks yields the entry that only logs, so the
 * caller can invoke the result without a null check.
 */
using Source.Core.Frameworks.VastrelAds;

namespace Source.Core.Teasers;

/// <summary>What a tap on a teaser can do without code of its own. The names are part of the backend's vocabulary.</summary>
public static class TeaserActionsManager
{
    private const string NoAction = "no_action";

    private static readonly OrderedDictionary<string, Action<string?>> Actions = new()
    {
        [NoAction] = static _ => Log.Print("Default Action does nothing..."),
        ["start_last_game"] = static _ => App.Instance.Data.Games.LastPlayedGame?.Play(),
        ["start_last_game_width_event"] = StartLastGameWithEvent,
        ["start_game"] = static slug => App.Instance.Data.Games.GetGame(slug)?.Play(),
        ["open_overlay_scene"] = static address => Open(address, () => App.Instance.Scenes.ShowOverlaySceneAndPurgeHistory(address!)),
        ["open_popup_scene"] = static address => Open(address, () => App.Instance.Scenes.ShowPopupScene(address!)),
        ["open_shop"] = static tab => Open(SceneHelper.Shop, () => App.Instance.Scenes.Helper.ShowShop(tab)),
        ["trigger_offer"] = static slug => App.Instance.Offer.Trigger(slug, forceOffer: false, "teaser", "click", null),
        ["show_video_ad"] = ShowVideoAd,
        ["watch_video"] = ShowVideoAd,
        ["close_current_scene"] = static _ =>
        {
            App.Instance.Scenes.CloseCurrentPopupScene();
            App.Instance.Scenes.CloseCurrentOverlayScene(true);
        },
    };

    public static string[] AllActionKeys => [.. Actions.Keys];

    public static Action<string?> GetAction(string? name)
    {
        // The null test comes first because TryGetValue throws on a null key. Names must match
        // exactly, case included.
        if (name != null && Actions.TryGetValue(name, out var action)) return action;
        Log.Warning($"Teaser action ({name}) not defined, binding to default action", "eventsystem");
        return Actions[NoAction];
    }

    private static void ShowVideoAd(string? _) => App.Instance.VideoAds.StartRewardedVideo(RewardedVideoAd.PlacementType.Default, showLimitWarning: true);

    /// <summary>Screens come with their features: a teaser may name one that this client does not have.</summary>
    private static void Open(string? address, Action open)
    {
        // The delegate runs only past both tests, which is why the table may write address! inside
        // it. For the shop the scene is tested, not the tab.
        if (!string.IsNullOrEmpty(address) && App.Instance.Scenes.DoesSceneExist(address)) open();
        else Log.Print($"Would open \"{address}\", which is not there", "eventsystem");
    }

    private static void StartLastGameWithEvent(string? name)
    {
        var scenes = App.Instance.Scenes;
        var feature = string.IsNullOrEmpty(name) ? null : Array.Find(App.Instance.Features, feature => feature.FeatureName == name);
        // A name that fits no feature ends here and starts nothing, while an empty name goes on
        // and starts the last game without a teaser.
        if (!string.IsNullOrEmpty(name) && feature == null) return;
        scenes.Helper.CloseFeatureBarScene();
        if (feature is not BaseTeaserable teaserable) App.Instance.Data.Games.LastPlayedGame?.Play();
        else if (scenes.IsPlaySceneActive) scenes.PlayScene!.ShowGameTeaser(teaserable);
        else App.Instance.Data.Games.LastPlayedGame?.Play(teaserable);
    }
}

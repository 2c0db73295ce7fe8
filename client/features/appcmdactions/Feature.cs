/*
 * Turns the commands of deep links into actions that open a game or a screen or start a video.
 * When a link is activated, OnDeepLinkActivated looks up the value of app_cmd in the Actions table
 * and runs the entry with app_cmd_param, or with "" when the link has none. An unknown command is
 * logged and otherwise ignored. Several entries share helpers that check whether the game, the
 * calendar or the scene is there before they open it.
 */
using Source.Core.Frameworks;
using Source.Core.Frameworks.VastrelAds;
using PlusCalendar = Source.Events.PlusCalendar.Event;

namespace Source.Features.AppCmdActions;

/// <summary>
/// Lets a link lead to a game or a screen: "?app_cmd=start_game&amp;app_cmd_param=koi-garden". Any web page may hold such a link, so a
/// command only opens something; whatever changes the account or costs anything still takes the player's own tap.
/// </summary>
public sealed class Feature : BaseFeature<Feature>
{
    /// <summary>
    /// Names are matched exactly, including case, as the dictionary uses the default comparer. An
    /// action receives the link's parameter as raw text; entries that need none discard it.
    /// </summary>
    internal Dictionary<string, Action<string>> Actions { get; }

    /// <summary>
    /// The lambdas look up the other features only when a command runs, so building the table
    /// doesn't need them to be ready.
    /// </summary>
    public Feature() : base("appcmdactions") => Actions = new Dictionary<string, Action<string>>
    {
        ["start_game"] = slug => Play(slug, null),
        ["start_game_with_journey"] = slug => Play(slug, JackpotJourney.Feature.Instance),
        ["start_game_with_pluscalendar"] = slug => IfThePlusCalendarRuns(calendar => Play(slug, calendar)),
        ["open_pluscalendarinfo"] = _ => IfThePlusCalendarRuns(calendar => calendar.ShowHelpScene()),
        ["open_booster_shop"] = _ => BoosterInventoryV2.Feature.Instance.OpenMainLayer(),
        ["show_favorites"] = _ => ShowFavorites(),
        ["open_orvanta"] = _ => Orvanta.Feature.Instance.OpenWheelOnlyIfMaxNumberCollected(),
        ["open_orvanta_all"] = _ => Orvanta.Feature.Instance.OpenWheel(),
        ["coupon"] = ShowCoupon,
        ["register"] = _ => ShowOverlay("singlesignonlayer/SSOLayer"),
        ["open_ruvezezchest"] = _ => RuvezezsChest.Feature.Instance.OpenMainLayer(),
        ["open_collection"] = _ => Symbols.Feature.Instance.OpenMainLayer(),
        ["open_clubs"] = _ => Clubs.Feature.OpenFeature(),
        ["collect_magicbonus"] = _ => MagicBonusWheel.Feature.Instance.OpenMainLayer(),
        ["open_league"] = _ => League.Feature.Instance.OpenLeague(),
        ["open_premiumshop"] = _ => TrophyShop.Feature.Instance.OpenMainLayer(),
        ["watch_video"] = _ => App.Instance.VideoAds.StartRewardedVideo(RewardedVideoAd.PlacementType.Default, showLimitWarning: true),
        ["trigger_offer"] = slug => App.Instance.Offer.Trigger(slug, forceOffer: false, "teaser", "click", null),
        ["show_support_chat"] = _ => FrameworkManager.Instance.FreshChat?.Show(),
        ["open_shop"] = tab =>
        {
            // The coupon screen is an overlay of its own and not a tab, so this name is caught
            // before the shop is asked for.
            if (tab == "coupon") ShowCoupon(tab);
            else if (new SceneHelper() is { HasShop: true } screens) screens.ShowShop(tab);
            else NoteMissing("shop");
        },
    };

    protected override Task InitializeAsync()
    {
        DeepLinkManager.DeepLinkActivated += OnDeepLinkActivated;
        return Task.CompletedTask;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Pairs with InitializeAsync; without it a link would still reach this feature after its
        // end.
        DeepLinkManager.DeepLinkActivated -= OnDeepLinkActivated;
    }

    private void OnDeepLinkActivated(string key, string value)
    {
        // Other keys of a link are ignored here. The event brings just one key and value, so the
        // parameter is fetched from the link that was sent last.
        if (key == "app_cmd") GetAction(value)?.Invoke(DeepLinkManager.LastSendDeepLinkParameter.GetValueOrDefault("app_cmd_param", ""));
    }

    /// <summary>
    /// Gives null for an unknown name, so a caller has to check before invoking.
    /// </summary>
    public Action<string>? GetAction(string name)
    {
        if (Actions.TryGetValue(name, out var action)) return action;
        Log.Warning($"App Cmd not defined ({name}) not defined, binding to default action", "eventsystem");
        return null;
    }

    /// <param name="companion">The feature that shows itself beside the game.</param>
    private static void Play(string slug, Core.Teasers.BaseTeaserable? companion)
    {
        var games = App.Instance.Data.Games;
        // An empty slug stands for the game played last, so start_game without a parameter resumes
        // it. With an unknown slug, or no last game, nothing opens.
        if ((slug == "" ? games.LastPlayedGame : games.GetGame(slug)) is not { } game) return;
        // The companion goes to a different overload; the cast tells the compiler which one a bare
        // null is meant for.
        if (companion != null) games.PlayGame(game, companion);
        else games.PlayGame(game, (SceneParameter?)null);
    }

    private static void IfThePlusCalendarRuns(Action<PlusCalendar> action)
    {
        // While the calendar is not active the whole command is dropped:
        // start_game_with_pluscalendar then doesn't open the game either.
        if (PlusCalendar.Instance.IsActive) action(PlusCalendar.Instance);
    }

    private static void ShowFavorites()
    {
        // Behind an open screen nobody would see them.
        App.Instance.Scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        App.Instance.Scenes.GoToLobbyScene();
        // Scrolling is delayed so that the lobby can appear first. If it isn't there by then, the
        // scroll is skipped.
        App.Instance.DelayAction(() => App.Instance.Scenes.LobbyScene?.ScrollToCategory("favorite"), 1);
    }

    /// <summary>
    /// The code is only handed to the scene as its parameter; nothing is redeemed here.
    /// </summary>
    private static void ShowCoupon(string code) =>
        ShowOverlay(Shop.Feature.CouponSceneAddress, new SceneParameter("coupon", code));

    /// <summary>
    /// A scene that doesn't exist is noted in the log instead of being opened, so a link may name
    /// it without causing an error.
    /// </summary>
    private static void ShowOverlay(string address, SceneParameter? parameter = null)
    {
        if (App.Instance.Scenes.DoesSceneExist(address)) App.Instance.Scenes.ShowOverlayScene(address, parameter);
        else NoteMissing(address);
    }

    private static void NoteMissing(string screen) => Log.Print($"Would open \"{screen}\", which is not there", "eventsystem");
}

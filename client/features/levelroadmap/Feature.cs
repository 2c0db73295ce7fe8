/*
 * Holds the road's data controller, offers the teaser while a road exists, and turns slugs into
 * openings of other features. InitializeAsync ties both events of the controller to Refresh, so an
 * answer updates teaser and badge whoever asked for it. An island asks CanOpen before it offers
 * its way, and on a tap hands its slug to OpenFeatureBySlug, which looks it up in Jumps or, for
 * the jackpot slugs, goes to a category of the lobby.
 */
using Source.Features.LevelUp;

namespace Source.Features.LevelRoadmap;

/// <summary>Shows which feature waits at which level, gives a reward for each, and leads there.</summary>
public sealed class Feature() : BaseFeature<Feature>("level-roadmap"), ILevelMilestones
{
    private const string Address = "levelroadmap/scenes/LevelRoadMap", JackpotGames = "joker-jackpot";

    /// <summary>The features that an island may lead to, and what opens them.</summary>
    internal static readonly Dictionary<string, (Func<IFeature> Feature, Action Open)> Jumps = new()
    {
        ["magic-wheel"] = To<MagicBonusWheel.Feature>(feature => feature.OpenMainLayer()),
        ["piggy-bank"] = To<Piggybank.Feature>(feature => feature.OpenMainLayer()),
        ["trophy-shop"] = To<TrophyShop.Feature>(feature => feature.OpenMainLayer()),
        ["treasure-hunt"] = To<RuvezezsChest.Feature>(feature => feature.OpenMainLayer()),
        ["journey3"] = To<JackpotJourney.Feature>(feature => feature.OpenJourneyMap()),
        ["journey3-new-map"] = To<JackpotJourney.Feature>(feature => feature.OpenJourneyMap()),
        ["clubs"] = To<Clubs.Feature>(_ => Clubs.Feature.OpenFeature()),
        ["symbols"] = To<Symbols.Feature>(feature => feature.OpenMainLayer()),
        ["daily-login-bonus"] = To<DailyLoginBonus.Feature>(feature => feature.OpenMainLayer(forceOpen: true)),
        ["league2"] = To<League.Feature>(feature => feature.OpenLeague()),
        ["personal-jackpots"] = To<Orvanta.Feature>(feature => feature.OpenWheel()),
    };

    public LevelRoadmapDataController? DataController { get; private set; }

    protected override Task InitializeAsync()
    {
        DataController = new LevelRoadmapDataController();
        // Both handlers are attached before the request is handed to Learn, so that the first
        // answer already reaches Refresh.
        DataController.GetDataReceived += Refresh;
        DataController.CollectDataReceived += _ => Refresh();
        Learn(DataController.RequestGet, isInWords: true);
        AddTeaser();
        return Task.CompletedTask;
    }

    private void Refresh()
    {
        RefreshTeaser();
        SetDirty();
    }

    public override List<Teaser>? GetFeatureTeaser() =>
        DataController?.IsRoadmapActive() == true ? CreateTeaserList(TeaserType.Feature, "levelroadmap/teaser/Feature Teaser") : null;

    protected override bool HasUserNotification() => DataController?.HasOpenRewards() == true;

    public void OpenRoadmap() => App.Instance.Scenes.ShowOverlayScene(Address);

    /// <summary>The player is in the middle of something: what the road has for him waits there, and its tile shows a badge.</summary>
    public void OnLevelUpCheck()
    {
        // Only the present level counts: with milestones at 5 and 10, reaching 5 refreshes the
        // badge and reaching 6 does not. Before the first answer this is false and logs a warning.
        if (DataController?.IsMilestoneLevel() == true) Refresh();
    }

    // ---- from the road to the features

    /// <summary>Whether this client has what the road promises.</summary>
    public static bool CanOpen(string? slug) => slug is JackpotGames or "extra-jackpots"
        ? App.Instance.Data.ContentControl.GetGameSlugsFromCluster(JackpotGames) is { Count: > 0 }
        : slug != null && Jumps.ContainsKey(slug);

    /// <summary>The feature to which an island leads.</summary>
    public static IFeature? FindTarget(string? slug) => slug != null && Jumps.TryGetValue(slug, out var jump) ? jump.Feature() : null;

    /// <summary>
    /// The jackpot slugs are asked first because Jumps has no entry for them. A null or unknown
    /// slug does nothing.
    /// </summary>
    public void OpenFeatureBySlug(string? featureDataSlug)
    {
        if (featureDataSlug is JackpotGames or "extra-jackpots") ShowJackpotGames();
        else if (featureDataSlug != null && Jumps.TryGetValue(featureDataSlug, out var jump)) jump.Open();
    }

    /// <summary>
    /// Both delegates read Instance when they are called, not when the table is filled, so Jumps
    /// does not depend on the features existing by then.
    /// </summary>
    private static (Func<IFeature>, Action) To<T>(Action<T> open) where T : BaseFeature<T> => (() => BaseFeature<T>.Instance, () => open(BaseFeature<T>.Instance));

    private void ShowJackpotGames()
    {
        var scenes = App.Instance.Scenes;
        // Asked before the overlay closes, so that it tells where the player was when he tapped.
        bool isInLobby = scenes.IsLobbySceneActive;
        scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        if (isInLobby) scenes.LobbyScene?.ScrollToCategory(JackpotGames);
        else
        {
            scenes.GoToLobbyScene();
            // The scene is looked up again after the delay, since the lobby has only just been
            // asked for; if there is none by then, nothing scrolls.
            this.DelayAction(() => App.Instance.Scenes.LobbyScene?.ScrollToCategory(JackpotGames), 1);
        }
    }
}

using Source.Features.LevelUp;

namespace Source.Features.LevelRoadmap;

/// <summary>Shows which feature waits at which level, gives a reward for each, and leads there.</summary>
public sealed class Feature() : BaseFeature<Feature>("level-roadmap"), ILevelMilestones
{
    private const string Address = "levelroadmap/scenes/LevelRoadMap", JackpotGames = "joker-jackpot";

    /// <summary>What opens a feature; those that are not there yet have no button.</summary>
    internal static readonly Dictionary<string, (string Type, string Operation, object?[] Values)> Jumps = new()
    {
        ["magic-wheel"] = ("Source.Features.MagicBonusWheel.Feature", "OpenMainLayer", []),
        ["piggy-bank"] = ("Source.Features.Piggybank.Feature", "OpenMainLayer", []),
        ["trophy-shop"] = ("Source.Features.TrophyShop.Feature", "OpenMainLayer", []),
        ["treasure-hunt"] = ("Source.Features.RuvezezsChest.Feature", "OpenMainLayer", []),
        ["journey3"] = ("Source.Features.JackpotJourney.Feature", "OpenJourneyMap", []),
        ["journey3-new-map"] = ("Source.Features.JackpotJourney.Feature", "OpenJourneyMap", []),
        ["clubs"] = ("Source.Features.Clubs.Feature", "OpenFeature", []),
        ["symbols"] = ("Source.Features.Symbols.Feature", "OpenMainLayer", []),
        ["daily-login-bonus"] = ("Source.Features.DailyLoginBonus.Feature", "OpenMainLayer", [true]),
        ["league2"] = ("Source.Features.League.Feature", "OpenLeague", []),
        ["personal-jackpots"] = ("Source.Features.Orvanta.Feature", "OpenWheel", []),
    };

    public LevelRoadmapDataController? DataController { get; private set; }

    protected override Task InitializeAsync()
    {
        DataController = new LevelRoadmapDataController();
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
        if (DataController?.IsMilestoneLevel() == true) Refresh();
    }

    // ---- from the road to the features

    /// <summary>Whether this client has what the road promises.</summary>
    public static bool CanOpen(string? slug) => slug is JackpotGames or "extra-jackpots"
        ? App.Instance.Data.ContentControl.GetGameSlugsFromCluster(JackpotGames) is { Count: > 0 }
        : slug != null && Jumps.TryGetValue(slug, out var jump) && Late.Has(jump.Type, jump.Operation);

    /// <summary>The feature to which an island leads.</summary>
    public static IFeature? FindTarget(string? slug) =>
        slug != null && Jumps.TryGetValue(slug, out var jump) ? Array.Find(App.Instance.Features, feature => feature.GetType().FullName == jump.Type) : null;

    public void OpenFeatureBySlug(string? featureDataSlug)
    {
        if (featureDataSlug is JackpotGames or "extra-jackpots") ShowJackpotGames();
        else if (featureDataSlug != null && Jumps.TryGetValue(featureDataSlug, out var jump)) Late.Call(jump.Type, jump.Operation, jump.Values);
    }

    private void ShowJackpotGames()
    {
        var scenes = App.Instance.Scenes;
        bool isInLobby = scenes.IsLobbySceneActive;
        scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        if (isInLobby) scenes.LobbyScene?.ScrollToCategory(JackpotGames);
        else
        {
            scenes.GoToLobbyScene();
            this.DelayAction(() => App.Instance.Scenes.LobbyScene?.ScrollToCategory(JackpotGames), 1);
        }
    }
}

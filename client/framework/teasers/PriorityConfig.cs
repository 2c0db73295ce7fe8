namespace Source.Core.Teasers;

/// <summary>The order of the lobby's rows and of all teasers, as far as the backend does not set it. Features stand here by their names.</summary>
public sealed class PriorityConfig : Component
{
    public List<ClusterSortPosition> lobbyGameCategories =
    [
        new() { clusterName = "highlights", position = 100 },
        new() { clusterName = "flash", position = 150 },
        new() { clusterName = "new", position = 200 },
        new() { clusterName = "jackpots", position = 300 },
        new() { clusterName = "all", position = 20000 },
    ];

    public List<string> rotationTeaser = [], lobbyTeaser = [];

    /// <summary>What will soon be over comes first: the others can be played any day.</summary>
    public List<string> tabTeaser = ["dinodigger", "blitzbingo", "ramsesbug", "treasurequest", "richspoils", "penthouse-party", "chipolymp", "personal-jackpots-leaderboard"];

    /// <summary>What gives something comes before what sells something.</summary>
    public List<string> featureTeaser =
    [
        "magicbonuswheel", "daily-login-bonus", "threeluckysymbols", "dailybonuscalendar", "pluscalendar", "symbols", "jackpotjourney", "blitzbingo", "derby", "slotrace", "spincup", "ramsesbug",
        "treasurequest", "richspoils", "dinodigger", "penthouse-party", "chipolymp", "ruvezezchest", "personal-jackpots", "personal-jackpots-leaderboard", "clubs", "league2", "level-roadmap",
        "videoads", "achievements", "trophyshop", "spinbot", "boosterinventory", "piggybank", "highroller", "paymentbox", "loyalty",
    ];

    /// <summary>
    /// The shelf in the lobby, and the one below the open feature bar. Who is named first has the place; it is never empty while others
    /// want it. Only those can be named who offer a teaser of that kind.
    /// </summary>
    public List<TeaserSlotConfig> barTeaser =
    [
        Slot("shelf1", "magicbonuswheel"), Slot("shelf2", "dailybonuscalendar"), Slot("shelf3", "clubs"), Slot("shelf4", "personal-jackpots"),
        Slot("shelf5", "blitzbingo", "ramsesbug"), Slot("shelf6", "symbols"), Slot("shelf7", "pluscalendar"), Slot("shelf8", "highroller", "ruvezezchest"),
        Slot("offer1", "videoads"), Slot("offer2", "magicbonuswheel"), Slot("offer3", "piggybank"),
        Slot("offer4", "paymentbox", "highroller"), Slot("offer5", "boosterinventory"), Slot("offer6", "trophyshop"),
    ];

    public List<ClusterSortPosition> LobbyGameCategories => lobbyGameCategories;
    public List<TeaserSlotConfig> BarTeaser => barTeaser;
    public List<IFeature?> RotationTeaser => Find(rotationTeaser);
    public List<IFeature?> LobbyTeaser => Find(lobbyTeaser);
    public List<IFeature?> FeatureTeaser => Find(featureTeaser);
    public List<IFeature?> TabTeaser => Find(tabTeaser);

    private static TeaserSlotConfig Slot(string name, params string[] features) =>
        new() { name = name, featureOrder = [.. features], fillEvents = true, fillFeatures = true };

    private static List<IFeature?> Find(List<string> names) =>
        names.ConvertAll(name => Array.Find(App.Instance.Features, feature => feature.FeatureName == name));

    /// <summary>Who may fill a named place of the feature bar.</summary>
    public sealed class TeaserSlotConfig
    {
        public string name = "";
        public List<string> featureOrder = [];
        public bool fillEvents, fillFeatures;

        public List<IFeature?> Order => Find(featureOrder);
    }

    /// <summary>The place of a row in the lobby.</summary>
    public sealed class ClusterSortPosition
    {
        public string clusterName = "";
        public int position;

        /// <summary>Only the high rollers' lobby has this row.</summary>
        public bool isHighrollerLobby;

        /// <summary>The template of a special title.</summary>
        public string customPrefabAddress = "";
    }
}

using Engine;
using Source.Core.Feature;

namespace Source.Core.Teasers;

/// <summary>The order of the lobby's rows and of all teasers, as far as the backend does not set it. Features stand here by their names.</summary>
public sealed class PriorityConfig : Component
{
    public List<ClusterSortPosition> lobbyGameCategories =
    [
        new() { clusterName = "highlights", position = 100 },
        new() { clusterName = "new", position = 200 },
        new() { clusterName = "jackpots", position = 300 },
        new() { clusterName = "all", position = 20000 },
    ];

    public List<string> rotationTeaser = [], lobbyTeaser = [], featureTeaser = [], tabTeaser = [];
    public List<TeaserSlotConfig> barTeaser = [];

    public List<ClusterSortPosition> LobbyGameCategories => lobbyGameCategories;
    public List<TeaserSlotConfig> BarTeaser => barTeaser;
    public List<IFeature?> RotationTeaser => Find(rotationTeaser);
    public List<IFeature?> LobbyTeaser => Find(lobbyTeaser);
    public List<IFeature?> FeatureTeaser => Find(featureTeaser);
    public List<IFeature?> TabTeaser => Find(tabTeaser);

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

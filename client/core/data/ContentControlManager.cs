using Source.Network.Endpoints.Games;

namespace Source.Core;

/// <summary>Knows which games lie in which row of the lobby.</summary>
public sealed partial class ContentControlManager
{
    private Dictionary<string, List<string>>? _clusterData;

    /// <summary>Slugs of games by row, in the backend's order.</summary>
    public Dictionary<string, List<string>> ClusterData => _clusterData ?? [];

    /// <summary>Without rows there is no lobby, so a failure is an error.</summary>
    public async Task InitializeAsync()
    {
        if (await ReloadClustersAsync() == null) throw new InvalidOperationException("ClusterData not loaded!");
        App.Instance.Data.User.LevelChanged += OnLevelChanged;
    }

    public Task<LobbyClusterResponse?> ReloadClustersAsync() => new LobbyClusterRequest().RequestAsync();

    public void SetClusters(Dictionary<string, List<string>>? clusters) => _clusterData = clusters;

    public bool IsGameInCluster(string clusterName, string gameSlug) => GetGameSlugsFromCluster(clusterName)?.Contains(gameSlug) == true;

    public List<string>? GetGameSlugsFromCluster(string clusterName) => _clusterData?.GetValueOrDefault(clusterName);

    public List<string> GetClusterNameList() => [.. ClusterData.Keys];

    // A hidden lobby loads its rows when the player comes back to it.
    private void OnLevelChanged()
    {
        if (App.Instance.Scenes.IsLobbySceneActive) _ = ReloadClustersAsync();
    }
}

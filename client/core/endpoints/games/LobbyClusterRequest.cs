using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.Games;

/// <summary>Loads the rows of the lobby, and has the lobby redrawn when a row has other games than before.</summary>
public sealed class LobbyClusterRequest() : GenericRequest<LobbyClusterResponse>(ApiEndpoints.GamesClusters)
{
    protected override LobbyClusterResponse? FinalizeResponse(LobbyClusterResponse response, JObject objectResponse, string jsonResponse)
    {
        if (response.LobbyClusters is not { } rows) return null;
        foreach (var (name, games) in rows) rows[name] = games ?? [];
        return response;
    }

    protected override void HandleResponse(LobbyClusterResponse finalResponse)
    {
        var (content, scenes) = (App.Instance.Data.ContentControl, App.Instance.Scenes);
        var before = content.ClusterData;
        content.SetClusters(finalResponse.LobbyClusters);
        if (scenes.AreBaseScenesLoaded && HasAnyChanges(before, content.ClusterData)) scenes.LobbyScene?.RebuildGameList();
    }

    /// <summary>The order of games or rows does not count.</summary>
    public static bool HasAnyChanges(Dictionary<string, List<string>> before, Dictionary<string, List<string>> now) =>
        before.Count != now.Count
        || now.Any(row => !before.TryGetValue(row.Key, out var games)
            || games.Count != row.Value.Count || !games.ToHashSet().SetEquals(row.Value));
}

public sealed class LobbyClusterResponse : BaseResponse
{
    /// <summary>Slugs of games by the name of their row.</summary>
    public Dictionary<string, List<string>>? LobbyClusters { get; set; }
}

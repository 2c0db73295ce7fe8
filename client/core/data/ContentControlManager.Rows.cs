namespace Source.Core;

/// <content>Turns the backend's groups of games into the rows that the lobby shows.</content>
public sealed partial class ContentControlManager
{
    /// <summary>Behind all rows whose place is configured.</summary>
    private const int UnknownPosition = 14001;

    private const string FavoriteRow = "favorite";

    /// <summary>Rows that show only while an event runs.</summary>
    private static readonly Dictionary<string, string> EventOfRow = new() { ["flash"] = "mega-flash-win", ["mega-jackpot"] = "mega-jackpot" };

    public List<GamesCategory> CategorizedLobbyGames => GetCategorizedGames(false);

    public List<GamesCategory> GetCategorizedGames(bool isHighRoller)
    {
        if (_clusterData == null)
        {
            Log.Error("GetCategorizedGames - _clusterData is null");
            return [];
        }
        var app = App.Instance;
        var rows = new List<(int Position, GamesCategory Row)>();
        foreach (var (name, slugs) in _clusterData)
        {
            // The player's favourites are known on this device only.
            if (slugs is not { Count: > 0 } || name == FavoriteRow) continue;
            if (EventOfRow.TryGetValue(name, out var eventType) && !IsEventRunning(eventType)) continue;
            var place = app.PriorityConfig.LobbyGameCategories.Find(entry => entry.clusterName == name);
            if (place is { isHighrollerLobby: true } && !isHighRoller) continue;
            int position = app.Data.RemoteConfig.GetClusterSortIndex(name) is not -1 and var remote ? remote : place?.position ?? UnknownPosition;
            rows.Add((position, new GamesCategory(name, slugs, place?.customPrefabAddress)));
        }
        var sorted = rows.OrderBy(row => row.Position).Select(row => row.Row).ToList();
        if (app.Data.Games.LocalFavorites is { Count: > 0 } favorites)
            // High icons first: between pairs of others they would leave gaps.
            sorted.Insert(0, new GamesCategory(FavoriteRow, [.. favorites.OrderByDescending(game => game.Jackpots.Count > 1).Select(game => game.Slug)], null));
        return sorted;
    }

    /// <summary>False for a game whose event is over: nobody may start it now.</summary>
    public static bool IsOpen(Game game) => !game.IsFlash || IsEventRunning(EventOfRow["flash"]);

    private static bool IsEventRunning(string eventType) => App.Instance.Features.OfType<IEvent>().Any(running => running.EventType == eventType);
}

namespace Source.Features.Favorites;

/// <summary>The games that the player likes best. They are known on this device only, and every account has its own.</summary>
public sealed class Feature() : BaseFeature<Feature>("favorites")
{
    public const string FavoriteSaveKey = GamesManager.FavoritesKey;

    private static HashSet<string>? Stored => LocalStorage.TryGetPlayerPref<HashSet<string>>(FavoriteSaveKey, out var slugs) ? slugs : null;

    /// <summary>Games that have left the catalogue stand here as placeholders.</summary>
    public List<Game> LocalFavorites => [.. (Stored ?? []).Select(App.Instance.Data.Games.GetGame).OfType<Game>()];

    /// <summary>Takes over the favourites of an older app. Without them the player can still play.</summary>
    protected override Task InitializeAsync()
    {
        try
        {
            LocalStorage.ChangeOwner(FavoriteSaveKey, App.Instance.UserId);
            if (Stored == null) LegacyUserImporter.RestoreLocalSlotFavorites();
        }
        catch (Exception e)
        {
            Log.Error("The favourites of the older app could not be taken over: " + e.Message);
        }
        return Task.CompletedTask;
    }

    public void ShowFavoritePopup(Game game) => App.Instance.Scenes.ShowPopupScene("favorites/MakeFavorite", new SceneParameter("game", game));

    public static void AddLocalFavorite(Game game) => Change(slugs => slugs.Add(game.Slug));

    public static void RemoveLocalFavorite(Game game) => Change(slugs => slugs.Remove(game.Slug));

    private static void Change(Action<HashSet<string>> change)
    {
        var slugs = Stored ?? [];
        change(slugs);
        LocalStorage.SetPlayerPref(FavoriteSaveKey, slugs);
        App.Instance.Scenes.LobbyScene?.RebuildGameList();
    }
}

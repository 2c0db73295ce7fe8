/*
 * Shows one game with a heart that adds it to the stored favourites or removes it. Initialize
 * reads the present state once into a flag; ToggleFavorite acts on that flag, flips it and lets
 * the scene close shortly after.
 */
using Source.Components.GameIcons;

namespace Source.Features.Favorites.Scenes;

/// <summary>Lets the player put a game among his favourites, or take it away.</summary>
public sealed class MakeFavoriteScene : SceneController
{
    /// <summary>Long enough to see the heart change.</summary>
    private const double TimeToSee = 0.5;

    public SimpleGameIcon? gameIcon;
    public LocalizedText? description;
    public Toggle? heartToggle;

    private Game _game = null!;
    private bool _isFavorite;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("game", out Game? game))
        {
            Log.Error("MakeFavoriteScene parameter 'game' missing!");
            CloseScene();
            return;
        }
        _game = game;
        gameIcon?.Game = game;
        _isFavorite = Feature.Instance.LocalFavorites.Contains(game);
        description?.TranslationSlug = _isFavorite ? "favorites.remove_text" : "favorites.add_text";
        heartToggle?.SetQuietly(_isFavorite);
    }

    public void ToggleFavorite()
    {
        // The flag, not the heart's own state, decides the direction, so a second tap before the
        // scene closes takes the first one back.
        if (_isFavorite) Feature.RemoveLocalFavorite(_game);
        else Feature.AddLocalFavorite(_game);
        _isFavorite = !_isFavorite;
        heartToggle?.SetQuietly(_isFavorite);
        this.DelayActionWithId("close", CloseScene, TimeToSee);
    }
}

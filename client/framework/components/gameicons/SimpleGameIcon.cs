/*
 * Shows one of a game's four thumbnails, picked by thumbnailType, and plays that game on a tap;
 * setting Game starts the load.
 */
namespace Source.Components.GameIcons;

/// <summary>A plain picture of one game that starts it.</summary>
public class SimpleGameIcon : DefaultButton
{
    public enum Type { Round, ForegroundTower, BackgroundTower, Rectangle }

    public RemoteImage? remoteImage;
    [Authored] private Type thumbnailType = Type.Round;

    private Game? _game;

    public Game? Game
    {
        get => _game;
        set
        {
            // remoteImage must be assigned before this: without it the game is only stored, and
            // setting the same game again returns here.
            if (_game == value) return;
            _game = value;
            ShowPicture();
        }
    }

    private void ShowPicture()
    {
        if (_game == null || remoteImage == null) return;
        var url = thumbnailType switch
        {
            Type.Round => _game.RoundThumbnailUrl,
            Type.ForegroundTower => _game.ForegroundTowerThumbnailUrl,
            Type.BackgroundTower => _game.BackgroundTowerThumbnailUrl,
            Type.Rectangle => _game.RectThumbnailUrl,
            _ => "",
        };
        // Two games that share a URL cause no second load.
        if (remoteImage.Url != url) _ = remoteImage.LoadUrl(url);
    }

    protected override void ActualClick() => Game?.Play();
}

using Source.Core.Data;
using Source.Network.Endpoints.Games;

namespace Source.Data;

/// <summary>One game of the catalogue as the rest of the client sees it.</summary>
public sealed class Game
{
    private const string Pictures = "games-live/";

    /// <summary>Games whose thumbnails carry text.</summary>
    public static readonly HashSet<string> LocalizedGames = [];

    private readonly GamesResponse.GameListGame _data;
    private readonly List<string?> _jackpotSlugs;

    public Game(GamesResponse.GameListGame gameConfig)
    {
        _data = gameConfig;
        AspectRatio = Publisher switch
        {
            "gamomat" => Device.IsPhoneAspectRatio ? 1.777f : 1.5f,
            "spinomenal" or "netent" => 1.777f,
            _ => -1,
        };
        Jackpots = (gameConfig.Jackpots ?? []).Reverse().Select(config => new Jackpot(config)).ToList();
        _jackpotSlugs = Jackpots.ConvertAll(jackpot => jackpot.Slug);
    }

    public string Slug => _data.Slug ?? "";
    public string Id => _data.Id ?? "";
    public string Name => _data.Title ?? "";
    public string Publisher => _data.Publisher ?? "";
    public string IntegrationType => _data.MobileIntegrationType ?? "";
    public int UnlockLevel => _data.UnlockLevel;
    public int UnlockGroup => _data.UnlockGroup;
    public bool IsMultilingual => _data.MobileMultilingual;
    public List<string> Categories => _data.Categories ?? [];

    /// <summary>It opens only during an event, and then for jokers.</summary>
    public bool IsFlash => Categories.Contains("flash");

    /// <summary>Width over height of the game's page; -1 lets the page take all there is.</summary>
    public float AspectRatio { get; }
    public List<Jackpot> Jackpots { get; }

    /// <summary>False for the placeholder of a game that the catalogue does not know.</summary>
    public bool IsValid { get; internal set; } = true;

    /// <summary>In the catalogue's order; once the game was played the list itself has another one.</summary>
    public IEnumerable<Jackpot> JackpotsAsListed => Jackpots.OrderBy(jackpot => _jackpotSlugs.IndexOf(jackpot.Slug));

    public bool HasJackpot => Jackpots.Count > 0;
    public bool HasJokerJackpot => Jackpots.Exists(jackpot => jackpot.Type == JackpotType.JokerJackpot);

    public string RectThumbnailUrl => Localized("artwork-256x140.jpg");
    public string RoundThumbnailUrl => Localized("thumbnail.png");
    public string ForegroundTowerThumbnailUrl => PictureUrl("fg_tower.png");
    public string BackgroundTowerThumbnailUrl => PictureUrl("bg_tower.png");
    public string PreviewImageUrl => PictureUrl("preview.png");

    public void Play() => Play((SceneParameter?)null);

    /// <param name="category">The row from which the player started it.</param>
    public void Play(GamesCategory? category) => Play(category == null ? null : new SceneParameter("category", category));

    /// <param name="parameter">Travels to the play scene.</param>
    public void Play(SceneParameter? parameter) => App.Instance.Data.Games.PlayGame(this, parameter);

    public void Play(BaseTeaserable teaserable) => App.Instance.Data.Games.PlayGame(this, teaserable);

    private string PictureUrl(string file) => $"{Pictures}{Slug}/{file}";

    private string Localized(string file) =>
        LocalizedGames.Contains(Slug) ? RemoteImage.GetLocalizedAddress(PictureUrl(file)) : PictureUrl(file);
}

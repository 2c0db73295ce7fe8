using Source.Core.Data;
using Source.Network.Endpoints.Games;

namespace Source.Core;

/// <summary>The catalogue of all games, in the backend's order.</summary>
public sealed partial class GamesManager
{
    private readonly List<Game> _games = [];
    private readonly Dictionary<string, Game> _nameIndex = [];

    /// <summary>Chips bet on one round of the running game.</summary>
    public event Action<long>? GameRoundBetReceived;

    /// <summary>Chips won in one round of the running game.</summary>
    public event Action<long>? GameRoundWinReceived;
    public event Action<Jackpot>? JackpotChanged;

    /// <summary>A feature marks other games than before; their icons look again which signs they carry.</summary>
    public event Action? SignsChanged;

    public IReadOnlyList<Game> Games => _games;
    public Action<long> GameBetReceived => bet => GameRoundBetReceived.InvokeEach(bet);
    public Action<long> GameWinReceived => win => GameRoundWinReceived.InvokeEach(win);

    public void TellSignsChanged() => SignsChanged.InvokeEach();

    /// <summary>Loads the catalogue; without it there is nothing to play, so a failure is an error.</summary>
    public async Task GetAllGamesOnStartUpAsync()
    {
        if (await new GamesRequest().RequestAsync() == null) throw new InvalidOperationException("Gamelist could not be loaded");
    }

    public void SetGames(GamesResponse.GameListGame[] games)
    {
        _games.Clear();
        _nameIndex.Clear();
        foreach (var entry in games)
        {
            var game = new Game(entry);
            if (_nameIndex.TryAdd(game.Slug, game)) _games.Add(game);
        }
    }

    /// <summary>None only for an empty slug: an unknown game gets a placeholder that is not valid.</summary>
    public Game? GetGame(string? slug) =>
        string.IsNullOrEmpty(slug) ? null : _nameIndex.GetValueOrDefault(slug) ?? CreateDummyGame(slug);

    public Game? GetGameById(string id) => _games.Find(game => game.Id == id);

    public static Game CreateDummyGame(string slug) => new(new() { Slug = slug, Title = slug, Publisher = "unknown", Categories = [] }) { IsValid = false };

    /// <summary>Several games may share a jackpot.</summary>
    public void SetJackpotAmount(string? jackpotSlug, long newAmount)
    {
        foreach (var game in _games)
            if (game.Jackpots.Find(jackpot => jackpot.Slug == jackpotSlug) is { } jackpot)
            {
                jackpot.Amount = newAmount;
                JackpotChanged.InvokeEach(jackpot);
            }
    }

    /// <summary>All jackpots of a kind can be won from now on, or can't.</summary>
    public void SetJackpotsActive(JackpotType type, bool isActive)
    {
        foreach (var jackpot in _games.SelectMany(game => game.Jackpots).Where(jackpot => jackpot.Type == type && jackpot.Active != isActive))
        {
            jackpot.Active = isActive;
            JackpotChanged.InvokeEach(jackpot);
        }
    }
}

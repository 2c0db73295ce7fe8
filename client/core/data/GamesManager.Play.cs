using Source.Core.Data;
using Source.Network.Endpoints.Games;

namespace Source.Core;

/// <content>What the player played and likes, and the way from a tap to a running game.</content>
public sealed partial class GamesManager
{
    private const string HistoryKey = "played_games_history";

    /// <summary>Written by the favourites feature.</summary>
    public const string FavoritesKey = "played_games_favorites";

    private const int HistoryLength = 6;

    /// <summary>For players who never played; it is open to everybody.</summary>
    public const string DefaultGame = "midnight-orchard";

    private bool _isGameStartBlocked;

    public event Action<PlayResponse.PlaySessionData>? GameSessionCreated;

    // ---- what the player played and likes

    /// <summary>Last played first.</summary>
    public List<Game> PlayedGamesHistory
    {
        get
        {
            LocalStorage.ChangeOwner(HistoryKey, App.Instance.UserId);
            return ReadGames(HistoryKey);
        }
    }

    public List<Game> LocalFavorites => ReadGames(FavoritesKey).FindAll(ContentControlManager.IsOpen);

    /// <summary>Of those that are open to him now.</summary>
    public Game? LastPlayedGame =>
        PlayedGamesHistory.Find(game => ContentControlManager.IsOpen(game) && game.UnlockLevel <= App.Instance.Data.User.Level) ?? GetGame(DefaultGame);

    public void AddGameToPlayedHistory(Game game)
    {
        if (game.IsFlash) return; // many ways lead to the last game, and this one may be locked again by then
        LocalStorage.ChangeOwner(HistoryKey, App.Instance.UserId);
        LocalStorage.TryGetPlayerPref<List<string>>(HistoryKey, out var slugs);
        LocalStorage.SetPlayerPref(HistoryKey, (slugs ?? []).Where(slug => slug != game.Slug).Prepend(game.Slug).Take(HistoryLength));
    }

    /// <summary>Games may have left the catalogue since they were stored.</summary>
    private List<Game> ReadGames(string key) =>
        LocalStorage.TryGetPlayerPref<List<string>>(key, out var slugs) && slugs != null
            ? [.. slugs.Select(GetGame).OfType<Game>().Where(game => game.IsValid)]
            : [];

    // ---- jackpots

    public List<Jackpot>? GetJackpotsByGame(string gameSlug) => GetGame(gameSlug)?.Jackpots;

    public void SetJokerJackpot(JackpotJoker jokerData)
    {
        if (GetGame(jokerData.Game)?.Jackpots.Find(jackpot => jackpot.Type == JackpotType.JokerJackpot) is not { } jackpot) return;
        jackpot.Joker = jokerData;
        JackpotChanged.InvokeEach(jackpot);
    }

    // ---- starting a game

    public void Play(string slug) => GetGame(slug)?.Play();

    /// <summary>Opens a session at the backend. The callback gets none when that failed.</summary>
    /// <param name="userDefinedBet">The bet that the player chose; 0 for none.</param>
    /// <param name="isWanted">Whether the player still waits for it.</param>
    public void CreateGameSession(string gameId, Action<PlayResponse.PlaySessionData?> onComplete, long userDefinedBet, Func<bool>? isWanted = null)
    {
        // Forced: an equal request that is already on its way would swallow the callback.
        new PlayRequest(gameId, userDefinedBet).ForceRequest(OnSuccess, OnError);

        void OnError(RequestError error)
        {
            // No tap would do anything any more. Starting anew signs the player in again, or tells him why it can't.
            if (error.ErrorStatusCode is Session.AccountDeleted or Session.SessionExpired or Session.AccountBanned) App.Instance.Reload("The session has ended");
            // The popup that told of it has a button to try again.
            else if (error.WasShown && isWanted?.Invoke() != false) CreateGameSession(gameId, onComplete, userDefinedBet, isWanted);
            else onComplete(null);
        }

        void OnSuccess(PlayResponse response)
        {
            var session = response.GameSession!;
            if (GetGameById(session.GameId ?? "") is not { } game)
            {
                onComplete(null);
                return;
            }
            game.Jackpots.Clear();
            foreach (var config in session.Jackpots ?? [])
            {
                var jackpot = new Jackpot(config);
                game.Jackpots.Add(jackpot);
                JackpotChanged.InvokeEach(jackpot);
            }
            GameSessionCreated.InvokeEach(session);
            onComplete(session);
        }
    }

    /// <summary>Starts a game for an event that wants to be seen beside it.</summary>
    public void PlayGame(Game game, BaseTeaserable teaserable) => PlayGame(game, new SceneParameter("event", teaserable));

    /// <summary>Leads to the running game, past the choice of a bet where there is one. Until then further taps do nothing.</summary>
    public void PlayGame(Game game, SceneParameter? parameters)
    {
        if (_isGameStartBlocked) return;
        _isGameStartBlocked = true;
        var app = App.Instance;
        if (app.Data.ContentControl.IsGameInCluster("freespins", game.Slug)
            || !game.HasJokerJackpot && app.Data.RemoteConfig.GetBlockBetLayer(game.Publisher))
        {
            Continue(0);
            return;
        }
        var isStillHere = Conductor.Here();
        CreateGameSession(game.Id, session =>
        {
            if (!isStillHere()) _isGameStartBlocked = false; // the wheel that he turns by now goes on
            else if (session == null)
            {
                Log.Warning($"'{game.Slug}' could not be started.");
                _isGameStartBlocked = false;
                // Without a word the tap would seem to have missed.
                // The popup for a lost connection has a button to try again.
                app.ShowError(app.Localization.GetTranslatedText("play.page_failed"), app.Api.IsConnected ? null : () => PlayGame(game, parameters), "play");
            }
            else if (GetBetPopup(session) is { } popup && app.Scenes.DoesSceneExist(popup))
            {
                app.Scenes.ShowPopupScene(popup, new SceneParameter { ["game"] = game, ["session"] = session, ["onSelectBet"] = (Action<long>)Continue });
                _isGameStartBlocked = false;
            }
            else Continue(0);
        }, 0);

        void Continue(long bet)
        {
            _isGameStartBlocked = false;
            app.Scenes.CloseAllPopupScenes();
            app.Scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
            app.Scenes.GoToPlayScene(game, bet, parameters);
        }
    }

    /// <summary>Where the player chooses his bet; none when there is nothing to choose.</summary>
    internal static string? GetBetPopup(PlayResponse.PlaySessionData session)
    {
        var jackpots = session.Jackpots ?? [];
        if (session.SuggestedBetSizes is not { Count: > 0 }) return session.HasJokerJackpot ? "scenes/overlays/JokerJackpotBetSelect" : null;
        return jackpots.Length switch
        {
            0 => "jackpotbet/scenes/BetSelect",
            1 => new Jackpot(jackpots[0]).Type switch
            {
                JackpotType.JokerJackpot => "jackpotbet-joker/scenes/JokerJackpotBetSelect",
                JackpotType.ClubJackpot => "clubs/scenes/ClubJackpotBetSelect",
                JackpotType.MegaJackpot => "megajackpot/scenes/MegaJackpotBetSelect",
                JackpotType.JumboJackpot => "jumbojackpot/scenes/JumboJackpotBetSelect",
                _ => "jackpotbet/scenes/JackpotBetSelect",
            },
            3 => "jackpotbet/scenes/TripleJackpotBetSelect",
            _ => null,
        };
    }
}

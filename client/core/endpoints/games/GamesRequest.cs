/*
 * Fetches the game catalogue and stores it in the shared game data. FinalizeResponse first decides
 * whether the answer is usable, and HandleResponse then passes the array to SetGames. The response
 * classes below only describe the JSON and hold no logic.
 */
using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.Games;

/// <summary>Loads the catalogue of all games.</summary>
public sealed class GamesRequest() : GenericRequest<GamesResponse>(ApiEndpoints.Games)
{
    /// <summary>
    /// Only a missing or null list is turned into null here. An empty array passes and reaches
    /// SetGames as a catalogue without games.
    /// </summary>
    protected override GamesResponse? FinalizeResponse(GamesResponse response, JObject objectResponse, string jsonResponse) => response.GetAllGames == null ? null : response;

    /// <summary>
    /// The null-forgiving mark relies on FinalizeResponse having turned away answers without a
    /// list.
    /// </summary>
    protected override void HandleResponse(GamesResponse finalResponse) => App.Instance.Data.Games.SetGames(finalResponse.GetAllGames!);
}

public sealed class GamesResponse : BaseResponse
{
    /// <summary>
    /// The serializer finds the JSON key by this property's name, so renaming it needs a
    /// JsonProperty attribute.
    /// </summary>
    public GameListGame[]? GetAllGames { get; set; }

    public sealed class GameListGame
    {
        public string? Id { get; set; }
        public string? Status { get; set; }
        public string? Slug { get; set; }
        public string? Title { get; set; }
        public string? Type { get; set; }
        public string? SubType { get; set; }
        public int UnlockLevel { get; set; }
        public int UnlockGroup { get; set; }
        public string? Ratio { get; set; }
        public string? Publisher { get; set; }
        public List<string>? Categories { get; set; }
        public bool CanHaveGameModes { get; set; }
        public string? MobileIntegrationType { get; set; }
        public bool MobileMultilingual { get; set; }
        public JackpotConfig[]? Jackpots { get; set; }
        public bool IsGoldenSlot { get; set; }
        public List<string>? Modes { get; set; }
        public SettingsConfig? Settings { get; set; }
    }

    public sealed class SettingsConfig
    {
        public string? Slug { get; set; }
        public long MinBet { get; set; }
        public long MinBetMultiplier { get; set; }
        public long MaxBetMultiplier { get; set; }
    }
}

using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.Games;

/// <summary>Opens a session of one game; the answer says which page to show.</summary>
public sealed class PlayRequest : GenericRequest<PlayResponse>
{
    /// <param name="defaultBet">The bet that the player chose before; 0 for none.</param>
    public PlayRequest(string gameId, long defaultBet) : base(ApiEndpoints.Play)
    {
        AddField("gameId", gameId);
        if (defaultBet <= 0) return;
        AddField("minBet", defaultBet);
        AddField("defaultBet", defaultBet);
    }

    protected override PlayResponse? FinalizeResponse(PlayResponse response, JObject objectResponse, string jsonResponse)
    {
        if (response.GameSession is not { Url.Length: > 0 } session) return null;
        int sound = AudioManager.Instance.Muted ? 0 : 1;
        session.Url += $"&sound={sound}&music={sound}";
        return response;
    }
}

public sealed class PlayResponse : BaseResponse
{
    public PlaySessionData? GameSession { get; set; }

    public sealed class PlaySessionData
    {
        public string? Token { get; set; }
        public string? GameId { get; set; }
        public string? MinBet { get; set; }

        /// <summary>Carries the player's game session: not for logs.</summary>
        public string? Url { get; set; }
        public JackpotConfig[]? Jackpots { get; set; }
        public List<long>? SuggestedBetSizes { get; set; }

        [JsonIgnore] public bool HasJokerJackpot => Jackpots?.FirstOrDefault()?.Type == "joker";
    }
}

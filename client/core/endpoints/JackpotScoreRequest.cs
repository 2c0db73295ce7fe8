/*
 * Sends one game's id to the jackpot score path and models the answer as a list of winners inside
 * a game session. The session and its list start out empty, so an answer that leaves them out
 * reads as no winners.
 */
using Newtonsoft.Json;
using Source.Core.Network;

namespace Source.Network.Endpoints.Jackpot;

/// <summary>Asks who won a game's jackpots lately.</summary>
public sealed class JackpotScoreRequest : GenericRequest<JackpotScoreResponse>
{
    public JackpotScoreRequest(string gameId) : base(ApiEndpoints.JackpotScore) =>
        AddField("gameId", gameId);
}

public sealed class JackpotScoreResponse : BaseResponse
{
    public JackpotInfoGameSession GameSession { get; set; } = new();

    public sealed class JackpotInfoGameSession
    {
        public List<JackpotWinnerScore> Scores { get; set; } = [];
    }

    public sealed class JackpotWinnerScore
    {
        public string UserName { get; set; } = "";
        [JsonProperty("userPic")] public string AvatarUrl { get; set; } = "";
        public long WinAmount { get; set; }
        [JsonProperty("date")] public long WinTimestamp { get; set; }

        /// <summary>
        /// The checked cast throws an OverflowException for a value above 2147483647 instead of
        /// wrapping to a false date.
        /// </summary>
        [JsonIgnore] public DateTime WinDate => UnixTime.ToDateTime(checked((int)WinTimestamp));
    }
}

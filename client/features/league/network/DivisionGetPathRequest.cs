/*
 * Defines the request for the league's divisions and the shape of its answer. LeagueScene sends
 * it, pairs the Divisions with its own entries by position and fills the panel from the one that
 * carries RankingDetails. Fields that the answer leaves out keep their defaults, such as 0 or an
 * empty list.
 */
using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.CosmeticItems;

namespace Source.Features.League.Network;

/// <summary>All divisions, and who stands where in the player's own.</summary>
public sealed class DivisionGetPathRequest() : GenericRequest<DetailsResponse>(ApiEndpoints.LeagueDivisionGetPath);

public sealed class DetailsResponse : BaseResponse
{
    /// <summary>
    /// LeagueScene treats null like a wrong number of divisions and shows its failure view.
    /// </summary>
    public DataClass? Data { get; set; }

    public sealed class DataClass
    {
        public LeagueDataResponseData.LeagueInfo? User { get; set; }
        public LeagueDataResponseData.Season? Season { get; set; }
        public JToken? SeasonPrevious { get; set; }
        public List<Division> Divisions { get; set; } = [];
    }

    public sealed class Division
    {
        public int DivisionId { get; set; }
        public string? UserStatus { get; set; }
        public int MemberTotal { get; set; }
        public int MemberPromotion { get; set; }
        public int MemberRelegation { get; set; }

        /// <summary>Chips for rising out of this division.</summary>
        public int RewardPromotion { get; set; }

        /// <summary>Chips for staying in it.</summary>
        public int RewardRetaining { get; set; }
        /// <summary>
        /// Expected in the order of the ranks: the panel adds the lines as they come and does not
        /// sort them.
        /// </summary>
        public List<RankingUser> RankingUsers { get; set; } = [];

        /// <summary>Only for the divisions whose ranking is shown.</summary>
        public RankingDetails? RankingDetails { get; set; }
    }
}

/// <summary>
/// PromotionRank is the last rank that rises, RelegationRank the first that falls. A null
/// PromotionRank makes the panel show that there is no promotion.
/// </summary>
public sealed class RankingDetails
{
    public int? PromotionRank { get; set; }
    public int? PromotionScore { get; set; }
    public int? RelegationRank { get; set; }
    public int? RelegationScore { get; set; }
}

public sealed class RankingUser
{
    public int Rank { get; set; }
    public string? UserId { get; set; }
    public int Score { get; set; }
    public RankingStatus Status { get; set; }
    public int Reward { get; set; }
    public string? Id { get; set; }
    public string? Name { get; set; }
    public string? AvatarUrl { get; set; }
    public string? AvatarSize { get; set; }
    public LoyaltyInfo? Loyalty { get; set; }
    public Avatar.League? League { get; set; }
    public AvatarCosmeticData[] Cosmetics { get; set; } = [];
    public bool Premium { get; set; }
    public int Level { get; set; }

    public sealed class LoyaltyInfo
    {
        public int Level { get; set; }
        public int Show { get; set; }
    }
}

/// <summary>
/// Retaining is 0 and so also what a user without a status gets; his row then shows the maintaining
/// amount.
/// </summary>
public enum RankingStatus { Retaining = 0, Promotion = 1, Relegation = 2, Champion = 3 }

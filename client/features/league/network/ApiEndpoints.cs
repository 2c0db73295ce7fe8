/*
 * Holds the backend paths that the league's request classes pass to GenericRequest.
 */
namespace Source.Features.League.Network;

public static class ApiEndpoints
{
    public const string LeagueDivisionGetPath = "league2/division/get/path";
    public const string LeagueSeasonRewardCollect = "league2/season/reward/collect";
}

/*
 * Names the backend paths of the requests; OrvantaGet is also what GetRequest gives as Reads and
 * the drawing and payout requests give as Changes.
 */
namespace Source.Features.Orvanta.Network;

public static class ApiEndpoints
{
    public const string OrvantaGet = "vorla/jackpot/get";
    public const string OrvantaInitSpin = "vorla/jackpot/draw/init";
    public const string OrvantaSpin = "vorla/jackpot/draw/spin";
    public const string OrvantaCollectChips = "vorla/payout/collectChips";
    public const string OrvantaCollectSolatium = "vorla/payout/collectSolatium";
    public const string OrvantaTerminateLoss = "vorla/payout/terminateLoss";
}

/*
 * Binds each step of a bingo game to its backend path, with Bingo2GameGetResponse as the common
 * answer type. Being constants, the paths can be handed to the base constructor, where instance
 * members cannot be used yet.
 */
namespace Source.Events.BlitzBingo.Network;

/// <summary>Every request of the bingo is answered with the whole game.</summary>
public abstract class Bingo2GameRequest(string path) : GenericRequest<Bingo2GameGetResponse>(path);

public sealed class Bingo2GameGetRequest() : Bingo2GameRequest(RequestPath)
{
    public const string RequestPath = "bingo2/game/get";
}

public sealed class Bingo2GameRunRequest() : Bingo2GameRequest(RequestPath)
{
    public const string RequestPath = "bingo2/game/run";
}

public sealed class Bingo2GameStartRequest() : Bingo2GameRequest(RequestPath)
{
    public const string RequestPath = "bingo2/game/start";
}

public sealed class Bingo2GameUpgradeRequest : Bingo2GameRequest
{
    public const string RequestPath = "bingo2/game/upgrade";

    /// <summary>
    /// The cost travels as a field, since the path is fixed: 5000 is sent as upgradeCostAmount
    /// 5000.
    /// </summary>
    public Bingo2GameUpgradeRequest(long upgradeCostAmount) : base(RequestPath) => AddField("upgradeCostAmount", upgradeCostAmount);
}

public sealed class Bingo2GameDrawBallRequest() : Bingo2GameRequest(RequestPath)
{
    public const string RequestPath = "bingo2/game/ball/draw";
}

public sealed class Bingo2GameBallClickRequest : Bingo2GameRequest
{
    public const string RequestPath = "bingo2/game/ball/click";

    /// <summary>
    /// Names one ball, so two tapped numbers take two requests.
    /// </summary>
    public Bingo2GameBallClickRequest(int ball) : base(RequestPath) => AddField("ball", ball);
}

public sealed class Bingo2GameCollectRequest() : Bingo2GameRequest(RequestPath)
{
    public const string RequestPath = "bingo2/game/collect";
}

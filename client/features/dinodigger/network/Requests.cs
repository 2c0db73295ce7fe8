namespace Source.Events.DinoDigger.Network;

/// <summary>What a player does on the map, as the backend names it.</summary>
public static class GameActions
{
    public const string DigUp = "dig-up", Detector = "x-ray";
}

/// <summary>Asks where the game server is. The answer holds a secret by which that knows the player.</summary>
public sealed class InitDataRequest() : GenericRequest<InitDataResponse>("competitions3/initData");

public sealed class InitDataResponse : BaseResponse
{
    public Data? Data { get; set; }
}

public sealed class Data
{
    public SocketData? Socket { get; set; }
}

public sealed class SocketData
{
    public string? Path { get; set; }
    public string? Host { get; set; }
}

/// <summary>What comes of it is told by the socket.</summary>
public abstract class GameRequest : GenericRequest<BaseResponse>
{
    /// <summary>Somebody else was faster, or the game is over.</summary>
    private const int Refused = 403;

    protected GameRequest(string what) : base("competitions3/" + what) =>
        NotTraceableInternalErrorCodes.Add(Refused);
}

public sealed class TriggerGameActionRequest : GameRequest
{
    public TriggerGameActionRequest(string gameAction, int x, int y) : base("triggerGameAction")
    {
        AddField("type", gameAction);
        AddField("data", new { x, y });
    }
}

public sealed class BuyGameItemRequest : GameRequest
{
    public BuyGameItemRequest(string? itemId, int itemPrice) : base("buyGameItem")
    {
        AddField("type", itemId);
        AddField("price", itemPrice);
    }
}

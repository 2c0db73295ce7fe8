/*
 * Holds the paths of the booster calls and a request class for each. Calls that answer with the
 * inventory derive from InventoryRequest, which completes the response before it is handed on.
 * Buying, activating and booking name the get path in Changes, the same path that the get request
 * names in Reads.
 */
using Newtonsoft.Json.Linq;

namespace Source.Features.BoosterInventoryV2.Network;

public static class ApiEndpoints
{
    public const string UserBoostersGet = "user-boosters-v2/getV2";
    public const string UserBoostersBuy = "user-boosters-v2/buyV2";
    public const string UserBoostersActivate = "user-boosters-v2/activateV2";
    public const string UserBoostersBookFreeBoosters = "user-boosters-v2/bookFreeBoostersV2";
    public const string UserBoostersFreeBoosters = "user-boosters-v2/freeBoosters";
}

/// <summary>A call that answers with boosters.</summary>
/// <param name="isWanted">A tap asked for it, so the player hears when it fails.</param>
public abstract class InventoryRequest(string path, bool isWanted) : GenericRequest<DataResponse>(path, showResponseErrorToUser: isWanted)
{
    /// <summary>
    /// Complete sorts the categories and builds the map by type that later lookups use; it throws
    /// InvalidDataException when the answer holds no data.
    /// </summary>
    protected override DataResponse FinalizeResponse(DataResponse response, JObject objectResponse, string jsonResponse) => response.Complete(objectResponse);
}

public sealed class UserBoosterGetRequest(bool isWanted) : InventoryRequest(ApiEndpoints.UserBoostersGet, isWanted)
{
    protected internal override string Reads => ApiEndpoints.UserBoostersGet;
}

/// <summary>Buys spins for chips or jokers.</summary>
public sealed class UserBoosterBuyRequest : InventoryRequest
{
    public UserBoosterBuyRequest(string boosterType, string multiplier) : base(ApiEndpoints.UserBoostersBuy, true)
    {
        // Type and multiplier together name one booster: the first picks the category, the second
        // the strength within it.
        AddField("type", boosterType);
        AddField("multiplier", multiplier);
    }

    protected internal override string Changes => ApiEndpoints.UserBoostersGet;
}

/// <summary>Lets a booster run in the place of the other of its kind.</summary>
public sealed class UserBoostersActivateRequest : InventoryRequest
{
    public UserBoostersActivateRequest(string boosterType, string multiplier) : base(ApiEndpoints.UserBoostersActivate, true)
    {
        AddField("type", boosterType);
        AddField("multiplier", multiplier);
    }

    protected internal override string Changes => ApiEndpoints.UserBoostersGet;
}

public sealed class UserBoostersBookFreeBoostersRequest() : InventoryRequest(ApiEndpoints.UserBoostersBookFreeBoosters, true)
{
    protected internal override string Changes => ApiEndpoints.UserBoostersGet;
}

/// <summary>
/// Answers with a plain list without categories, so there is nothing to sort or map and it doesn't
/// derive from InventoryRequest.
/// </summary>
public sealed class UserBoostersFreeBoostersRequest() : GenericRequest<BoostersListResponse>(ApiEndpoints.UserBoostersFreeBoosters);

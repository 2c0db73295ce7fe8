/*
 * Names the backend calls for playing a card and for buying one, each tied to the type of its
 * answer. Getting, revealing and collecting all return the card itself, so the caller can replace
 * its copy after each step.
 */
using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Network.Request;

/// <summary>Asks for the player's card.</summary>
public sealed class InitRequest() : GenericRequest<DefaultResponse>("match-three/get")
{
    /// <summary>An empty table of bonuses arrives as an empty list.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"key\":[]", "\"key\":null");
}

public sealed class RevealRequest : GenericRequest<DefaultResponse>
{
    /// <summary>
    /// The field is the index of the place in Tiles, from 0 to 8.
    /// </summary>
    public RevealRequest(int field) : base("match-three/reveal") => AddField("field", field);
}

public sealed class CollectRequest() : GenericRequest<DefaultResponse>("match-three/collect");

public sealed class GetOptionsRequest() : GenericRequest<GetOptionsResponse>("match-three-sale/get");

public sealed class BuyRequest : GenericRequest<BuyResponse>
{
    public BuyRequest(string id) : base("match-three-sale/buy") => AddField("itemId", id);
}

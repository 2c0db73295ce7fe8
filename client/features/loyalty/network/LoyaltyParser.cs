/*
 * Takes the new level from a socket message, stores it in Feature and suggests the level-up scene
 * to the Conductor.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.Loyalty.Network;

/// <summary>The player has risen to a new level.</summary>
public sealed class LoyaltyParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        // A level that is missing or isn't a JSON integer, such as "3" in quotes, changes nothing
        // and suggests no scene.
        if (data.SelectToken("payload.level") is not JValue { Type: JTokenType.Integer } level) return;
        Feature.Instance.Level = (int)level;
        App.Instance.Scenes.Conductor.Suggest(Unasked.Rise, "loyalty/scenes/LoyaltyLevelUp");
    }
}

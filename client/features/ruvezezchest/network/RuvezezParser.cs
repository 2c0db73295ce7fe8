/*
 * Notes a change of the chest's state for each message, then hands on the payload's chest, or null
 * when there is none.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.RuvezezsChest.Network.Response;

namespace Source.Features.RuvezezsChest.Network.Socket;

/// <summary>Hears how the player's games bring the tasks nearer.</summary>
public sealed class RuvezezParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        App.Instance.Api.NoteChange(Feature.State);
        Feature.Instance.SetChest((data["payload"] as JObject)?.ToObject<ChestResponse>()?.User?.Chest);
    }
}

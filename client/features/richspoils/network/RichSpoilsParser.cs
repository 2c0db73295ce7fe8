using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Events.RichSpoils.Network.Socket;

/// <summary>Hears of suitcases that the player earns with his rounds.</summary>
public sealed class RichSpoilsParser : IMessageParser
{
    public event Action<JObject>? OnReceived;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is JObject payload) OnReceived?.Invoke(payload);
    }
}

using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Events.TreasureQuest.Network;

/// <summary>Hears of throws that the player earns with his rounds.</summary>
public sealed class TreasureQuestSocketParser : IMessageParser
{
    public event Action<JObject>? OnReceived;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is JObject payload) OnReceived?.Invoke(payload);
    }
}

using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Events.RamsesBug.Network;

/// <summary>Hears of every step towards the next bug, and tells the player when he has one more.</summary>
public sealed class RamsesBugParser : IMessageParser
{
    public void ParseMessage(JObject message)
    {
        if (message["payload"] is not JObject payload || payload.ReadText("type") != "ramses-bug") return;
        var wall = Event.Instance;
        int before = wall.BugsCollected;
        wall.SetData(payload.ToObject<DataResponse.Data>()!);
        if (wall.BugsCollected > before) App.Instance.Notifications.ShowNotification(new BugsCollectedNotification(wall.BugsCollected, wall.BugsMissing));
    }
}

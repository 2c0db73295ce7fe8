using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.JackpotJourney.Network.Socket;

/// <summary>Hears how far the player has come with his tasks.</summary>
public sealed class JackpotJourneyParser : IMessageParser
{
    /// <summary>Tells the task's number.</summary>
    public event Action<int>? TaskAchieved;

    /// <summary>Tells the task's number and its progress in percent.</summary>
    public event Action<int, int>? TaskProgressed;

    public void ParseMessage(JObject data)
    {
        var payload = data["payload"] as JObject;
        var what = payload?["event"]?.ToString();
        if (what is not ("task-achieved" or "task-progress"))
        {
            Log.Warning(what + " <- not processed");
            return;
        }
        // One that is incomplete must not keep the others from being told.
        foreach (var task in (payload!["nodes"] as JArray ?? []).SelectMany(node => (node as JObject)?["tasks"] as JArray ?? []).OfType<JObject>())
        {
            if (task.Read<int>("id") is not { } id) continue;
            if (what == "task-achieved") TaskAchieved.InvokeEach(id);
            else if (task.Read<int>("progress") is { } progress) TaskProgressed?.Invoke(id, progress);
        }
    }
}

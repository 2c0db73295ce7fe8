/*
 * Turns a pushed "stats" event into a SpinBotStatusSocket and hands it first to the data
 * controller, then to the listeners of StatusUpdate, so that they find the controller already
 * told. A message of another shape, or one that fails to convert, ends here and reaches neither.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.SpinBot.Network;

namespace Source.Features.SpinBot;

/// <summary>Hears after each round how the bot is doing.</summary>
public sealed class SpinBotParser : IMessageParser
{
    public static event Action<SpinBotStatusSocket>? StatusUpdate;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || payload["event"] is not JValue { Value: "stats" } || payload["data"] is not JObject stats) return;
        SpinBotStatusSocket? news;
        try
        {
            news = stats.ToObject<SpinBotStatusSocket>();
        }
        catch (Exception e) when (e is JsonException or FormatException or OverflowException)
        {
            return;
        }
        if (news == null) return;
        Feature.Instance.DataController!.UpdateStatus(news);
        Log.Print("OnStatusUpdate", Feature.LogTag);
        StatusUpdate.InvokeEach(news);
    }
}

/*
 * Opens the popup for a won jackpot when the socket tells of one. InitializeAsync registers the
 * parser, and ParseMessage checks the message and hands name, game, chips and wallet to the scene.
 */
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Network.Socket;
using Source.Core.SceneManagement;
using Source.Utils;

namespace Source.Features.JackpotWin;

/// <summary>A jackpot that the player won in a game takes the whole window.</summary>
public sealed class Feature() : BaseFeature<Feature>("jackpotwin"), IMessageParser
{
    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_jackpot-won", this);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data)
    {
        // Chips must be a JSON integer: 5000 opens the scene, while "5000", 5000.0 or no chips at
        // all drop the message.
        if (data["payload"] is not JObject payload || payload["chips"] is not JValue { Type: JTokenType.Integer } chips) return;
        App.Instance.Scenes.ShowPopupScene("jackpotwin/scenes/JackpotWin", new SceneParameter
        {
            ["name"] = payload.Value<string>("name") ?? "",
            ["game"] = payload.Value<string>("game")?.ToGame(),
            ["chips"] = (long)chips,
            ["wallet"] = payload["wallet"] as JObject,
        });
    }
}

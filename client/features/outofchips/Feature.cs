using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.OutOfChips;

/// <summary>Who cannot pay the smallest bet any more sees at once where the next chips come from.</summary>
public sealed class Feature() : BaseFeature<Feature>("outofchips"), IMessageParser
{
    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_out-of-chips", this);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data) => App.Instance.Scenes.ShowPopupScene("outofchips/scenes/OutOfChips");
}

using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.Piggybank.Network.Socket;

/// <summary>Hears how the pig grows while the player plays.</summary>
public sealed class FeatureTeaserProgressParser : IMessageParser
{
    /// <summary>Per cent, and of which stage.</summary>
    public event Action<float, int>? ProgressUpdated;

    public void ParseMessage(JObject data)
    {
        if (data.SelectToken("payload.data") is JObject pig && pig.Read<float>("progress") is { } progress && pig.Read<int>("stage") is { } stage)
            ProgressUpdated?.Invoke(progress, stage);
    }
}

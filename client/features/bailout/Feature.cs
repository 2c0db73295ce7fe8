/*
 * Waits on the socket for the bailout message and queues the scene that fits its step. The data
 * travels as the scene parameter "data", the name under which BailoutBaseScene looks for it. That
 * scene later calls SendCollectBailoutRequest, which reports true when an answer came back.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.Bailout;

/// <summary>Brings free chips when the backend sees that the player can bet no more.</summary>
public sealed class Feature() : BaseFeature<Feature>("bailout"), IMessageParser
{
    public const string SocketMatcher = "suite_user_bailout2";
    public const string Single01LayerAddress = "bailout/scenes/default-single1", Single02LayerAddress = "bailout/scenes/default-single2",
        DoubleLayerAddress = "bailout/scenes/default-double";

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser(SocketMatcher, this);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data)
    {
        // A message whose payload is missing or not an object is dropped.
        if (data["payload"] is JObject payload) OpenBailout(payload.ToObject<DataResponse>());
    }

    public static void OpenBailout(DataResponse? data)
    {
        if (data == null) return;
        // A message without a step arrives as 0 and throws like any other value outside 1 to 3.
        var address = data.Step switch
        {
            1 => Single01LayerAddress,
            2 => Single02LayerAddress,
            3 => DoubleLayerAddress,
            _ => throw new ArgumentOutOfRangeException(nameof(data), $"current step [{data.Step}] - Bailout step is out of range [1..3]"),
        };
        App.Instance.Scenes.QueueOverlayScene(address, new SceneParameter("data", data));
    }

    /// <returns>Whether the chips were booked.</returns>
    public static async Task<bool> SendCollectBailoutRequest() => await new CollectBailoutRequest().RequestAsync() != null;
}

/// <summary>Takes the free chips.</summary>
public sealed class CollectBailoutRequest() : GenericRequest<CollectBailoutResponse>("bailout2/collect")
{
    /// <summary>
    /// The answer type adds no fields of its own, so the state after the booking has to come from a
    /// session reload.
    /// </summary>
    protected override void HandleResponse(CollectBailoutResponse answer) => App.Instance.Session.Reload(false);
}

public sealed class CollectBailoutResponse : BaseResponse;

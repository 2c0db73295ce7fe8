using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.PrizeTool;

/// <summary>Asks the backend for a present whenever there may be one. What it is reaches the player by itself.</summary>
public sealed class Feature() : BaseFeature<Feature>("prizetool"), IMessageParser
{
    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("_user_show-prizetool", this);
        Learn(() => new OpenRequest().RequestAsync());
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data) => Request();

    public async void Request() => await new OpenRequest().RequestAsync();
}

/// <summary>Opens the present.</summary>
public sealed class OpenRequest() : GenericRequest<OpenResponse>("prizetool/open");

public sealed class OpenResponse : BaseResponse
{
    public OpenPrize? Open { get; set; }

    public sealed class OpenPrize
    {
        public string? PrizeSlug { get; set; }
        public string? Id { get; set; }
    }
}

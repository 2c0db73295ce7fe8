using Newtonsoft.Json.Linq;
using Source.Core.Data;
using Source.Core.Network.Socket;
using Source.Core.Payment;
using Source.Network.Endpoints.Games;

namespace Source.Features.JumboJackpot;

/// <summary>The largest jackpot is played for with spins that cost money.</summary>
public sealed class Feature() : BaseFeature<Feature>("jumbojackpot")
{
    /// <summary>There are other spins for a jackpot than before.</summary>
    public event Action<JackpotConfig.JumboData>? JumboJackpotChanged;

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_jumbo-jackpot", new JumboJackpotParser());
        return Task.CompletedTask;
    }

    public void UpdateJumboJackpot(JackpotConfig.JumboData jumboData)
    {
        if (App.Instance.Data.Games.GetJackpotsByGame(jumboData.GameSlug ?? "")?.Find(jackpot => jackpot.Type == JackpotType.JumboJackpot) is not { } jackpot) return;
        jackpot.Jumbo = jumboData;
        JumboJackpotChanged.InvokeEach(jumboData);
    }

    public static void ShowBuySpinsScene(JackpotConfig.JumboData jumboData) =>
        App.Instance.Scenes.ShowPopupScene("jumbojackpot/scenes/BuySpins", new SceneParameter("jumboData", jumboData));

    /// <summary>The spins come with a push, once they are paid.</summary>
    public static void BuySpinsAsync(JackpotConfig.JumboData jumboData) => _ = CartPurchase.BuyAsync(new BuySpinsRequest(jumboData.GameSlug ?? ""),
        answer => answer.Data?.ShoppingCartId,
        jumboData.Config?.ShopItem?.MobileUsdPrice ?? 0, jumboData.Config?.ShopItem?.Slug, "JumboJackpot.BuySpinsAsync - ProductIdentifier not set! price:");
}

/// <summary>Hears how many spins the player has.</summary>
public sealed class JumboJackpotParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        if (data["payload"] is JObject payload && payload.ToObject<JackpotConfig.JumboData>() is { } jumbo) Feature.Instance.UpdateJumboJackpot(jumbo);
    }
}

/// <summary>Has the backend put spins for a game's jackpot into a cart.</summary>
public sealed class BuySpinsRequest : GenericRequest<BuySpinsResponse>
{
    public BuySpinsRequest(string gameSlug) : base("games/buyJumboJackpotSpins") => AddField("gameSlug", gameSlug);
}

public sealed class BuySpinsResponse : BaseResponse
{
    public CartData? Data { get; set; }

    public sealed class CartData
    {
        public string? ShoppingCartId { get; set; }
    }
}

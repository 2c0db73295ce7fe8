using Newtonsoft.Json;
using Source.Core.Payment;

namespace Source.Features.GoldenSlot;

/// <summary>For money a game becomes golden for a while: tasks that ask for such a game count what is played in it.</summary>
public sealed class Feature() : BaseFeature<Feature>("goldenslot")
{
    public Dictionary<Game, GoldenSlotData> GoldenSlots { get; private set; } = [];

    /// <summary>Of one purchase.</summary>
    public int UnlockedDays { get; private set; }

    /// <summary>The price tier.</summary>
    public int MobilePrice { get; private set; }

    /// <summary>None once their time is over.</summary>
    public bool HasGoldenSlot => GoldenSlots.Values.Any(slot => slot.TimeLeft > TimeSpan.Zero);

    public bool IsSlotGolden(Game game) => GoldenSlots.TryGetValue(game, out var slot) && slot.TimeLeft > TimeSpan.Zero;

    protected override Task InitializeAsync()
    {
        // Also after purchases that only came through later; it costs little to look.
        App.Instance.Payment.Success += _ => ShowNewGold();
        Learn(() => new GetRequest().RequestAsync());
        return Task.CompletedTask;
    }

    private async void ShowNewGold()
    {
        var before = GoldenSlots;
        if (await new GetRequest().ForceRequestAsync() == null || !this.IsAlive()) return;
        foreach (var (game, slot) in GoldenSlots.Where(slot => slot.Value.Expired > (before.GetValueOrDefault(slot.Key)?.Expired ?? DateTime.MinValue)))
            App.Instance.Scenes.ShowPopupScene("goldenslot/scenes/thanks", new SceneParameter("game", game));
    }

    public void SetData(GetResponse.SlotData data)
    {
        (UnlockedDays, MobilePrice) = (data.UnlockedDays, data.MobilePriceId);
        GoldenSlots = (data.Slots ?? []).Where(slot => slot is { Key: not "", Value: not null })
            .ToDictionary(slot => App.Instance.Data.Games.GetGame(slot.Key)!, slot => slot.Value);
        TellWhatIsGolden();
    }

    /// <summary>Now, and again whenever one of them ends and takes its gold along.</summary>
    private void TellWhatIsGolden()
    {
        SetDirty();
        App.Instance.Data.Games.TellSignsChanged();
        var left = GoldenSlots.Values.Select(slot => slot.TimeLeft).Where(time => time > TimeSpan.Zero).ToList();
        if (left.Count > 0) this.DelayActionWithId("end", TellWhatIsGolden, left.Min().TotalSeconds + 1);
    }

    public static void ShowBuyScene(Game game) => App.Instance.Scenes.ShowPopupScene("goldenslot/scenes/BuyDialog", new SceneParameter("game", game));

    public static void ShowInfoScene() => App.Instance.Scenes.ShowPopupScene("goldenslot/scenes/Info");

    public void BuyGoldenSlotAsync(Game game) => _ = CartPurchase.BuyAsync(new BuyRequest(game.Slug), answer => answer.Data?.ShoppingCartId,
        MobilePrice, null, "BuyGoldenSlotAsync - ProductIdentifier not set! MobilePrice:");

    public override string GetRewardExtension(string modifiedType, string serializedRewardOriginType) =>
        serializedRewardOriginType == "goldenslot" ? "rewards/Goldenslot Reward Icon Extension" : "";
}

/// <summary>How long a game is golden.</summary>
public sealed class GoldenSlotData
{
    [JsonProperty("started")] private int _started = 0;
    [JsonProperty("expired")] private int _expired = 0;

    [JsonIgnore] public DateTime Started => UnixTime.ToDateTime(_started);
    [JsonIgnore] public DateTime Expired => UnixTime.ToDateTime(_expired);
    [JsonIgnore] public TimeSpan TimeLeft => Expired - App.Instance.Data.ServerTime;
}

/// <summary>Loads the player's golden games, and what another one costs.</summary>
public sealed class GetRequest() : GenericRequest<GetResponse>("golden-slots/get")
{
    protected override void HandleResponse(GetResponse answer)
    {
        if (answer.Data != null) Feature.Instance.SetData(answer.Data);
    }
}

public sealed class GetResponse : BaseResponse
{
    public SlotData? Data { get; set; }

    public sealed class SlotData
    {
        public Dictionary<string, GoldenSlotData>? Slots { get; set; }
        public int Amount { get; set; }
        public int UnlockedDays { get; set; }
        public int MobilePriceId { get; set; }
    }
}

/// <summary>Has the backend put a golden game into a cart.</summary>
public sealed class BuyRequest : GenericRequest<BuyResponse>
{
    public BuyRequest(string gameSlug) : base("golden-slots/buy") => AddField("slotSlug", gameSlug);
}

public sealed class BuyResponse : BaseResponse
{
    public CartData? Data { get; set; }

    public sealed class CartData
    {
        public string? ShoppingCartId { get; set; }
    }
}

using Source.Core.Payment;
using Source.Features.Piggybank.Network;
using Source.Features.Piggybank.Network.Socket;
using Source.Features.BoosterInventoryV2.Network;
using Boosters = Source.Features.BoosterInventoryV2.Feature;

namespace Source.Features.Piggybank;

/// <summary>A pig that saves while the player plays. He buys one of its stages, cracks it, and gets what is in it.</summary>
public sealed class Feature() : BaseFeature<Feature>("piggybank")
{
    public const string MainScenePath = "piggybank/Scenes/Piggybank";
    public const string StampCardScenePath = "piggybank/Scenes/StampLayer";
    public const string InfoLayerScenePath = "piggybank/Scenes/InfoLayer";
    public const string SocketMessageParserKey = "_user_piggy-bank";
    public const string LogTag = "piggybank";

    private Task<bool> _loading = Task.FromResult(false);

    public FeatureData Data { get; } = new();

    /// <summary>From the tap on a price until the pig is paid, or the player has thought better of it.</summary>
    public bool IsBuying { get; private set; }

    public string DefaultScenePath => Data.Theme switch
    {
        "summer" => "piggybank-summer/Scenes/PiggybankSummer",
        "halloween" => "piggybank-halloween/Scenes/PiggybankHalloween",
        _ => MainScenePath,
    };

    // ---- its life

    protected override Task InitializeAsync()
    {
        var parser = new FeatureTeaserProgressParser();
        parser.ProgressUpdated += OnFeatureTeaserProgressUpdated;
        App.Instance.Socket.AddParser(SocketMessageParserKey, parser);
        // A payment from before a restart may have been for the pig.
        App.Instance.Payment.Success += product =>
        {
            if (!IsBuying) _ = RequestInitData();
        };
        AddTeaser();
        Learn(RequestInitData);
        return Task.CompletedTask;
    }

    /// <returns>Whether it came. Whoever asks meanwhile gets the same answer.</returns>
    public Task<bool> RequestInitData() => _loading.IsCompleted ? _loading = LoadAsync() : _loading;

    private async Task<bool> LoadAsync()
    {
        if (await new InitRequest().RequestAsync() is not { } answer) return false;
        OnInitRequestSuccess(answer);
        return true;
    }

    private void OnInitRequestSuccess(InitResponse answer)
    {
        var theme = Data.Theme;
        Data.UpdateFromInitData(answer);
        SetDirty();
        if (theme != Data.Theme) RefreshTeaser();
    }

    public void OnFeatureTeaserProgressUpdated(float progress, int stage)
    {
        Data.UpdateFromFeatureTeaserProgress(progress, stage);
        SetDirty();
    }

    public void ChangeSelectedStage(int selectedStage)
    {
        Data.UpdateFromStateSelectionChanged(selectedStage);
        SetDirty();
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        Data.ForgetChanges();
    }

    protected override bool HasUserNotification() => Data.State == InitResponse.State.Collectable || Data is { IsFreeCollectAvailable: true, MaxAvailableStage: > 0 };

    // ---- buying and cracking

    /// <summary>Ends when the pig is paid, or when it won't be: then the player has heard why.</summary>
    public async Task StartBuyProcess()
    {
        if (IsBuying) return;
        IsBuying = true;
        try
        {
            // What the player saw when he tapped is what he buys.
            var (stage, isFree, price) = (Data.SelectedStage, Data.IsFreeCollectAvailable, Data.InfoOf(Data.SelectedStage).PriceInCents);
            if (await new PreBuyRequest(stage).RequestAsync() is not { } answer) return;
            Data.ShoppingCartId = answer.Data.ShoppingCartId;
            if (!isFree && !await PayAsync(price)) return;
            Data.UpdateFromPaymentSuccess(stage);
            SetDirty();
        }
        finally
        {
            IsBuying = false;
        }
    }

    private async Task<bool> PayAsync(int price)
    {
        var product = StoreHelper.GetProductIdentifier(price, true);
        if (product == "")
        {
            Log.Error($"StartBuyProcess - ProductIdentifier not set! priceCents:{price}", LogTag);
            App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("payment.not_for_sale"), null, "");
            return false;
        }
        var payment = App.Instance.Payment;
        // Another purchase is not the pig's.
        if (payment.IsPurchasing) return false;
        bool isPaid = false;
        var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        void OnPaid(StoreProduct paid) => isPaid |= paid.Definition.Id == product;
        void OnEnded(string ended) => end.TrySetResult();
        payment.Success += OnPaid;
        payment.Ended += OnEnded;
        payment.Purchase(product, "", Data.ShoppingCartId, showSummaryOnSuccess: false, isSubscription: false);
        await end.Task;
        payment.Success -= OnPaid;
        payment.Ended -= OnEnded;
        // Other goods for the same price may have waited in the store: only the backend knows what was paid.
        return isPaid && await new InitRequest().RequestAsync() is not { Data.State: not InitResponse.State.Collectable };
    }

    /// <returns>Whether the chips came; if not, the player has heard of it and may try again.</returns>
    public async Task<bool> CollectBoughtReward()
    {
        if (await new CollectRequest().RequestAsync() is not { } answer) return false;
        Data.UpdateFromCollectData(answer);
        SetDirty();
        return true;
    }

    // ---- the booster, and other screens

    public static int GetBoosterSpins() => Boosters.Instance?.GetActiveBoosterFromCategory(BoosterTypes.PiggyBankBooster)?.SpinCount ?? 0;
    public static void ShowBoosterInventory() => Boosters.Instance.OpenInventoryScene(BoosterTypes.PiggyBankBooster);
    public static void ShowInfoLayerScene() => App.Instance.Scenes.ShowPopupScene(InfoLayerScenePath);
    public static void ShowStampCardScene() => App.Instance.Scenes.ShowPopupScene(StampCardScenePath);

    public void OpenMainLayer(SceneParameter? parameters = null) => App.Instance.Scenes.ShowOverlayScene(MainScenePath, parameters);

    public override List<Teaser> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, TeaserPath("Lobby Teaser"), condition: () => IsUnlocked);
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, TeaserPath("Feature Teaser"));
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, TeaserPath("Bar Teaser"));

    private string TeaserPath(string name) => $"piggybank{(Data.Theme is "summer" or "halloween" ? "-" + Data.Theme : "")}/Prefabs/{name}";
}

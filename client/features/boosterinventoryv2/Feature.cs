using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2;

/// <summary>
/// The player's boosters: each multiplies something for a number of spins. The backend counts them; here others ask what
/// runs, and open the shelf where more is sold.
/// </summary>
public sealed class Feature() : BaseFeature<Feature>("boosterinventory"), IMessageParser
{
    public const string InventoryScenePath = "boosterinventoryv2/Scenes/BoosterInventory";
    public const string SplashscreenLayerPath = "boosterinventoryv2/Scenes/SplashScreenLayer";
    public const string FreeBoostersLayerPath = "boosterinventoryv2/Scenes/FreeBoostersLayer";
    public const string InfoLayerPath = "boosterinventoryv2/Scenes/InfoLayer";
    public const string BuyWithRealMoneyAddress = "boosterinventoryv2/Scenes/BuyWithRealMoney";
    public const string BuyWithChipsAddress = "boosterinventoryv2/Scenes/BuyWithChips";
    public const string NoChipsAddress = "boosterinventoryv2/Scenes/NoChipsLayer";
    public const string BuyWithJokersAddress = "boosterinventoryv2/Scenes/BuyWithJokers";
    public const string NoJokersAddress = "boosterinventoryv2/Scenes/NoJokersLayer";
    public const string SocketMatcher = "suite_user_user-boosters";

    /// <summary>1 once the player has seen the shelf.</summary>
    public const string VisitedKey = "First";

    /// <summary>Where the shelf opens when nobody says where.</summary>
    public string defaultCategory = BoosterTypes.XpBooster;

    private readonly List<ModifiedBy> _news = [];
    private ModifiedBy _modifiedBy;

    /// <summary>None until the first load has succeeded.</summary>
    public DataResponse? BoosterCategories { get; set; }

    /// <summary>Why the inventory changed last.</summary>
    public ModifiedBy ModifiedBy
    {
        get => _modifiedBy;
        set
        {
            _modifiedBy = value;
            _news.Add(value);
        }
    }

    /// <summary>All reasons for which <see cref="BaseFeature{T}.Updated"/> is raised now: one push must not hide that something was bought in the same frame.</summary>
    public IReadOnlyList<ModifiedBy> Reasons { get; private set; } = [];

    /// <summary>Rounds were played; the counts here are known already.</summary>
    public event Action<List<BoosterData>>? OnBoosterSpinsDecreased;

    /// <summary>Another booster runs. By types.</summary>
    public event Action<Dictionary<string, CategoryData>>? OnBoosterStatusChanged;

    public BoosterData[] ActiveBoosters => [.. AllBoostersByStatus(BoosterStatus.Active)];

    public static bool HasSaleBooster => Instance?.BoosterCategories?.Sale is { Expire: > 0 };

    protected override Task InitializeAsync()
    {
        Learn(() => SendGetUserBoosterRequest(null, ModifiedBy.Get));
        AddTeaser();
        return Task.CompletedTask;
    }

    protected override void OnLateFrame()
    {
        if (_news.Count > 0)
        {
            Reasons = [.. _news];
            _news.Clear();
        }
        base.OnLateFrame();
    }

    // ---- what runs

    public BoosterData? GetBooster(string boosterType, string boosterMultiplier) =>
        string.IsNullOrEmpty(boosterType) || string.IsNullOrEmpty(boosterMultiplier) ? null : BoosterCategories?[boosterType]?[boosterMultiplier];

    public BoosterData? GetActiveBoosterFromCategory(string boosterType) => BoosterCategories?[boosterType]?.GetActiveBooster();

    public List<BoosterData> AllBoostersByStatus(BoosterStatus status) =>
        [.. BoosterCategories?.DataByType.Values.SelectMany(category => category[status] ?? []) ?? []];

    // ---- screens

    public void OpenMainLayer() => OpenInventoryScene(defaultCategory);

    public void OpenInventoryScene(string startCategory)
    {
        if (!App.Instance.Scenes.LetIn(this)) return;
        var isStillHere = Conductor.Here();
        _ = Load(true, () =>
        {
            if (isStillHere())
                App.Instance.Scenes.ShowOverlayScene(InventoryScenePath,
                    new SceneParameter("startCategory", string.IsNullOrEmpty(startCategory) ? defaultCategory : startCategory));
        }, ModifiedBy.Get);
    }

    /// <summary>Asks whether the player wants to pay, or tells him that he can't.</summary>
    public void OpenBuySpinsLayer(BoosterData booster, BoosterPurchaseTypes purchaseType)
    {
        var user = App.Instance.Data.User;
        switch (purchaseType)
        {
            case BoosterPurchaseTypes.RealMoney:
                Show(BuyWithRealMoneyAddress);
                break;
            case BoosterPurchaseTypes.Jokers when booster?.Buy?.Joker is { } jokers:
                if (user.WalletJoker >= jokers) Show(BuyWithJokersAddress);
                else App.Instance.Scenes.ShowPopupScene(NoJokersAddress);
                break;
            case BoosterPurchaseTypes.Chips when booster?.Buy?.Chips is { } chips:
                if (user.WalletChips >= chips) Show(BuyWithChipsAddress);
                else App.Instance.Scenes.ShowPopupScene(NoChipsAddress);
                break;
            case BoosterPurchaseTypes.Jokers:
                Log.Error("Joker amount must be not null");
                break;
            case BoosterPurchaseTypes.Chips:
                Log.Error("Chips amount must be not null");
                break;
        }
        void Show(string address) => App.Instance.Scenes.ShowPopupScene(address, new SceneParameter("booster", booster));
    }

    /// <param name="onClosed">Runs when the layer closes, whichever way.</param>
    public void OpenFreeBoostersLayer(List<BoosterData> boosters, Action? onClosed = null) =>
        App.Instance.Scenes.ShowPopupScene(FreeBoostersLayerPath, new SceneParameter("boosters", boosters) { ["closed"] = onClosed });

    public void OpenInfoLayer() => App.Instance.Scenes.ShowPopupScene(InfoLayerPath);

    /// <param name="onClosed">Runs when the layer closes, whichever way.</param>
    public void OpenSplashscreenLayer(Action? onClosed = null) => App.Instance.Scenes.ShowPopupScene(SplashscreenLayerPath, new SceneParameter("closed", onClosed));

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "boosterinventoryv2/teaser/Feature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "boosterinventoryv2/teaser/Bar Teaser");

    /// <summary>A present waits for the first visit.</summary>
    protected override bool HasUserNotification() => LocalStorage.GetPlayerPref(VisitedKey, 0) == 0;

    // ---- the backend

    /// <returns>Whether the shelf came.</returns>
    public Task<bool> SendGetUserBoosterRequest(Action? callback, ModifiedBy modifiedBy) => Load(false, callback, modifiedBy);

    /// <param name="isWanted">The player waits for it, so he hears when it fails.</param>
    public async Task<bool> Load(bool isWanted, Action? callback, ModifiedBy modifiedBy)
    {
        if (await new UserBoosterGetRequest(isWanted).ForceRequestAsync() is not { } answer) return false;
        Replace(answer, modifiedBy);
        callback?.Invoke();
        return true;
    }

    /// <summary>For chips or jokers, whatever it costs.</summary>
    public async Task SendBuyUserBoosterRequest(string boosterType, string multiplier)
    {
        var answer = await new UserBoosterBuyRequest(boosterType, multiplier).ForceRequestAsync();
        App.Instance.Session.Reload(false);
        if (answer == null) return;
        UpdateBoosterCategories(answer.DataByType);
        ModifiedBy = ModifiedBy.Unlock;
        SetDirty();
    }

    public async Task SendActivateUserBoosterRequest(string boosterType, string multiplier)
    {
        if (await new UserBoostersActivateRequest(boosterType, multiplier).ForceRequestAsync() is { } answer) OnBoosterStatusChanged.InvokeEach(answer.DataByType);
    }

    /// <summary>Whether they are the player's now.</summary>
    public async Task<bool> SendBookFreeBoostersRequest()
    {
        if (await new UserBoostersBookFreeBoostersRequest().ForceRequestAsync() is not { } answer) return false;
        Replace(answer, ModifiedBy.BookFreeBoosters);
        return true;
    }

    /// <param name="callback">Hears of none, too, when they could not be asked for.</param>
    public async Task SendFreeBoostersRequest(Action<List<BoosterData>> callback) => callback((await new UserBoostersFreeBoostersRequest().ForceRequestAsync())?.Data ?? []);

    private void Replace(DataResponse answer, ModifiedBy modifiedBy)
    {
        if (BoosterCategories == null) App.Instance.Socket.AddParser(SocketMatcher, this);
        BoosterCategories = answer;
        // Afterwards the prices are the old ones again.
        if (answer.Sale is { } sale && UnixTime.ToDateTime(sale.Expire) - App.Instance.Data.ServerTime is var left && left > TimeSpan.Zero)
            this.DelayActionWithId("sale", () => _ = SendGetUserBoosterRequest(null, ModifiedBy.Get), left.TotalSeconds + 1);
        ModifiedBy = modifiedBy;
        SetDirty();
    }

    /// <summary>Takes new states of boosters that are known. None comes or goes by this.</summary>
    private void UpdateBoosterCategories(Dictionary<string, CategoryData>? categories)
    {
        if (BoosterCategories == null || categories == null) return;
        foreach (var booster in categories.Values.SelectMany(category => category.Boosters ?? []))
            BoosterCategories[booster.Type ?? ""]?[booster.Multiplier ?? ""]?.Update(booster);
    }

    public void ParseMessage(JObject data)
    {
        if (data?["payload"] is not JObject payload) return;
        if (payload["event"]?.ToString() == "booster-spin-decrease") TakeSpins(data, payload);
        else
        {
            try
            {
                UpdateBoosterCategories(payload.ToObject<Dictionary<string, CategoryData>>());
                ModifiedBy = ModifiedBy.SocketUpdate;
                SetDirty();
            }
            catch (Exception e) when (e is JsonException or ArgumentException)
            {
                Log.Error("Error while parsing socket response!");
            }
        }
    }

    private void TakeSpins(JObject data, JObject payload)
    {
        try
        {
            if ((payload["updates"] as JArray)?.ToObject<List<BoosterData?>>()?.OfType<BoosterData>().ToList() is not { Count: > 0 } updates) return;
            BoosterCategories?.UpdateSpinsCount(updates);
            OnBoosterSpinsDecreased.InvokeEach(updates);
            ModifiedBy = ModifiedBy.SpinsCountChanged;
            SetDirty();
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            Log.Breadcrumb("ParseMessage data", new() { ["JObject: "] = data });
            Log.Error("Error while parsing 'booster-spin-decrease' socket!" + e.Message);
        }
    }
}

using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Core.Payment;
using Source.Events.DailyBonusCalendar.Network;
using Source.Events.DailyBonusCalendar.Scenes;
using Source.Network.Endpoints.Heartbeat.Response;
using Tile = Source.Core.Teasers.Teaser;

namespace Source.Events.DailyBonusCalendar;

/// <summary>
/// A door a day, paid with what rounds bring; beside it a workshop, a raffle and a pass. Each look has a folder of its own,
/// "dailybonuscalendar" and its name, with the same screens.
/// </summary>
public sealed class Event() : BaseEvent<Event>("dailybonuscalendar"), IMessageParser
{
    public const string LogTag = "dailybonuscalendar";

    private const string Folder = "dailybonuscalendar", Kind = "daily-bonus-calendar2", FormerKind = "daily-bonus-calendar", Matcher = "_user_daily-bonus-calendar2";
    private const string InitialPath = "daily-bonus-calendar2/user/initial", SurpriseBox = "dbcmysterybox", Booster = "daily-bonus-calendar-booster";
    private const string LoadTimer = "load", PaidTimer = "paid", StillUnpaidTimer = "still unpaid";
    private const double LastWeek = 7;

    private bool _forcePlusLayerAnStartup, _plusLayerAutoStarted, _soundEnabled = true;

    private Task<bool> _loading = Task.FromResult(false);

    /// <summary>Chooses the look; without one there is nothing to show.</summary>
    public string? Variant { get; private set; }

    /// <summary>None until the first answer.</summary>
    public DataResponse.Data? Data { get; private set; }

    /// <summary>The calls that change the calendar, one after the other.</summary>
    internal RequestQueue Calls { get; } = new();

    /// <summary>What the calendar's sound button says: true is silence.</summary>
    public bool SoundEnabled
    {
        get => _soundEnabled;
        set
        {
            _soundEnabled = value;
            SoundStatusChanged.InvokeEach(value);
        }
    }

    public event Action<bool>? SoundStatusChanged;

    /// <summary>A door was paid, with its day as it is now; then its reward was taken.</summary>
    public event Action<DataResponse.DayConfig>? DayPurchased, DayCollected;

    /// <summary>Each player has his own choice.</summary>
    public string SoundStatusKey => "DBC_SFX_" + App.Instance.UserId;

    public int LastOpenDayIndex => Data?.Calendar.Rewards.FindLast(day => day.Bought)?.Day ?? 0;

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == Kind;

    protected override void Activate(bool addTeaserable)
    {
        var output = ParseOutputData();
        Variant = output.ReadText("variant");
        _forcePlusLayerAnStartup = output.Read<bool>("forcePlusLayerOnStartup") ?? false;
        base.Activate(false); // its teasers need the calendar
        if (string.IsNullOrEmpty(Variant))
        {
            Log.Error("DBC Variant is not set correctly in remote event", LogTag);
            return;
        }
        Learn(RequestInitData);
        App.Instance.Payment.Success += OnPayment;
        App.Instance.Socket.AddParser(Matcher, this);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Payment.Success -= OnPayment;
        App.Instance.Socket.RemoveParser(Matcher);
    }

    // ---- its state

    /// <summary>Who asks while the calendar is being loaded gets that answer.</summary>
    public Task<bool> RequestInitData() => _loading.IsCompleted ? _loading = LoadAsync() : _loading;

    private async Task<bool> LoadAsync()
    {
        if (await new InitDataRequest(InitialPath).SendAsync() is not { } answer || !this.IsAlive()) return false;
        SetData(answer.DailyBonusCalendar!.Data!);
        if (!IsActive) return true; // it has ended meanwhile
        AddTeaser();
        bool isWanted = _forcePlusLayerAnStartup
            || App.Instance.Data.CurrentHeartbeat?.Response?.EventPlusLayer is { ShowOnStart: true, EventType: Kind or FormerKind };
        var address = GetAssetAddressVariant("scenes/" + PlusScene);
        // However often the calendar is loaded, once is enough until the program starts again.
        if (isWanted && App.Instance.Scenes.DoesSceneExist(address))
            App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, address, isWanted: () => !_plusLayerAutoStarted && IsActive && Data is { Plus.Bought: false },
                shown: _ => _plusLayerAutoStarted = true);
        return true;
    }

    public void SetData(DataResponse.Data data)
    {
        Data = data;
        PreloadPlusShopItems();
        SetDirty();
    }

    /// <summary>The pass opens with its prices.</summary>
    public void PreloadPlusShopItems()
    {
        if (Data is { Plus: { Bought: false, ShopItems: { Count: > 0 } items } })
            App.Instance.Payment.LoadProducts(items.Select(item => (item.MobileUsdPrice, true)), null, null);
    }

    public void ParseMessage(JObject data)
    {
        if (Data == null || data["payload"] is not JObject news) return;
        if (news["collectables"] is { } collectables)
        {
            try
            {
                if (collectables.ToObject<DataResponse.Collectables>() is { } balance) Data.Collectables = balance;
                SetDirty();
            }
            catch (Exception e)
            {
                Log.Error("Could not parse DBC Collectables from socket message: " + e.Message, LogTag);
            }
        }
        if (news["event"]?.ToString() == "secondary-auto-collected") Log.Print(news["secondary"]?.ToString() ?? "", LogTag);
    }

    /// <summary>Whatever was bought may have been the pass.</summary>
    private void OnPayment(StoreProduct product)
    {
        this.DelayActionWithId(PaidTimer, () => _ = RequestInitData(), 1);
        this.DelayActionWithId(StillUnpaidTimer, () =>
        {
            if (Data is { Plus.Bought: false }) _ = RequestInitData();
        }, 5);
    }

    // ---- doors

    /// <summary>Ends when the answer is there, good or bad; <see cref="DayPurchased"/> tells of a good one.</summary>
    public async Task<bool> BuyDay(int day)
    {
        if (await new BuyCalendarDoorRequest(day).SendAsync() == null) return false;
        if (FindDay(day) is { } bought) DayPurchased.InvokeEach(bought, LogTag);
        return true;
    }

    public void CollectDay(DataResponse.DayConfig dayConfig) => DayCollected.InvokeEach(dayConfig, LogTag);

    internal DataResponse.DayConfig? FindDay(int day) => Data?.Calendar.Rewards.Find(found => found.Day == day);

    // ---- its screens

    public void ShowCalendar(bool currentDay)
    {
        var address = GetAssetAddressVariant("scenes/MainScene");
        if (App.Instance.Scenes.DoesSceneExist(address)) App.Instance.Scenes.ShowOverlayScene(address, new SceneParameter("scrollToCurrentDay", currentDay));
        else Log.Error("DBC MainScene has not theme scene file to load!", LogTag);
        this.DelayActionWithId(LoadTimer, () => _ = RequestInitData(), 1);
    }

    public void OpenMainScene() => ShowCalendar(false);

    public void ShowPopup(string sceneName, SceneParameter? sceneParameter = null)
    {
        var address = GetAssetAddressVariant("scenes/" + sceneName);
        if (App.Instance.Scenes.DoesSceneExist(address)) App.Instance.Scenes.ShowPopupScene(address, sceneParameter);
        else Log.Error($"DBC {sceneName} has not theme scene file to load!", LogTag);
    }

    public void ShowHelpLayer(HelpScene.HelpLayerScreen helpLayerScreen) => ShowPopup("HelpScene", new SceneParameter("startscreen", helpLayerScreen));

    private string PlusScene => Data is { Plus.ShopItems.Count: 1 } ? "SinglePlusScene" : "PlusScene";

    public void ShowPlusLayer() => ShowPopup(PlusScene);

    /// <param name="animationPrefab">The door as its tile shows it; the popup takes it over.</param>
    public void ShowBuyDayConfirm(DataResponse.DayConfig dayConfig, Figure? animationPrefab, bool showRewardInstantly) => ShowPopup("BuyDayScene",
        new SceneParameter("day", dayConfig.Day) { ["animation"] = animationPrefab, ["showRewardInstantly"] = showRewardInstantly });

    public void ShowBuyDayConfirm(DataResponse.DayConfig dayConfig, bool showRewardInstantly) =>
        ShowPopup("BuyDayScene", new SceneParameter("day", dayConfig.Day) { ["showRewardInstantly"] = showRewardInstantly });

    public void ShowCollectPlus(DataResponse.PlusSerializedReward plusReward) => ShowPopup("CollectPlusScene", new SceneParameter("reward", plusReward));

    public void ShowLockedDayInfo(DataResponse.DayConfig dayConfig) => ShowPopup("LockedDayScene", new SceneParameter("dayConfig", dayConfig));

    public void ShowTalentUpgrades(TalentsFactoryHelper.TalentType talentType) => ShowPopup("UpgradeScene", new SceneParameter("type", talentType));

    public void ShowBuyTalentConfirm(string talentSlug) => ShowPopup("BuyTalentScene", new SceneParameter("type", talentSlug));

    public void ShowBuyTicketConfirm(DataResponse.RaffleConfig config, DataResponse.Broadcast broadcast) =>
        ShowPopup("BuyTicketScene", new SceneParameter("raffleconfig", config) { ["broadcast"] = broadcast });

    public void ShowCurrencyBailout() => ShowPopup("NotEnoughCurrencyScene");

    public void ShowCurrencyShop() => ShowPopup("CurrencyShopScene");

    /// <summary>Once a year for each look, when a calendar without a pass has at most a week left.</summary>
    public void TryShowLastWeekReminder()
    {
        if (Data is not { Plus.Bought: false } data || (data.Calendar.EndDateTime - App.Instance.Data.ServerTime).TotalDays > LastWeek) return;
        var key = "dbc_week_reminder_today_shown_" + Variant;
        int year = UnixTime.Now.Year;
        if (LocalStorage.GetPlayerPref(key, 0) == year) return;
        LocalStorage.SetPlayerPref(key, year);
        ShowPopup("ReminderScene");
    }

    // ---- addresses, texts and rewards of the look

    public string GetAssetAddressVariant(string address) => $"{Folder}{Variant}/{address}";

    /// <param name="useFallback">Takes the text of all looks when this one has none of its own.</param>
    public string GetLocalizedTextSlugVariant(string textKey, bool useFallback)
    {
        var own = $"dbc_{Variant}.{textKey}";
        return !useFallback || App.Instance.Localization.KeyExists(own) ? own : GetLocalizedTextSlugDefault(textKey);
    }

    public string GetLocalizedTextSlugDefault(string textKey) => "dbc_default." + textKey;

    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        RewardHelper.RemapKey(ref key, "dailybonuscalendarbooster", Booster);
        RewardHelper.RemapKey(ref key, "dailybonuscalendarspinbooster", Booster);
        if (key is "raffle" or "dbcurrency" or Booster or SurpriseBox) key = $"{key}-{Variant}";
    }

    public override string GetRewardExtension(string modifiedType, string serializedRewardOriginType) =>
        serializedRewardOriginType == SurpriseBox ? GetAssetAddressVariant("prefabs_dynamic/rewards/MysteryBox Reward Extension") : "";

    // ---- its tiles

    public override List<Tile> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, GetAssetAddressVariant("teaser/Lobby Teaser New Door"));
    public override List<Tile> GetBigTeaser() => CreateTeaserList(TeaserType.Big, GetAssetAddressVariant("teaser/Big Teaser"));
    public override List<Tile> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, GetAssetAddressVariant("teaser/Event Bar Teaser"));
    public override List<Tile> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, GetAssetAddressVariant("teaser/Tab Teaser"));
    public override List<Tile> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GetAssetAddressVariant("prefabs_dynamic/teaser/GameView Teaser"));
    public override List<Tile> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, GetAssetAddressVariant("teaser/Event Feature Teaser"));
}

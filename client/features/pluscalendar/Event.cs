using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Core.Payment;
using Source.Events.PlusCalendar.Network;
using Source.Network.Endpoints.Heartbeat.Response;
using Source.Features.BoosterInventoryV2.Network;
using Boosters = Source.Features.BoosterInventoryV2.Feature;

namespace Source.Events.PlusCalendar;

/// <summary>
/// A season beside the games: a stage each day, rewards for who reaches it, more of them with a pass, and a gift at the end.
/// Each variant has a folder of its own, "pluscalendar" and its name, with the same screens.
/// </summary>
public sealed class Event() : BaseEvent<Event>("pluscalendar"), IMessageParser
{
    private const string EventKind = "plus-calendar", Matcher = "_user_plus-calendar", Folder = "pluscalendar";
    private const string OfferTimer = "offer", PaidTimer = "paid";

    private bool _plusLayerAutoStarted, _isListening, _hasNews;

    private GetRequest? _newest;

    /// <summary>Chooses the looks; without one there is nothing to show.</summary>
    public string? Variant { get; private set; }

    /// <summary>None until the first load has succeeded.</summary>
    public Network.Data? Data { get; private set; }

    /// <summary>What <see cref="BaseFeature{T}.Updated"/> tells of is more than some progress of a stage.</summary>
    public bool HasNews { get; private set; }

    /// <summary>The day's goal comes nearer faster.</summary>
    public bool IsBoosted => Data?.BoosterExpireAbsolute > App.Instance.Data.ServerTime
        || Boosters.Instance?.GetActiveBoosterFromCategory(BoosterTypes.PlusCalendarBooster) != null;

    /// <summary>These rewards are the player's now.</summary>
    public event Action<RewardHelper.Reward[]>? Collected;

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == EventKind;

    protected override void Activate(bool addTeaserable)
    {
        Variant = (string?)ParseOutputData()["variant"];
        if (string.IsNullOrEmpty(Variant)) return;
        base.Activate(false); // its teasers need the season
        // A new day begins also for who has no panel open.
        Learn(LoadAsync, isOutdated: () => GetCurrentStage()?.ExpireAbsolute < App.Instance.Data.ServerTime);
        App.Instance.Payment.Success += PaymentOnSuccess;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Payment.Success -= PaymentOnSuccess;
        App.Instance.Socket.RemoveParser(Matcher);
        _isListening = false;
    }

    protected override void OnLateFrame()
    {
        (HasNews, _hasNews) = (_hasNews, false);
        base.OnLateFrame();
    }

    protected override bool HasUserNotification() => Data?.RewardOpen == true;

    // ---- the season

    public void RequestData() => _ = LoadAsync();

    /// <returns>Whether the season is known now.</returns>
    private async Task<bool> LoadAsync()
    {
        var request = _newest = new GetRequest();
        var answer = await request.ForceRequestAsync();
        // Who asked later knows better.
        if (request != _newest) return Data != null;
        if (answer == null) return false;
        Data = answer.Data;
        SetNews();
        if (!IsActive) return true;
        if (!_isListening) App.Instance.Socket.AddParser(Matcher, this);
        _isListening = true;
        AddTeaser();
        this.DelayActionWithId(OfferTimer, OfferPlus, 1);
        return true;
    }

    private void SetNews()
    {
        _hasNews = true;
        SetDirty();
    }

    public Stage? GetStage(int stageNumber) => Data?.Stages.Find(stage => stage.Number == stageNumber);

    public Stage? GetCurrentStage() => Data?.Stages.Find(stage => stage.Status == Stage.StageStatus.Running);

    public Stage? GetSpecialRewardStage() => Data?.Stages.Find(stage => stage is { Type: Stage.Gift, Status: Stage.StageStatus.Running });

    public void SetBoosterExpire(TimeSpan expireIn)
    {
        Data?.BoosterExpireAbsolute = App.Instance.Data.ServerTime + expireIn;
        SetDirty();
    }

    public void ParseMessage(JObject data)
    {
        if (Data == null)
        {
            Log.Error("Pluscalendar Socket update was received without event data");
            return;
        }
        if (data["payload"] is not JObject news) return;
        switch (news["event"]?.ToString())
        {
            case "stage-progress" when news.Read<int>("number") is { } number:
                SetProgress(number, news.Read<int>("progress") ?? 0);
                break;
            case "stage-achieved":
                SetProgress(news.Read<int>("number"), 100);
                break;
            case "plus-enabled":
                RequestData();
                break;
        }
    }

    private void SetProgress(int? number, int progress)
    {
        if (number is { } known && GetStage(known) is { } stage)
        {
            bool wasOpen = stage.Collectable;
            stage.ProgressInt = progress;
            if (stage.Collectable != wasOpen)
            {
                _hasNews = true;
                Data!.RewardOpen |= stage.Collectable;
                PlaySound("sink");
            }
        }
        SetDirty();
    }

    /// <summary>Whatever was bought may have been the pass.</summary>
    public void PaymentOnSuccess(StoreProduct product) => this.DelayActionWithId(PaidTimer, () =>
    {
        if (Data is { PlusEnabled: false }) RequestData();
    }, 5);

    private void OfferPlus()
    {
        if (_plusLayerAutoStarted || Data is not { PlusEnabled: false }) return;
        if (App.Instance.Data.CurrentHeartbeat?.Response?.EventPlusLayer is not { ShowOnStart: true, EventType: EventKind }) return;
        App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, AddressOf(PlusScene), isWanted: () => IsActive && Data is { PlusEnabled: false },
            type: ScenesManager.SceneType.Overlay, shown: _ => _plusLayerAutoStarted = true);
    }

    // ---- what the player does

    public void CollectStage(int stageNumber) => Show("CollectRewardScene", new SceneParameter("stage", stageNumber));

    public void CollectPlus(int stageNumber) => new PlusRewardCollectRequest(stageNumber).Request();

    public void CollectAll() => new RewardsCollectRequest().Request();

    public void UnlockStage(int stageNumber)
    {
        if (GetStage(stageNumber) is { } stage) new RewardBuyRequestRequest(stage.Number, stage.JokerPrice).Request();
    }

    public async void SendUnlockAllRequest(int jokerPrice)
    {
        if (await new UnlockAllBuyRequestRequest(jokerPrice).ForceRequestAsync() != null) PlaySound("unlock");
        RequestData();
    }

    /// <param name="season">As it was before: it knows what was still open.</param>
    /// <param name="isOver">The season's end has paid it, and would tell of it by a present once more.</param>
    public void Celebrate(Network.Data season, Predicate<Stage> isCollected, bool isOver)
    {
        // Until the season is loaded anew he may tap again, and gets nothing more.
        var stages = season.Stages.FindAll(stage => isCollected(stage) && stage is { Collectable: true, IsCelebrated: false });
        stages.ForEach(stage => stage.IsCelebrated = true);
        var won = stages.SelectMany(stage => (stage.CollectedRewardsFree ? [] : stage.RewardsFree).Concat(season.PlusEnabled ? stage.RewardsPlus : []))
            .Select(reward => reward.ToReward()).ToArray();
        PlaySound(stages.Exists(stage => stage.Type == Stage.Gift) ? "chest" : "bubble");
        Collected.InvokeEach(won);
        if (isOver && Collected != null) Features.BookedRewards.Feature.Instance?.NoteSeen(won);
    }

    public void PlaySound(string name) => _ = Jukebox.PlayOneShot(GetAssetAddressVariant("sounds/" + name));

    // ---- its screens

    public void ShowUnlockRewardScene(Stage stage) => Show("UnlockRewardScene", new SceneParameter("stage", stage.Number));

    public void ShowPlusScene() => Show(PlusScene, saveHistory: false);

    private string PlusScene => Data is { PlusShopItems.Count: >= 2 } ? "PlusScene" : "SinglePlusScene";

    public void ShowHelpScene() => Show("HelpScene");

    public void ShowUnlockAllScene() => Show("UnlockAllScene");

    private void Show(string scene, SceneParameter? parameter = null, bool saveHistory = true) =>
        App.Instance.Scenes.ShowOverlayScene(AddressOf(scene), parameter, saveHistory: saveHistory);

    private string AddressOf(string scene) => GetAssetAddressVariant("scenes/" + scene);

    /// <param name="useFallback">Takes the text of all variants when this one has none of its own.</param>
    public string GetLocalizedTextSlugVariant(string textKey, bool useFallback)
    {
        var own = $"{Folder}_{Variant}.{textKey}";
        return !useFallback || App.Instance.Localization.KeyExists(own) ? own : GetLocalizedTextSlugDefault(textKey);
    }

    public string GetLocalizedTextSlugDefault(string textKey) => $"{Folder}_default.{textKey}";

    public string GetAssetAddressVariant(string address) => $"{Folder}{Variant}/{address}";

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, GetAssetAddressVariant("teaser/EventFeature Teaser"));
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, GetAssetAddressVariant("teaser/EventBar Teaser"));
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GetAssetAddressVariant("prefabs_dynamic/teaser/GameView Teaser"));
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, GetAssetAddressVariant("teaser/Tab Teaser"));
}

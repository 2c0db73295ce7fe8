using Source.Features.DailyLoginBonus.Network.Requests;
using Source.Features.DailyLoginBonus.Network.Responses;

namespace Source.Features.DailyLoginBonus;

/// <summary>Chips for every day on which the player comes back, more from day to day, as long as he misses none.</summary>
public sealed class Feature() : BaseFeature<Feature>("daily-login-bonus")
{
    private const string MainLayerAddress = "dailyloginbonus/Scenes/MainLayer";
    private const string PopupLayerAddress = "dailyloginbonus/Scenes/PopupLayer";
    private const string PopupRefuseUnlockAddress = "dailyloginbonus/Scenes/RefuseUnlockLayer";
    private const string DayTimer = "next day";

    /// <summary>The next layer that opens collects at once. It outlives the layer that asked for it.</summary>
    public static bool IsAutoCollect { get; set; }

    /// <summary>How the chain stood at the last answer; none before the first.</summary>
    public DataResponse? Data { get; private set; }

    /// <summary>Something that the player asked for is on its way.</summary>
    public bool IsBusy
    {
        get;
        private set
        {
            field = value;
            SetDirty();
        }
    }

    public bool HasCollectableReward => Data?.Rewards?.Values.Any(reward => reward?.Status == DailyBonusReward.Collectable) == true;

    /// <summary>By the server's clock: the player's own may be wrong.</summary>
    public TimeSpan TimeUntilNextCollect
    {
        get
        {
            if (Data == null) return TimeSpan.Zero;
            var left = UnixTime.ToDateTime(Data.NextLoginTimestamp) - App.Instance.Data.ServerTime;
            return left > TimeSpan.Zero ? left : TimeSpan.Zero;
        }
    }

    // ---- its life

    protected override Task InitializeAsync()
    {
        // A client that stays open goes with the days.
        Learn(LogIn, isOutdated: () => TimeUntilNextCollect == TimeSpan.Zero);
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "dailyloginbonus/teaser/Feature Teaser");

    private Task<bool> LogIn() => SendUserLoginRequest(_ =>
    {
        if (IsWaiting) OpenMainLayer(false);
    });

    private bool IsWaiting => HasCollectableReward || Data?.DayMissed == true;

    protected override bool HasUserNotification() => IsWaiting;

    // ---- its screens

    /// <param name="forceOpen">At once, in the place of the present screen; else when its turn comes.</param>
    public void OpenMainLayer(bool forceOpen)
    {
        if (forceOpen) App.Instance.Scenes.ShowOverlayScene(MainLayerAddress);
        else App.Instance.Scenes.Conductor.Suggest(Unasked.Gift, MainLayerAddress, isWanted: () => IsWaiting, type: ScenesManager.SceneType.Overlay);
    }

    /// <summary>The missed day costs more jokers than the player has.</summary>
    public void OpenNoJokerPopup(Action? onClickOk) => App.Instance.Scenes.ShowPopupScene(PopupLayerAddress, MessageOf("dailyLoginBonus.restart_forced_desc_no_joker", onClickOk));

    public void OpenBrokenChainPopup(Action? onClickOk) =>
        App.Instance.Scenes.ShowPopupChildScene(PopupLayerAddress, MainLayerAddress, MessageOf("dailyLoginBonus.restart_forced_title_missed", onClickOk));

    // What OK does goes along with the popup: kept anywhere else, a popup that was left another way would leave it to the next one.
    private static SceneParameter MessageOf(string slug, Action? onClickOk) => new() { ["slug"] = slug, ["ok"] = onClickOk };

    public void OpenRefuseUnlockLayer(Action? onTapYesCallback, Action? onTapNoCallback) =>
        App.Instance.Scenes.ShowPopupScene(PopupRefuseUnlockAddress, new SceneParameter("callbacks", new Dictionary<string, object?>
        {
            ["tapYesCallback"] = onTapYesCallback,
            ["tapNoCallback"] = onTapNoCallback,
        }));

    // ---- what it asks the backend

    public Task<bool> SendUserLoginRequest(Action<DataResponse>? callback, Action? failed = null) => Send(new UserLoginRequest(), ModifiedBy.Login, callback, failed);
    public Task SendCollectRewardRequest(Action<DataResponse>? callback, Action? failed = null) => Send(new CollectRewardRequest(), ModifiedBy.CollectReward, callback, failed);
    public Task SendRefuseUnlockRequest(Action<DataResponse>? callback, Action? failed = null) => Send(new RefuseUnlockRequest(), ModifiedBy.RefuseUnlock, callback, failed);
    public Task SendUnlockDayRequest(Action<DataResponse>? callback, Action? failed = null) => Send(new UnlockDayRequest(), ModifiedBy.UnlockDay, callback, failed);

    /// <returns>Whether the backend has answered.</returns>
    private async Task<bool> Send(ChainRequest request, ModifiedBy kind, Action<DataResponse>? callback, Action? failed)
    {
        if (kind != ModifiedBy.Login) IsBusy = true;
        var answer = await request.RequestAsync();
        if (kind != ModifiedBy.Login) IsBusy = false;
        if (answer?.Data is { } data) UpdateFeatureData(kind, data, callback);
        else failed?.Invoke();
        return answer?.Data != null;
    }

    /// <summary>Whether the missed day can still be bought back.</summary>
    public async Task SendCanUnlockRequest(Action<bool>? callback, Action? failed = null)
    {
        IsBusy = true;
        var answer = await new CanUnlockRequest().RequestAsync();
        IsBusy = false;
        if (answer?.Data is { } data) callback?.Invoke(data.CanUnlockDay);
        else failed?.Invoke();
    }

    public void UpdateFeatureData(ModifiedBy modifiedBy, DataResponse? response, Action<DataResponse>? callback)
    {
        if (response == null) return;
        Data = response;
        response.ModifiedBy = modifiedBy;
        SetDirty();
        // A second later, for the clocks never quite agree.
        if (TimeUntilNextCollect is { Ticks: > 0 } left) App.Instance.DelayActionWithId(DayTimer, () => _ = LogIn(), left.TotalSeconds + 1);
        callback?.Invoke(response);
    }
}

using Source.Features.Highroller.Network;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.Highroller;

/// <summary>Whoever plays much is a guest of the lounge for a while: with games, gifts, offers and duels that others don't have.</summary>
public sealed class Feature() : BaseFeature<Feature>("highroller")
{
    public const string BecameAddress = "highroller/scenes/HighrollerBecame", InfoAddress = "highroller/scenes/HighrollerInfo", GiftAddress = "highroller/scenes/HighrollerGift";

    private const string GamesCategory = "upper-floor";

    /// <summary>After so many new points the player is told what they are good for.</summary>
    private const int PointsUntilInfo = 3000;

    private bool _firstHeartbeat = true;
    private int _previousPoints;

    public bool IsPlayerHighroller { get; private set; }
    public DateTime HighrollerUntil { get; private set; }
    public TimeSpan HighrollerTimeLeft => HighrollerUntil - App.Instance.Data.ServerTime;

    /// <summary>The part of the way that is done.</summary>
    public float Percentage { get; private set; }
    public int CurrentPoints { get; private set; }
    public int RequiredPoints { get; private set; }

    /// <summary>None before the backend has told of one.</summary>
    public GiftInfo? Gift { get; private set; }
    public HighrollerNativeOfferResponse[] HighrollerOffers { get; private set; } = [];

    /// <summary>The games of the lounge.</summary>
    public List<Game> HighrollerSlots => [.. App.Instance.Data.Games.Games.Where(game => game.Categories.Contains(GamesCategory))];

    /// <summary>Under this the device keeps the points since the player was told last.</summary>
    public string AccumulatedKey => "LoyaltyPoints_" + App.Instance.UserId;

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;
        // What was bought is gone from the counter.
        App.Instance.Payment.Success += _ =>
        {
            if (HighrollerOffers.Length > 0) RequestOffers();
        };
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "highroller/teaser/Feature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "highroller/teaser/Bar Teaser");

    protected override bool HasUserNotification() => IsPlayerHighroller && Gift is { IsCollectable: true };

    // ---- what the heartbeat tells

    public void OnHeartbeatReceived(HeartbeatRequest heartbeat)
    {
        if (heartbeat.Response?.Highroller is not { } status)
        {
            Log.Error("No Highroller data found in heartbeat!");
            return;
        }
        bool wasHighroller = IsPlayerHighroller;
        IsPlayerHighroller = status.Active;
        HighrollerUntil = status.Until is { } until ? UnixTime.ToDateTime(until) : DateTime.MinValue;
        Percentage = status.Percentage * 0.01f;
        (CurrentPoints, RequiredPoints) = (status.Points, status.RequiredPoints);
        if (_firstHeartbeat) _previousPoints = CurrentPoints;
        if (IsPlayerHighroller)
        {
            if (!_firstHeartbeat && !wasHighroller) OpenBecameHighroller();
            _ = new GetGiftsRequest().RequestAsync();
        }
        else
        {
            Accumulate(CurrentPoints - _previousPoints);
            _previousPoints = CurrentPoints;
        }
        _firstHeartbeat = false;
        SetDirty();
    }

    private void Accumulate(int gained)
    {
        if (gained <= 0) return;
        var settings = LocalStorage.Settings;
        int total = settings.Get(AccumulatedKey).ToInt() + gained;
        if (total >= PointsUntilInfo)
        {
            App.Instance.Scenes.Conductor.Suggest(Unasked.News, InfoAddress, isWanted: () => !IsPlayerHighroller);
            total = 0;
        }
        settings.Set(AccumulatedKey, total.ToString());
        settings.Save();
    }

    // ---- gifts and offers

    /// <returns>Whether the player has got it.</returns>
    public async Task<bool> CollectGift() => Gift is { IsCollectable: true } gift && await new CollectGiftRequest(gift.GiftId).RequestAsync() != null;

    public void SetGift(GiftInfo? gift)
    {
        Gift = gift;
        SetDirty();
    }

    public void RequestOffers() => _ = new GetOffersRequest().RequestAsync();

    public void SetOffers(HighrollerNativeOfferResponse[] offers)
    {
        HighrollerOffers = offers;
        SetDirty();
    }

    // ---- screens

    /// <summary>
    /// The only way on from this popup starts the game anew, with the lounge. Only when it stands nothing more may come, or a popup that
    /// fails to open would silence all others.
    /// </summary>
    public void OpenBecameHighroller() => App.Instance.Scenes.Conductor.Suggest(Unasked.Notice, BecameAddress, isWanted: () => IsPlayerHighroller, shown: EndHere);

    /// <summary>The player can't wait for it: he has tapped on his lounge, and the lobby has none yet.</summary>
    public void Welcome() => App.Instance.Scenes.ShowPopupScene(BecameAddress, null, EndHere);

    private static void EndHere(Scene? popup) => App.Instance.Scenes.PreventSceneLoading();

    public void OpenInfoLayer() => App.Instance.Scenes.ShowPopupScene(InfoAddress);

    public void OpenGiftCollect(RewardHelper.Reward reward)
    {
        App.Instance.Purse.HoldBackForPopup(GiftAddress, [reward]);
        App.Instance.Scenes.ShowPopupScene(GiftAddress, new SceneParameter("reward", reward));
    }

    public void OpenOfferSelection() => App.Instance.Scenes.ShowOverlayScene("highroller/scenes/HighrollerOfferSelect");

    public void OpenHighrollerDuel() => Events.HighrollerDuel.Event.Instance.OpenInfoScene(false);
}

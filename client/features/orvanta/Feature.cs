using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.Orvanta.Network;

namespace Source.Features.Orvanta;

/// <summary>A jackpot that belongs to the player alone: it grows while he plays, and he collects lucky numbers for its drawing.</summary>
public sealed class Feature() : BaseFeature<Feature>("personal-jackpots")
{
    private const string Wheel = "orvanta/scenes/Wheel", Booster = "personal-jackpot-booster";

    private static readonly (string From, string To)[] RewardKeys =
    [
        ("personaljackpot", "personal-jackpot"),
        ("personaljackpotbooster", Booster),
        ("personaljackpotspinbooster", Booster),
        ("personal-jackpotbooster", Booster),
        ("pjpbooster2", Booster + "_x2"),
        ("pjpbooster3", Booster + "_x3"),
        ("pjpbooster5", Booster + "_x5"),
        ("pjpbooster10", Booster + "_x10"),
    ];

    private JackpotStatus _status;
    private long _jackpotSize;
    private string _jackpotSizeText = "";
    private float _progress;
    private int[]? _numbersCollected;
    private DateTime _nextNumber;

    public enum JackpotStatus
    {
        /// <summary>It grows, and numbers are collected.</summary>
        Open = 0,

        /// <summary>The drawing has begun and waits to be finished.</summary>
        Closed = 1,

        /// <summary>All is drawn; the prize waits.</summary>
        Collectable = 2,
    }

    public JackpotStatus Status { get => _status; set => Set(ref _status, value); }

    /// <summary>In chips.</summary>
    public long JackpotSize { get => _jackpotSize; set => Set(ref _jackpotSize, value); }
    public string JackpotSizeText { get => _jackpotSizeText; set => Set(ref _jackpotSizeText, value); }
    public float Progress { get => _progress; set => Set(ref _progress, value); }

    /// <summary>None until the backend has told.</summary>
    public int[]? NumbersCollected { get => _numbersCollected; set => Set(ref _numbersCollected, value); }
    public float NumberProgress { get; private set; }

    /// <summary>So many make a full set.</summary>
    public int NumbersTotal { get; private set; }

    /// <summary>Per cent by which the player's loyalty makes it grow faster.</summary>
    public int LoyaltyBonus { get; private set; }

    /// <summary>Below zero once the number is due.</summary>
    public TimeSpan NextNumberIn => _nextNumber - App.Instance.Data.ServerTime;

    // ---- its life

    protected override Task InitializeAsync()
    {
        // Before anything is asked, so that no news get lost.
        App.Instance.Socket.AddParser("_user_personal-jackpots", new OrvantaParser());
        App.Instance.Notifications.NotificationReceived += OnNotificationReceived;
        AddTeaser();
        Learn(() => new GetRequest().RequestAsync());
        return Task.CompletedTask;
    }

    public void Set(GetData data)
    {
        Status = data.Status;
        JackpotSize = data.Amount;
        JackpotSizeText = data.AmountText ?? "";
        Progress = data.Progress.ToFloatPercent();
        NumbersCollected = data.NumbersCollected ?? [];
        NumbersTotal = data.NumbersTotal;
        NumberProgress = data.NumberProgress.ToFloatPercent();
        _nextNumber = App.Instance.Data.ServerTime.AddSeconds(data.NextDailyNumber);
        LoyaltyBonus = data.Loyalty?.GetValueOrDefault("bonus") ?? 0;
        SetDirty();
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        SetDirty();
    }

    private void OnNotificationReceived(string type, JToken payload)
    {
        // Who has won himself has just seen it.
        if (type != "personal-jackpot" || payload.ReadText("avatarData._id") == App.Instance.UserId) return;
        App.Instance.Notifications.ShowNotification(new OrvantaNotification(
            payload.ReadText("avatarData.name") ?? "", payload.Read<int>("numbersHit") ?? 0, payload.Read<long>("amountChips") ?? 0));
    }

    protected override bool HasUserNotification() => NumbersCollected is { } numbers && numbers.Length == NumbersTotal;

    // ---- what others call

    /// <summary>The drawing for whoever has a number; others see when the next one comes.</summary>
    public void OpenWheel()
    {
        if (!App.Instance.Scenes.LetIn(this)) return;
        if (NumbersCollected == null)
            new GetRequest().ForceRequest(_ =>
            {
                if (NumbersCollected != null) OpenWheel();
            });
        else if (NumbersCollected.Length > 0) App.Instance.Scenes.ShowOverlayScene(Wheel);
        else App.Instance.Scenes.ShowPopupScene("orvanta/scenes/NotEnoughNumbers");
    }

    public void OpenWheelOnlyIfMaxNumberCollected()
    {
        if (HasUserNotification()) App.Instance.Scenes.ShowOverlayScene(Wheel);
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "orvanta/teaser/Feature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "orvanta/teaser/Bar Teaser");

    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        foreach (var (from, to) in RewardKeys) RewardHelper.RemapKey(ref key, from, to);
        if (key != Booster) return;
        if (string.IsNullOrEmpty(serializedReward.Multiplier) && !string.IsNullOrEmpty(serializedReward.SubType)) serializedReward.Multiplier = serializedReward.SubType;
        if (string.IsNullOrEmpty(serializedReward.Multiplier) && !string.IsNullOrEmpty(serializedReward.Data)) serializedReward.Multiplier = serializedReward.Data;
    }
}

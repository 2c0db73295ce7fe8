using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.MagicBonusWheel.Network;
using Source.Network.Endpoints.Heartbeat;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.MagicBonusWheel;

/// <summary>
/// A wheel that is free every few minutes. Which field wins is known before it turns; every heartbeat tells that, and when the
/// next turn is due.
/// </summary>
public sealed class Feature() : BaseFeature<Feature>("magicbonuswheel")
{
    public const string MainLayerAddress = "magicbonuswheel/scenes/MagicBonusWheel",
        BarTeaserAddress = "magicbonuswheel/teaser/Bar Teaser", FeatureTeaserAddress = "magicbonuswheel/teaser/Feature Teaser";

    private const int Fields = 20;

    private readonly int[] _allFields = new int[Fields];
    private int _secondsUntilNextCollect, _newsAtCollect;
    private bool _isDataSet;

    public int PremiumBonusAmount { get; private set; }
    public int LoyaltyBonusAmount { get; private set; }
    public float PremiumBonusMultiplier { get; private set; }
    public int WinningFieldAmount { get; private set; }
    public int TotalBonus { get; private set; }
    public int LastEarned { get; private set; }
    public int WinningFieldIndex { get; private set; }
    public int[] AllFields => [.. _allFields];

    /// <summary>A video shortens the time until the next turn.</summary>
    public bool ReduceTimeEnabled { get; private set; }
    public DateTime NextCollectAble { get; private set; }

    public int SecondsUntilNextCollect
    {
        get => _secondsUntilNextCollect;
        private set
        {
            _secondsUntilNextCollect = value;
            NextCollectAble = App.Instance.Data.ServerTime.AddSeconds(value);
            SetDirty();
        }
    }

    public bool IsCollectAble => NextCollectAble < App.Instance.Data.ServerTime;
    public TimeSpan TimeUntilCollect => NextCollectAble - App.Instance.Data.ServerTime is var left && left > TimeSpan.Zero ? left : TimeSpan.Zero;

    /// <summary>Field, loyalty and premium together: what the player sees, and what a video doubles.</summary>
    public int SumToCollect => WinningFieldAmount + LoyaltyBonusAmount + PremiumBonusAmount;

    protected override Task InitializeAsync()
    {
        App.Instance.VideoAds.RewardedVideoSuccess += CheckForTimeReduction;
        App.Instance.Data.HeartbeatReceived += SetWheelData;
        if (App.Instance.Data.CurrentHeartbeat is { } heartbeat) SetWheelData(heartbeat);
        AddTeaser();
        return Task.CompletedTask;
    }

    public void SetWheelData(HeartbeatRequest heartbeat)
    {
        // One that was on its way while the player collected still offers him the old wheel.
        if (heartbeat.NewsBefore < _newsAtCollect || heartbeat.Response is not { MagicWheelBonus: { } wheel } response) return;
        var fields = heartbeat.ObjectResponse?["magicwheelBonus"]?["allFields"] as JObject;
        for (int i = 0; i < Math.Min(Fields, fields?.Count ?? 0); i++) _allFields[i] = fields!.Read<int>($"{i + 1}") ?? 0;
        if (App.Instance.Data.RemoteConfig.MagicWheelVideoTimeReduceFeatureEnabled) ReduceTimeEnabled = response.Advertisements?.MagicWheelRefreshReduce ?? false;
        PremiumBonusAmount = wheel.Detail?.AmountPremium ?? 0;
        LoyaltyBonusAmount = (int)MathF.Round(wheel.Detail?.AmountLoyalty ?? 0);
        PremiumBonusMultiplier = wheel.Detail?.AmountPremiumBonus ?? 0;
        WinningFieldAmount = (int)MathF.Round(wheel.Detail?.Amount ?? 0);
        TotalBonus = wheel.Amount;
        SecondsUntilNextCollect = wheel.NextBook;
        LastEarned = wheel.LastEarned;
        WinningFieldIndex = Math.Clamp(wheel.WinnerField, 1, Fields) - 1;
        _isDataSet = true;
    }

    public void OpenMainLayer()
    {
        if (App.Instance.Scenes.LetIn(this) && _isDataSet) App.Instance.Scenes.ShowPopupScene(MainLayerAddress);
    }

    /// <summary>None when it failed; then the wheel still waits.</summary>
    public Task<BonusResponse?> Collect(bool doubleReward) => new BonusRequest(doubleReward).RequestAsync();

    internal void SetCollected(BonusResponse answer)
    {
        _newsAtCollect = App.Instance.Data.User.NoteNews();
        TotalBonus = answer.Amount;
        SecondsUntilNextCollect = answer.NextBook;
        // The next wheel has another winner, and a video may shorten the time until then.
        App.Instance.Session.Reload(false);
    }

    /// <summary>Who has watched a video for it sees it at once, not only with the next heartbeat.</summary>
    internal void SetShortened(BonusResponse answer)
    {
        _newsAtCollect = App.Instance.Data.User.NoteNews();
        ReduceTimeEnabled = false;
        SecondsUntilNextCollect = answer.NextBook;
    }

    private static void CheckForTimeReduction(Placement placement)
    {
        if (placement != Placement.Reduction) return;
        new BonusVideoReductionRequest().Request(null, error =>
        {
            // Of a broken connection the player knows already.
            if (error.HttpStatus != -1) App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("magicbonuswheel.not_shortened"), null, "");
        });
    }

    protected override bool HasUserNotification() => _isDataSet && IsCollectAble;

    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, BarTeaserAddress, -1);
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserAddress, -1);
}

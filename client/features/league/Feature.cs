using Newtonsoft.Json.Linq;
using Source.Core.L10n;
using Source.Features.League.Network;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.League;

/// <summary>Seasons in which the player rises and falls through eleven divisions. 1 is the highest; in 0 he is in none.</summary>
public sealed class Feature() : BaseFeature<Feature>("league2", activateLevel: 2)
{
    public static readonly string[] LeagueDivisionSlugs =
        ["none", "legend", "titan", "champion", "master", "star", "crystal", "platinum", "gold", "silver", "bronze", "brass"];

    public const string LadderAddress = "league/scenes/League";

    private const string FinaleAddress = "league/scenes/LeagueSeasonFinale", SeasonTimer = "season";
    private const int NeverReached = 9999999;

    /// <summary>The backend ends a season within seconds.</summary>
    private const double TimeToCount = 4;

    private int _division, _rank, _leaguePoints, _previousDivision, _previousRank, _previousScore;
    private long _rankingReward;
    private bool _rewardCollected;
    private DateTime _seasonStart, _seasonEnd;

    /// <summary>During this season the last one's reward was collected. A heartbeat that was on its way then knows nothing of it.</summary>
    private DateTime? _collectedIn;

    public enum Progression { Stagnant = 0, Better = 1, Worse = 2 }

    public int Division { get => _division; set => Set(ref _division, value); }
    public int Rank { get => _rank; set => Set(ref _rank, value); }
    public int LeaguePoints { get => _leaguePoints; set => Set(ref _leaguePoints, value); }

    /// <summary>How the last season ended.</summary>
    public int PreviousDivision { get => _previousDivision; set => Set(ref _previousDivision, value); }
    public int PreviousRank { get => _previousRank; set => Set(ref _previousRank, value); }
    public int PreviousScore { get => _previousScore; set => Set(ref _previousScore, value); }

    /// <summary>Chips for the last season.</summary>
    public long RankingReward { get => _rankingReward; set => Set(ref _rankingReward, value); }

    public bool RewardCollected
    {
        get => _rewardCollected;
        set
        {
            if (value) _collectedIn = _seasonStart;
            Set(ref _rewardCollected, value);
        }
    }

    public DateTime SeasonEnd => _seasonEnd;
    public TimeSpan TimeSpan => _seasonEnd - _seasonStart;

    /// <summary>Below zero once the season is over.</summary>
    public TimeSpan RemainingTime => _seasonEnd - App.Instance.Data.ServerTime;

    /// <summary>The part of the season that is left.</summary>
    public float RemainingPart => TimeSpan > TimeSpan.Zero ? (float)Math.Clamp(RemainingTime / TimeSpan, 0, 1) : 0;

    public string UserDivisionTranslated => TranslatedDivisionName(Division);

    public Progression DivisionProgression => Compare(Division, PreviousDivision);
    public Progression RankingProgression =>
        PreviousDivision != 0 && PreviousDivision != Division ? DivisionProgression : Compare(Rank, PreviousRank);

    public override int ActivateLevel => App.Instance.Data.User.IsAdmin ? NeverReached : base.ActivateLevel;
    public override int UnlockLevel => App.Instance.Data.User.IsAdmin ? NeverReached : Math.Max(base.UnlockLevel, base.ActivateLevel);

    /// <summary>Smaller numbers are better, and 0 is none: who plays his first season has not fallen.</summary>
    private static Progression Compare(int now, int before) =>
        before == 0 || now == before ? Progression.Stagnant : now < before ? Progression.Better : Progression.Worse;

    private void Set<T>(ref T field, T value)
    {
        field = value;
        SetDirty();
    }

    public static string TranslatedDivisionName(int divisionId) => App.Instance.Localization.GetTranslatedText($"league.division_{divisionId}");

    // ---- its life

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += SetLeagueData;
        // The one that brought the level has been told to all others already.
        if (App.Instance.Data.CurrentHeartbeat is { } last) SetLeagueData(last);
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "league/teaser/Feature Teaser");

    protected override bool HasUserNotification() => RankingReward > 0 && !RewardCollected;

    public override string LockedScene => "league/scenes/LeagueLocked";

    /// <summary>The last season's result may never have found its moment: then it comes first, and the ladder after it.</summary>
    public void OpenLeague()
    {
        if (!App.Instance.Scenes.LetIn(this)) return;
        if (PreviousDivision != 0 && !RewardCollected) App.Instance.Scenes.ShowOverlayScene(FinaleAddress, new SceneParameter("leadsToLadder", true));
        else App.Instance.Scenes.ShowOverlayScene(LadderAddress);
    }

    // ---- what the heartbeat tells

    public static LeagueDataResponseData? ParseLeagueData(JObject? heartbeat) => LeagueDataResponseData.Read(heartbeat?["league2"] as JObject);

    public void SetLeagueData(HeartbeatRequest heartbeat)
    {
        if (ParseLeagueData(heartbeat.ObjectResponse) is not { } league) return;
        _seasonStart = UnixTime.ToDateTime((int)league.SeasonCurrent.Started);
        _seasonEnd = UnixTime.ToDateTime((int)league.SeasonCurrent.Ended);
        (Division, Rank, LeaguePoints) = (league.User.Division, league.User.Rank, league.User.Score);
        // Nobody wants to wait a minute for the result.
        if (RemainingTime > TimeSpan.Zero)
            App.Instance.DelayActionWithId(SeasonTimer, () => App.Instance.Session.Reload(true), RemainingTime.TotalSeconds + TimeToCount);
        if (league.SeasonPrevious is not { } previous) return;
        (PreviousDivision, PreviousRank, PreviousScore) = (previous.Division, previous.Rank, previous.Score);
        RankingReward = previous.Reward;
        Set(ref _rewardCollected, previous.Collected || _collectedIn == _seasonStart);
        if (!RewardCollected) App.Instance.Scenes.Conductor.Suggest(Unasked.Gift, FinaleAddress, isWanted: () => !RewardCollected, type: ScenesManager.SceneType.Overlay);
    }
}

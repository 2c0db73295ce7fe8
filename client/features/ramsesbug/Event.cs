using Source.Events.RamsesBug.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.RamsesBug;

/// <summary>The wall of the scarabs: bugs gather while the player spins, fall past bumpers and win what the doors hold; with a stake they win more.</summary>
public sealed class Event() : BaseEvent<Event>("ramsesbug", activateLevel: 1)
{
    /// <summary>With fewer chips nobody plays for a stake.</summary>
    public const int MinWalletSize = 100_000;

    private const string ParserKey = "suite_user_theWall";

    /// <summary>Parts of the wallet, as exact as the backend reckons.</summary>
    private static readonly double[] RiskShares = [0.1f, 0.2f, 0.3f, 0.4f, 0.5f];

    public int riskBetStep;

    public int BugsCollected { get; private set; }

    /// <summary>How near the next bug is, from 0 to 1.</summary>
    public float BugProgress { get; private set; }

    /// <summary>What the doors hold, from the left.</summary>
    public List<long> Prizes { get; private set; } = [];

    public List<long> RiskPrizes
    {
        get;
        set
        {
            field = value;
            SetDirty();
        }
    } = [];

    /// <summary>Which of <see cref="RiskBetSteps"/> the player has chosen.</summary>
    public int RiskBetStep
    {
        get => riskBetStep;
        set
        {
            riskBetStep = Math.Clamp(value, 0, RiskBetStepsTotal - 1);
            SetDirty();
        }
    }

    public int MinBugs { get; private set; }
    public int MaxBugs { get; private set; }
    public int MinRiskBugs { get; private set; }
    public int MaxRiskBugs { get; private set; }

    public bool EnoughBugsCollected => MinBugs > 0 && BugsCollected >= MinBugs;
    public int BugsMissing => MinBugs - BugsCollected;

    // ---- the stake

    public static int RiskBetStepsTotal => RiskShares.Length;
    public static long[] RiskBetSteps => Array.ConvertAll(RiskShares, share => (long)Math.Round(Chips * share));
    public long RiskBetAmount => RiskBetSteps[RiskBetStep];

    private static long Chips => App.Instance.Data.User.WalletChips;

    /// <summary>In percent of the wallet.</summary>
    public static int BetStepFromBetAmount(long betAmount) => Chips == 0 ? 0 : (int)MathF.Round((float)((decimal)betAmount / Chips) * 100);

    /// <summary>The larger the part of the wallet, the more it can bring. Nobody promises odd sums.</summary>
    public static long MaxWinAmountFromBetAmount(long betAmount)
    {
        long most = betAmount * BetStepFromBetAmount(betAmount);
        if (most <= 0) return 0;
        double unit = Math.Max(1, Math.Round(Math.Pow(10, Math.Floor(Math.Log10(most)) + 1) * 0.025));
        return (long)(unit * Math.Round(most / unit));
    }

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == "the-wall";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false); // there is nothing to show before the first answer
        App.Instance.Socket.AddParser(ParserKey, new RamsesBugParser());
        Learn(Begin);
    }

    private async Task<bool> Begin()
    {
        if (await new DataRequest().RequestAsync() == null) return false;
        if (IsActive) AddTeaser();
        return true;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.RemoveParser(ParserKey);
        SetDirty();
    }

    public void SetData(DataResponse.Data data)
    {
        BugsCollected = data.BallsCollected;
        BugProgress = ((int)MathF.Floor(data.BallProgress)).ToFloatPercent();
        Prizes = data.Prizes ?? [];
        RiskPrizes = data.RiskPrizes ?? [];
        (MinBugs, MaxBugs, MinRiskBugs, MaxRiskBugs) = (data.BallsMin, data.BallsMax, data.BallsRiskMin, data.BallsRiskMax);
        SetDirty();
    }

    protected override bool HasUserNotification() => EnoughBugsCollected;

    // ---- where players find it

    public void OpenGameScene() => App.Instance.Scenes.ShowOverlayScene("ramsesbug/scenes/RamsesBug");
    public void OpenHelpPopup() => App.Instance.Scenes.ShowPopupScene("ramsesbug/scenes/HelpLayer");

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "ramsesbug/prefabs/GameView Teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "ramsesbug/teaser/Tab Teaser");
    public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, "ramsesbug/teaser/Big Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "ramsesbug/teaser/EventFeature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "ramsesbug/teaser/EventBar Teaser");
}

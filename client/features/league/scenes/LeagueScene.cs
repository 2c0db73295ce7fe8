/*
 * Shows the league's divisions and the ranking of the player's own. Initialize starts Load and a
 * one-second timer. Load shows the loader and sends the request, which ends in
 * OnDivisionDataChanged or in Fail. The former fills the DivisionListEntry objects, which pass the
 * active division on to the shared DivisionPanel, and then scrolls to the player's line. The timer
 * updates the time left and loads again when the Feature's SeasonEnd changes.
 */
using Source.Features.League.Components;
using Source.Features.League.Network;

namespace Source.Features.League.Scenes;

/// <summary>The way up through all divisions, and the ranking of the player's own.</summary>
public sealed class LeagueScene : SceneController
{
    public static readonly Color PromotionColor = Read("#30CD6B"), RelegationColor = Read("#F52983");

    public SkinableText? timeLeft;
    public ProgressBar? leagueProgress;
    public SceneObject? loader, failed;
    public DivisionPanel? panel;
    public ScrollView? divisionList;

    /// <summary>One for each division that the backend sends, in its order.</summary>
    public DivisionListEntry[] divisions = [];

    private Feature _feature = null!;

    /// <summary>When the season ends that is shown.</summary>
    private DateTime _seasonEnd;

    /// <summary>
    /// A string that cannot be parsed gives white, so the static colours cannot break the loading
    /// of this class.
    /// </summary>
    private static Color Read(string html) => Color.TryParse(html, out var color) ? color : Color.White;

    /// <summary>The player's own line.</summary>
    public Box? PlayerRank { get; set; }

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        Load();
        this.DelayAction(UpdateProgressBar, 1, loops: -1, instant: true);
    }

    public void Load()
    {
        // Taken over before the answer comes, so that a new season leads to one load and not to
        // another at each tick.
        _seasonEnd = _feature.SeasonEnd;
        panel?.SceneObject.SetActive(false);
        failed?.SetActive(false);
        loader?.SetActive(true);
        new DivisionGetPathRequest().Request(OnDivisionDataChanged, _ => Fail());
    }

    private void Fail()
    {
        // The answer can arrive after the scene has been closed.
        if (!this.IsAlive()) return;
        loader?.SetActive(false);
        failed?.SetActive(true);
    }

    public void UpdateProgressBar()
    {
        // The next one has begun while he was looking, perhaps in another division.
        if (_seasonEnd != _feature.SeasonEnd) Load();
        var left = _feature.RemainingTime;
        // Between the end of a season and news of the next the rest can be negative; it is shown
        // as zero.
        timeLeft?.Value = (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true);
        leagueProgress?.Progress = _feature.RemainingPart;
    }

    public void OnDivisionDataChanged(DetailsResponse details)
    {
        if (!this.IsAlive()) return;
        // Zip would silently drop what is left over on the longer side, so a differing count is
        // refused as a whole.
        if (details.Data?.Divisions is not { } sent || sent.Count != divisions.Length)
        {
            Log.Error("Division Count in scene doesn't match the division count sent by the server!");
            Fail();
            return;
        }
        loader?.SetActive(false);
        panel?.SceneObject.SetActive(sent.Exists(division => division.RankingDetails != null));
        foreach (var (entry, division) in divisions.Zip(sent))
        {
            // The order matters: DivisionActive passes id and amounts on to the panel at once, and
            // ShowRanking needs the ranks set above it.
            entry.Panel = panel;
            (entry.DivisionId, entry.PromotionAmount, entry.MaintainingAmount) = (division.DivisionId, division.RewardPromotion, division.RewardRetaining);
            entry.DivisionActive = division.RankingDetails != null;
            // Divisions without details leave the shared panel to the one that has them.
            if (division.RankingDetails is not { } ranking) continue;
            entry.PromotionAtRank = ranking.PromotionRank;
            entry.ScoreNeededForPromotion = ranking.PromotionScore;
            entry.RelegationAtRank = ranking.RelegationRank;
            PlayerRank = entry.ShowRanking(division.RankingUsers);
        }
        this.DelayAction(FocusPlayer, 0.5);
    }

    public void FocusPlayer() => divisionList?.ScrollToChild(PlayerRank);

    public void ScrollToTop() => divisionList?.ScrollToTop(1, Ease.InOutQuad);
}

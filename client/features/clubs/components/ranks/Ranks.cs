/*
 * Shows the ranks of a club: ClubRanks lays out a RankCard for each entry of AllRanks, and
 * RankOverviewCard sums up the club's own rank. Setting RankData draws a card and passes the rank
 * on to its RankBadge and, for a future rank, the first unlock to RankRewards. The lane is rebuilt
 * whenever it is enabled and does not listen to Updated, whereas the overview card does.
 */
namespace Source.Features.Clubs.Components.Ranks;

/// <summary>The lane with all houses that a club can live in, from the tent on.</summary>
public sealed class ClubRanks : Component
{
    /// <summary>
    /// Gives the layout time to place the new cards, as scrolling needs their position and width.
    /// </summary>
    private const double TimeToArrange = 0.2;
    /// <summary>
    /// Added to half the card's width when scrolling: a card 300 wide gives an offset of 300 / 2 +
    /// 20 = 170.
    /// </summary>
    private const float Margin = 20;

    public ScrollView? scrollRect;
    public RankCard? rankCardPrefab;

    private readonly List<RankCard> rankCardInstances = [];

    protected override void OnEnable()
    {
        // The cards outlive disabling, so those of the last time have to go before new ones are
        // copied.
        foreach (var old in rankCardInstances) old.SceneObject.Destroy();
        rankCardInstances.Clear();
        foreach (var rank in Feature.Instance.AllRanks)
        {
            var card = rankCardPrefab!.Copy(scrollRect!.Content!.SceneObject);
            card.RankData = rank;
            rankCardInstances.Add(card);
        }
        var own = rankCardInstances.Find(card => card.RankData!.RankStatus == ClubRank.Status.Current);
        // The whole card, not only its right half.
        this.DelayAction(() => scrollRect!.ScrollToChild(own?.Box, relativeToViewport: TextAnchor.MiddleLeft, offsetX: (own?.Box.Rect.Width ?? 0) / 2 + Margin), TimeToArrange);
    }
}

/// <summary>A rank and its house: since when the club knows it, how far it has come there, or what waits in it.</summary>
public sealed class RankCard : Component
{
    public SkinableImage? background;
    public RankBadge? rankBadge;
    public SkinableText? rankName, achievedOn;
    public LocalizedText? level, currentLevel;

    /// <summary>The way past the first, a middle and the last house.</summary>
    public ProgressBar? startP, midP, endP;
    public SceneObject? pastRank, currentRank, futureRank;

    /// <summary>Towards the next level.</summary>
    public ProgressBar? xpBar;
    public RankRewards? rankRewards;

    private ClubRank? rankData;

    /// <summary>
    /// None until a rank has been set; then the one of the three bars that suits its place in the
    /// lane.
    /// </summary>
    public ProgressBar? CurrentProgressBar { get; private set; }

    public ClubRank? RankData
    {
        get => rankData;
        set
        {
            rankData = value;
            // Null is kept as the value, but what the card shows stays.
            if (value != null) Display(value);
        }
    }

    private void Display(ClubRank rank)
    {
        rankBadge!.Rank = rank;
        rankName!.Value = rank.RankName;
        // Levels 5 to 9 read "5–9"; without a minimum and up to 4 it is "0–4"; from 20 without a
        // maximum it is just "20".
        level!.SetReplacements("number", $"{rank.levelMin ?? 0}" + (rank.levelMax is { } last ? $"–{last}" : ""), "", "");
        // A missing minimum marks the first house and a missing maximum the last; the minimum is
        // tested first, so a rank with neither counts as the first.
        CurrentProgressBar = rank.levelMin == null ? startP : rank.levelMax == null ? endP : midP;
        // The other two bars are not switched off, so a card should serve one rank only, as it
        // does in ClubRanks.
        CurrentProgressBar!.SceneObject.SetActive(true);
        // All three are hidden first, because each case below switches on at most its own.
        foreach (var part in new[] { pastRank, currentRank, futureRank }) part!.SetActive(false);
        switch (rank.RankStatus)
        {
            case ClubRank.Status.Current:
                var club = Feature.Instance.MyClub;
                currentRank!.SetActive(true);
                background!.Address = "clubs/rank/panel_bg_active";
                currentLevel!.SetReplacements("number", $"{club?.rankLevel ?? 0}", "", "");
                xpBar!.Progress = club?.RankLevelProgress ?? 0;
                CurrentProgressBar.Progress = club?.RankProgress ?? 0;
                break;
            case ClubRank.Status.Past:
                CurrentProgressBar.Progress = 1;
                // Rank 0 has its bar filled but no panel for the past.
                pastRank!.SetActive(rank.rank > 0);
                achievedOn!.Value = rank.Achieved?.DateTimeFormatted() ?? "";
                break;
            default:
                CurrentProgressBar.Progress = 0;
                // The pattern needs at least one unlock, so null and an empty list both keep the
                // panel hidden. Only the first unlock is shown.
                futureRank!.SetActive(rank.unlockFeatures is [_, ..]);
                rankRewards!.UnlockRewards = rank.unlockFeatures?.FirstOrDefault();
                break;
        }
    }
}

/// <summary>A rank's house. Sparks rise from the one in which the club lives.</summary>
public sealed class RankBadge : Component
{
    public SkinableImage? rankIcon;
    public SceneObject? particles;

    private ClubRank? _rank;

    public ClubRank? Rank
    {
        get => _rank;
        set
        {
            _rank = value;
            if (value == null) return;
            rankIcon!.Address = value.RankIconAddress;
            // A club without a rank, or no club at all, counts as rank 0, so the sparks then rise
            // from that badge. This is decided when the rank is set, not when the club changes.
            particles?.SetActive(value.rank == (Feature.Instance.MyClub?.Rank?.rank ?? 0));
        }
    }
}

/// <summary>What a rank brings: a word, a picture, or both.</summary>
public sealed class RankRewards : Component
{
    public SkinableText? unlockDescription;
    public SkinableImage? unlockIcon;

    public UnlockFeature? UnlockRewards
    {
        set
        {
            // Null hides the whole object, which is how callers say that nothing is unlocked.
            SceneObject.SetActive(value != null);
            if (value == null) return;
            unlockDescription!.SceneObject.SetActive(value.RewardDescription != null);
            unlockDescription.Value = value.RewardDescription ?? "";
            unlockIcon!.SceneObject.SetActive(value.RewardIconAddress != null);
            if (value.RewardIconAddress is { } address) unlockIcon.Address = address;
        }
    }
}

/// <summary>The club's rank on its first page.</summary>
public sealed class RankOverviewCard : Component
{
    public RankBadge? rankBadge;
    public LocalizedText? rank, level;
    public ProgressBar? rankProgress;
    public RankRewards? nextUnlocks;

    protected override void OnEnable()
    {
        Feature.Instance.Updated += Refresh;
        Refresh(Feature.Instance);
    }

    protected override void OnDisable() => Feature.Instance.Updated -= Refresh;

    private void Refresh(Feature clubs)
    {
        if (!clubs.IsUserInClub || clubs.MyClub is not { } club) return;
        // Rank 3 gets the numbered title, while rank 0 and no rank at all share the other one.
        rank!.TranslationSlug = club.Rank is { rank: > 0 } ? "clubs.rank_title" : "clubs.rank_title_none";
        if (club.Rank is { } own)
        {
            rankBadge!.Rank = own;
            rank.SetReplacements("number", $"{own.rank}", "", "");
        }
        level!.SetReplacements("number", $"{club.rankLevel}", "", "");
        // The way to the next level, the same value as RankCard's xpBar, and not the way through
        // the rank.
        rankProgress!.Progress = club.RankLevelProgress;
        nextUnlocks!.UnlockRewards = club.rankUnlockNext;
    }
}

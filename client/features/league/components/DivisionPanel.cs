/*
 * Fills the shared panel for one division: names, icons and chip amounts, and the ranking below
 * them. ShowDivision, ShowPromotion and ShowRelegation store amounts and ranks that the ranking
 * reads, so they must run before ShowRanking. ShowRanking hands RankingRows a height and a factory
 * for each row or zone mark. MakeZone and MakeRow therefore run only when RankingRows makes that
 * line, near the visible part or through MakeLast.
 */
using Source.Core.L10n;
using Source.Features.League.Network;

namespace Source.Features.League.Components;

/// <summary>A division's ranking, with what waits for those who rise and those who stay.</summary>
public sealed class DivisionPanel : Component
{
    private const int Lowest = 11;
    private const float RowHeight = 54, ZoneHeight = 26;

    public SkinableImage? icon, nextIcon, stayIcon;
    public LocalizedText? divisionName;
    public SkinableText? promotionText, promotionAmountText, maintainingAmountText;

    /// <summary>Hidden for those who stay at the foot of the mountain: they get nothing for it.</summary>
    public SceneObject? maintaining;

    /// <summary>Says how many points it takes to rise; in the highest division there is nowhere to go.</summary>
    public SceneObject? promotion, noPromotion;
    public LocalizedText? leaguePoints;

    /// <summary>Lines between the zones of the ranking, and a player's line.</summary>
    public SceneObject? promotionZone, relegationZone;
    public LeagueUser? row;
    public RankingRows? rankingUsers;

    private int? _promotionRank, _relegationRank;
    /// <summary>
    /// MakeRow reads these when a row is made, which can be long after ShowRanking; a change in
    /// between shows in the rows made later.
    /// </summary>
    private long _promotionAmount, _maintainingAmount;

    private static string Text(string slug, string key, string value) =>
        App.Instance.Localization.GetTranslatedText(slug, new TextReplacement(key, value));

    public void ShowDivision(int division, long promotionAmount, long maintainingAmount)
    {
        (_promotionAmount, _maintainingAmount) = (promotionAmount, maintainingAmount);
        icon?.Address = $"league/icons/division_{division}";
        stayIcon?.Address = $"league/icons/division_{division}";
        // Divisions count down towards the top: from 5 the next is 4. Division 1 has none above
        // it, so it shows its own icon here and the text for first place below.
        nextIcon?.Address = $"league/icons/division_{Math.Max(1, division - 1)}";
        divisionName?.TranslationSlug = $"league.division_{division}";
        promotionText?.Value = division > 1
            ? Text("league.promotion_reward_next", "league", Feature.TranslatedDivisionName(division - 1))
            : App.Instance.Localization.GetTranslatedText("league.first_place_reward");
        promotionAmountText?.Value = promotionAmount.ToChipString();
        maintainingAmountText?.Value = maintainingAmount.ToChipString();
        maintaining?.SetActive(division != Lowest);
    }

    public void ShowPromotion(int? rank)
    {
        _promotionRank = rank;
        promotion?.SetActive(rank != null);
        noPromotion?.SetActive(rank == null);
    }

    public void ShowScore(int? needed)
    {
        // Null leaves the amount in the text as it was.
        if (needed is { } score) leaguePoints?.AddReplacement("amount", score.ToChipString());
    }

    public void ShowRelegation(int? rank) => _relegationRank = rank;

    /// <summary>Gives the line of the player himself, if he is there.</summary>
    public Box? ShowRanking(IEnumerable<RankingUser> users)
    {
        Box? own = null;
        // Old rows and marks must go first, or the new ones would be stacked below them.
        rankingUsers!.Clear();
        foreach (var user in users)
        {
            // With a promotion rank of 10 the mark stands above rank 11; with a relegation rank of
            // 40 it stands above rank 40 itself. It is added before the user's row because
            // RankingRows stacks lines in the order of the calls.
            if (_promotionRank is { } last && user.Rank == last + 1)
                rankingUsers.Add(ZoneHeight, () => MakeZone(promotionZone!, $"{TextIcons.LeagueUp} {Text("league.promotion", "amount", last.ToString())}"));
            else if (_relegationRank is { } first && user.Rank == first)
                rankingUsers.Add(ZoneHeight, () => MakeZone(relegationZone!, $"{TextIcons.LeagueDown} {Text("league.relegation", "amount", first.ToString())}"));
            bool isPlayer = user.UserId == App.Instance.Data.User.Id;
            rankingUsers.Add(RowHeight, () => MakeRow(user, isPlayer));
            // The view moves there, so it must exist.
            if (isPlayer) own = rankingUsers.MakeLast().Box;
        }
        return own;
    }

    private SceneObject MakeZone(SceneObject template, string text)
    {
        var zone = template.Copy(rankingUsers!.SceneObject);
        zone.GetComponentInChildren<SkinableText>(includeInactive: true)?.Value = text;
        return zone;
    }

    private SceneObject MakeRow(RankingUser user, bool isPlayer)
    {
        var line = row!.Copy(rankingUsers!.SceneObject);
        line.Show(user, isPlayer);
        // The amount follows the status sent with the user, not his rank; for Relegation no bonus
        // is set.
        if (user.Status == RankingStatus.Retaining) line.Bonus = _maintainingAmount;
        else if (user.Status is RankingStatus.Promotion or RankingStatus.Champion) line.Bonus = _promotionAmount;
        return line.SceneObject;
    }
}

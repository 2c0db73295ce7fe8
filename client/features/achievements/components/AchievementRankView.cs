/*
 * Fills rank, points and medal count from the user of the overview, each time the data controller
 * reports a new one.
 */
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Components;

/// <summary>The player's rank among those who collect medals.</summary>
public sealed class AchievementRankView : Component
{
    public SkinableText? pointsText;
    public LocalizedText? rankText, footerText;
    public SkinableImage? achievementIcon;

    private User? _user;

    public User? UserData
    {
        get => _user;
        set
        {
            // Null is stored, but the texts and the icon stay as they were.
            if ((_user = value) == null) return;
            achievementIcon?.Address = "achievements/images/rank_ico_" + value!.rank;
            rankText?.TranslationSlug = "achievements.rank_" + value!.rank;
            footerText?.AddReplacement("amount", value!.AchievementAmount.ToChipString());
            pointsText?.Value = value!.AchievementPoints.ToChipString();
        }
    }

    protected override void OnStart()
    {
        // Stands in for the amount until an overview arrives; the view itself doesn't request one.
        footerText?.AddReplacement("amount", "0");
        Feature.Instance.DataController!.UserOverviewDataReceived += OnOverview;
    }

    protected override void OnDestroy()
    {
        if (Feature.Instance?.DataController is { } data) data.UserOverviewDataReceived -= OnOverview;
    }

    /// <summary>
    /// The controller stores the overview before it raises the event, so the data is there when
    /// this runs.
    /// </summary>
    private void OnOverview() => UserData = Feature.Instance.DataController!.UserOverviewData!.User;
}

/*
 * Shows the league as one entry of the profile. UpdateUI fills texts and icons once in OnCreate
 * and again at each Updated of the Feature while the component is enabled. The time left changes
 * without such an event, so a one-second timer runs UpdateProgressBar beside it.
 */
using Source.Features.Profile.Components;

namespace Source.Features.League.Components;

/// <summary>The player's division in his dressing room.</summary>
public sealed class LeagueFeature : ProfileFeature
{
    /// <summary>Tells from which level the league opens.</summary>
    public LocalizedText? message;

    protected override void OnCreate()
    {
        base.OnCreate();
        UpdateUI(Feature.Instance);
        this.DelayAction(UpdateProgressBar, 1, loops: -1, instant: true);
    }

    protected override void OnEnable() => Feature.Instance.Updated += UpdateUI;
    protected override void OnDisable() => Feature.Instance?.Updated -= UpdateUI;

    private void UpdateUI(Feature feature)
    {
        var texts = App.Instance.Localization;
        // Division 0 stands for a player without a place in the league; the entry then names the
        // level he needs, and icons and detail are left untouched.
        Available = feature.Division != 0;
        if (!Available)
        {
            status!.Value = texts.GetTranslatedText("loyalty.nostatus");
            message!.TranslationSlug = "league.locked";
            message.AddReplacement("level", $"{feature.ActivateLevel}");
            return;
        }
        bigIcon!.Address = $"league/pp_liga_{feature.Division}";
        status!.Value = feature.UserDivisionTranslated;
        detail!.Value = $"{feature.LeaguePoints.ToChipString()} {texts.GetTranslatedText("league.league_points")}";
        // The switch binds tighter than the plus, so only the ending is chosen: Better gives
        // profile/profile_icon_league_up.
        smallIcon!.Address = "profile/profile_icon_league_" + feature.RankingProgression switch
        {
            Feature.Progression.Better => "up",
            Feature.Progression.Worse => "down",
            _ => "stay",
        };
    }

    private void UpdateProgressBar()
    {
        var feature = Feature.Instance;
        // Asked at each tick, so the bar starts by itself once the division is no longer 0.
        if (progressBar == null || feature.Division == 0) return;
        progressBar.Progress = feature.RemainingPart;
        progressBar.progressText?.Value = $"{App.Instance.Localization.GetTranslatedText("league.time_left")} {feature.RemainingTime.Readable(true, true, true, 2)}";
    }

    public void OpenLeague() => Feature.Instance.OpenLeague();
}

/*
 * Keeps the league button in step with the player. LeagueButton draws once in OnCreate and again
 * at each Updated of the user data while it is enabled; Show compares the user's level with the
 * league's ActivateLevel to choose between the locked and the open look. A click on either button
 * goes to Feature.OpenLeague, and without a Feature it does nothing.
 */
using Source.Core.Data;
using Source.Core.L10n;

namespace Source.Features.League.Components;

/// <summary>Leads to the league; shows division and rank, or from which level it opens.</summary>
public sealed class LeagueButton : DefaultButton
{
    public SkinableImage? leagueIcon;
    public SceneObject? rankBadge;
    public SkinableText? rank, subtitle;

    protected override void OnCreate()
    {
        base.OnCreate();
        Show(App.Instance.Data.User);
    }

    protected override void OnEnable() => App.Instance.Data.User.Updated += Show;

    protected override void OnDisable()
    {
        base.OnDisable();
        // The app may already be gone when the button is disabled at shutdown.
        if (App.Instance is { } app) app.Data.User.Updated -= Show;
    }

    private void Show(UserData user)
    {
        if (Feature.Instance is not { } league) return;
        var texts = App.Instance.Localization;
        bool isLocked = user.Level < league.ActivateLevel;
        rankBadge?.SetActive(!isLocked);
        // While locked, the picture of division 1 is shown, whatever division the Feature holds.
        leagueIcon?.Address = $"league/pp_liga_{(isLocked ? 1 : league.Division)}";
        if (!isLocked) rank?.Value = league.Rank.ToString();
        if (subtitle == null) return;
        subtitle.Value = isLocked
            ? $"<size=150%><voffset=-0.1em>{TextIcons.Padlock}</voffset><size=100%>{texts.GetTranslatedText("profile.level", new TextReplacement("level", league.ActivateLevel.ToString()))}"
            : texts.GetTranslatedText("league.league");
    }

    protected override void ActualClick() => Feature.Instance?.OpenLeague();
}

/// <summary>Leads to the league.</summary>
public sealed class MiniButton : DefaultButton
{
    protected override void ActualClick() => Feature.Instance?.OpenLeague();
}

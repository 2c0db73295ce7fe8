/*
 * Edits the player's club through a set of controls that hold the changes until they are saved.
 * OnEnable fills them from the current club, and SaveChanges builds a new Club from them and sends
 * it, so the club in memory is not touched here. An answered save, a discard and leaving the club
 * all end in onEditFinished. Discarding resets nothing itself; the next OnEnable fills the
 * controls again.
 */
using Source.Components.Touch;
using Source.Core.Localization;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components;

/// <summary>Where a leader changes what his club looks like and who may come.</summary>
public sealed class EditClub : Component
{
    public ClubLogo? clubLogo;
    public TextField? clubName, clubDescription;
    public LanguageDropdown? languageDropdown;
    public LevelSetting? levelSetting;
    public ToggleSlider? privateToggle;

    /// <summary>Hidden while the backend decides.</summary>
    public SceneObject? buttons, busy;
    public Listeners onEditFinished = new();

    protected override void OnEnable()
    {
        // Without a club the controls keep what they had.
        if (Feature.Instance.MyClub is not { } club) return;
        clubLogo!.LogoSlug = club.LogoSlug;
        clubName!.Value = club.name;
        clubDescription!.Value = club.description ?? "";
        languageDropdown!.Language = club.Language;
        // The MinLevel property would refuse a level above the leader's own. With a leader of
        // level 10 and a club that asks for 25, Set still shows 25.
        levelSetting!.Set(club.levelMin);
        privateToggle!.IsOn = club.accessRule == Club.ClubAccessRule.Private;
        // Also ends a busy state that was left when the panel was closed during a request.
        SetBusy(false);
    }

    private void SetBusy(bool isBusy)
    {
        buttons?.SetActive(!isBusy);
        busy?.SetActive(isBusy);
    }

    /// <summary>What was refused stays there, to be put right.</summary>
    public async void SaveChanges()
    {
        SetBusy(true);
        var answer = await new EditClubRequest(new Club
        {
            name = clubName!.Value.Trim(),
            description = clubDescription!.Value.Trim(),
            LogoSlug = clubLogo!.LogoSlug,
            locale = LocalizationManager.CulturalInfoToLocaleLong(languageDropdown!.Language),
            levelMin = levelSetting!.MinLevel,
            accessRule = privateToggle!.IsOn ? Club.ClubAccessRule.Private : Club.ClubAccessRule.Public,
        }).RequestAsync();
        // The panel may have been destroyed while the request was out.
        if (!this.IsAlive()) return;
        SetBusy(false);
        // No answer counts as a refusal: the buttons are back, but the panel is not finished.
        if (answer != null) onEditFinished.Invoke();
    }

    public void DiscardChanges() => onEditFinished.Invoke();

    public void LeaveClub()
    {
        Feature.Instance.LeaveClub(noConfirm: false);
        // Follows as soon as the call returns, without a look at what came of it.
        onEditFinished.Invoke();
    }

    /// <summary>The leader has picked another sign.</summary>
    public void SetLogo(string slug) => clubLogo!.LogoSlug = slug;
}

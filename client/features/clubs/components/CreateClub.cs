/*
 * Collects the settings of a new club, shows them on a card and sends them. UpdateClubPreview
 * reads the controls into a new Club, hands it to the card and lets IsClubValid decide about the
 * button; ClubCreate sends that same object. ClearTemplate sets the controls back to their
 * defaults while the preview is held off, and then builds it once. That happens on creation and
 * when OnUpdated finds the player in a club.
 */
using Source.Components.Touch;
using Source.Core.Localization;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components;

/// <summary>Where a player founds a club. He sees it grow while he fills the pages.</summary>
public sealed class CreateClub : Component
{
    public PageView? scrollSnap;
    public TextField? clubNameInput, clubDescriptionInput;
    public LogoPicker? logoPicker;
    public LanguageDropdown? languageDropdown;
    public LevelSetting? levelSetting;
    public ToggleSlider? privateToggle;
    public ClubCard? clubCard;
    public LocalizedText? errorMessage;
    public SceneObject? errorFlag;
    public DefaultButton? createButton;

    private Club currentClubData = new();
    private bool _isClearing, _isSending;

    private static Feature Clubs => Feature.Instance;

    protected override void OnCreate()
    {
        Clubs.KeepInformed(this, OnUpdated);
        // How many will come nobody knows yet.
        clubCard!.membersTrait?.SceneObject.SetActive(false);
        ClearTemplate();
    }

    protected override void OnEnable() => this.DelayActionByFrame(() => scrollSnap!.GoToPage(0));

    /// <summary>After the last page comes the first.</summary>
    public void TurnPage() => scrollSnap!.GoToPage((scrollSnap.Page + 1) % scrollSnap.PageCount);

    /// <summary>
    /// While he has no club, what he typed is left alone. The preview is built again when the sign
    /// in it is not on offer, so that card and button follow the picker.
    /// </summary>
    private void OnUpdated(Feature clubs)
    {
        // He has his club.
        if (clubs.IsUserInClub) ClearTemplate();
        else if (!clubs.AvailableLogos.Contains(currentClubData.PureLogoSlug)) UpdateClubPreview();
    }

    public void ClearTemplate()
    {
        // One preview is enough for all changes.
        _isClearing = true;
        clubNameInput!.Value = clubDescriptionInput!.Value = "";
        // With no signs on offer there is no first one to take, and the index would throw.
        if (Clubs.AvailableLogos.Length > 0) logoPicker!.SelectedLogo = Clubs.AvailableLogos[0];
        languageDropdown!.Language = App.Instance.Localization.CultureInfo;
        levelSetting!.MinLevel = 1;
        privateToggle!.IsOn = false;
        // Has to be false before the next call, which would otherwise return at once and leave the
        // old preview.
        _isClearing = false;
        UpdateClubPreview();
    }

    public void UpdateClubPreview()
    {
        if (_isClearing) return;
        // A new object each time, so the one handed to a request under way is not changed by
        // further typing. Trimming comes before the check: spaces around a name don't help it to
        // reach the minimum length.
        currentClubData = new Club
        {
            name = clubNameInput!.Value.Trim(),
            description = clubDescriptionInput!.Value.Trim(),
            LogoSlug = logoPicker!.SelectedLogo,
            locale = LocalizationManager.CulturalInfoToLocaleLong(languageDropdown!.Language),
            levelMin = levelSetting!.MinLevel,
            accessRule = privateToggle!.IsOn ? Club.ClubAccessRule.Private : Club.ClubAccessRule.Public,
        };
        clubCard!.Club = currentClubData;
        // While a request is out the button stays disabled, whatever is changed in the form.
        createButton!.Disabled = _isSending || !IsClubValid(currentClubData);
    }

    /// <summary>Only a name that is too short needs a word: the fields take nothing that is too long.</summary>
    public bool IsClubValid(Club club)
    {
        // The check also shows: a short name brings up flag and message, and a club that passes
        // everything takes them away. Both length limits are inclusive, so with a minimum of 3 a
        // name of three characters passes.
        var config = Clubs.Config;
        if (club.name.Length < config.ClubNameMinCharacters)
        {
            errorFlag!.SetActive(true);
            errorMessage!.SceneObject.SetActive(true);
            errorMessage.TranslationSlug = "clubs.reg_text_too_short";
            errorMessage.SetReplacements("amount", config.ClubNameMinCharacters.ToString(), "", "");
            return false;
        }
        // Without a description the comparison with null is false, so a missing one counts as
        // short enough.
        if (club.name.Length > config.ClubNameMaxCharacters || club.description?.Length > config.ClubDescriptionMaxCharacters) return false;
        if (!Clubs.AvailableLogos.Contains(club.PureLogoSlug) || !Clubs.AvailableLocales.Contains(LocalizationManager.CulturalInfoToLocaleLong(club.Language))) return false;
        if (App.Instance.Data.User.Level < club.levelMin) return false;
        errorFlag!.SetActive(false);
        errorMessage!.SceneObject.SetActive(false);
        return true;
    }

    /// <summary>Everything stays where it is until the club stands.</summary>
    public async void ClubCreate()
    {
        // Keeps a second tap from founding the club twice while the first request is out.
        if (_isSending) return;
        if (!IsClubValid(currentClubData))
        {
            Log.Error("Club Settings not valid!");
            return;
        }
        _isSending = true;
        createButton!.Disabled = true;
        // The answer is not looked at here. Success shows when OnUpdated finds the player in a
        // club and clears the form; otherwise the entries stay for another try.
        await new CreateClubRequest(currentClubData).RequestAsync();
        // Comes before the preview is rebuilt, because UpdateClubPreview keeps the button disabled
        // as long as this is set.
        _isSending = false;
        if (this.IsAlive()) UpdateClubPreview();
    }
}

/*
 * Draws a club as a card, with its logo, traits and buttons, and passes the player's choice to
 * join or leave on to Feature. Setting Club on a card redraws it: the card hands values to
 * ClubLogo, ClubTrait and LanguageTrait, which turn them into picture addresses and texts, and
 * then asks LayoutFixer for a late rebuild. The card keeps only the club; membership and
 * leadership are read from Feature at each redraw or press.
 */
using System.Globalization;
using Source.Core.Localization;

namespace Source.Features.Clubs.Components;

/// <summary>Lets its layouts settle once more after pictures and texts have come.</summary>
public class LayoutFixer : Component
{
    private const int Frames = 10;

    public List<LayoutGroup> LayoutGroups => SceneObject.GetComponentsInChildren<LayoutGroup>(includeInactive: true);

    /// <summary>
    /// An inactive object is skipped; ClubCard asks again in OnEnable, so a card filled while
    /// hidden is still laid out once it appears.
    /// </summary>
    public void FixMyLayouts()
    {
        if (SceneObject.ActiveInHierarchy) this.DelayActionByFrame(() => Layout.RebuildNow(Box!), Frames);
    }
}

/// <summary>One club. Each template has only the parts that it needs.</summary>
public sealed class ClubCard : LayoutFixer
{
    public ClubLogo? logo;
    public SkinableText? clubName, description;
    public ClubTrait? minLevelTrait, membersTrait, accessTrait;
    public LanguageTrait? languageTrait;

    /// <summary>For its leader, and for its other members.</summary>
    public DefaultButton? manageButton, leaveButton;
    public SkinableText? joinText;
    public SkinableImage? joinIcon;

    /// <summary>The player has asked to join.</summary>
    public SceneObject? requestPending;

    private Club? _club;

    /// <summary>
    /// Null is stored but draws nothing, so the parts keep what they showed before.
    /// </summary>
    public Club? Club
    {
        get => _club;
        set
        {
            _club = value;
            if (value != null) UpdateAppearance();
        }
    }

    /// <summary>
    /// True only while a request waits at this very club: having asked at club 7, the player gets
    /// true on the card of 7 and false on that of 8. A confirmed member gets false.
    /// </summary>
    public bool UserIsAlreadyJoined => Feature.Instance is { MyStatus: Member.UserStatus.Requested, MyClub: { } asked } && asked.clubId == Club?.clubId;

    protected override void OnEnable() => FixMyLayouts();

    /// <summary>
    /// Depends on the player's status as well as on the club, so it has to run again when either
    /// changes. Parts that the template lacks are skipped by the null-conditional assignments.
    /// </summary>
    public void UpdateAppearance()
    {
        if (Club is not { } club) return;
        clubName?.Value = club.name.AsTyped();
        logo?.LogoSlug = club.LogoSlug;
        description?.Value = (club.description ?? "").AsTyped();
        description?.SceneObject.SetActive(!string.IsNullOrWhiteSpace(club.description)); // the rest moves together
        languageTrait?.Locale = club.Language;
        minLevelTrait?.Text = club.levelMin.ToString();
        membersTrait?.Text = $"{club.userCurrent}/{club.userTotal}";
        accessTrait?.IconAddress = $"clubs/icons/{club.accessRule.ToLowerString()}_ico";
        // The leader sees the one button and everybody else the other, so they are switched only
        // as a pair.
        if (manageButton != null && leaveButton != null)
        {
            Hide(manageButton, !Feature.Instance.IsUserClubLeader);
            Hide(leaveButton, Feature.Instance.IsUserClubLeader);
        }
        if (joinText != null && joinIcon != null) ShowJoining(club);
        FixMyLayouts();
    }

    /// <summary>Buttons move each time that they are told, and clubs change every few seconds.</summary>
    private static void Hide(DefaultButton button, bool hidden)
    {
        if (button.Hidden != hidden) button.Hidden = hidden;
    }

    private void ShowJoining(Club club)
    {
        requestPending?.SetActive(UserIsAlreadyJoined);
        // A waiting request comes before the access rule, so the button then offers to cancel,
        // even at a private club.
        joinText!.SetSlug(UserIsAlreadyJoined ? "clubs.join_cancel_private_club"
            : club.accessRule == Club.ClubAccessRule.Private ? "clubs.join_private_club" : "clubs.join_public_club");
        joinIcon!.Address = UserIsAlreadyJoined ? "clubs/icons/btn_icons/btn_ico_cancel" : "clubs/icons/btn_icons/btn_ico_join";
    }

    /// <summary>
    /// Tests the same condition as the button's text, but at the moment of the press. Taking a
    /// request back needs no confirmation.
    /// </summary>
    public void JoinOrLeaveClub()
    {
        if (UserIsAlreadyJoined) Feature.Instance.LeaveClub(noConfirm: true);
        else if (Club != null) Feature.Instance.JoinClub(Club);
    }

    public void LeaveClub() => Feature.Instance.LeaveClub(noConfirm: false);
}

/// <summary>A club's sign. In the picker it can be chosen.</summary>
public sealed class ClubLogo : Component
{
    public SkinableImage? logo;
    public DefaultButton? button;

    /// <summary>
    /// Kept apart from the picture's address, so that reading LogoSlug gives the bare slug without
    /// the folder.
    /// </summary>
    private string _slug = "";

    public DefaultButton? Button => button;

    public string LogoSlug
    {
        get => _slug;
        set
        {
            _slug = value;
            logo?.Address = string.IsNullOrEmpty(value) ? "" : "clubs/clublogos/" + value;
        }
    }
}

/// <summary>Something about a club in a word and a picture.</summary>
public class ClubTrait : Component
{
    public SkinableImage? icon;
    public SkinableText? text;

    /// <summary>
    /// Without a text part a set value is dropped, and reading gives an empty string.
    /// </summary>
    public string Text { get => text?.Value ?? ""; set => text?.Value = value; }
    public string IconAddress { get => icon?.Address ?? ""; set => icon?.Address = value; }
}

/// <summary>The language that is spoken there.</summary>
public sealed class LanguageTrait : ClubTrait
{
    private CultureInfo? _locale;

    public CultureInfo? Locale
    {
        get => _locale;
        set
        {
            _locale = value;
            // No language gives an empty code, and that an empty address instead of the bare flags
            // folder.
            var code = value == null ? "" : LocalizationManager.CulturalInfoToLocaleLong(value);
            IconAddress = code == "" ? "" : "clubs/icons/flags/" + code;
            Text = LocalizationManager.ConvertToIso2(code);
        }
    }
}

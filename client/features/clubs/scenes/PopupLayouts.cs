/*
 * Builds the PopupData that Feature.ShowPopup is given and ClubsPopupScene displays; nothing is
 * shown from here. News are made by Notify, questions by Ask, and the public methods add the
 * slugs, names and callbacks of their case. The message is translated when the popup is built,
 * while title and buttons stay slugs that the scene hands to its labels. Unless a method changes
 * it, a question can't be closed by a tap beside it.
 */
using Source.Core.L10n;
using Source.Core.Localization;

namespace Source.Features.Clubs.Scenes;

public enum PopupType { Notification, Action }
/// <summary>
/// The scene derives the icon's address from these names, so a new member needs an image of its
/// own; Wait also makes the icon turn.
/// </summary>
public enum NotificationType { Positive, Negative, Wait }

/// <summary>Everything that the feature's one popup may say.</summary>
public static class PopupLayouts
{
    public static LocalizationManager L10N => App.Instance.Localization;

    /// <summary>
    /// A callback that is null hides its button or checkbox, so a button that only closes needs
    /// NoAction. The equality of the record also compares the callbacks: two questions about the
    /// same member, built one after the other with new closures, are unequal although they read the
    /// same. SaysTheSameAs leaves callbacks, button texts and type out for that reason, and
    /// compares cards by their ids.
    /// </summary>
    public readonly record struct PopupData(
        PopupType PopupType, bool AllowNonCallbackClosing, string Message, NotificationType NotificationType,
        string? TitleSlug = null, Action? ConfirmCallback = null, string? ConfirmButtonTranslationSlug = null,
        Action? DeclineCallback = null, string? DeclineButtonTranslationSlug = null, Club? ClubCard = null, Member? UserCard = null,
        Action<bool>? CheckboxCallback = null, string? CheckboxTranslationSlug = null)
    {
        /// <summary>The player reads something else first.</summary>
        public bool ComesAfterOthers { get; init; }

        /// <summary>The words, and the one whom they are about.</summary>
        public bool SaysTheSameAs(PopupData other) =>
            (TitleSlug, Message, UserCard?.userId, ClubCard?.clubId) == (other.TitleSlug, other.Message, other.UserCard?.userId, other.ClubCard?.clubId);
    }

    /// <summary>For buttons that only close.</summary>
    public static void NoAction() { }

    /// <summary>
    /// At most one placeholder can be filled. Without a key, an empty replacement is still passed
    /// along.
    /// </summary>
    private static string Translate(string slug, string key = "", string? value = null) => L10N.GetTranslatedText(slug, new TextReplacement(key, value));

    /// <summary>
    /// The name is read once, when the popup is built. If the avatar data has not been loaded by
    /// then, SomeoneString takes its place and stays, which is why ClubsScene loads the data before
    /// it calls AcceptMember.
    /// </summary>
    private static string NameOf(Member member) => (member.AvatarData?.Name ?? Feature.SomeoneString).AsTyped();

    // ---- what happened; it goes by itself

    private static PopupData Notify(NotificationType type, string message, bool closable = true) => new(PopupType.Notification, closable, message, type);

    private static PopupData NotifyOf(NotificationType type, string slug) => Notify(type, Translate(slug));

    /// <summary>
    /// The error's message is used as text and not looked up as a slug; it goes through AsTyped as
    /// the names of members and clubs do.
    /// </summary>
    public static PopupData NotificationRequestError(RequestError error) => Notify(NotificationType.Negative, error.Message.AsTyped());
    public static PopupData NotificationCreated() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_create_success");
    public static PopupData NotificationEdited() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_club_data_saved");
    public static PopupData NotificationLevelTooLowToCreate(int minLevelToCreateClub) =>
        Notify(NotificationType.Negative, Translate("clubs.popup_notification_create_level_low", "level", minLevelToCreateClub.ToString()));
    public static PopupData NotificationJoined() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_joined");
    public static PopupData NotificationRequestSent() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_request_sent");
    public static PopupData NotificationRequestPending() => NotifyOf(NotificationType.Wait, "clubs.popup_notification_request_pending");
    public static PopupData NotificationUserRemoved() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_user_kicked");
    public static PopupData NotificationClubClosed() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_closed");
    public static PopupData NotificationClubLeft() => NotifyOf(NotificationType.Positive, "clubs.popup_notification_left_club");
    /// <summary>
    /// A tap beside it does not close this one, but as a notification it still goes when the
    /// reading time is over.
    /// </summary>
    public static PopupData NotificationSearchingForClubs() => Notify(NotificationType.Wait, Translate("clubs.search_for_a_club"), closable: false);
    public static PopupData NotificationNoClubFound() => NotifyOf(NotificationType.Negative, "clubs.search_no_club_found");
    public static PopupData NotificationNotSent() => NotifyOf(NotificationType.Negative, "clubs.not_sent");
    /// <summary>
    /// Two lines: the translated sentence, then the end of the ban.
    /// </summary>
    public static PopupData NotificationBanned(DateTime bannedUntil) =>
        Notify(NotificationType.Negative, $"{Translate("clubs.popup_notification_banned")}\n{bannedUntil.DateTimeFormatted()}");

    // ---- what the player decides

    private static PopupData Ask(string title, string message, (string Slug, Action Callback) confirm, (string Slug, Action Callback)? decline,
        Club? club = null, Member? member = null) =>
        new(PopupType.Action, false, message, NotificationType.Negative, title, confirm.Callback, confirm.Slug, decline?.Callback, decline?.Slug, club, member);

    /// <summary>
    /// NoAction gives the cancel button a callback that isn't null, so it is shown; pressing it
    /// just closes the popup.
    /// </summary>
    public static PopupData DeleteClub(string clubName, Action confirmCallback) => Ask(
        "clubs.popup_question_title_delete_club", Translate("clubs.popup_question_text_delete_club", "clubName", clubName.AsTyped()),
        ("clubs.btn_delete_club", confirmCallback), ("clubs.popup_button_cancel", NoAction));

    /// <summary>A leader may stay and choose somebody else first.</summary>
    public static PopupData AssignNewBoss(Action confirmCallback) => Ask(
        "clubs.popup_question_title_delete_club", Translate("clubs.popup_question_text_leave_admin_club"),
        ("clubs.popup_button_leave", confirmCallback), ("clubs.popup_button_assign_boss", NoAction));

    /// <summary>
    /// Without a club the question is the same, only no card is shown.
    /// </summary>
    public static PopupData LeaveConfirmation(Club? clubToLeave, Action confirmCallback) => Ask(
        "clubs.popup_question_title_leave_club", Translate("clubs.popup_question_text_leave_club"),
        ("clubs.popup_button_leave", confirmCallback), ("clubs.popup_button_cancel", NoAction), club: clubToLeave);

    /// <summary>The player may also put it off.</summary>
    public static PopupData AcceptMember(Member memberToAccept, Action confirmCallback, Action rejectCallback) => Ask(
        "clubs.popup_question_title_member_request", Translate("clubs.popup_question_text_member_request", "name", NameOf(memberToAccept)),
        ("clubs.popup_button_accept", confirmCallback), ("clubs.popup_button_reject", rejectCallback), member: memberToAccept) with { AllowNonCallbackClosing = true };

    /// <summary>
    /// With decline null, both its callback and its slug become null, and the button is hidden. As
    /// a tap beside it does nothing either, OK is the only answer, and ClubsScene uses it to leave
    /// the club that refused.
    /// </summary>
    public static PopupData JoinRequestRejected(Club? clubThatRejected, Action confirmCallback) => Ask(
        "clubs.popup_title_club_request_rejected", Translate("clubs.popup_question_text_request_rejected"),
        ("clubs.popup_button_ok", confirmCallback), decline: null, club: clubThatRejected);

    /// <summary>
    /// The text names nobody; the member's card tells who is meant.
    /// </summary>
    public static PopupData MakeClubLeader(Member memberToBecomeLeader, Action confirmCallback) => Ask(
        "clubs.popup_question_title_make_leader", Translate("clubs.popup_question_text_make_leader"),
        ("clubs.popup_button_yes", confirmCallback), ("clubs.popup_button_no", NoAction), member: memberToBecomeLeader);

    public static PopupData KickMember(Member memberToKick, Action confirmCallback) => Ask(
        "clubs.popup_question_title_kick_member", Translate("clubs.popup_question_text_kick_member", "name", NameOf(memberToKick)),
        ("clubs.popup_button_yes", confirmCallback), ("clubs.popup_button_no", NoAction), member: memberToKick);

    /// <summary>
    /// Ask knows no checkbox, so it is added to the finished question with the changed icon type.
    /// The checkbox reports each change at once through checkboxChanged, before and apart from
    /// allow or deny; whoever passes the callbacks has to bring the two together.
    /// </summary>
    public static PopupData ShowPurchase(Action allow, Action deny, Action<bool> checkboxChanged) => Ask(
        "clubs.coin_share_title", $"{Translate("clubs.coin_share_desc1")}\n{Translate("clubs.coin_share_desc2")}",
        ("clubs.allow", allow), ("clubs.deny", deny)) with
    {
        NotificationType = NotificationType.Wait, CheckboxCallback = checkboxChanged, CheckboxTranslationSlug = "clubs.coin_share_remember", ComesAfterOthers = true,
    };
}

/*
 * Shows one PopupData, either as news or as a question with buttons. Initialize takes it from the
 * scene's parameter, fills the matching panel and keeps it, because the click handlers read their
 * callbacks from it later. News close after a delay, while a question waits for a button or, where
 * allowed, for a tap beside it. Confirm and decline share Decide, so that at most one of them is
 * carried out.
 */
using System.Numerics;
using Source.Components.Touch;
using Source.Features.Clubs.Components;

namespace Source.Features.Clubs.Scenes;

/// <summary>Everything that the clubs have to say or to ask. News go by themselves.</summary>
public sealed class ClubsPopupScene : SceneController
{
    /// <summary>
    /// Both are in seconds.
    /// </summary>
    private const double TimeToRead = 3, TimeForATurn = 2;

    public SceneObject? notificationPopup, actionPopup;
    public SkinableImage? notificationTypeIcon;
    public SkinableText? notificationMessage, actionMessage;
    public LocalizedText? actionTitle;
    public DefaultButton? confirmButton, declineButton;
    public LocalizedText? confirmButtonText, declineButtonText, checkboxText;
    public SceneObject? checkboxField;
    public Box? cardHolder;
    public ClubCard? clubPrefab;
    public MemberCard? memberPrefab;

    private PopupLayouts.PopupData _popupData;
    private bool _isDecided;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("popupData", out _popupData))
        {
            Log.Error("No \"popupData\" assigned, you must define the PopupData and send it as a Parameter!");
            CloseScene();
            return;
        }
        _ = Jukebox.PlayOneShot("clubs/sounds/window");
        bool isNews = _popupData.PopupType == PopupType.Notification;
        notificationPopup!.SetActive(isNews);
        actionPopup!.SetActive(!isNews);
        (isNews ? notificationMessage : actionMessage)!.Value = _popupData.Message;
        // The address comes from the name of the enum member, so Wait gives "clubs/popups/wait";
        // renaming a member changes which image is loaded.
        notificationTypeIcon!.Address = "clubs/popups/" + _popupData.NotificationType.ToLowerString();
        // One full turn is repeated without end; the linear ease keeps the speed even where one
        // turn meets the next.
        if (_popupData.NotificationType == NotificationType.Wait)
            notificationTypeIcon.Transform.RotateTo(new Vector3(0, 0, -360), TimeForATurn).SetEase(Ease.Linear).SetLoops(-1);
        actionTitle!.TranslationSlug = _popupData.TitleSlug ?? "";
        Show(confirmButton!.SceneObject, confirmButtonText, _popupData.ConfirmCallback, _popupData.ConfirmButtonTranslationSlug);
        Show(declineButton!.SceneObject, declineButtonText, _popupData.DeclineCallback, _popupData.DeclineButtonTranslationSlug);
        Show(checkboxField!, checkboxText, _popupData.CheckboxCallback, _popupData.CheckboxTranslationSlug);
        if (_popupData.ClubCard is { } club) clubPrefab!.Copy(cardHolder!.SceneObject).Club = club;
        if (_popupData.UserCard is { } member) memberPrefab!.Copy(cardHolder!.SceneObject).Member = member;
        // The holder is shared by both cards and is hidden when there is neither.
        cardHolder!.SceneObject.SetActive(_popupData.ClubCard != null || _popupData.UserCard != null);
        if (isNews) this.DelayAction(CloseScene, TimeToRead);
    }

    /// <summary>
    /// The callback alone decides whether the control is seen. A missing slug leaves the label with
    /// the text it already has.
    /// </summary>
    private static void Show(SceneObject control, LocalizedText? label, Delegate? callback, string? slug)
    {
        control.SetActive(callback != null);
        if (!string.IsNullOrEmpty(slug)) label?.TranslationSlug = slug;
    }

    /// <summary>
    /// Closing this way calls neither the confirm nor the decline callback, so the question stays
    /// unanswered.
    /// </summary>
    public void ScreenClicked()
    {
        if (_popupData.AllowNonCallbackClosing) CloseScene();
    }

    public void ConfirmClicked() => Decide(_popupData.ConfirmCallback);
    public void DeclineClicked() => Decide(_popupData.DeclineCallback);
    /// <summary>
    /// This does not go through Decide: the box may be ticked and cleared repeatedly, and the
    /// callback hears of each change while the popup stays open.
    /// </summary>
    public void CheckboxChanged(bool value) => _popupData.CheckboxCallback?.Invoke(value);

    /// <summary>The first word counts; the buttons stay there while the popup goes.</summary>
    private void Decide(Action? callback)
    {
        if (_isDecided) return;
        // Set before the callback runs, so that a second click during it is already ignored.
        _isDecided = true;
        callback?.Invoke();
        CloseScene();
    }
}

/// <summary>All that lies round the popup; the Escape key taps it, too.</summary>
public sealed class Surroundings : CloseButton
{
    protected override void ActualClick() => SceneObject.Scene!.GetSceneController<ClubsPopupScene>()?.ScreenClicked();
}

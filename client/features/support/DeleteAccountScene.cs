/*
 * Runs one popup through its states. The scene parameter picks the first state, Show translates
 * the state into texts and buttons, and ButtonClicked carries out what the state stands for. Both
 * requests go through AskAsync, which handles the busy and failed signs. A scheduled deletion
 * leads to CloseApp, while a revoked one closes the scene.
 */
using Source.Core.Data;
using Source.Network.Endpoints.User;

namespace Source.Features.Support;

/// <summary>Schedules the deletion of the account, counts down to it, and takes it back.</summary>
public sealed class DeleteAccountScene : SceneController
{
    /// <summary>
    /// Initialize chooses among the first three; CloseApp is reached only after the backend has
    /// accepted the deletion.
    /// </summary>
    public enum PopupAction { Delete, Revoke, Revisit, CloseApp }

    private const string LogTag = "qnb";

    public DefaultButton? closeButton, backgroundCloseButton;
    public LocalizedText? popupText, buttonText;

    /// <summary>To leave, and to stay: only one of them is seen.</summary>
    public DefaultButton? button, keepButton;

    /// <summary>Welcomes who comes back.</summary>
    public SceneObject? greeting;

    /// <summary>Shown while the backend is asked, and when it did not answer.</summary>
    public SceneObject? busy, failed;

    private UserData _userData = null!;
    private PopupAction _action;

    public override void Initialize(SceneParameter parameter)
    {
        _userData = App.Instance.Data.User;
        // With both keys present "revisit" wins; with neither the popup offers the deletion.
        _action = parameter.ContainsKey("revisit") ? PopupAction.Revisit : parameter.ContainsKey("revoke") ? PopupAction.Revoke : PopupAction.Delete;
        Show();
    }

    private void Show()
    {
        bool canStay = _action is PopupAction.Revoke or PopupAction.Revisit;
        greeting?.SetActive(_action == PopupAction.Revisit);
        button?.SceneObject.SetActive(!canStay);
        keepButton?.SceneObject.SetActive(canStay);
        popupText?.TranslationSlug = _action switch
        {
            PopupAction.Delete => "delete_account.really_delete",
            PopupAction.Revoke => "delete_account.delete_time",
            PopupAction.Revisit => "delete_account.delete_reset",
            _ => "delete_account.delete_confirm",
        };
        buttonText?.TranslationSlug = _action == PopupAction.CloseApp ? "delete_account.close_app" : "delete_account.delete_btn";
        // Runs at once as well as every second, so the text just chosen gets its time without a
        // second's delay.
        this.DelayActionWithId("countdown", CountDown, 1, loops: -1, instant: true);
    }

    /// <summary>The time until the account is deleted; before that is decided, the time that the player would have.</summary>
    private void CountDown()
    {
        // A purge date three hours ahead gives three hours. Without one, the Delete state shows
        // the configured waiting time and the others zero.
        var left = _userData.PurgeDate is { } end ? end - App.Instance.Data.ServerTime
            : _action == PopupAction.Delete ? App.Instance.Data.RemoteConfig.UserDeleteTime
            : TimeSpan.Zero;
        popupText?.AddReplacement("time", (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true));
    }

    public void ButtonClicked()
    {
        // While the busy sign is active a request is running, and a tap must not start another.
        if (busy is { ActiveSelf: true }) return;
        if (_action == PopupAction.CloseApp) Window.Quit();
        else if (_action == PopupAction.Delete) DeleteAccount();
        else RevokeDeletion();
    }

    public async void DeleteAccount()
    {
        if (!await AskAsync(new UserDeleteAccountRequest())) return;
        Log.Print("Account deletion scheduled.", LogTag);
        _action = PopupAction.CloseApp;
        // The deletion is scheduled now, so the ways to close the popup are taken away and the
        // button quits the app instead.
        closeButton?.SceneObject.SetActive(false);
        backgroundCloseButton?.Interactable = false;
        Show();
    }

    public async void RevokeDeletion()
    {
        if (!await AskAsync(new UserCancelDeleteAccountRequest())) return;
        Log.Print("Account deletion revoked.", LogTag);
        CloseScene();
    }

    private async Task<bool> AskAsync(UserSetRequest request)
    {
        busy?.SetActive(true);
        failed?.SetActive(false);
        // A null answer counts as failure; the state then stays as it was and the player can tap
        // again.
        bool isDone = await request.RequestAsync() != null;
        // The scene may have been destroyed during the wait. False keeps the callers from touching
        // it, even if the backend did accept.
        if (!this.IsAlive()) return false;
        busy?.SetActive(false);
        failed?.SetActive(!isDone);
        return isDone;
    }
}

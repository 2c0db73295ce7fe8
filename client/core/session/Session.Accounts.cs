/*
 * Sends the requests behind a change of account and reloads the application after each success.
 * The sign-on services go through SignOn, which gets the provider's data first and then sends the
 * request that the caller's function builds from it; e-mail sends its request directly. A failed
 * switch goes back to the caller's callback, while a failed connect or sign-up passes through
 * HandleConnectError, which hands the error on, opens the linked account or shows a text.
 */
using Source.Core.KpiManagement;
using Source.Core.L10n;
using Source.Core.Network;
using Source.Core.SingleSignOn;
using Source.Network.Endpoints.Login;

namespace Source.Core;

// The player changes to another account, or ties the current one to a log-in of his own.
public sealed partial class Session
{
    private static SingleSignOnProviders Providers => App.Instance.SingleSignOn;

    public void SwitchUserWithEmail(string email, string password, Action<RequestError>? onError) =>
        new EmailLoginRequest(email, password).Request(_ => App.Instance.Reload("LoadSessionDataAsync"), error =>
        {
            Track(KpiManager.KpiEvent.LoginFailed);
            onError?.Invoke(error);
        });

    /// <summary>
    /// RenewSignOnAsync also calls this, like its Google and Apple counterparts, when no token is
    /// stored. It passes a null callback, so a failure then reaches no caller.
    /// </summary>
    public void SwitchUserWithFacebook(Action<RequestError>? onLoginError) =>
        SignOn(Providers.Facebook, false, data => new FacebookLoginRequest(data), "Facebook SSO login.",
            (error, _) => onLoginError?.Invoke(error));

    public void SwitchUserWithGoogle(Action<RequestError>? onLoginError) =>
        SignOn(Providers.Google, false, data => new GoogleLoginRequest(data), "Google SSO login.",
            (error, _) => onLoginError?.Invoke(error));

    public void SwitchUserWithApple(Action<RequestError>? onLoginError) =>
        SignOn(Providers.Apple, false, data => new AppleSignInRequest(data), "Apple SSO login.",
            (error, _) => onLoginError?.Invoke(error));

    /// <summary>Drops the account; the next start signs in as this device's guest.</summary>
    public void SwitchUserToDirectPlay()
    {
        // Has to come before the reload: it stores the emptied record, and a new Session reads
        // that record in its constructor.
        ClearSession();
        App.Instance.Reload("SwitchUserToDirectPlay");
    }

    public void ConnectWithFacebook(Action<RequestError>? onConnectError, bool showError)
    {
        // Counts attempts, including those the player abandons at the provider, because SignIn
        // calls back only after a sign-in.
        Track(KpiManager.KpiEvent.TryingFacebookRegistration);
        // Only the token of this very attempt may sign in instead: one of an earlier attempt may be somebody else's.
        SignOn(Providers.Facebook, true, data => new FacebookConnectRequest(data), "ConnectWithFacebook SSO login.",
            (error, data) => HandleConnectError(onConnectError, showError, error, data), KpiManager.KpiEvent.RegisteredWithFacebook);
    }

    /// <summary>
    /// Drops the provider's data on failure, so an account that is linked already ends in a text
    /// here, not in a log-in as with Facebook.
    /// </summary>
    public void ConnectWithGoogle(Action<RequestError>? onConnectError, bool showError) =>
        SignOn(Providers.Google, true, data => new GoogleConnectRequest(data), "ConnectWithGoogle SSO login.",
            (error, _) => HandleConnectError(onConnectError, showError, error));

    public void ConnectWithApple(Action<RequestError>? onConnectError, bool showError) =>
        SignOn(Providers.Apple, true, data => new AppleSignInRequest(data), "ConnectWithApple SSO login.",
            (error, _) => HandleConnectError(onConnectError, showError, error));

    public void ConnectWithEmail(string email, string username, string password, bool newsletter, Action<RequestError>? onConnectError)
    {
        Log.Print($"Sign up: {Secrets.MaskEmail(email)}, {username}, newsletter {newsletter}", Tag);
        Track(KpiManager.KpiEvent.TryingEmailLoginRegistration);
        // Success keeps the session that LastSession holds at that moment and stores it again as
        // an e-mail session. Its id and end are read as arguments, before SetSession clears the
        // record.
        new SignUpRequest(email, username, password, newsletter).Request(_ =>
        {
            Track(KpiManager.KpiEvent.RegisteredWithEmail);
            // The device signs in guests only: a lost session must be renewed with the password from now on.
            SetEmailSession(SessionId!, LastSession.ValidUntil, email, password);
            App.Instance.Reload("Email SignUpRequest success.");
        }, error => HandleConnectError(onConnectError, true, error));
    }

    /// <summary>
    /// The connect flag only words the log; what is sent depends on the login function. If the
    /// player cancels at the provider, neither the reload nor onError happens.
    /// </summary>
    private static void SignOn(ISingleSignOnProvider provider, bool connect, Func<Dictionary<string, string>, LoginRequest> login,
        string reloadReason, Action<RequestError, Dictionary<string, string>> onError, KpiManager.KpiEvent? successEvent = null)
    {
        Log.Print($"Entered session single sign on method | connect flag: {connect}", "sso");
        provider.SignIn(data =>
        {
            Log.Print($"{(connect ? "Connect" : "Login")}: a token arrived", "sso");
            login(data).Request(_ =>
            {
                if (successEvent is { } tracked) Track(tracked);
                App.Instance.Reload(reloadReason);
            }, error => onError(error, data));
        });
    }

    /// <param name="facebookLogin">What the failed attempt would have connected: if it has an account already, that one is opened.</param>
    private static void HandleConnectError(Action<RequestError>? onConnectError, bool showError, RequestError error,
        Dictionary<string, string>? facebookLogin = null)
    {
        if (!showError)
        {
            onConnectError?.Invoke(error);
            return;
        }
        // Code 6 counts as linked here, just like 111, although ValidateResult reads it as an
        // expired session.
        bool isLinked = error.ErrorStatusCode is SessionExpired or LinkedToAnotherPlayer;
        if (isLinked && facebookLogin != null)
        {
            // A failure of this second request goes straight to the caller and not through this
            // method again, so it cannot loop.
            new FacebookLoginRequest(facebookLogin).Request(_ => App.Instance.Reload("FacebookLoginRequest success."), onConnectError);
            return;
        }
        var texts = App.Instance.Localization;
        // The linked case must stay first, as it tests the flag and not the code. Code 111 from
        // Google gives the linked text, 212 the one about the name, and an unlisted code the
        // general text with the error's message below it.
        var text = error.ErrorStatusCode switch
        {
            _ when isLinked => texts.GetTranslatedText("login.con_fb_error_linked_desc", new TextReplacement("casino", "")),
            NameTaken => texts.GetTranslatedText("emailregister.alert_username_not_another"),
            MailTaken => texts.GetTranslatedText("emailregister.alert_register_email_already"),
            _ => $"{texts.GetTranslatedText("login.alert_login_try_again_later_error")}\n{error.Message}",
        };
        App.Instance.ShowError(text, () => onConnectError?.Invoke(error), "");
    }
}

using Source.Components.SwitchView;
using Source.Core.KpiManagement;
using Source.Network.Endpoints.Login;

namespace Source.Features.Login;

/// <summary>Lets the player into an account that he has, or begin as a guest. Whoever gets in starts the application anew.</summary>
public class LoginScene : SceneController
{
    /// <summary>So long are the codes that players get by mail; they go where else the address stands.</summary>
    private const int CodeLength = 40;

    public TextField? mailInput, passwordInput, mailRecoveryInput;
    public DefaultButton? guestLogin;
    public SSO_Button? ssoFacebook, ssoGoogle, ssoApple;

    /// <summary>Says that a mail is on its way.</summary>
    public SwitchViewController? checkMailView;
    public Popup? errorPopup;
    public LocalizedText? errorText;
    public SceneObject? spinner;

    /// <summary>At the start there is nothing behind this screen to go back to.</summary>
    public SceneObject? closeButton, welcome;

    /// <summary>Why the player is here.</summary>
    public LocalizedText? reason;

    private SceneParameter _parameters = [];

    private IEnumerable<SSO_Button> SignOnButtons => new[] { ssoFacebook, ssoGoogle, ssoApple }.OfType<SSO_Button>();
    private bool IsBusy => spinner is { ActiveSelf: true };

    public override void Initialize(SceneParameter parameter)
    {
        _parameters = parameter;
        guestLogin?.SceneObject.SetActive(parameter.ContainsKey("ShowGuestButton"));
        foreach (var button in SignOnButtons) button.SignInFailed += OnLoginError;
        bool isStart = parameter.ContainsKey("ReloadOnClose");
        closeButton?.SetActive(!isStart);
        if (parameter.TryGetValueAs<string>("Reason", out var slug)) Greet(slug);
        if (isStart && App.Instance.Session.LastSession.Email is { Length: > 0 } known) mailInput?.Value = known;
        DeepLinkManager.LinkParked += TakeParkedCode;
        TakeParkedCode();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        DeepLinkManager.LinkParked -= TakeParkedCode;
        foreach (var button in SignOnButtons) button.SignInFailed -= OnLoginError;
    }

    protected override void OnRequestCloseScene()
    {
        if (_parameters.ContainsKey("ReloadOnClose")) App.Instance.Reload("LoginScene: ReloadOnClose");
        else base.OnRequestCloseScene();
    }

    private bool TakesKeys => mailInput is { SceneObject.ActiveInHierarchy: true } && App.Instance.Scenes.TakesKeys(this);

    protected override void OnEnable() => Focus.KeyLeft += OnKey;

    protected override void OnDisable() => Focus.KeyLeft -= OnKey;

    /// <summary>In the fields and from nowhere Return logs in, and arrows lead from one to the other. A button has the keys for itself.</summary>
    private void OnKey(KeyPress press)
    {
        if (!TakesKeys || Focus.Current is { } place && place.GetComponent<TextField>() == null) return;
        if (press.Key == Key.Up) mailInput!.TakeFocus();
        else if (press.Key == Key.Down) passwordInput!.TakeFocus();
        else if (press is { Key: Key.Return or Key.KeypadEnter, IsRepeat: false }) MailLogin();
    }

    // ---- getting in

    public void MailLogin()
    {
        if (IsBusy) return;
        var (mail, password) = (mailInput!.Value.Trim(), passwordInput!.Value);
        if (password.Length == 0 && IsCode(mail))
        {
            ShowBusy(true);
            Feature.Instance.DirectLogin(mail, OnLoginError);
        }
        else if (password.Length == 0) SetError("alert_reg_complete_form");
        else if (ValidateMail(mail))
        {
            ShowBusy(true);
            App.Instance.Session.SwitchUserWithEmail(mail, password, error =>
            {
                if (!this.IsAlive()) return;
                passwordInput.Value = "";
                Fail(error.ErrorStatusCode == Session.MailLogInRefused ? "alert_login_wrong_pass" : "alert_login_failed");
            });
        }
    }

    private static bool IsCode(string text) => text.Length == CodeLength && !text.Contains('@');

    /// <summary>From a link: the player only has to say that he wants it.</summary>
    public void TakeCode(string code)
    {
        checkMailView?.Manager?.ActivateViewByName("sign-in", instant: true);
        (mailInput!.Value, passwordInput!.Value) = (code, "");
        Greet("login.reason_link");
    }

    /// <summary>Other links wait for the lobby; this one leads there.</summary>
    private void TakeParkedCode()
    {
        if (DeepLinkManager.Take(Feature.CodeKey) is { } code) TakeCode(code);
    }

    public void PlayAsGuest() => App.Instance.Session.SwitchUserToDirectPlay();

    public void OnLoginError(RequestError error)
    {
        if (this.IsAlive()) Fail("alert_login_failed");
    }

    // ---- a forgotten password

    /// <summary>Nobody wants to write his address twice.</summary>
    public void CopyMail()
    {
        if (!string.IsNullOrWhiteSpace(mailInput!.Value) && !IsCode(mailInput.Value.Trim())) mailRecoveryInput!.Value = mailInput.Value;
    }

    public void ForgotPassword()
    {
        var mail = mailRecoveryInput!.Value.Trim();
        if (IsBusy || !ValidateMail(mail)) return;
        ShowBusy(true);
        App.Instance.KpiManager.Track(KpiManager.KpiEvent.PasswordRecoverSend);
        new ForgotPasswordRequest(mail).Request(_ =>
        {
            if (!this.IsAlive()) return;
            ShowBusy(false);
            checkMailView?.Activate(false);
            mailRecoveryInput.Value = "";
        }, _ =>
        {
            if (this.IsAlive()) Fail("alert_forgot_email_not_known");
        });
    }

    // ---- what the player is told

    private void Greet(string slug)
    {
        reason?.TranslationSlug = slug;
        welcome?.SetActive(true);
    }

    /// <summary>Says what is wrong with an address that cannot be one.</summary>
    public bool ValidateMail(string mail)
    {
        bool isValid = mail.Contains('.') && mail.Split('@') is [{ Length: >= 2 }, _];
        if (!isValid) SetError(mail.Length == 0 ? "alert_reg_complete_form" : "alert_email_invalid");
        return isValid;
    }

    public void SetError(string slug)
    {
        if (errorText != null) errorText.TranslationSlug = "login." + slug;
        // A new error shows as long as the first.
        errorPopup?.Close();
        errorPopup?.PopUp();
    }

    private void Fail(string slug)
    {
        ShowBusy(false);
        SetError(slug);
    }

    private void ShowBusy(bool isBusy)
    {
        spinner?.SetActive(isBusy);
        if (isBusy) errorPopup?.Close();
    }
}

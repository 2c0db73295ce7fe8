/*
 * Drives the login popup with scripted keys, clicks and deep links against a test backend, and
 * checks which player ends up signed in. A test begins with Open, which starts the client and
 * returns a world that the test disposes; the other helpers reach the running client through
 * App.Instance and the scene search, so they need that start first. A change of account reloads
 * the client, so such steps run inside RunUntilReload and are followed by RunUntilStarted before
 * state is read again. What the player did wrong is read from Problem, the slug in the error
 * popup.
 */
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.Data;
using Source.Core.SceneManagement;
using Source.Features.Login;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

/// <summary>The log-in screen as players use it, with the real screens and a backend.</summary>
public class LoginTests
{
    private const string Mail = "bobby@mail.test", Password = "correct horse";

    /// <summary>
    /// Read anew at each use, so a test that compares players has to copy the id into a local
    /// before it switches accounts, as with registered and guest.
    /// </summary>
    private static string PlayerId => App.Instance.UserId;
    /// <summary>
    /// Searched for on each access, so that after a reload or a reopened popup it gives the present
    /// scene; null while there is none.
    /// </summary>
    private static LoginScene? Screen => Scene.FindAnywhere<LoginScene>();

    internal static ClientWorld Open()
    {
        // Mode and features are set before Start, so that the client comes up with them.
        var world = new ClientWorld(PlayWorld.ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby };
        world.Features.Add(typeof(Feature));
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        return world;
    }

    /// <summary>Deletes the player, who finds out when he taps a game.</summary>
    private static void LoseAccount(ClientWorld world)
    {
        world.Backend.Delete(PlayerId);
        App.Instance.Data.Games.Play("koi-garden");
        PlayerWorld.Wait<LoginScene>();
    }

    /// <summary>All by keyboard, as whoever has one does.</summary>
    private static void LogIn(string mail, string password)
    {
        // Up has to land in the mail field and Tab in the password field on repeated calls too:
        // the test of bad inputs comes here six times on one open screen.
        Write(Key.Up, mail);
        Write(Key.Tab, password);
        Press(Key.Return);
    }

    /// <summary>
    /// Delete goes before the typing so that what is left from an earlier try is replaced and not
    /// extended; an empty text thus leaves an empty field.
    /// </summary>
    private static void Write(Key way, string text)
    {
        Press(way);
        Press(Key.Delete);
        ScriptedInput.Type(text);
    }

    private static void Press(Key key)
    {
        // The frame lets the client handle this key before the next one. Without it, Delete could
        // come before the focus has moved.
        ScriptedInput.Press(key);
        ClientWorld.RunFrame();
    }

    /// <summary>The name of the text that tells what is wrong; empty while nothing is.</summary>
    private static string Problem => Screen!.errorPopup!.SceneObject.ActiveSelf ? Screen.errorText!.TranslationSlug["login.".Length..] : "";

    /// <summary>
    /// Tries three ways back after a deletion: the password of a registered account, a new guest
    /// and a Google account. The two reloads at the start make a registered player and a separate
    /// guest, whose ids are told apart later.
    /// </summary>
    [Fact]
    public void Who_lost_his_account_gets_in_again()
    {
        using var world = Open();
        var registered = PlayerId;
        ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail(Mail, "Bobby", Password, false, null));
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntilReload(App.Instance.Session.SwitchUserToDirectPlay);
        ClientWorld.RunUntilStarted();
        var guest = PlayerId;

        LoseAccount(world);
        // He reads his mails meanwhile.
        DeepLinkManager.Deactivate();
        ProgramLinks.Open("pellora://x?dl=code");
        Assert.Equal("code", Screen!.mailInput!.Value);
        LogIn(Mail, "wrong");
        ClientWorld.RunUntil(() => Problem == "alert_login_wrong_pass");
        // A refused password is cleared from its field, while the screen stays for the next try.
        Assert.Equal("", Screen.passwordInput!.Value);
        LogIn(Mail, Password);
        ClientWorld.RunUntilStarted();
        Assert.Equal(registered, PlayerId);

        LoseAccount(world);
        // The guest button shows here because the account is gone. For a player who still has his
        // account it is hidden, as the next test checks.
        Assert.True(Screen!.guestLogin!.SceneObject.ActiveInHierarchy);
        Screen.PlayAsGuest();
        ClientWorld.RunUntilStarted();
        Assert.DoesNotContain(PlayerId, new[] { registered, guest });

        LoseAccount(world);
        ScriptedInput.Click(Screen!.ssoGoogle!.Box);
        var accounts = PlayerWorld.Wait<AccountsScene>();
        // Of two quick clicks the second one chooses nobody.
        ScriptedInput.Click(accounts.question!.SceneObject.Parent!.GetComponentsInChildren<DefaultButton>()[^1].Box);
        // The click takes effect in this frame; without it the check below would pass before the
        // scene had a chance to close.
        ClientWorld.RunFrame();
        Assert.False(accounts.IsClosing);
        accounts.Choose("Paul Amsel");
        ClientWorld.RunUntilStarted();
        Assert.Equal(LoginType.Google, App.Instance.Session.LastSession.LastLoginType);
    }

    [Fact]
    public void A_code_from_the_mail_takes_the_place_of_a_forgotten_password()
    {
        using var world = Open();
        var player = PlayerId;
        ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail(Mail, "Bobby", Password, false, null));
        ClientWorld.RunUntilStarted();
        App.Instance.Scenes.ShowPopupScene("login/loginscene");
        PlayerWorld.Wait<LoginScene>();
        Assert.False(Screen!.guestLogin!.SceneObject.ActiveSelf);

        Screen.mailRecoveryInput!.Value = "nobody@mail.test";
        Screen.ForgotPassword();
        ClientWorld.RunUntil(() => Problem == "alert_forgot_email_not_known");
        Screen.mailInput!.Value = Mail;
        Screen.CopyMail();
        Screen.ForgotPassword();
        ClientWorld.RunUntil(() => Screen.checkMailView!.IsActive);
        Screen.checkMailView!.Manager!.ActivateViewByName("sign-in");

        // Forty characters without a password go to the backend as a code and are refused there.
        // With a password the same text counts as a bad address: alert_email_invalid in the next
        // test.
        LogIn(new string('x', 40), "");
        ClientWorld.RunUntil(() => Problem == "alert_login_failed");
        // Takes the last but one piece: where a text ends with a line break, the split leaves an
        // empty piece at the end, and the code stands before it.
        var code = world.ReadMail().Split('\n')[^2];
        ClientWorld.RunUntilReload(() => LogIn(code, ""));
        ClientWorld.RunUntilStarted();
        Assert.Equal(player, PlayerId);

        // A link brings the code along, and leaves the account alone until the player logs in.
        ClientWorld.RunUntilReload(App.Instance.Session.SwitchUserToDirectPlay);
        ClientWorld.RunUntilStarted();
        ProgramLinks.Open("pellora://x?dl=" + code);
        PlayerWorld.Wait<LoginScene>();
        ClientWorld.RunUntil(() => Screen!.mailInput!.Value == code);
        Assert.NotEqual(player, PlayerId);
        ClientWorld.RunUntilReload(Screen!.MailLogin);
        ClientWorld.RunUntilStarted();
        Assert.Equal(player, PlayerId);
    }

    [Fact]
    public void What_cannot_work_is_not_sent()
    {
        using var world = Open();
        App.Instance.Scenes.ShowPopupScene("login/loginscene");
        PlayerWorld.Wait<LoginScene>();
        foreach (var (mail, password, problem) in new[]
        {
            ("", "secret", "alert_reg_complete_form"),
            ("bobby@mail.test", "", "alert_reg_complete_form"),
            (new string('x', 40), "secret", "alert_email_invalid"),
            ("b@mail.test", "secret", "alert_email_invalid"),
            ("bobby@mail", "secret", "alert_email_invalid"),
            ("bobby@mail@test.test", "secret", "alert_email_invalid"),
        })
        {
            LogIn(mail, password);
            // No waiting here: the problem must show in the frame of the Return key, without an
            // answer from the backend. The mail stands on both sides so that a failure names its
            // case.
            Assert.Equal((mail, problem), (mail, Problem));
        }
        Assert.Equal(0, world.CountRequests("login") + world.CountRequests("userLogin"));
    }

    [Fact]
    public void Keys_mean_what_is_in_front()
    {
        using var world = Open();
        App.Instance.Scenes.ShowPopupScene("login/loginscene");
        PlayerWorld.Wait<LoginScene>();

        // The button that leads back to the fields is not pressed for them, too.
        Screen!.checkMailView!.Activate(false);
        ClientWorld.RunFrame();
        Press(Key.Tab);
        Press(Key.Return);
        // Had Return also reached the login form, its empty fields would have raised a problem.
        Assert.Equal((true, ""), (Screen.mailInput!.SceneObject.ActiveInHierarchy, Problem));

        App.Instance.Scenes.ShowPopupScene("login/accounts", new SceneParameter("service", "google"));
        var accounts = PlayerWorld.Wait<AccountsScene>();
        Press(Key.Down);
        Press(Key.Return);
        // The login screen still lies behind the accounts, so keys meant for them must neither
        // move its focus nor send its form.
        Assert.Equal((false, ""), (Screen.passwordInput!.IsFocused, Problem));

        // Who has no mouse gets out of the fields, too.
        accounts.DestroyScene();
        // Up goes to the mail field, the first Tab to the password and two more to the control
        // that opens the recovery view, which Return then presses.
        foreach (var key in new[] { Key.Up, Key.Tab, Key.Tab, Key.Tab, Key.Return }) Press(key);
        Assert.True(Screen.mailRecoveryInput!.SceneObject.ActiveInHierarchy);
    }
}

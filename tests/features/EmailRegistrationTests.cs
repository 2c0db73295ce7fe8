/*
 * Drives the email registration form through a running client and its backend, and checks the
 * account, the chips and the error labels that come of it. Each test opens its own world, waits
 * until the form is on screen, and then fills it through one shared helper that ends by tapping
 * register. A registration that succeeds makes the app reload, so what follows it is read from the
 * client that has started again. The validation test ends earlier: its mistakes are found before
 * anything is sent.
 */
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Components.TopBar;
using Source.Core;
using Source.Features.EmailRegistration;
using Source.Features.EmailRegistration.Components;
using Source.Features.EmailRegistration.Scenes;
using Source.Features.SingleSignOnLayer.Scene;
using Tests.Core;
using static Tests.Features.LoginTests;

namespace Tests.Features;

public class EmailRegistrationTests
{
    /// <summary>
    /// Searched anew at each use, so it is null before the form opens and again after it closes.
    /// The tests wait on both states.
    /// </summary>
    private static EmailRegistrationScene? Screen => Scene.FindAnywhere<EmailRegistrationScene>();

    /// <summary>
    /// Needs the form on screen. The values go straight into the fields and the handler is called
    /// directly, without simulated typing or clicks.
    /// </summary>
    private static void Write(string name, string mail, string password, string again)
    {
        foreach (var (field, text) in new[] { (Screen!.inputUsername, name), (Screen.inputEmail, mail), (Screen.inputPassword1, password), (Screen.inputPassword2, again) })
            field.inputField.Value = text;
        Screen!.OnTapRegisterButton();
    }

    [Fact]
    public void A_guest_with_something_to_lose_is_invited_and_gets_what_he_was_promised()
    {
        using var world = Open();
        world.Features.Add(typeof(Feature));
        // Kept for the end: registering must turn this very guest into the account, not make a
        // second player.
        var player = App.Instance.UserId;
        world.Backend.Change(player, guest => guest.Reach(3));
        world.Clock.Advance(TimeSpan.FromHours(1));
        ClientWorld.Start();
        ClientWorld.RunUntil(() => Scene.FindAnywhere<SSOLayerScene>() != null);
        var invitation = Scene.FindAnywhere<SSOLayerScene>()!;
        Assert.Equal("1 500 000", invitation.bonusChipsLabel!.Translation!.Replacements!.ReplacementKeys["amount"]);
        invitation.OnTapEmail();
        ClientWorld.RunUntil(() => Screen != null);
        Assert.Equal("+1 500 000", Screen!.bonusLabel!.Value);

        // He thinks it over, and comes by another way.
        App.Instance.Scenes.CloseCurrentOverlayScene(tryShowPreviousScene: false);
        // Without this wait the next one could be met by the old form, and the bonus would not be
        // read from a new one.
        ClientWorld.RunUntil(() => Screen == null);
        App.Instance.Scenes.ShowOverlayScene("emailregistration/scenes/EmailRegistration");
        ClientWorld.RunUntil(() => Screen != null);
        Assert.Equal("+1 500 000", Screen!.bonusLabel!.Value);

        ClientWorld.RunUntilReload(() => Write("Bobby", "Bobby@mail.test", "tulip", "tulip"));
        ClientWorld.RunUntilStarted();
        var user = App.Instance.Data.User;
        // The wallet holds the promised 1,500,000 and 100,000 besides. The address keeps its
        // capital letter.
        Assert.Equal((player, "Bobby@mail.test", 1_600_000L), (user.Id, user.Email, user.WalletChips));
        ClientWorld.RunUntil(() => Scene.FindAnywhere<AccountReadyScene>() != null);
        // The thanks come after the reload, so the amount has to outlast it.
        Assert.Equal("+1 500 000", Scene.FindAnywhere<AccountReadyScene>()!.amount!.Value);
    }

    [Fact]
    public void Who_has_an_account_already_is_not_thanked_for_a_new_one()
    {
        using var world = Open();
        world.Features.Add(typeof(Feature));
        const string Mail = "bobby@mail.test", Password = "tulip";
        ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail(Mail, "Bobby", Password, false, null));
        ClientWorld.RunUntilStarted();
        // Leaves the new account again, so the form is filled in by a guest while the address is
        // already taken.
        ClientWorld.RunUntilReload(App.Instance.Session.SwitchUserToDirectPlay);
        ClientWorld.RunUntilStarted();

        App.Instance.Scenes.ShowOverlayScene("emailregistration/scenes/EmailRegistration");
        ClientWorld.RunUntil(() => Screen != null);
        Write("Robert", Mail, Password, Password);
        PlayerWorld.Wait<ErrorScene>();
        ClientWorld.RunUntilReload(() => App.Instance.Session.SwitchUserWithEmail(Mail, Password, null));
        ClientWorld.RunUntilStarted();
        // Nothing held back means that the failed registration left no bonus waiting to be
        // announced in the old account.
        Assert.Equal((Mail, 0), (App.Instance.Data.User.Email, App.Instance.Purse.HeldBack(Money.Chips)));
    }

    [Fact]
    public void Each_mistake_is_told_where_it_was_made()
    {
        using var world = Open();
        App.Instance.Scenes.ShowOverlayScene("emailregistration/scenes/EmailRegistration");
        ClientWorld.RunUntil(() => Screen != null);
        const string Mail = "bobby@mail.test";
        // The fields are checked from top to bottom and the first mistake is told: four empty
        // fields complain about the name. Later rows mend what came before, so "Bob" fails where
        // "Bobb" passes, and "x" against "X" shows that case counts.
        foreach (var (name, mail, password, again, field, problem) in new (string, string, string, string, Func<ErrorInputField>, string)[]
        {
            ("", "", "", "", () => Screen!.inputUsername, "new_registration_error_username"),
            ("Bob", Mail, "x", "x", () => Screen!.inputUsername, "alert_register_username_another"),
            ("Bobb", "", "x", "x", () => Screen!.inputEmail, "new_registration_error_email"),
            ("Bobb", "bobby@mail", "x", "x", () => Screen!.inputEmail, "new_registration_error_email"),
            ("Bobb", "bob by@mail.test", "x", "x", () => Screen!.inputEmail, "new_registration_error_email"),
            ("Bobb", Mail, "", "x", () => Screen!.inputPassword1, "new_registration_error_password"),
            ("Bobb", Mail, "x", "", () => Screen!.inputPassword2, "new_registration_error_password"),
            ("Bobb", Mail, "x", "X", () => Screen!.inputPassword2, "new_registration_error_password_no_match"),
        })
        {
            Write(name, mail, password, again);
            Assert.Equal("emailregister." + problem, field().errorLabel.TranslationSlug);
            // Tapping the label hides the error and puts the cursor into its field.
            field().OnTapErrorLabel();
            Assert.Equal((false, true), (field().error.SceneObject.ActiveSelf, field().inputField.IsFocused));
        }
        Assert.Equal(0, world.CountRequests("signup"));
    }
}

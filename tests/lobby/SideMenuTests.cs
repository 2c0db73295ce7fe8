/*
 * Taps its way through the side menu of a real lobby and checks what becomes of the menu, the
 * settings, the account and the links to the web. Tap clicks an object by its name and lets the
 * lobby come to rest, so that positions can be compared right after it. Some tests reload the
 * client, and then wait for the start and open the menu again before they go on. Whatever is
 * changed in static state, such as the muted sound or the opener of links, is set back in a
 * finally block.
 */
using Backend.Core;
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.Data;
using Source.Features.EmailRegistration.Scenes;
using Source.Features.LanguageSelection;
using Source.Features.Lobby.Components;
using Source.Features.Lobby.Scenes;
using Source.Features.Login;
using Source.Utils;
using Tests.Core;

namespace Tests.Lobby;

public class SideMenuTests
{
    /// <summary>
    /// Looked up at each use, so that after a reload it gives the menu of the lobby that stands
    /// then.
    /// </summary>
    private static SideMenu Menu => LobbyWorld.Scene.SideMenu!;

    /// <summary>
    /// The search starts at the root of the scene and not at the menu, so things beside it, like
    /// teaserRotation, can be tapped as well.
    /// </summary>
    private static void Tap(string name)
    {
        var place = Menu.SceneObject.Scene!.Roots[0].Transform.FindDeep(name)!;
        ScriptedInput.Click((Box)place);
        LobbyWorld.Rest();
    }

    [Fact]
    public void TheSoundSwitchIsThereAtOnceAndKeepsWhatWasChosen()
    {
        using var world = new LobbyWorld();
        try
        {
            Tap("settings");
            // The menu slides sideways: at 0 it is open, at 380 closed.
            Assert.Equal(0, Menu.Box.AnchoredPosition.X, 0.5f);
            Tap("soundSetting");
            Assert.Equal((true, "0"), (AudioManager.Instance.Muted, LocalStorage.Settings.Get("sound")));

            // The next start is as silent; the switch says so.
            AudioManager.Instance.Muted = false;
            // The sound was just turned on by hand, so only the stored "0" can mute it again
            // during the start.
            ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
            ClientWorld.RunUntilStarted();
            Assert.Equal((true, false), (AudioManager.Instance.Muted, Menu.soundSetting!.IsOn));
        }
        finally
        {
            AudioManager.Instance.Muted = false;
        }
    }

    [Fact]
    public void AButtonOpensItsTabAndClosesItTheSecondTime()
    {
        using var world = new LobbyWorld();
        var seen = new List<(bool IsOpen, string? View)>();
        // The third tap hits the button of the tab that is open and closes the menu; the fourth
        // opens it with the other tab.
        foreach (var button in new[] { "settings", "login", "login", "settings" })
        {
            Tap(button);
            // A closed menu keeps its ActiveView, as in (false, "Login"), so the position has to
            // tell whether it is open.
            seen.Add((Menu.Box.AnchoredPosition.X < 1, Menu.viewManager!.ActiveView?.SceneObject.Name));
        }
        Assert.Equal([(true, "Settings"), (true, "Login"), (false, "Login"), (true, "Settings")], seen);
        ScriptedInput.Press(Key.Escape);
        LobbyWorld.Rest();
        Assert.Equal(380, Menu.Box.AnchoredPosition.X, 0.5f);

        // So does a tap beside it.
        Tap("settings");
        Tap("teaserRotation");
        Assert.Equal(380, Menu.Box.AnchoredPosition.X, 0.5f);
    }

    [Fact]
    public void NewsNeedAnAddressAndAnAnswer()
    {
        using var world = new LobbyWorld();
        Tap("settings");
        Tap("newsLetterSetting");
        // Without an account the switch stays off, and the screen that asks for an address opens
        // instead.
        Assert.False(Menu.newsLetterSetting!.IsOn);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<EmailRegistrationScene>() != null);

        // Connecting ends in a reload, which is why the menu is opened anew before the next tap.
        ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail("bobby@mail.test", "Bobby", "correct horse", false, null));
        ClientWorld.RunUntilStarted();
        LobbyWorld.Rest();
        Assert.False(Menu.loginButton.IsAlive());
        Tap("settings");
        Tap("newsLetterSetting");
        ClientWorld.RunUntil(() => App.Instance.Data.User.NewsletterOptIn);
        Assert.True(Menu.newsLetterSetting!.IsOn);

        // Refused: the switch goes back, and Morwen says why.
        world.Client.Backend.Faults.Add(new Fault("user/setNewsletter") { Body = """{"status":1}""" });
        Tap("newsLetterSetting");
        // The switch can only go back once the refusal has arrived; the frame after it lets the
        // menu react.
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        ClientWorld.RunFrame();
        // True is the old value: the tap was meant to turn the news off.
        Assert.Equal((true, "sidemenu.failed"), (Menu.newsLetterSetting.IsOn, Menu.greeting!.TranslationSlug));
    }

    [Fact]
    public void WhoHasAnAccountSignsOut()
    {
        using var world = new LobbyWorld(typeof(Feature));
        ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail("bobby@mail.test", "Bobby", "correct horse", false, null));
        ClientWorld.RunUntilStarted();
        LobbyWorld.Rest();
        Tap("settings");
        Tap("switchUser");
        // The button in the menu only leads to the login screen. The account is left there, by the
        // guest login, which reloads the client.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LoginScene>() != null);
        LobbyWorld.Rest();
        ClientWorld.RunUntilReload(() => ScriptedInput.Click(Scene.FindAnywhere<LoginScene>()!.guestLogin!.Box));
        ClientWorld.RunUntilStarted();
        Assert.False(App.Instance.Data.User.HasAccount);
    }

    [Fact]
    public void ALanguageIsChosenAmongOthersAndReachesTheOpenScreens()
    {
        using var world = new LobbyWorld();
        Tap("settings");
        Tap("languageSetting");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LanguageSelectionScene>() != null);
        LobbyWorld.Rest();
        var choice = ClientWorld.FindScreen<LanguageSelectionScene>()!;
        // The children of the list are named after their language codes, and each has its Setting
        // somewhere below it.
        Setting Sticker(string code) => choice.buttonList!.SceneObject.Children.Single(child => child.Name == code).GetComponentInChildren<Setting>()!;
        Assert.Equal(["en_GB", "de_DE"], choice.buttonList!.SceneObject.Children.Select(child => child.Name));

        // The chosen one cannot be switched off.
        ScriptedInput.Click(Sticker("en_GB").Box);
        LobbyWorld.Rest();
        Assert.True(Sticker("en_GB").IsOn);
        ScriptedInput.Click(Sticker("de_DE").Box);
        LobbyWorld.Rest();
        // Choosing one language takes the mark from the other, but the texts stay as they are
        // until SetLanguage is called.
        Assert.Equal((false, true), (Sticker("en_GB").IsOn, Sticker("de_DE").IsOn));

        // The menu stays open behind the choice. This slug reads differently in both languages,
        // Hello and Hallo, so the change can be seen there.
        Menu.greeting!.TranslationSlug = "greeting";
        Assert.StartsWith("Hello", Menu.greeting.Text);
        choice.SetLanguage();
        ClientWorld.RunUntil(() => Menu.greeting.Text.StartsWith("Hallo", StringComparison.Ordinal));
        LobbyWorld.Rest();
        Assert.Equal("sidemenu/languages/de_DE", Menu.languageSetting!.icon!.Address);
    }

    [Fact]
    public void LegalPagesOpenInTheLanguageOfThePlayerAndNothingButTheWeb()
    {
        using var world = new LobbyWorld();
        var opened = new List<string>();
        var (open, urls) = (OutsideLinks.Open, StaticUrlsConfig.Current);
        // Takes the place of the real opener: no browser starts, and the addresses are collected.
        // True reports that the page was opened.
        OutsideLinks.Open = address =>
        {
            opened.Add(address);
            return true;
        };
        try
        {
            // The test's own backend serves as the site, so the pages can really be fetched below.
            urls.siteUrl = world.Client.Backend.Address.ToString();
            Menu.OpenTOC();
            Menu.OpenSecurity();
            Menu.OpenImprint();
            Assert.Equal(3, opened.Distinct().Count());
            foreach (var page in opened)
            {
                Assert.EndsWith("/?locale=en_GB", page);
                Assert.Contains("lang=\"de\"", ClientWorld.Await(Http.Shared.GetAsync(new Uri(page))).Text);
            }

            opened.Clear();
            // A file, a script and a system scheme are no web addresses, and none of them may
            // reach the opener.
            foreach (var site in new[] { "file:///usr/bin", "javascript:alert(1)", "ms-settings:", "" })
            {
                urls.siteUrl = site == "" ? " " : site;
                Menu.OpenTOC();
            }
            Assert.Empty(opened);
        }
        finally
        {
            OutsideLinks.Open = open;
            urls.siteUrl = "";
        }
    }
}

/*
 * Runs the panel that slides in at the lobby's edge. OnCreate settles which rows and tabs there
 * are from the user, the stored sound choice and the known scenes; later user updates refresh the
 * language and the subscriptions. The tab buttons go through Toggle, which picks the view and
 * calls DisplayExpanded, while Escape, a tap beside the panel and a repeated press end in
 * DisplayCollapsed. These and DisplayHidden share Move and keep _isOpen in step with the panel.
 * Failed newsletter, language and page calls are told through Say.
 */
using System.Globalization;
using Source.Components.SwitchView;
using Source.Core.Data;
using Source.Core.Localization;
using Source.Network.Endpoints.User;

namespace Source.Features.Lobby.Components;

/// <summary>The porter's lodge at the lobby's right edge: the player's account, his settings, and the ways to help, search and the legal pages.</summary>
public class SideMenu : Component, IClickHandler
{
    /// <summary>Each is the name of its view.</summary>
    public enum Tabs { Login, Settings, Search }

    public const string EmailRegistrationPendingAddress = "emailregistration/scenes/EmailRegistrationPending";
    public const string EmailRegistrationAddress = "emailregistration/scenes/EmailRegistration";
    public const string LanguageSelectionAddress = "languageselection/scenes/LanguageSelection";
    public const string ClubSettingsAddress = "clubs/scenes/ClubSettings";
    public const string LobbySearchAddress = "lobbygamesearch/LobbyGameSearch";
    public const string LoginAddress = "login/loginscene";
    public const string SupportAddress = "support/scenes/Support";
    private const string SubscriptionAddress = "shop/scenes/subscription/subscription scene";

    /// <summary>
    /// Target X positions of the panel's box; Hidden lies 40 beyond Collapsed, and Move also
    /// compares with Expanded.
    /// </summary>
    private const float Expanded = 0, Collapsed = 380, Hidden = 420;
    private const double GreetingTime = 3.2, TimeToOpen = 0.5;
    private const string SoundKey = "sound", Flags = "sidemenu/languages/";

    public SwitchViewManager? viewManager;
    public Setting? languageSetting, soundSetting, newsLetterSetting;
    public SceneObject? facebookConnectSetting, dailyChipsSetting, dailyJokersSetting;

    /// <summary>Only guests need them: the view with the ways to an account, its tab, and the button in the top bar.</summary>
    public SceneObject? loginRegisterTab, loginTab, loginButton;

    /// <summary>Shown once there is such a screen.</summary>
    public SceneObject? clubSettings;
    public Text? version, languageName;

    /// <summary>Lies over the lobby while the menu is open: a tap there closes the menu, and nothing else.</summary>
    public SceneObject? beside;

    /// <summary>Morwen behind her counter, and what she says.</summary>
    public Figure? porter;
    public LocalizedText? greeting;

    private App _app = null!;
    private bool _isOpen, _isChangingNewsletter;
    private double _openedAt;
    private Tabs _openTab = Tabs.Settings;

    /// <summary>
    /// Setting it switches the view but does not open the panel; that is Toggle's part. Reading
    /// gives the tab last set here, which can differ from the view now active.
    /// </summary>
    public Tabs OpenTab
    {
        get => _openTab;
        set
        {
            _openTab = value;
            viewManager?.ActivateViewByName(value.ToString());
        }
    }

    private UserData User => _app.Data.User;

    protected override void OnCreate()
    {
        _app = App.Instance;
        version?.Value = _app.Config.ApiServer == ApiServiceConfig.Server.LIVE ? $"{_app.Config.AppVersion}" : $"{_app.Config.AppVersion} {_app.Config.ApiServer}";
        ShowLanguage(User);
        // Only a stored "0" means silence, so a player who has never touched the switch hears
        // sound.
        bool hasSound = LocalStorage.Settings.Get(SoundKey) != "0";
        soundSetting?.IsOn = hasSound;
        if (!hasSound) AudioManager.Instance.Muted = true;
        newsLetterSetting?.IsOn = TakesNews;
        // Destroyed and not just hidden: OnClickLogin asks whether loginRegisterTab is still alive
        // and otherwise leads to the settings.
        if (User.HasRealEmail || User.IsSsoUser)
            foreach (var part in new[] { loginRegisterTab, loginTab, loginButton }) part?.Destroy();
        facebookConnectSetting?.SetActive(!User.IsFacebookConnected);
        clubSettings?.SetActive(_app.Scenes.DoesSceneExist(ClubSettingsAddress));
        bool hasSubscriptions = _app.Scenes.DoesSceneExist(SubscriptionAddress);
        dailyChipsSetting?.SetActive(hasSubscriptions);
        dailyJokersSetting?.SetActive(hasSubscriptions);
        // Without the subscription screen both rows were just hidden, and leaving before
        // KeepInformed ensures that no later user update shows them again.
        if (!hasSubscriptions) return;
        User.KeepInformed(this, ShowSubscriptions);
        ShowSubscriptions(User);
    }

    protected override void OnEnable() => User.Updated += ShowLanguage;

    protected override void OnDisable() => User.Updated -= ShowLanguage;

    protected override void OnFrame()
    {
        // Being open is not enough: the menu's scene must also be the one that takes keys, or
        // Escape would close it from underneath another screen.
        if (_isOpen && Keyboard.WasPressed(Key.Escape) && _app.Scenes.TakesKeys(SceneObject.Scene!.GetSceneController()!)) DisplayCollapsed(false);
    }

    /// <summary>Escape does the same.</summary>
    public bool IsForKeyboard => false;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Target == beside) DisplayCollapsed(false);
    }

    private void ShowLanguage(UserData _)
    {
        var locale = _app.Localization.LocaleLong;
        // User updates come for many reasons, so the address is set only when the locale's flag
        // differs from the one shown.
        if (languageSetting?.icon is { } icon && icon.Address != Flags + locale) icon.Address = Flags + locale;
        languageName?.Value = _app.Localization.GetTranslatedText("settings.lang_" + locale);
    }

    private void ShowSubscriptions(UserData user)
    {
        var subscriptions = user.Subscriptions;
        // With neither subscription the rows stay as they are, which after OnCreate means both are
        // offered. With only the chips subscription, its row stays and the jokers row goes.
        if (subscriptions is { ChipsSubscription: null, JokersSubscription: null }) return;
        dailyChipsSetting?.SetActive(subscriptions.ChipsSubscription != null);
        dailyJokersSetting?.SetActive(subscriptions.JokersSubscription != null);
    }

    // ---- the panel

    public void DisplayExpanded()
    {
        Move(Expanded, TimeToOpen).SetEase(Ease.OutExpo);
        (_isOpen, _openedAt) = (true, Time.UnscaledNow);
        porter?.Play("hello");
        this.DelayActionWithId("greeting", () => porter?.Play("idle"), GreetingTime);
    }

    public void DisplayCollapsed(bool instant)
    {
        var move = Move(Collapsed, 0.3);
        if (instant) move.Complete();
        _isOpen = false;
        // Puts the welcome back, so that a failure message from Say does not greet the player at
        // the next opening.
        greeting?.TranslationSlug = "sidemenu.welcome";
    }

    public void DisplayHidden()
    {
        Move(Hidden, 0.2);
        _isOpen = false;
    }

    private Tween<float> Move(float x, double seconds)
    {
        // A slide still under way must end first, or two tweens would pull the box to different
        // places.
        Tween.KillAll(Box);
        beside?.SetActive(x == Expanded);
        return Box.MoveXTo(x, seconds);
    }

    public void OnClickLogin() => Toggle(loginRegisterTab.IsAlive() ? Tabs.Login : Tabs.Settings);

    public void OnClickSettings() => Toggle(Tabs.Settings);

    public void OnClickSearch() => _app.Scenes.ShowOverlayScene(LobbySearchAddress);

    /// <summary>The button of the shown tab closes the menu.</summary>
    private void Toggle(Tabs tab)
    {
        // The player may have changed the tab inside.
        if (_isOpen && viewManager?.ActiveView?.SceneObject.Name == tab.ToString())
        {
            // The second press of a double click wants the menu, too.
            if (Time.UnscaledNow - _openedAt >= TimeToOpen) DisplayCollapsed(false);
            // A press on the shown tab ends here in either case: 0.2 seconds after opening it
            // changes nothing, after 0.7 seconds it has closed the menu.
            return;
        }
        OpenTab = tab;
        // When the menu is already open on another tab, only the view changes and _openedAt keeps
        // its time.
        if (!_isOpen) DisplayExpanded();
    }

    private void Say(string slug)
    {
        greeting?.TranslationSlug = slug;
        porter?.Play("tell");
        this.DelayActionWithId("greeting", () => porter?.Play("idle"), GreetingTime);
    }

    // ---- settings

    public void ToggleSound(bool active)
    {
        LocalStorage.Settings.Set(SoundKey, active ? "1" : "0");
        LocalStorage.Settings.Save();
        AudioManager.Instance.Muted = !active;
    }

    /// <summary>
    /// The opt-in alone does not count: with a pending account the switch shows off even if
    /// NewsletterOptIn is true.
    /// </summary>
    private bool TakesNews => User is { HasRealEmail: true, Status: UserData.UserStatus.Active, NewsletterOptIn: true };

    public void OnToggleNewsletter(bool active)
    {
        if (User.HasRealEmail && User.Status == UserData.UserStatus.Active)
        {
            // While a request runs no second one starts; the loop in ChangeNewsletter compares the
            // switch again when the answer arrives.
            if (!_isChangingNewsletter) ChangeNewsletter();
            return;
        }
        // This player cannot subscribe yet, so the switch goes back and he is led to the missing
        // step: registering an address, or the screen for a pending registration. Any other status
        // only resets the switch.
        newsLetterSetting?.IsOn = false;
        if (!User.HasRealEmail) _app.Scenes.ShowOverlayScene(EmailRegistrationAddress, new SceneParameter("newsletter", true));
        else if (User.Status == UserData.UserStatus.Pending) _app.Scenes.ShowOverlayScene(EmailRegistrationPendingAddress);
    }

    /// <summary>One change after the other: who taps again meanwhile gets what he chose last.</summary>
    private async void ChangeNewsletter()
    {
        _isChangingNewsletter = true;
        bool wanted;
        do
        {
            // Remembers what this request asks for. If the player switches on and then off while
            // it runs, wanted is true but the switch is off, so the loop sends a second request
            // with false. If he ends on the same choice, one request is enough.
            wanted = newsLetterSetting!.IsOn;
            bool isDone = await new UserSetNewsLetterRequest(wanted).RequestAsync() != null;
            // The menu may have been destroyed during the wait, and then its switch must not be
            // touched.
            if (!this.IsAlive()) return;
            if (isDone) continue;
            // Falls back to what the user data says. _isChangingNewsletter is still set, so a
            // toggle raised by this assignment would start no new request.
            newsLetterSetting.IsOn = TakesNews;
            Say("sidemenu.failed");
            break;
        } while (newsLetterSetting.IsOn != wanted);
        _isChangingNewsletter = false;
    }

    public void OpenLanguageSelection() => _app.Scenes.ShowPopupScene(LanguageSelectionAddress, new SceneParameter
    {
        ["selectedLanguage"] = _app.Localization.CultureInfo,
        ["callback"] = (Action<CultureInfo>)ChangeLanguage,
    });

    private async void ChangeLanguage(CultureInfo language)
    {
        // Picking the present language again must not start a change.
        if (language.Name == _app.Localization.CultureInfo.Name) return;
        try
        {
            await LocalizationManager.ChangeLanguageAsync(LocalizationManager.CulturalInfoToLocaleLong(language));
        }
        catch (InvalidOperationException)
        {
            // The change is awaited, so the menu may be gone by the time it fails.
            if (this.IsAlive()) Say("sidemenu.failed");
        }
    }

    // ---- the ways out

    public void OnTapConnectWithEmail() => _app.Scenes.ShowOverlayScene(EmailRegistrationAddress);

    public void OnTapConnectWithFacebook()
    {
        Log.Print("clicked on connect with facebook", "sso");
        _app.Session.ConnectWithFacebook(null, showError: true);
    }

    public void OnTapChipsDailyLoginSubscription() => ShowSubscription("chips");
    public void OnTapJokersDailyLoginSubscription() => ShowSubscription("jokers");
    private void ShowSubscription(string type) => _app.Scenes.ShowPopupScene(SubscriptionAddress, new SceneParameter("type", type));

    /// <summary>Who has an account signs out by going on as a guest. A guest would only stay one.</summary>
    public void OpenSwitchUser() => _app.Scenes.ShowPopupScene(LoginAddress, User.HasAccount ? new SceneParameter("ShowGuestButton", true) : null);
    public void OpenClubsSettings() => _app.Scenes.ShowPopupScene(ClubSettingsAddress);
    public void OpenSupport() => _app.Scenes.ShowOverlayScene(SupportAddress);

    /// <summary>In full screen there is no window to close.</summary>
    public void Quit() => Window.Quit();

    public void OpenTOC() => OpenPage(_app.Data.RemoteConfig.TOCLink);
    public void OpenSecurity() => OpenPage(_app.Data.RemoteConfig.SecurityLink);
    public void OpenImprint() => OpenPage(_app.Data.RemoteConfig.ImprintLink);

    private void OpenPage(string link)
    {
        // The locale is appended as a query, so the configured link must not bring a query of its
        // own. A false result means the page did not open, and the porter says so.
        if (!OutsideLinks.OpenPage($"{link}/?locale={_app.Localization.LocaleLong}")) Say("sidemenu.no_browser");
    }
}

using Source.Components.Scenes;
using Source.Features.Play.Components;
using Source.Network.Endpoints.Games;

namespace Source.Features.Play.Scenes;

/// <summary>The screen around a running game: one of the two screens that are never closed. Each game gets a page of its own.</summary>
public class PlayScene : SceneController, IPlayScene
{
    // The top bar's buttons throw shadows below it.
    private const float TopBarHidden = 100, BottomBarHidden = -114, TabsHidden = -134, FrameBorder = 11;
    private const float PageTop = 88, JackpotBarHeight = 45;
    private const double SlideTime = 0.5, TabTime = 0.3, SlowStart = 2;

    /// <summary>Two heartbeats, for the first may be lost. A panel that came back later would surprise who plays on without it.</summary>
    private const double TimeToComeBack = 130;
    private const string Reveal = "reveal", Exit = "exit";

    /// <summary>Their pages say that they are loaded while they still get ready.</summary>
    private static readonly string[] SlowPublishers = ["k7q", "tavo"];

    public Box? topBarPhone, topBarTablet;

    /// <summary>Played when nobody says which game.</summary>
    public string fallbackGameSlug = "";
    public BottomBar? bottomBar;
    public JackpotBar? jackpotBar;

    /// <summary>Holds the curtain between lobby and game while a game runs.</summary>
    public SceneObject? transitionContent;
    public SceneObject? webViewContainer;
    public PlaySceneWebView? webViewPrefab;

    /// <summary>What shows only while a game is seen.</summary>
    public CanvasGroup? stage;

    /// <summary>Lies round the page, however large that is.</summary>
    public Box? pageFrame;

    /// <summary>Stands in the frame for a page that is hidden, about to come, or gone.</summary>
    public RawImage? still;

    /// <summary>Says that the page starts again; there is nothing else to see then.</summary>
    public SceneObject? waiting;

    /// <summary>The features' bookmarks at the left edge, and the panel that one of them opens.</summary>
    public TabTeaserList? tabTeaser;
    public GameTeaser? gameTeaser;

    private PlaySceneWebView? _webView;
    private Box? _besidePanel, _pagePlace;
    private BaseTeaserable? _companion;
    private Box? _topBar;
    private GamesCategory? _gameStartedFromCategory;
    private bool _isPageLoaded;

    public Scene? Scene => SceneObject.Scene;
    public Game? Game { get; private set; }
    public bool IsActive { get; private set; }
    public BaseSceneTransition? Transition { get; private set; }

    /// <summary>Nothing but banners lies over the game.</summary>
    public bool OnlyPlaySceneOpen
    {
        get
        {
            var scenes = App.Instance.Scenes;
            // What is still loading covers nothing yet: nobody can know whether it will be a banner.
            bool isCovered = scenes.IsOverlayVisible()
                || scenes.CurrentPopupScenes.Exists(popup => popup is { Loader.OrderIndex: > 0 } and not Core.Notifications.NotificationScene);
            return !isCovered && (!scenes.AreBaseScenesLoaded || scenes.IsPlaySceneActive);
        }
    }

    public override void Initialize(SceneParameter parameter)
    {
        Focus.Changed += GiveKeysToGame;
        if (gameTeaser == null || tabTeaser == null) return;
        gameTeaser.Activated += () => SlideTabs(false);
        gameTeaser.Deactivated += () =>
        {
            SlideTabs(true);
            PlacePage(null);
        };
        gameTeaser.ContentUpdate += PlacePage;
        tabTeaser.TeaserClicked += ActivateGameTeaser;
        tabTeaser.TeasersUpdated += count =>
        {
            if (_webView == null) return;
            _webView.MakeSpaceForTabTeasers = count > 0;
            _webView.Resize(false);
        };
    }

    // ---- features beside the game

    public void ShowGameTeaser(BaseTeaserable teaserable)
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        ActivateGameTeaser(teaserable);
    }

    public void KeepPanel(BaseTeaserable teaserable)
    {
        if (gameTeaser?.Shown != teaserable || gameTeaser.IsClosing) return;
        var (game, end) = (Game, Time.UnscaledNow + TimeToComeBack);
        teaserable.TeaserableAdded += BringBack;

        void BringBack()
        {
            teaserable.TeaserableAdded -= BringBack;
            if (IsActive && Game == game && gameTeaser.Shown == null && Time.UnscaledNow < end) ActivateGameTeaser(teaserable);
        }
    }

    private void ActivateGameTeaser(BaseTeaserable teaserable)
    {
        Log.Print("ActivateGameTeaser " + teaserable.SceneObject.Name, "teasersystem");
        gameTeaser?.Activate(teaserable);
    }

    private void SlideTabs(bool shown)
    {
        Log.Print(shown ? "OnResetGameTeaser " : "TeaserActivated ", "teasersystem");
        if (IsActive) tabTeaser!.Box.MoveXTo(shown ? 0 : TabsHidden, TabTime);
    }

    /// <summary>The page keeps to what a panel leaves free at its sides; above and below it keeps its own height.</summary>
    private void PlacePage(Box? beside)
    {
        _besidePanel = beside;
        if (_webView != null) FitPage();
    }

    private void FitPage()
    {
        var own = _webView!.Box;
        if (_besidePanel?.SceneObject.IsAlive() != true)
        {
            if (_webView.Viewport == own) return;
            _webView.Viewport = own;
        }
        else
        {
            var container = webViewContainer!.Box;
            _pagePlace ??= new SceneObject("PagePlace", webViewContainer).Box;
            _pagePlace!.StretchToParent();
            _pagePlace.OffsetMin = new(container.ToLocal(_besidePanel.ToWorld(_besidePanel.Rect.Min)).X - container.Rect.Min.X, 0);
            _pagePlace.OffsetMax = new(container.ToLocal(_besidePanel.ToWorld(_besidePanel.Rect.Max)).X - container.Rect.Max.X, 0);
            _webView.Viewport = _pagePlace;
        }
        _webView.Resize(false);
    }

    public void ReturnToLobby()
    {
        var parameter = new SceneParameter();
        if (Game != null) parameter["game"] = Game;
        if (_gameStartedFromCategory != null) parameter["category"] = _gameStartedFromCategory;
        App.Instance.Scenes.GoToLobbyScene(parameter);
    }

    // ---- coming

    /// <summary>Gets the game's page ready behind the curtain, while the lobby still makes way: so its reels are there when the player is.</summary>
    public async void Prepare(SceneParameter parameter)
    {
        GiveUp();
        if (ChooseGame(parameter) is not { } game) return;
        Game = game;
        Loader!.EnableChildren();
        // The curtain of the lobby is what the player sees until he is here.
        ShowsAnything = IsActive;
        PlaceFrame();
        long userDefinedBet = parameter.GetValueAs<long>("userDefinedBet");
        var games = App.Instance.Data.Games;
        jackpotBar?.SetGame(game, userDefinedBet);
        // Without jackpots above it the page is larger.
        var pages = webViewContainer!.Box;
        pages.OffsetMax = pages.OffsetMax with { Y = -PageTop - (jackpotBar is { SceneObject.ActiveSelf: true } ? JackpotBarHeight : 0) };

        var webView = _webView = webViewPrefab!.Copy(webViewContainer);
        webView.Hide();
        webView.LoadingFinished += OnPageLoaded;
        webView.LoadingFailed += () => OnPageFailed(webView);
        await webView.InitializeAsync();
        if (_webView != webView || webView.Problem != null) return;
        webView.MakeSpaceForTabTeasers = tabTeaser?.TeaserCount > 0;
        webView.EnableDefaultScrollFix();
        games.CreateGameSession(game.Id, session => OnGameSession(webView, session), userDefinedBet, () => _webView == webView);
    }

    private bool ShowsAnything
    {
        set => webViewContainer!.GetComponentInParent<Canvas>(includeInactive: true)!.Root.Camera!.Enabled = value;
    }

    /// <summary>The player turned round before he was here.</summary>
    public void GiveUp()
    {
        if (IsActive || _webView == null) return;
        _webView.SceneObject.Destroy();
        (_webView, _isPageLoaded) = (null, false);
        Loader!.DisableChildren();
    }

    private Game? ChooseGame(SceneParameter parameter) => parameter.ContainsKey("game") ? parameter.GetValueAs<Game>("game")
        : App.Instance.Data.Games.GetGame(fallbackGameSlug.Length > 0 ? fallbackGameSlug : GamesManager.DefaultGame);

    public void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        Transition = transition;
        parameter ??= [];
        if (ChooseGame(parameter) is not { } game)
        {
            ReturnToLobby();
            return;
        }
        if (parameter.TryGetValueAs<GamesCategory>("category", out var category)) _gameStartedFromCategory = category;
        if (_webView == null || Game != game) Prepare(parameter);
        IsActive = ShowsAnything = true;
        bottomBar?.UpdateJackpotDisplay();
        Log.Print("Activate Play Scene", ScenesManager.LogTag);
        transition?.SceneObject.SetParent(transitionContent, keepWorldPlace: false);
        Log.Breadcrumb("StartGame", new Dictionary<string, object?>
        {
            ["gameId"] = game.Id, ["gameName"] = game.Name, ["gameSlug"] = game.Slug,
            ["hasJackpot"] = game.HasJackpot, ["hasJokerJackpot"] = game.HasJokerJackpot, ["publisher"] = game.Publisher,
        });
        parameter.TryGetValueAs("event", out _companion);
        App.Instance.Data.Games.AddGameToPlayedHistory(game);
        if (_isPageLoaded) RevealPage();
    }

    private void PlaceFrame()
    {
        var (used, other) = Device.IsPhoneAspectRatio ? (topBarPhone, topBarTablet) : (topBarTablet, topBarPhone);
        other?.SceneObject.SetActive(false);
        used?.SceneObject.SetActive(true);
        _topBar = used;
        _topBar?.SetAnchorPosY(TopBarHidden);
        bottomBar?.Box.SetAnchorPosY(BottomBarHidden);
        tabTeaser?.Box.SetAnchorPosX(TabsHidden);
        ShowStage(false, 0);
    }

    private void ShowStage(bool shown, double seconds)
    {
        if (stage == null) return;
        stage.BlocksInput = shown;
        Tween.KillAll(stage);
        stage.FadeTo(shown ? 1 : 0, seconds);
    }

    /// <summary>The answer belongs to the game that asked: a late one must not load into the next game's page.</summary>
    private void OnGameSession(PlaySceneWebView webView, PlayResponse.PlaySessionData? sessionData)
    {
        if (_webView != webView) return;
        if (sessionData == null)
        {
            TellWhy("play.page_failed", "play");
            return;
        }
        webView.AspectRatio = Game!.AspectRatio;
        webView.Resize(false);
        webView.LoadUrl(sessionData.Url!);
    }

    private void OnPageLoaded()
    {
        if (_webView is not { Problem: null } webView) return;
        webView.LoadingFinished -= OnPageLoaded;
        _isPageLoaded = true;
        if (IsActive) RevealPage();
    }

    private void RevealPage()
    {
        _isPageLoaded = false;
        if (SlowPublishers.Contains(Game!.Publisher)) this.DelayActionWithId(Reveal, HideTransition, SlowStart);
        else HideTransition();
    }

    private void OnPageFailed(PlaySceneWebView webView)
    {
        if (_webView != webView) return;
        if (InstalledBrowser.Find() == null) TellWhy("play.browser_missing", "");
        else TellWhy("play.page_failed", webView.Problem!);
    }

    /// <summary>There is no game to see: the player learns why and goes home.</summary>
    private void TellWhy(string slug, string code)
    {
        var webView = _webView;
        App.Instance.ShowError(App.Instance.Localization.GetTranslatedText(slug), () =>
        {
            if (_webView == webView) ReturnToLobby();
        }, code);
    }

    private void HideTransition()
    {
        // What has loaded is drawn a moment later, and an empty frame would flash up until then.
        if (_webView!.Picture == null)
        {
            this.DelayActionWithId(Reveal, HideTransition, 0.05);
            return;
        }
        _topBar?.MoveYTo(0, SlideTime);
        bottomBar?.Box.MoveYTo(0, SlideTime);
        tabTeaser?.Box.MoveXTo(0, SlideTime);
        Transition?.HideGameIcon();
        var scenes = App.Instance.Scenes;
        scenes.SceneActivated -= OnSceneActivated;
        scenes.SceneActivated += OnSceneActivated;
        scenes.SceneRemoved -= OnSceneRemoved;
        scenes.SceneRemoved += OnSceneRemoved;
        FitFrame();
        ShowStage(true, SlideTime);
        this.DelayActionWithId(Reveal, () =>
        {
            UpdateVisibility();
            if (_companion != null) this.DelayActionWithId(Reveal, () => ActivateGameTeaser(_companion), SlideTime);
        }, SlideTime);
    }

    // ---- playing

    private void OnSceneActivated(string address) => UpdateVisibility();
    private void OnSceneRemoved(string address) => UpdateVisibility();

    /// <summary>The page rests while something lies over it.</summary>
    public void UpdateVisibility()
    {
        if (_webView == null) return;
        if (!OnlyPlaySceneOpen)
        {
            _webView.Hide();
            return;
        }
        _webView.Show();
        GiveKeysToGame();
    }

    /// <summary>Who presses the space bar means the reels, also after a press beside them. Only Tab and text fields keep the keys.</summary>
    private void GiveKeysToGame()
    {
        if (_webView is not { IsActiveAndEnabled: true, PageBox: { } page } || !OnlyPlaySceneOpen) return;
        if (Focus.Current is not { } other || !Focus.ByKeyboard && other.GetComponent<TextField>() == null) Focus.Current = page.SceneObject;
    }

    protected override void OnLateFrame()
    {
        if (_webView == null) return;
        if (_besidePanel != null) FitPage();
        still?.Texture = _webView.IsActiveAndEnabled ? null : _webView.Picture;
        waiting?.SetActive(_webView.Picture == null);
        // An event that lies over the game may bring music of its own: two tunes at once are none.
        var music = AudioManager.GetMixerGroup(AudioManager.Channel.Music);
        float heard = music.IsHeard ? 0 : AudioManager.Instance.SlotsVolume, step = (float)Time.UnscaledDelta / music.FadeTime;
        if (_webView.Volume != heard) _webView.Volume += Math.Clamp(heard - _webView.Volume, -step, step);
        FitFrame();
    }

    private void FitFrame()
    {
        if (_webView?.PageBox is not { } page || pageFrame == null) return;
        pageFrame.Size = page.Size + new System.Numerics.Vector2(2 * FrameBorder);
        pageFrame.Position = page.Position;
    }

    // ---- going

    public void Deactivate(Action? onComplete = null, Game? game = null)
    {
        App.Instance.Scenes.SceneActivated -= OnSceneActivated;
        App.Instance.Scenes.SceneRemoved -= OnSceneRemoved;
        IsActive = false;
        this.ClearDelayedActionWithId(Reveal);
        if (onComplete == null)
        {
            Loader!.DisableChildren();
            return;
        }
        _topBar?.MoveYTo(TopBarHidden, SlideTime);
        bottomBar?.Box.MoveYTo(BottomBarHidden, SlideTime);
        tabTeaser?.Box.MoveXTo(TabsHidden, SlideTime);
        gameTeaser?.DeactivateCurrent();
        ShowStage(false, SlideTime);
        EndPage();
        this.DelayActionWithId(Exit, () =>
        {
            Log.Print("Deactivate Play Scene", ScenesManager.LogTag);
            still?.Texture?.Dispose();
            gameTeaser?.RemoveCurrent();
            Loader!.DisableChildren();
            onComplete();
        }, SlideTime);
    }

    /// <summary>Its last picture stays while the frame fades.</summary>
    private void EndPage()
    {
        if (_webView == null) return;
        still?.Texture = _webView.Picture?.Copy();
        _webView.SceneObject.Destroy();
        _webView = null;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Focus.Changed -= GiveKeysToGame;
        if (App.Instance is not { } app) return;
        app.Scenes.SceneActivated -= OnSceneActivated;
        app.Scenes.SceneRemoved -= OnSceneRemoved;
    }
}

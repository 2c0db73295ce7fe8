using Source.Core.Data;
using Source.Events.RamsesBug.Components;
using Source.Events.RamsesBug.Network;

namespace Source.Events.RamsesBug.Scenes;

/// <summary>The wall with its two games: the plain one, and the one for a stake in its own light.</summary>
public sealed class RamsesBugScene : SceneController
{
    public enum Skin
    {
        Normal = 0,
        Risk = 1,
    }

    private const double SkinFades = 0.5, NewsStay = 6;
    private const string News = "news";

    /// <summary>What shows only in one of the two looks.</summary>
    public List<CanvasGroup> normalSkinned = [], riskSkinned = [];
    public DefaultButton? riskGameButton;

    /// <summary>Says why nothing can be put at stake.</summary>
    public SceneObject? tooFewChips;
    public Jukebox? jukebox;
    public Menu? menu;
    public NormalGame? normalGame;
    public RiskGame? riskGame;
    public FieldAnimator? fieldAnimator;
    public BugBar? bugBar;
    public WinOverlay? winOverlay;

    /// <summary>Shown when the event ended meanwhile.</summary>
    public SceneObject? over;

    /// <summary>Tells the player what became of his bugs or his stake.</summary>
    public SceneObject? news;
    public LocalizedText? newsText;

    private Skin _appearance;

    public Skin Appearance
    {
        get => _appearance;
        set => SetSkin(value);
    }

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance is not { IsActive: true } wall)
        {
            CloseScene();
            return;
        }
        wall.KeepInformed(this, OnUpdated);
        App.Instance.Data.User.KeepInformed(this, OnWalletUpdated);
        OnUpdated(wall);
        SetSkin(Skin.Normal);
        jukebox?.PlayTrack("Ramses Intro");
        _ = new DataRequest().RequestAsync();
    }

    private void OnUpdated(Event wall)
    {
        OnWalletUpdated(App.Instance.Data.User);
        // What falls may fall to its end: it has won already.
        if (!wall.IsActive && normalGame is { IsPlaying: false } && riskGame is { IsPlaying: false }) over?.SetActive(true);
    }

    private void OnWalletUpdated(UserData user)
    {
        bool isPoor = user.WalletChips < Event.MinWalletSize;
        riskGameButton?.Disabled = isPoor;
        riskGameButton?.GetComponent<CanvasGroup>()?.Alpha = isPoor ? 0.5f : 1;
        tooFewChips?.SetActive(isPoor);
    }

    public void SetSkin(Skin skin)
    {
        _appearance = skin;
        Show(normalSkinned, skin == Skin.Normal);
        Show(riskSkinned, skin == Skin.Risk);

        static void Show(List<CanvasGroup> groups, bool isShown)
        {
            foreach (var group in groups)
            {
                group.BlocksInput = isShown;
                group.FadeTo(isShown ? 1 : 0, SkinFades).SetEase(Ease.Linear);
            }
        }
    }

    public void ShowHelpLayer() => Event.Instance.OpenHelpPopup();

    /// <summary>Back to the choice between the games, with everything as it was.</summary>
    public void Restart()
    {
        winOverlay!.SceneObject.SetActive(false);
        bugBar!.Clear(normalGame!.bugPicture);
        bugBar.Shrink();
        fieldAnimator!.Rest();
        normalGame.Reset();
        riskGame!.Reset();
        SetSkin(Skin.Normal);
        menu!.ShowMenu();
        jukebox?.PlayTrack("Ramses Intro");
        Tell(null);
        OnUpdated(Event.Instance);
        _ = new DataRequest().RequestAsync();
    }

    /// <param name="slug">The text; nothing takes the last one away.</param>
    public void Tell(string? slug)
    {
        this.ClearDelayedActionWithId(News);
        news?.SetActive(slug != null);
        if (slug == null) return;
        newsText?.TranslationSlug = slug;
        this.DelayActionWithId(News, () => news?.SetActive(false), NewsStay);
    }
}

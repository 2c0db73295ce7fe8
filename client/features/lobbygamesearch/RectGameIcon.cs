/*
 * Adds to a game icon what the search list needs: the wide thumbnail, overlays for jackpot, spins
 * and locks, and the entrance animation. GetOverlaysTemplateAddresses picks the overlays and sets
 * up the jackpot header on the way. After that, JackpotChanged keeps header and pull up to date
 * through ShowSign, from OnCreate until OnDestroy.
 */
using Source.AssetManagement.Assets;
using Source.Components.GameIcons;
using Source.Core.Data;

namespace Source.Features.LobbyGameSearch;

/// <summary>A game as a drawer of the catalogue.</summary>
[Requires(typeof(RectIconAnimation))]
public sealed class RectGameIcon : GameIcon
{
    /// <summary>The sign of the game's jackpot.</summary>
    public SkinableImage? jackpotHeader;

    /// <summary>The drawer's pull makes way for a jackpot.</summary>
    public SceneObject? pull;

    /// <summary>
    /// Set by GameInfo.SetGameIcon; SearchGameGrid.Refresh reads it to find the icon's cell again.
    /// </summary>
    public GameInfo? Info { get; set; }
    public RectIconAnimation Animation => field ??= GetComponent<RectIconAnimation>()!;
    public override string? IconUrl => Game?.RectThumbnailUrl;

    public override List<string>? GetOverlaysTemplateAddresses(Game game)
    {
        var addresses = new List<string>();
        // Matches exactly one jackpot; an icon has room for a single header.
        if (game.Jackpots is [var jackpot])
        {
            var (overlay, header) = JackpotOf(jackpot.Type);
            addresses.Add(overlay);
            jackpotHeader?.Address = header;
            ShowSign(jackpot);
        }
        else if (!game.HasJackpot) jackpotHeader?.SceneObject.SetActive(false);
        if (SpecialSpins.Feature.Instance?.GameHasSpecialSpins(game) == true) addresses.Add("lobbygamesearch/spins");
        if (game.IsFlash) addresses.Add("megaflashwin/prefabs/GameIconOverlay");
        // Closed games are found, too, and say when they open.
        if (game.UnlockLevel > 1) addresses.Add("lobbygamesearch/level-lock");
        if (game.UnlockGroup > 0) addresses.Add("lobbygamesearch/loyalty-lock");
        // Addresses without an asset are dropped here, so a missing overlay costs only itself.
        return addresses.FindAll(AssetManager.DoesAddressableExist);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (App.Instance is { } app) app.Data.Games.JackpotChanged += ShowSign;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The event belongs to the app's data; without this it would keep calling a destroyed
        // icon.
        if (App.Instance is { } app) app.Data.Games.JackpotChanged -= ShowSign;
    }

    /// <summary>The jackpot's sign comes and goes with its plate, and leaves the place to the drawer's pull.</summary>
    private void ShowSign(Jackpot jackpot)
    {
        // The event reports jackpots of other games too, so the slug must match this game's only
        // one.
        if (Game?.Jackpots is not [var own] || own.Slug != jackpot.Slug) return;
        // Header and pull are opposites: an inactive jackpot, or one whose overlay has no asset,
        // hides the header and shows the pull.
        bool hasPlate = own.Active && AssetManager.DoesAddressableExist(JackpotOf(own.Type).Overlay);
        jackpotHeader?.SceneObject.SetActive(hasPlate);
        pull?.SetActive(!hasPlate);
    }

    /// <summary>
    /// Types not named here get the general overlay, with the same header as the club jackpot.
    /// </summary>
    private static (string Overlay, string Header) JackpotOf(JackpotType type) => type switch
    {
        JackpotType.JokerJackpot => ("jackpot-joker/prefabs/JokerJackpotOverlay_Search", "mainui/jackpot/jokerjackpot"),
        JackpotType.ClubJackpot => ("clubs/prefabs/ClubJackpotOverlay_Search", "mainui/jackpot/jackpot"),
        JackpotType.MegaJackpot => ("megajackpot/images/MegaJackpotOverlay_Search", "mainui/jackpot/jackpot_mgjpt"),
        JackpotType.JumboJackpot => ("jumbojackpot/prefabs/JumboJackpotOverlay_Search", "mainui/jackpot/jumbojackpot"),
        _ => ("jackpot/prefabs/JackpotOverlay_Search", "mainui/jackpot/jackpot"),
    };

    protected override void ContentLoaded() { }

    protected override void OnHide()
    {
        base.OnHide();
        // Also puts the icon back to full size and opacity, so it does not return half-way through
        // its entrance.
        Animation.KillCurrentAnimation();
    }

    public void PlayAnimation(RectIconAnimations kind, int place) => Animation.PlayAnimation(kind, place);
}

/*
 * Chooses the round thumbnail for a game and collects the addresses of its overlays: each
 * condition that holds adds one, in a fixed order, and the list is filtered at the end.
 */
using Source.AssetManagement.Assets;
using Source.Components.GameIcons;
using Source.Core.Data;

namespace Source.Features.Lobby.Components;

/// <summary>A game's round icon in the lobby, with its jackpot and its locks.</summary>
public class RoundGameIcon : GameIcon
{
    public override string? IconUrl => Game?.RoundThumbnailUrl;

    public override List<string>? GetOverlaysTemplateAddresses(Game game)
    {
        var addresses = new List<string>();
        // Matches exactly one jackpot; a game with none or with two gets no jackpot overlay.
        if (game.Jackpots is [var jackpot]) addresses.Add(JackpotOverlayOf(jackpot.Type));
        if (SpecialSpins.Feature.Instance?.GameHasSpecialSpins(game) == true) addresses.Add("specialspins/prefabs/GameIconOverlay");
        if (game.IsFlash) addresses.Add("megaflashwin/prefabs/GameIconOverlay");
        // Level 1 counts as open to everyone, so a lock comes only from 2 upwards; for the loyalty
        // group below it starts at 1.
        if (game.UnlockLevel > 1) addresses.Add("lobby/prefabs/Level Lock Overlay");
        if (game.UnlockGroup > 0) addresses.Add("loyalty/game-icon-overlays/Loyalty Lock Overlay");
        if (GoldenSlot.Feature.Instance?.IsSlotGolden(game) == true) addresses.Add("goldenslot/prefabs/GameIconUnderlay");
        // Addresses without an existing asset drop out, so the result can be empty but is not
        // null.
        return addresses.FindAll(AssetManager.DoesAddressableExist);
    }

    protected override void ContentLoaded() { }

    private static string JackpotOverlayOf(JackpotType type) => type switch
    {
        JackpotType.JokerJackpot => "jackpot-joker/prefabs/JokerJackpotOverlay",
        JackpotType.ClubJackpot => "clubs/prefabs/ClubJackpotOverlay",
        JackpotType.MegaJackpot => "megajackpot/images/MegaJackpotOverlay",
        JackpotType.JumboJackpot => "jumbojackpot/prefabs/JumboJackpotOverlay",
        _ => "jackpot/prefabs/JackpotOverlay",
    };
}

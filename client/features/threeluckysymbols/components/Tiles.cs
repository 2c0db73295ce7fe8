/*
 * Turns the places of a card, both those the player picks and those left over at the end. Init
 * covers them all, Restore brings back an earlier state without motion, Reveal turns one pick, and
 * AutoRevealNotSelectedTiles turns the rest. AllRevealed tells the scene when the last turn has
 * finished.
 */
using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>The nine places of a card, in the backend's order.</summary>
public sealed class Tiles : Component
{
    private const string TurnSound = "threeluckysymbols/audio/turnunrevealed";
    private const double BetweenTurns = 1 / 6.0;

    public Tile[] tiles = [];

    private Jukebox? _jukebox;

    /// <summary>
    /// The length is tested as well because TrueForAll is true for an empty array.
    /// </summary>
    public bool AllRevealed => tiles.Length == 9 && Array.TrueForAll(tiles, tile => tile.IsTurned);

    public void Init(Jukebox? jukebox)
    {
        _jukebox = jukebox;
        SceneObject.SetActive(true);
        foreach (var tile in tiles) tile.Init();
    }

    public void Reveal(Common.Data card, int index)
    {
        tiles[index].Turn(card.Tiles[index].Chips, card.Tiles[index].SymbolType, false);
        // The card passed in already counts the new place, so the first pick plays reveal01 and
        // the third reveal03.
        _jukebox?.PlayTrack($"threeluckysymbols/audio/reveal0{card.Revealed.Count}");
    }

    /// <summary>Shows at once what was uncovered before.</summary>
    public void Restore(Common.Data card)
    {
        foreach (int index in card.Revealed) tiles[index].Turn(card.Tiles[index].Chips, card.Tiles[index].SymbolType, true);
        // Before this state the other places may still be secret; in it, IsWhole demands that all
        // nine are known.
        if (card.State != Common.State.Collectable) return;
        foreach (var (tile, found) in tiles.Zip(card.Tiles))
            if (!tile.UserRevealed) tile.PostGameReveal(found.Chips, found.SymbolType, true);
    }

    /// <summary>One after the other the places turn over that the player has not chosen.</summary>
    public void AutoRevealNotSelectedTiles(Common.Data card)
    {
        // Counts only the places that do turn, so the picked ones leave no gap: six left over
        // start at 0, 1/6 and so on up to 5/6.
        int turned = 0;
        foreach (var (tile, found) in tiles.Zip(card.Tiles))
        {
            if (tile.UserRevealed) continue;
            this.DelayAction(() =>
            {
                tile.PostGameReveal(found.Chips, found.SymbolType, false);
                _ = Jukebox.PlayOneShot(TurnSound);
            }, turned++ * BetweenTurns);
        }
    }
}

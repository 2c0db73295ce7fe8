/*
 * Lists the finds of a card beside it, one slot for each uncovered place in the order of
 * uncovering, and a fourth for the bonus. Init clears the list; after that Restore fills it at
 * once for a card begun earlier, or Refresh adds the newest find with motion after each reveal.
 * DisplayCheckMarks ticks the slots off while the win is counted.
 */
using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>What each uncovered place brought, and the bonus below.</summary>
public sealed class PartialWins : Component
{
    private const string CheckSound = "threeluckysymbols/audio/check";

    public BonusHeader? bonusHeader;

    /// <summary>Three for the places, the last one for the bonus.</summary>
    public PartialWin[] slots = [];

    /// <summary>Says what to do until the first place is uncovered.</summary>
    public SceneObject? hint;

    public void Init()
    {
        hint?.SetActive(true);
        bonusHeader?.Hide();
        foreach (var slot in slots) slot.SceneObject.SetActive(false);
    }

    public void Restore(Common.Data card)
    {
        bonusHeader?.Show(true);
        // The slot follows the order of uncovering and not the place on the card: with Revealed =
        // [4, 0, 7], slot 1 shows Tiles[0].
        for (int i = 0; i < card.Revealed.Count; i++) Show(i, card, true);
        if (card.TripleBonus != 0) ShowBonus(card, true);
    }

    public void Refresh(Common.Data card)
    {
        if (card.State == Common.State.Reveal1) bonusHeader?.Show(false);
        if (card.State is not (Common.State.Reveal1 or Common.State.Reveal2 or Common.State.Collectable)) return;
        // The newest find is last in Revealed, so in state Reveal2, with two places uncovered,
        // slot 1 is filled.
        Show(card.Revealed.Count - 1, card, false);
        if (card is { State: Common.State.Collectable, TripleBonus: not 0 }) ShowBonus(card, false);
    }

    private void Show(int slot, Common.Data card, bool instant)
    {
        hint?.SetActive(false);
        var found = card.Tiles[card.Revealed[slot]];
        slots[slot].Show(found.Chips, found.SymbolType, instant);
    }

    /// <summary>
    /// The bonus is paid for three alike, so the symbol of the first uncovered place stands for all
    /// three.
    /// </summary>
    private void ShowBonus(Common.Data card, bool instant) => slots[3].Show(card.TripleBonus, card.Tiles[card.Revealed[0]].SymbolType, instant);

    /// <param name="time">Seconds from the first mark to the end.</param>
    public void DisplayCheckMarks(Common.Data card, float time)
    {
        // The first mark comes at once and the last one a step before the end: with a time of 2
        // and a bonus they come at 0, 0.5, 1 and 1.5.
        int count = card.TripleBonus != 0 ? 4 : 3;
        for (int i = 0; i < count; i++)
        {
            // The delayed action needs its own variable: it would share i with the whole loop and
            // find it at count by the time it runs.
            var slot = slots[i];
            this.DelayAction(() =>
            {
                slot.ShowCheckmark();
                _ = Jukebox.PlayOneShot(CheckSound);
            }, time / count * i);
        }
    }
}

[Requires(typeof(CanvasGroup))]
public sealed class PartialWin : Component
{
    private const float ComesFrom = 300;
    private const double FlyTime = 0.1;

    public SkinableImage? symbolImage;
    public SkinableText? label;
    public SceneObject? checkMark;

    public void Show(long chips, Common.SymbolType symbol, bool instant)
    {
        SceneObject.SetActive(true);
        symbolImage?.Address = TileBack.PictureOf(symbol);
        label?.Value = chips.ToNarrowChipString();
        if (instant || label == null) return;
        GetComponent<CanvasGroup>()!.FadeTo(1, FlyTime).From(0);
        // The resting place is read before the motion starts, because From moves the label 300 to
        // the side.
        var place = label.SceneObject.Box.AnchoredPosition;
        label.SceneObject.Box.MoveTo(place, FlyTime).From(place with { X = place.X + ComesFrom });
    }

    public void ShowCheckmark() => checkMark?.SetActive(true);
}

public sealed class BonusHeader : Component
{
    private const double GrowTime = 0.2;

    public void Show(bool instant)
    {
        SceneObject.SetActive(true);
        if (!instant) Transform.ScaleTo(1, GrowTime).From(System.Numerics.Vector3.Zero).SetEase(Ease.OutExpo);
    }

    public void Hide() => SceneObject.SetActive(false);
}

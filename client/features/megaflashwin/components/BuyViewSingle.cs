/*
 * Offers one game for a day or a week. Setup fills icon, names, prices and periods from the
 * options that the event keeps under the game's slug. Both buy methods go through one private
 * overload to the base class, which sends the request and closes the layer on success.
 */
using Source.Events.MegaFlashWin.Network;

namespace Source.Events.MegaFlashWin.Components;

/// <summary>One game, for a day or for a week.</summary>
public sealed class BuyViewSingle : BuyView
{
    public RemoteImage? slotIcon;
    public LocalizedText? timeDay, timeWeek;

    /// <summary>All texts that name the game.</summary>
    public LocalizedText[] slotNameReplace = [];
    public SkinableText? priceDay, priceWeek;

    /// <summary>
    /// Looked up at each use, so it follows the event's latest data; _game must be set, which is
    /// why base.Setup runs first.
    /// </summary>
    private FlashWinSlotBuyOptions? Options => Storm.GetSlotBuyOptions(_game!);

    public override void Setup(Game game)
    {
        base.Setup(game);
        _ = slotIcon?.LoadUrl(game.RoundThumbnailUrl);
        foreach (var text in slotNameReplace) text.SetReplacements("slotName", game.Name, "", "");
        // Without options or a price for the period, 0 is shown.
        priceDay?.Value = Price(Options?.Day?.Joker ?? 0);
        priceWeek?.Value = Price(Options?.Week?.Joker ?? 0);
        SetPeriod(timeDay, Options?.Day);
        SetPeriod(timeWeek, Options?.Week);
        SetPeriod(timeBundle, Options?.Week);
    }

    public void BuySingle() => Buy(UnlockRequest.UnlockPeriod.Day, Options?.Day?.Joker ?? 0);

    public void BuyWeek() => Buy(UnlockRequest.UnlockPeriod.Week, Options?.Week?.Joker ?? 0);

    private void Buy(UnlockRequest.UnlockPeriod period, int price) =>
        Buy(new UnlockSlotRequest(_game!, period, UnlockRequest.PaymentType.Joker), price, $"Slot '{_game!.Slug}'");
}

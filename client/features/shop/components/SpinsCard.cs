/*
 * Fills a card from a SpinsPack: amounts and bet go into the texts, the price into the buy button,
 * and the picture depends on whether the pack resolves to a known game.
 */
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Components;

/// <summary>Spins in one game, at a bet that is paid already.</summary>
public sealed class SpinsCard : DetailCard
{
    public SkinableText? spinAmount, slotName;
    public LocalizedText? spinsAmount, betSizeAmount, description;
    public RemoteImage? slotIcon;

    /// <summary>Stands in for the game's picture.</summary>
    public SceneObject? anyGame;
    public SceneObject? bestOffer, mostPopular;

    protected override Box Reference => slotIcon!.Box;

    protected override void Show(object record)
    {
        var pack = (ShopInitDataResponse.SpinsPack)record;
        var bet = pack.Meta.BetAmount.ToChipString();
        anyGame?.SetActive(pack.Game == null);
        // The title falls back from the game's name to the pack's TargetTitle, then to empty text.
        slotName!.Value = pack.Game?.Name ?? pack.Meta.TargetTitle ?? "";
        // The load isn't awaited, so the rest of the card is filled without waiting for the
        // picture.
        if (pack.Game != null) _ = slotIcon!.LoadUrl(pack.Game.RoundThumbnailUrl);
        spinAmount!.Value = pack.Amount.ToString();
        spinsAmount!.SetReplacements("amount", pack.Amount.ToString(), "", "");
        betSizeAmount!.SetReplacements("amount", bet, "", "");
        description!.SetReplacements("amount", pack.Amount.ToString(), "betsize", bet);
        bestOffer?.SetActive(pack.BestOffer);
        mostPopular?.SetActive(pack.MostPopular);
        buyButton!.SetBaseData(pack.PriceTier, pack.ShopItemSlug, null);
        UpdateBonus();
    }
}

using Source.Core.L10n;

namespace Source.Features.Symbols.Components;

/// <summary>A pack of cards in the colours of its book.</summary>
public sealed class PackPicture : Component
{
    public AlbumPicture? pack;
    public SkinableImage? logo;
    public SkinableText? amount;

    /// <param name="cards">How many are in it; 0 says nothing.</param>
    public void Show(string theme, int cards = 0)
    {
        pack?.Show(Look.Pack(theme), BoosterPack.GetHeadlineUrl(theme));
        logo.Picture(Look.Logo(theme));
        amount?.Value = cards == 0 ? "" : App.Instance.Localization.GetTranslatedText("symbols.cards_in_pack", new TextReplacement("amount", cards.ToString()));
    }
}

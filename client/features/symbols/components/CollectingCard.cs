/*
 * Draws a collecting card as it is for everyone, or as the player owns or misses it. The display
 * methods share _frontAddress, _backAddress and _tint: DisplayGlobalValues sets the defaults,
 * DisplayUserValuesAsync changes them for a missing card, and DisplayImages puts them on the
 * screen. The setters of CardData and DisplayAsUserCard keep that order. Quick win cards have
 * pictures of their own and skip the player's part.
 */
using CardSides = Engine.Card;

namespace Source.Features.Symbols.Components;

/// <summary>One card, or the place in the album that waits for it.</summary>
public sealed class CollectingCard : Component
{
    /// <summary>From so many stars on a card shines.</summary>
    private const int Rare = 5;

    /// <summary>What is missing is only pressed into the paper.</summary>
    private static readonly Color Missing = new(0.29f, 0.11f, 0.07f, 0.28f);

    /// <summary>Tells the card that was tapped.</summary>
    public event Action<CollectingCard>? OnCardClicked;

    /// <summary>
    /// False shows the card in full colour, whether or not the player owns it.
    /// </summary>
    public bool displayAsUserCard = true;
    public SkinableImage? cardFront, cardBack, ray;
    public AlbumPicture? symbol;
    public SkinableText? betSize;

    /// <summary>All that is said of it; a quick win has none.</summary>
    public SceneObject? bet;
    public Transform? starBar;
    public ParticleEmitter? particles;

    /// <summary>What screens move, turn and scale.</summary>
    public CardSides? pivot;
    public SceneObject? newBadge, betterBadge;

    /// <summary>
    /// Chosen by the two value methods, but not visible until DisplayImages has run.
    /// </summary>
    private string _frontAddress = "", _backAddress = "";
    private Card? _cardData;
    private bool _isNew, _isBetter;
    private long _betSize;
    private Color _tint = Color.White;

    /// <summary>
    /// Needs pivot to be assigned, as does Sides.
    /// </summary>
    public Transform Pivot => pivot!.Transform;
    public CardSides Sides => pivot!;

    public Card? CardData
    {
        get => _cardData;
        set
        {
            // Null is stored without clearing what is shown.
            _cardData = value;
            if (value == null) return;
            DisplayGlobalValues();
            if (displayAsUserCard) DisplayUserValuesAsync();
            DisplayImages();
        }
    }

    public bool DisplayAsUserCard
    {
        get => displayAsUserCard;
        set
        {
            displayAsUserCard = value;
            if (_cardData == null) return;
            // Builds on the global values drawn when CardData was set; going back to false draws
            // them afresh and so undoes the gray look.
            if (value) DisplayUserValuesAsync();
            else DisplayGlobalValues();
            DisplayImages();
        }
    }

    public long BetSize
    {
        get => _betSize;
        set
        {
            _betSize = value;
            betSize?.Value = value.ToNarrowChipString();
        }
    }

    public bool IsNew
    {
        get => _isNew;
        set
        {
            _isNew = value;
            newBadge?.SetActive(value);
        }
    }

    public bool IsBetter
    {
        get => _isBetter;
        set
        {
            _isBetter = value;
            betterBadge?.SetActive(value);
        }
    }

    public void DisplayGlobalValues()
    {
        var card = _cardData!;
        bool isQuickWin = card.type == Card.CardType.QuickWinCard;
        symbol?.SceneObject.SetActive(!isQuickWin);
        bet?.SetActive(!isQuickWin);
        starBar?.SceneObject.SetActive(!isQuickWin);
        // A card with 5 stars shows the ray, one with 4 does not.
        ray?.SceneObject.SetActive(!isQuickWin && card.rarity >= Rare);
        if (isQuickWin)
        {
            (_frontAddress, _backAddress) = ("symbols/quickwin/quickwin_card", "symbols/cards/card_back_gray");
            // Theme, stars and bet size are left alone, since their objects were just hidden.
            return;
        }
        // A card without a chapter falls back to the default value of the theme.
        var theme = (card.Chapter?.theme ?? default).ToString().ToLowerInvariant();
        (_frontAddress, _backAddress) = ("symbols/cards/card_front_" + theme, "symbols/cards/card_back_" + theme);
        ray.Picture("symbols/cards/card_ray_" + theme);
        // Stands until the bet size of an owned card replaces it.
        betSize?.Value = "–";
        // Star indices start at 0, so rarity 3 switches on the stars 0, 1 and 2 and switches the
        // rest off.
        foreach (var (i, star) in (starBar?.SceneObject.Children ?? []).Index()) star.SetActive(i < card.rarity);
        // Clears the tint that a missing card shown here before may have left.
        _tint = Color.White;
    }

    /// <summary>
    /// Runs to its end before it returns, in spite of its name, so DisplayImages may follow
    /// directly.
    /// </summary>
    public void DisplayUserValuesAsync()
    {
        if (_cardData is not { type: not Card.CardType.QuickWinCard } card) return;
        // Assigning the properties, not the fields, also updates the text and the two badges.
        if (card.UserCard is { } own) (BetSize, IsNew, IsBetter) = (own.betSize, own.isNew, own.isHighBetsize);
        else
        {
            (_frontAddress, _backAddress) = ("symbols/cards/card_front_gray", "symbols/cards/card_back_gray");
            ray?.SceneObject.SetActive(false);
            _tint = Missing;
        }
    }

    public void DisplayImages()
    {
        foreach (var star in starBar?.SceneObject.Children ?? []) star.GetComponent<Image>()?.Color = _tint;
        symbol?.Color = _tint;
        // A quick win card has its symbol hidden, so no motif is loaded for it.
        if (_cardData is { type: not Card.CardType.QuickWinCard } card) symbol?.Show(Look.Motif(card.AssetSlug), card.SymbolUrl);
        cardFront.Picture(_frontAddress);
        cardBack.Picture(_backAddress);
    }

    public void Glow() => cardFront.GlowSoftMask(0.3, 0.5f, Ease.OutQuad, 2, LoopKind.Yoyo);
    public void EmitStars() => particles?.Play();
    public void CardClicked() => OnCardClicked?.Invoke(this);
}

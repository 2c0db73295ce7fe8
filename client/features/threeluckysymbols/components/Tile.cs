using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>A place of the card: a cover, and below it what the player found there or has missed.</summary>
public sealed class Tile : Component
{
    private const double TurnTime = 0.3;

    public Card? card;

    /// <summary>For places that the player chose, and for those that the card turns over in the end.</summary>
    public TileBack? playerBack, endBack;

    public bool UserRevealed { get; private set; }

    /// <summary>Its turn has finished.</summary>
    public bool IsTurned { get; private set; }

    public void Init()
    {
        (UserRevealed, IsTurned) = (false, false);
        card!.FaceUp = true;
        playerBack?.SceneObject.SetActive(false);
        endBack?.SceneObject.SetActive(false);
    }

    public void Turn(long chips, Common.SymbolType symbol, bool instant)
    {
        UserRevealed = true;
        TurnTo(playerBack!, chips, symbol, instant);
    }

    public void PostGameReveal(long chips, Common.SymbolType symbol, bool instant) => TurnTo(endBack!, chips, symbol, instant);

    private void TurnTo(TileBack back, long chips, Common.SymbolType symbol, bool instant)
    {
        back.SetValues(chips, symbol);
        back.SceneObject.SetActive(true);
        if (instant)
        {
            card!.FaceUp = false;
            IsTurned = true;
        }
        else card!.Turn(false, TurnTime).OnComplete(() => IsTurned = true);
    }
}

public sealed class TileBack : Component
{
    public SkinableImage? symbolImage;
    public SkinableText? chipsLabel;

    public void SetValues(long chips, Common.SymbolType symbol)
    {
        symbolImage?.SceneObject.SetActive(symbol != Common.SymbolType.NotSet);
        symbolImage?.Address = PictureOf(symbol);
        chipsLabel?.Value = chips.ToNarrowChipString();
    }

    public static string PictureOf(Common.SymbolType symbol) => symbol switch
    {
        Common.SymbolType.Horseshoe => "slots/horseshoe",
        Common.SymbolType.Seven => "slots/seven",
        _ => "slots/clover",
    };
}

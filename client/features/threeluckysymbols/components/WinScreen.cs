using Source.Features.ThreeLuckySymbols.Network.Response;

namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>Counts up what the card has won.</summary>
public sealed class WinScreen : Component
{
    private const string Larger = "threeluckysymbols/lucky-";

    /// <summary>Appears when the sum stands.</summary>
    public SceneObject? continueLabel;
    public SkinableText? total;
    public DefaultButton? continueButton;

    /// <summary>Said when three are alike, and else.</summary>
    public SceneObject? threeAlike, notAlike;

    /// <summary>Rays and confetti, for three alike only.</summary>
    public SceneObject[] party = [];

    /// <summary>What the player found.</summary>
    public SkinableImage[] found = [];

    /// <summary>The win is booked already, and flies when the player goes on.</summary>
    public ChipsStream? chips;

    private Jukebox? _jukebox;
    private float _countTime;
    private Tween? _counting;

    public void Init(float numberStreamEffectTime, Jukebox? jukebox)
    {
        (_countTime, _jukebox) = (numberStreamEffectTime, jukebox);
        SceneObject.SetActive(false);
        continueLabel?.SetActive(false);
        continueButton?.Interactable = false;
    }

    public void Show(Common.Data card)
    {
        SceneObject.SetActive(true);
        chips?.HoldBack(card.Total);
        threeAlike?.SetActive(card.TripleBonus != 0);
        notAlike?.SetActive(card.TripleBonus == 0);
        foreach (var thing in party) thing.SetActive(card.TripleBonus != 0);
        foreach (var (image, place) in found.Zip(card.Revealed)) image.Address = Larger + card.Tiles[place].SymbolType.ToString().ToLowerInvariant();
        _counting = TavoUtils.NumberStreamEffect(0, card.Total, _countTime, value => total?.Value = value.ToChipString(withChipIcon: true));
        _jukebox?.PlayTrack("threeluckysymbols/audio/sumwinnings");
        this.DelayAction(() =>
        {
            continueButton?.Interactable = true;
            continueLabel?.SetActive(true);
        }, _countTime);
    }

    public void Close() => App.Instance.Scenes.CloseCurrentOverlayScene(true);

    protected override void OnDestroy() => _counting?.Kill();
}

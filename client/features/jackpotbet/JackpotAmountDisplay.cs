using Source.Components.GameIcons;
using Source.Core.Data;

namespace Source.Features.JackpotBet;

/// <summary>One jackpot in its shrine; it turns grey while the jackpot rests.</summary>
public sealed class JackpotAmountDisplay : Component
{
    public SkinableImage? jackpotDisplay;
    public JackpotLabel? jackpotLabel;

    private Jackpot? _jackpot;

    public Jackpot? Jackpot
    {
        get => _jackpot;
        set
        {
            _jackpot = value;
            if (value == null) return;
            if (!value.Active) jackpotDisplay?.FadeToGrey(0, Ease.OutQuad);
            jackpotLabel?.Init(value);
        }
    }
}

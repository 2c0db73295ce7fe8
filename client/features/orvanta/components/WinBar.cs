using Source.Features.Orvanta.Network;

namespace Source.Features.Orvanta.Components;

/// <summary>The ladder of prizes: what the player has for sure is filled, and the indicator stands at what he can still win.</summary>
public sealed class WinBar : Component
{
    private const double FadeTime = 0.5;

    public Box? indicator;

    /// <summary>The lowest step first.</summary>
    public WinField[] winFields = [];

    public void SetupBar(DrawPrize[] prizes)
    {
        foreach (var (i, (field, prize)) in winFields.Zip(prizes).Index())
        {
            field.AmountText = prize.AmountText ?? "";
            if (prize.Possible)
            {
                indicator!.Position = field.Transform.Position;
                field.FadeIn();
            }
            if (prize.Current)
                for (int below = i; below >= 0; below--) winFields[below].IsSafe = true;
        }
        // What is out of reach for good, in a drawing that goes on.
        if (Array.FindIndex(prizes, prize => prize.Possible) is >= 0 and var possible)
            foreach (var field in winFields.Skip(possible + 1)) field.FadeOut();
    }

    public void SetSafeField(int index)
    {
        if (index >= 0 && index < winFields.Length) winFields[index].IsSafe = true;
    }

    public void MoveIndicatorToPosition(int index)
    {
        if (index < 0 || index >= winFields.Length) return;
        foreach (var field in winFields[index..]) field.FadeOut();
        indicator!.MoveWorldTo(winFields[index].Transform.Position, FadeTime).SetEase(Ease.InOutQuad).OnComplete(winFields[index].FadeIn);
    }
}

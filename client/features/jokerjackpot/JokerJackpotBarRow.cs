using Source.Core.Data;
using Source.Features.Play.Components;

namespace Source.Features.JokerJackpot;

/// <summary>Above the game: the jackpot, the spins that are left for it, and where to get more.</summary>
public sealed class JokerJackpotBarRow : JackpotBarRowBase
{
    public SkinableText? spinCount, amount;

    /// <summary>Moves and shines when the spins are used up.</summary>
    public TweenAnimation? buyIcon;

    protected override void OnCreate() => App.Instance.Data.Games.JackpotChanged += Refresh;

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.Games.JackpotChanged -= Refresh;
    }

    public override void SetJackpot(string game, int index, long userDefinedBet)
    {
        base.SetJackpot(game, index, userDefinedBet);
        Refresh(GetJackpot());
    }

    private void Refresh(Jackpot? jackpot)
    {
        // Other games have such jackpots, too.
        if (jackpot is not { Type: JackpotType.JokerJackpot } || jackpot != GetJackpot()) return;
        int left = jackpot.Joker?.RemainingSpins ?? 0;
        spinCount?.Value = left > 0 ? $"{left}/{jackpot.Joker!.TotalSpins}" : "";
        amount?.Value = jackpot.Amount.ToChipString();
        if (left > 0) return;
        buyIcon?.Tween?.Restart();
        buyIcon?.GetComponent<ImageFX>()?.Play();
    }

    public void Buy()
    {
        if (GetJackpot()?.Joker is not { } joker) return;
        App.Instance.Scenes.ShowPopupScene("jackpot-joker/scenes/BuyJokerJackpotSpins", new SceneParameter
        {
            ["jokerAmount"] = joker.JokerCost, ["spins"] = joker.SpinsForJoker, ["gameSlug"] = GameSlug,
        });
    }
}

/*
 * Shows a game's jackpot and its spins, and leads to the purchase of more. SetJackpot picks the
 * game, and the two events, one for changed spins and one for a changed jackpot, call Show again
 * if they concern it. Show reads everything anew from the jackpot and keeps its data for Buy.
 */
using Source.Core.Data;
using Source.Features.Play.Components;
using Source.Network.Endpoints.Games;

namespace Source.Features.JumboJackpot;

/// <summary>Above the game: the jackpot, the spins that are left for it, and where to get more.</summary>
public sealed class JumboJackpotBarRow : JackpotBarRowBase
{
    public DefaultButton? buySpins;
    public SkinableText? amount, spins;

    private JackpotConfig.JumboData? _data;

    protected override void OnCreate()
    {
        Feature.Instance?.JumboJackpotChanged += OnJumboJackpotChanged;
        App.Instance.Data.Games.JackpotChanged += OnJackpotChanged;
    }

    protected override void OnDestroy()
    {
        Feature.Instance?.JumboJackpotChanged -= OnJumboJackpotChanged;
        // The app may be gone before the row is, hence the check.
        if (App.Instance is { } app) app.Data.Games.JackpotChanged -= OnJackpotChanged;
    }

    public override void SetJackpot(string game, int index, long userDefinedBet)
    {
        base.SetJackpot(game, index, userDefinedBet);
        Show();
    }

    private void OnJumboJackpotChanged(JackpotConfig.JumboData data)
    {
        // The event tells of all games, so the slug decides.
        if (data.GameSlug == GameSlug) Show();
    }

    private void OnJackpotChanged(Jackpot jackpot)
    {
        if (jackpot == GetJackpot()) Show();
    }

    private void Show()
    {
        if (GetJackpot() is not { } jackpot) return;
        _data = jackpot.Jumbo;
        // Spins can be bought only when none are left: with 3 of 10 the row says "3/10" without a
        // button, with 0 or no data the button shows.
        buySpins?.SceneObject.SetActive(_data is not { RemainingSpins: > 0 });
        amount?.Value = jackpot.Amount.ToChipString();
        spins?.Value = $"{_data?.RemainingSpins ?? 0}/{_data?.Config?.Spins ?? 0}";
    }

    public void Buy()
    {
        if (_data != null) Feature.ShowBuySpinsScene(_data);
    }
}

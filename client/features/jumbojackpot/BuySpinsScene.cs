/*
 * Tells how many spins are offered and starts the purchase on a tap. Initialize keeps the jackpot
 * data that Buy needs.
 */
using Source.Network.Endpoints.Games;

namespace Source.Features.JumboJackpot;

/// <summary>Says what the player gets before the store asks for money.</summary>
public sealed class BuySpinsScene : SceneController
{
    public LocalizedText? text;

    private JackpotConfig.JumboData? _data;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("jumboData", out _data))
        {
            Log.Error("'jumboData' parameter wasn't provided to BuySpinsScene (Jumbo Jackpot)");
            CloseScene();
            return;
        }
        text?.AddReplacement("amount", _data.Config?.Spins.ToString());
    }

    public void Buy()
    {
        // Closing follows the first tap, so one visit starts one purchase at most. Without data
        // there is nothing to buy.
        if (IsClosing || _data == null) return;
        Feature.BuySpinsAsync(_data);
        CloseScene();
    }
}

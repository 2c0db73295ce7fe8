/*
 * Shows the price and the spins it was opened with; Purchase hands the game to the feature, which
 * does the buying.
 */
namespace Source.Features.JokerJackpot;

/// <summary>Asks once more before jokers are spent.</summary>
public sealed class BuyJokerJackpotSpinsScene : SceneController
{
    public LocalizedText? label;

    private string _game = "";

    public override void Initialize(SceneParameter parameter)
    {
        _game = parameter.GetValueAs<string>("gameSlug") ?? "";
        label?.SetReplacements("jokerAmount", $"{parameter.GetValueAs<int>("jokerAmount")} {TextIcons.Joker}", "spins", parameter.GetValueAs<int>("spins").ToString());
    }

    public void Purchase()
    {
        // Further taps while the scene closes must not buy again.
        if (IsClosing) return;
        CloseScene();
        if (_game.ToGame() is { } game) Feature.Instance.BuyJokerJackpotSpins(game);
    }
}

using Source.Network.Endpoints.Games;

namespace Source.Features.JackpotBet;

/// <summary>Before a game the player chooses his bet. The play flow opens this, and goes on with what was chosen.</summary>
public sealed class BetSelectScene : SceneController
{
    public BetSelect? betSelectPrefab;

    private SceneParameter _parameter = [];
    private bool _isChosen;

    public override void Initialize(SceneParameter parameter)
    {
        _parameter = parameter;
        if (!parameter.TryGetValueAs("game", out Game? game)) Log.Error("[BetSelectScene] No game supplied!");
        if (!parameter.TryGetValueAs("session", out PlayResponse.PlaySessionData? session)) Log.Error("[BetSelectScene] No session supplied!");
        if (game == null || session == null) CloseScene();
        else betSelectPrefab!.Setup(game, session, OnSelectBet);
    }

    /// <summary>Whoever opened this closes it. A second tap meanwhile must not start a second game.</summary>
    private void OnSelectBet(long bet)
    {
        if (_isChosen || IsClosing) return;
        if (_parameter.GetValueOrDefault("onSelectBet") is not Action<long> select)
        {
            Log.Error("No 'onSelectBet' callback provided!");
            return;
        }
        _isChosen = true;
        select(bet);
    }
}

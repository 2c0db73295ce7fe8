/*
 * Passes the game from the scene parameter to both offers, which read their prices from the event
 * themselves; without a game it logs an error and closes.
 */
using Source.Events.MegaFlashWin.Components;

namespace Source.Events.MegaFlashWin.Scenes;

/// <summary>Sells a locked game, alone or with the others.</summary>
public sealed class BuyLayerScene : SceneController
{
    public BuyViewSingle? singleView;
    public BuyViewBundle? bundleView;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("game", out Game? game))
        {
            Log.Error("No Game was supplied as a Parameter!");
            CloseScene();
            return;
        }
        singleView?.Setup(game);
        bundleView?.Setup(game);
    }
}

using Source.Core.SceneManagement;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>No throw is left: the player earns one, or buys it.</summary>
public sealed class NoDiceLayer : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void GoToShop()
    {
        Event.Instance.OpenBuyDiceLayer();
        CloseScene();
    }
}

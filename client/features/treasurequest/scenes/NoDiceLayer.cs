using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>No throw is left: the player earns one, or buys it.</summary>
public sealed class NoDiceLayer : SceneController
{
    public override void Initialize(SceneParameter parameter)
    {
        AudioController.PlayOneShot("fail1");
        CloseWith(Event.Instance);
    }

    public void GoToShop()
    {
        Event.Instance.OpenBuyDiceLayer();
        CloseScene();
    }
}

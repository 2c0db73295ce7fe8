using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>No throw is left: the player earns one, or buys it.</summary>
public sealed class NoDiceLayer : SceneController
{
    public override void Initialize(SceneParameter parameter)
    {
        AudioController.PlayOneShot("fail1");
        Event.Instance?.Updated += OnUpdated;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdated;
    }

    private void OnUpdated(Event quest)
    {
        if (!quest.IsActive) CloseScene();
    }

    public void GoToShop()
    {
        Event.Instance.OpenBuyDiceLayer();
        CloseScene();
    }
}

namespace Source.Features.RuvezezsChest.Scenes;

/// <summary>The red chest costs a joker, and the player has none: leads him to where they are sold.</summary>
public sealed class NoJokersPopUp : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void OnTapClose()
    {
        App.Instance.Scenes.ShowOverlayScene("shop/Scenes/Shop", new SceneParameter("goto", "joker"));
        CloseScene();
    }
}

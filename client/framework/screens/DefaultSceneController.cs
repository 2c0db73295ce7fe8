namespace Source.Components.Scenes;

/// <summary>A screen without any logic of its own.</summary>
public class DefaultSceneController : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

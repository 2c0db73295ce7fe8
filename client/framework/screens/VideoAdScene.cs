namespace Source.Components.Scenes;

/// <summary>Lies over everything while a video plays.</summary>
public class VideoAdScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

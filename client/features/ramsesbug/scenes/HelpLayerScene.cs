namespace Source.Events.RamsesBug.Scenes;

/// <summary>The rules of the wall.</summary>
public sealed class HelpLayerScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

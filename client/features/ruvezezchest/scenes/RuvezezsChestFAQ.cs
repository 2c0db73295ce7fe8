namespace Source.Features.RuvezezsChest.Scenes;

/// <summary>Answers what players ask about the chest.</summary>
public sealed class RuvezezsChestFAQ : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

namespace Source.Features.SpinBot.Scenes;

/// <summary>Tells what the bot does.</summary>
public sealed class SpinBotHelpScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

namespace Source.Features.PaymentBox.Scenes;

/// <summary>Tells how boxes fill.</summary>
public sealed class InfoLayer : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}

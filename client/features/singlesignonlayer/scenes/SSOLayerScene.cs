using Source.Features.EmailRegistration.Scenes;

namespace Source.Features.SingleSignOnLayer.Scene;

/// <summary>Invites a guest to make an account of his own, for which he gets chips.</summary>
public class SSOLayerScene : SceneController
{
    public LocalizedText? bonusChipsLabel;

    private SceneParameter _sceneParameter = [];

    private int Extra => EmailRegistrationScene.ExtraFor(_sceneParameter);

    public override void Initialize(SceneParameter parameter)
    {
        _sceneParameter = parameter;
        bonusChipsLabel?.AddReplacement("amount", (EmailRegistrationScene.BaseBonus + Extra).ToChipString());
    }

    /// <summary>Whoever plays elsewhere already gets to his chips there.</summary>
    public void OnTapLogIn() => App.Instance.Scenes.ShowPopupScene("login/loginscene");

    public void OnTapEmail() =>
        App.Instance.Scenes.ShowOverlayScene("emailregistration/scenes/EmailRegistration", new SceneParameter(EmailRegistrationScene.ExtraChips, Extra));
}

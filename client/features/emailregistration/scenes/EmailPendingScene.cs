namespace Source.Features.EmailRegistration.Scenes;

/// <summary>Tells the player where the mail lies with which he confirms his address.</summary>
public class EmailPendingScene : SceneController
{
    public LocalizedText? desc;

    public override void Initialize(SceneParameter parameter) => desc?.AddReplacement("email", App.Instance.Data.User.Email.AsTyped());
}

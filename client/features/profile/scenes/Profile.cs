namespace Source.Features.Profile.Scenes;

/// <summary>The dressing room: who the player is, what he has reached, and what he wears.</summary>
public sealed class Profile : SceneController
{
    public override void Initialize(SceneParameter parameter) => App.Instance.Offer.Trigger(true, "profile", "open", null);
}

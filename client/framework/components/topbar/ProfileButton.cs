using Source.Components.Common;
using Source.Core;

namespace Source.Components.TopBar;

/// <summary>Opens the player's profile, where there is one.</summary>
public class ProfileButton : DefaultButton
{
    private const string Profile = "profile/scenes/Profile";

    protected override void OnCreate()
    {
        base.OnCreate();
        interactable = App.Instance.Scenes.DoesSceneExist(Profile);
    }

    protected override void ActualClick() => App.Instance.Scenes.ShowOverlayScene(Profile);
}

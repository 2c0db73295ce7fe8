namespace Source.Components.TopBar;

/// <summary>Opens the player's profile. While there is none it leads to what players look for there: an account, or another one.</summary>
public class ProfileButton : DefaultButton
{
    private const string Profile = "profile/scenes/Profile";

    protected override void ActualClick()
    {
        var app = App.Instance;
        if (app.Scenes.DoesSceneExist(Profile)) app.Scenes.ShowOverlayScene(Profile);
        else if (app.Data.User.HasAccount) app.Scenes.ShowPopupScene("login/loginscene");
        else app.Scenes.ShowOverlayScene("singlesignonlayer/SSOLayer");
    }
}

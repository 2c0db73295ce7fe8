using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's name.</summary>
public sealed class PlayerCard : Component
{
    public SkinableText? playerName;

    protected override void OnCreate()
    {
        App.Instance.Data.User.Updated += Show;
        Show(App.Instance.Data.User);
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= Show;
    }

    private void Show(UserData user) => playerName?.Value = user.UserName.AsTyped();
}

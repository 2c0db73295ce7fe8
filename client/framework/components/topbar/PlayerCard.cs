using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Core;
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's name and picture.</summary>
public sealed class PlayerCard : Component
{
    public SkinableText? playerName;

    /// <summary>Lies above the picture for players who have none of their own.</summary>
    public RemoteImage? portrait;

    protected override void OnCreate()
    {
        App.Instance.Data.User.Updated += Show;
        Show(App.Instance.Data.User);
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Data.User.Updated -= Show;
    }

    private void Show(UserData user)
    {
        playerName?.Value = user.UserName.AsTyped();
        if (portrait != null && portrait.Url != user.Avatar) _ = portrait.LoadUrl(user.Avatar);
    }
}

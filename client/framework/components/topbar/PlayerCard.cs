/*
 * Fills the name text once on creation and hands the same method to KeepInformed for later
 * changes.
 */
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>The player's name.</summary>
public sealed class PlayerCard : Component
{
    public SkinableText? playerName;

    protected override void OnCreate()
    {
        App.Instance.Data.User.KeepInformed(this, Show);
        Show(App.Instance.Data.User);
    }

    /// <summary>
    /// Without a text the name is not even read.
    /// </summary>
    private void Show(UserData user) => playerName?.Value = user.UserName.AsTyped();
}

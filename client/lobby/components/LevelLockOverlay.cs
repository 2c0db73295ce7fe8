/*
 * Locks a game icon by player level: Initialize writes the needed level, then Apply runs once
 * directly and again on each user update. Apply sets the flag that OnGameIconClicked reads to open
 * the popup.
 */
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.GameIcons;
using Source.Core;
using Source.Core.Data;
using Source.Core.SceneManagement;
using Source.Data;

namespace Source.Features.Lobby.Components;

/// <summary>Keeps a game closed until the player reaches its level, and tells him so when he taps it.</summary>
public class LevelLockOverlay : GameIconOverlayBase
{
    /// <summary>Shown while the game is closed.</summary>
    public SceneObject? lockContent;
    public SkinableText? levelLock;

    private Game Game => GameIcon!.Game!;

    public override void Initialize(GameIcon parentGameIcon)
    {
        if (levelLock != null) levelLock.Value = Game.UnlockLevel.ToString();
        App.Instance.Data.User.Updated += Apply;
        Apply(App.Instance.Data.User);
    }

    private void Apply(UserData user)
    {
        // The level itself is enough: for unlock level 5, a player at 4 is blocked and one at 5 is
        // not.
        BlocksDefaultClickBehaviour = user.Level < Game.UnlockLevel;
        lockContent?.SetActive(BlocksDefaultClickBehaviour);
    }

    public override void OnGameIconClicked()
    {
        if (BlocksDefaultClickBehaviour)
            App.Instance.Scenes.ShowPopupScene("lobby/scenes/LevelLocked", new SceneParameter { ["game"] = Game, ["minLevel"] = Game.UnlockLevel });
    }

    protected override void OnDestroy()
    {
        // App.Instance may already be null here, and then there is nothing to unsubscribe from.
        if (App.Instance is { } app) app.Data.User.Updated -= Apply;
    }
}

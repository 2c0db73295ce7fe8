/*
 * Opens the two popups of a locked game and checks the level, preview picture and status icon they
 * show, and that a level given as text leaves no popup.
 */
using Engine;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Lobby.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class LockedGameTests
{
    private static T? Open<T>(string address, object minLevel) where T : LockedGameScene
    {
        App.Instance.Scenes.ShowPopupScene(address, new SceneParameter { ["game"] = App.Instance.Data.Games.GetGame("koi-garden"), ["minLevel"] = minLevel });
        // Either end will do: the popup has preloaded its skinables, or its address is no longer
        // open and the result is null.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<T>() is { Loader.ActiveSkinablesPreloaded: true } || !App.Instance.Scenes.IsSceneOpen(address), 0.05);
        return ClientWorld.FindScreen<T>();
    }

    [Fact]
    public void ALockedGameNamesTheLevelOrStatusThatOpensIt()
    {
        using var world = new PlayWorld();
        var level = Open<SlotLevelLockedScene>("lobby/scenes/levellocked", 25)!;
        Assert.Equal("25", level.lockLevel!.Value);
        Assert.Equal("games-live/koi-garden/preview.png", level.previewIcon!.Url);
        Assert.Equal("profile/loyalty/ico_opal", Open<SlotLoyaltyLockedScene>("lobby/scenes/loyaltylocked", 3)!.loyaltyIcon!.Address);
        // It has to be gone before the next call, or FindScreen could still find this one and the
        // last check would fail.
        level.CloseScene();
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsSceneOpen("lobby/scenes/levellocked"), 0.05);

        Assert.Null(Open<SlotLevelLockedScene>("lobby/scenes/levellocked", "25"));
    }
}

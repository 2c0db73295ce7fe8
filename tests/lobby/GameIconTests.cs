/*
 * Checks what game icons in the lobby show and do: the lock of a game above the player's level,
 * the jackpot labels, the name in place of a missing picture, and rows that change while the lobby
 * is away. Each test opens a LobbyWorld, changes data on the client or the backend, and runs
 * frames until the icons have followed. Waiting is needed because icons load and labels change
 * over several frames.
 */
using Backend.Core;
using Engine;
using Source.Components.Common;
using Source.Components.GameIcons;
using Source.Core;
using Source.Features.Lobby.Components;
using Source.Features.Lobby.Scenes;
using Tests.Core;

namespace Tests.Lobby;

public class GameIconTests
{
    private static string? AmountOf(JackpotLabel label) => label.Label!.Value;

    [Fact]
    public void AGameOpensAsSoonAsThePlayerReachesItsLevel()
    {
        using var world = new LobbyWorld();
        // Its lock doesn't wait for its picture, which may take long.
        var (loadPicture, picture) = (RemoteImage.LoadPicture, new TaskCompletionSource<Texture?>());
        // With a cached picture the icon might not ask the loader at all, and the test needs it to
        // wait for one.
        RemoteImage.ClearTextureCache();
        RemoteImage.LoadPicture = _ => picture.Task;
        LobbyWorld.SetRows(("new", ["fox-and-feather"]));
        var icon = LobbyWorld.Icons[0];
        ClientWorld.RunUntil(() => icon.SceneObject.GetComponentInChildren<LevelLockOverlay>() != null);
        // The loader is static, so it is put back once the lock is there. The icon still waits for
        // the open task, as the next assert proves.
        RemoteImage.LoadPicture = loadPicture;
        Assert.False(icon.IsContentLoaded);
        var closed = icon.SceneObject.GetComponentInChildren<LevelLockOverlay>()!;
        Assert.True(closed.lockContent!.ActiveInHierarchy);
        Assert.Equal("2", closed.levelLock!.Value);
        ScriptedInput.Click(icon.Box);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<SlotLevelLockedScene>() != null, 0.05);
        // A click on the locked icon opens the explanation instead, without asking the backend for
        // a game.
        Assert.Equal(0, world.Client.CountRequests("play"));
        Assert.True(App.Instance.Scenes.IsLobbySceneActive);
        // Null ends the wait without a picture; the icon must open with its level all the same.
        picture.SetResult(null);

        // The lock reads 2, so level 2 is just enough. The level rises on the backend, and the
        // client learns of it only through the reload.
        world.Client.Backend.Change(App.Instance.UserId, player => player.Reach(2));
        App.Instance.Session.Reload(true);
        ClientWorld.RunUntil(() => !closed.lockContent.ActiveSelf);
        App.Instance.Scenes.CloseAllPopupScenes();
        LobbyWorld.Rest();
        ScriptedInput.Click(icon.Box);
        ClientWorld.RunUntil(() => world.Client.CountRequests("play") > 0);
    }

    [Fact]
    public void JackpotsKeepTheirPlacesAfterAPlayAndFollowWhatTheBackendTells()
    {
        using var world = new LobbyWorld();
        var games = App.Instance.Data.Games;
        var game = games.GetGame("dragon-lantern")!;
        // Looks the icon up on each call, because SetRows may replace the one found before.
        BigJackpotGameIcon Icon() => (BigJackpotGameIcon)LobbyWorld.Find(game.Slug, "highlights");
        void Check()
        {
            // The smallest has grown beyond the others. Each label tells its amount and its smallest bet in turns.
            ClientWorld.RunUntil(() =>
            {
                // With 500 for mega, 600 for super and 700 for turbo, labels sorted by amount
                // would swap places. Since each label alternates between two texts, the check
                // repeats until all three show their amounts at the same moment.
                foreach (var (name, amount) in new[] { ("mega", 500), ("super", 600), ("turbo", 700) }) games.SetJackpotAmount($"{game.Slug}-{name}", amount);
                return Icon() is { } icon && AmountOf(icon.megaLabel!) == "500" && AmountOf(icon.superLabel!) == "600" && AmountOf(icon.turboLabel!) == "700";
            }, 1);
        }

        // The callback ignores the session, so the lobby stays open and only the effect of the
        // play's answer on the labels is tested.
        games.CreateGameSession(game.Id, _ => { }, 0);
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        Check();

        // So does an icon that is only made now.
        LobbyWorld.SetRows(("highlights", [game.Slug]));
        ClientWorld.RunUntil(() => Icon().IsContentLoaded);
        Check();
    }

    [Fact]
    public void AGameWithoutItsPictureTellsItsName()
    {
        using var world = new LobbyWorld();
        var icon = LobbyWorld.Find("koi-garden", "highlights");
        Assert.True(icon.missingPicture!.ActiveInHierarchy);
        Assert.Equal("Koi Garden", icon.missingPicture.GetComponentInChildren<Text>()!.Value);
    }

    [Fact]
    public void RowsThatChangeBehindARunningGameAreThereWhenThePlayerComesBack()
    {
        using var world = new LobbyWorld();
        var lobby = LobbyWorld.Scene;
        lobby.Deactivate();
        lobby.lobbyContent!.SceneObject.SetActive(false);
        // The scroll and the two seconds fall into the time when the lobby is inactive and its
        // content hidden, so the list has to catch up after Activate.
        lobby.ScrollToCategory("all");
        ClientWorld.RunFrame(2);
        lobby.Activate();
        // The count is checked first because TrueForAll is also true for an empty list.
        ClientWorld.RunUntil(() => LobbyWorld.ShownIn("all").Count > 0 && LobbyWorld.Icons.TrueForAll(icon => icon.Visible && icon.IsContentLoaded));
    }
}

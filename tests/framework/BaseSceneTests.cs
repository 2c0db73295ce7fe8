/*
 * Tests the two base scenes, lobby and play, which take turns at being active, and the error popup
 * that comes when one of them cannot open. A change of scene takes several frames, so each test
 * asks the manager for it and runs frames until the target is there. The last test brings its own
 * layouts, in which the play scene throws.
 */
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Tests.Core;
using static Tests.Framework.ScreenWorld;

namespace Tests.Framework;

public class BaseSceneTests
{
    /// <summary>
    /// Asked of the manager at each use; the cast holds only in worlds whose lobby and play scenes
    /// contain a TestBase.
    /// </summary>
    private static TestBase Lobby => (TestBase)Manager.LobbyScene!;
    private static TestBase Play => (TestBase)Manager.PlayScene!;

    [Fact]
    public void LobbyAndGameTakeTurnsAndHandOnTheCurtain()
    {
        using var world = new ScreenWorld(StartUp.Mode.AutoLoadLobby);
        Assert.Equal((true, false, 1, 2), (Lobby.IsActive, Play.IsActive, Lobby.Loader!.OrderIndex, Play.Loader!.OrderIndex));
        ClientWorld.RunUntil(() => Scene.Loaded.All(scene => scene.Name != "Loading"));
        // Kept to show that the very same object goes to the game and later comes back to the
        // lobby.
        var curtain = Lobby.Transition!;
        var games = App.Instance.Data.Games;
        var (koi, owl) = (games.GetGame("koi-garden")!, games.GetGame("velvet-sevens")!);

        Manager.GoToPlayScene(koi, 5);
        ClientWorld.RunUntil(() => Play.IsActive);
        Assert.Equal((false, koi, curtain), (Lobby.IsActive, Play.Game, Play.Transition!));
        Manager.GoToPlayScene(owl, 0);
        // The play scene is active already when one game follows another, so only its Game tells
        // that the change is done.
        ClientWorld.RunUntil(() => Play.Game == owl);

        // He turns round on his way home.
        Manager.GoToLobbyScene();
        ClientWorld.RunFrame();
        Manager.GoToPlayScene(koi, 0);
        // The wanted state may hold from the first frame on. Two seconds give the abandoned way
        // home time to show itself if it still went on.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
        Assert.Equal((false, true, koi), (Lobby.IsActive, Play.IsActive, Play.Game));
        Manager.GoToLobbyScene();
        ClientWorld.RunUntil(() => Lobby.IsActive);
        Assert.Equal((false, curtain), (Play.IsActive, Lobby.Transition!));
    }

    /// <summary>Who cannot find his lobby again is caught in the game.</summary>
    [Fact]
    public void AHighRollerAlwaysGetsHome()
    {
        using var world = new ScreenWorld(StartUp.Mode.AutoLoadLobby);
        // Each heartbeat now calls the player a high roller, so he is one from the beginning after
        // the second start.
        world.Client.Backend.Faults.Add(new Fault("heartbeat") { Spoil = answer => answer.Replace("\"highroller\":{\"active\":false", "\"highroller\":{\"active\":true") });
        var user = App.Instance.Data.User;
        foreach (bool startsAsOne in new[] { false, true })
        {
            if (startsAsOne)
            {
                ClientWorld.Start();
                ClientWorld.RunUntilStarted();
                // Taken again, because the app has started anew and the old reference may belong
                // to the earlier run.
                user = App.Instance.Data.User;
                Assert.True(user.IsHighroller);
            }
            // First the opposite of how he started, then back again, each set during a game. With
            // both kinds of start that makes four ways home.
            foreach (bool isOne in new[] { !startsAsOne, startsAsOne })
            {
                Manager.GoToPlayScene(App.Instance.Data.Games.GetGame("koi-garden")!, 0);
                ClientWorld.RunUntil(() => Manager.IsPlaySceneActive);
                user.SetHighroller(isOne);
                Manager.GoToLobbyScene();
                ClientWorld.RunUntil(() => Manager.IsLobbySceneActive);
            }
        }
    }

    [Fact]
    public void ABaseSceneThatCannotOpenEndsInTheErrorPopup()
    {
        const string Root = """<scene><box name="root"><SceneLoader canvas="#v" />{0}<box name="v"><Canvas /></box></box></scene>""";
        using var world = new ClientWorld(new Dictionary<string, string>
        {
            ["lobby/scenes/lobby"] = Root.Replace("{0}", "<TestBase />"),
            ["play/scenes/play"] = Root.Replace("{0}", """<TestScreen throws="true" />"""),
            ["common/scenes/error"] = Root.Replace("{0}", "<ErrorScene />"),
        }) { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntil(() => App.Instance.Scenes.CurrentPopupScenes is [ErrorScene]);
        Assert.False(App.Instance.StartUp.IsStarted);
    }
}

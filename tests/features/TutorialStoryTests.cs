/*
 * Plays the lobby's feature-bar tutorial in a scripted client and checks when its layer appears,
 * when it counts as seen, and who receives taps and keys meanwhile. A test opens its world through
 * OpenLobby, then either waits for a condition with RunUntil or lets a stretch of time pass with
 * Run. The three properties look things up in the running scene at the moment they are read, so
 * they make sense after the lobby has started.
 */
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Features.FeatureBar.Scenes;
using Source.Features.Lobby.Scenes;
using Source.Features.TutorialStory;
using Source.Utils;
using Tests.Core;
using Tests.Lobby;
using Tests.Play;

namespace Tests.Features;

public class TutorialStoryTests
{
    private static ClientWorld OpenLobby()
    {
        var world = new ClientWorld(PlayWorld.ReadLayouts(withLobby: true)) { Mode = StartUp.Mode.AutoLoadLobby };
        world.Features.Add(typeof(Feature));
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        return world;
    }

    private static ObjectTutorial Tutorial => LobbyWorld.Scene.featureBarTutorial!;
    private static TutorialPrefab? Layer => Scene.FindAnywhere<TutorialPrefab>();
    /// <summary>
    /// Seen means that the tutorial refuses to play again; this is also what the tests wait for.
    /// </summary>
    private static bool IsSeen => !Tutorial.CanPlay();

    private static void Run(double seconds)
    {
        // Steps until the sum reaches the wanted time, so 0.2 seconds take about four frames.
        for (double time = 0; time < seconds; time += 0.05) ClientWorld.RunFrame(0.05);
    }

    [Fact]
    public void ItShowsTheWayOnceAndTheTapLeadsThere()
    {
        using var world = OpenLobby();
        ClientWorld.RunUntil(() => IsSeen, 0.05);
        Run(0.5);
        // The layer's last child is the copy of the tutorial's box; it must lie exactly over the
        // real one.
        var copy = Layer!.SceneObject.Children[^1];
        Assert.Equal(ScriptedInput.PlaceOf(Tutorial.Box), ScriptedInput.PlaceOf(copy.Box));
        ScriptedInput.Click(copy.Box);
        Run(0.2);
        Assert.Null(Layer);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<FeatureBarScene>() != null);

        // Back in the lobby, six seconds give a second showing ample time to appear.
        LobbyWorld.Scene.Activate();
        Run(6);
        Assert.Null(Layer);
    }

    [Fact]
    public void WhoIsFasterIsNotDisturbed()
    {
        using var world = OpenLobby();
        ClientWorld.RunUntil(() => IsSeen, 0.05);
        // Closing the layer and deleting the key makes the tutorial unseen again, so that Play can
        // start it by hand.
        Feature.Instance.CloseTutorial();
        LocalStorage.Settings.Delete(Tutorial.playerPrefsKey);

        Tutorial.Play();
        // Frames of zero length let the layer come into being without its fade advancing.
        ClientWorld.RunUntil(() => Layer != null, 0);
        Assert.False(IsSeen);
        // Still invisible: the tap reaches what lies below.
        ScriptedInput.Click(ScriptedInput.PlaceOf(Tutorial.Box));
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<FeatureBarScene>() != null);
        Assert.Equal((null, true), (Layer, IsSeen));
    }

    [Fact]
    public void WhatLiesOverHerHasTheKeys()
    {
        using var world = OpenLobby();
        ClientWorld.RunUntil(() => IsSeen, 0.05);
        Run(0.5);
        App.Instance.Scenes.ShowPopupScene("common/scenes/message");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() != null, 0.05);
        Run(0.5);
        // Return must reach the message on top: it closes, while the layer stays and the feature
        // bar remains unopened.
        ScriptedInput.Press(Key.Return);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() == null, 0.05);
        Run(0.5);
        Assert.Null(ClientWorld.FindScreen<FeatureBarScene>());
        Assert.NotNull(Layer);
    }
}

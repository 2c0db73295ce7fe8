/*
 * Runs a whole client whose backend changes its list of teasers while the lobby is open, and
 * checks which tiles the lobby then shows. The test puts a new list into Teasers.Value, moves time
 * on for a heartbeat and waits for the number of tiles it expects. Lobby builds these lists and
 * mixes in entries that must not become tiles.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Teasers;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

public class TeaserWidgetTests
{
    private const string Tile = """
        <template><box size="156 246"><HitArea /><DefaultButton /><DefaultFeatureTeaser teaserAction="open_popup_scene" teaserParam="common/scenes/message" /></box></template>
        """;

    /// <summary>The backend's list of teasers, which the test changes.</summary>
    private sealed class Teasers : IFeature
    {
        public object Value { get; set; } = new { };
        /// <summary>
        /// Value is read inside the lambda, so a list set later is used without registering the
        /// event again.
        /// </summary>
        public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("sample", host.Today, host.Now + TimeSpan.FromHours(1), new { }) { Teasers = Value });
    }

    /// <summary>
    /// An asset that starts with "lost" is its own prefab address, for which the test adds no
    /// layout; the others share samples/tile. The 5 and the bare text have another shape than the
    /// teasers above them, and must not keep those from showing.
    /// </summary>
    private static object Lobby(params string[] assets) =>
        new
        {
            _lobbyteaser = assets.Select(asset => new { asset, prefab = asset.StartsWith("lost") ? asset : "samples/tile" }),
            _bigteaser = 5, _barteaser = new object[] { "damaged" },
        };

    [Fact]
    public void ATeaserComesWithAHeartbeatWithoutTouchingOthersAndLeavesWithItsEvent()
    {
        var teasers = new Teasers { Value = Lobby("first") };
        using var world = new ClientWorld(new Dictionary<string, string>(PlayWorld.ReadLayouts(withLobby: true)) { ["samples/tile"] = Tile }, teasers)
        {
            Mode = StartUp.Mode.AutoLoadLobby, Features = { typeof(Source.Features.RemoteTeaser.Feature) },
        };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var list = App.Instance.Scenes.LobbyScene!.Scene!.FindAll<Source.Features.Lobby.Components.LobbyTeaserList>()[0];
        SceneObject[] Tiles() => [.. list.SceneObject.GetComponentsInChildren<DefaultTeaser>().Select(tile => tile.SceneObject)];
        ClientWorld.RunUntil(() => Tiles().Length == 1, 0.05);
        var first = Tiles()[0]!;

        // Four entries make two tiles: the repeated "second" counts once and "lost/one" gives
        // none.
        teasers.Value = Lobby("first", "second", "second", "lost/one");
        ClientWorld.RunFrame(61);
        ClientWorld.RunUntil(() => Tiles().Length == 2, 0.05);
        // It must be the very same object, since a tile that stays in the list is not to be
        // rebuilt.
        Assert.Same(first, Tiles()[0]);

        teasers.Value = Lobby("second");
        ClientWorld.RunFrame(61);
        ClientWorld.RunUntil(() => Tiles().Length == 1, 0.05);
        Assert.False(first.IsAlive());

        ScriptedInput.Click(Tiles()[0].Box!);
        ClientWorld.RunUntil(() => App.Instance.Scenes.IsPopUpVisible(), 0.05);
    }
}

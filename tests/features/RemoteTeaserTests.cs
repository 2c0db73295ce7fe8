/*
 * Plays a whole client against a backend feature that announces one running event with two
 * full-screen teasers and one bar teaser. The test prepares the layouts and pictures, starts the
 * client, taps the full-screen teaser through to its popup and closes both. It then lets time pass
 * to see that no overlay comes back, and looks for the bar teaser in the lobby.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Teasers;
using Source.Features.FeatureBar.Components;
using Source.Features.RemoteTeaser;
using Source.Utils;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class RemoteTeaserTests
{
    private const string Dot = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==";

    private sealed class Party : IFeature
    {
        public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("party", host.Today, host.Now + TimeSpan.FromHours(2), new { })
        {
            // The test writes pictures for "party" but none for "nowhere", so the second entry
            // stands for a teaser whose pictures can't be found.
            Teasers = new
            {
                _fullscreenteaser = new[]
                {
                    new { scene = "remoteimage", asset = "party", action = "open_popup_scene", param = "common/scenes/message" },
                    new { scene = "remoteimage", asset = "nowhere", action = "", param = "" },
                },
                _barteaser = new { asset = "piece", prefab = "samples/piece" },
            },
        });
    }

    [Fact]
    public void APartyFillsTheWindowOnceAndStandsOnTheShelf()
    {
        var screens = PlayWorld.ReadLayouts(withLobby: true);
        // The bar teaser names this address as its prefab, so the layout must be in place before
        // the world is built.
        screens["samples/piece"] = "<template><box><DefaultButton /><DefaultTeaser /></box></template>";
        using var world = new ClientWorld(screens, new Party()) { Mode = StartUp.Mode.AutoLoadLobby, Features = { typeof(Feature) } };
        var pictures = Directory.CreateDirectory(LocalStorage.Root + "/../content/app_production/party").FullName;
        foreach (var name in new[] { "bg_en", "button_en" }) File.WriteAllBytes($"{pictures}/{name}.png", Convert.FromBase64String(Dot));
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<RemoteImageFullscreenTeaserScene>() != null, 0.05);

        for (int i = 0; i < 12; i++) ClientWorld.RunFrame(0.05); // until it takes taps
        ScriptedInput.Click(ClientWorld.FindScreen<RemoteImageFullscreenTeaserScene>()!.button!.Box);
        ClientWorld.RunUntil(() => App.Instance.Scenes.IsPopUpVisible(), 0.05);
        App.Instance.Scenes.CloseCurrentPopupScene();
        App.Instance.Scenes.CloseCurrentOverlayScene(false);
        int heartbeats = world.CountRequests("heartbeat");
        // Waits for three further heartbeats, then 50 frames of 0.05, so a teaser announced again
        // has time to open before the check.
        ClientWorld.RunUntil(() => world.CountRequests("heartbeat") > heartbeats + 2, 5);
        for (int i = 0; i < 50; i++) ClientWorld.RunFrame(0.05);
        Assert.False(App.Instance.Scenes.IsOverlayVisible());

        var shelf = App.Instance.Scenes.LobbyScene!.Scene!.FindAll<TeaserSlot>();
        Assert.Single(shelf, slot => slot.SceneObject.GetComponentInChildren<DefaultTeaser>() != null);
    }
}

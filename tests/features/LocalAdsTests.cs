/*
 * Plays through advertising videos from the request to what the waiting code is told. Listen
 * collects the events of VideoAds in one list, and the tests compare that list as a whole, so a
 * missing, doubled or misplaced message is noticed. Start and WaitForClip bring a clip to the
 * screen, Tap and the clip's own methods leave it. Faults in the backend stand for refusals and
 * missing videos, after which the player must be able to go on.
 */
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Features.GiftBox.Scenes;
using Source.Features.LocalAds.Scenes;
using Tests.Core;
using Tests.Play;
using Vastrel.Ads.Api;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Tests.Features;

public class LocalAdsTests
{
    /// <summary>What those who wait for a video hear, and whether it is the main thread that tells them.</summary>
    private static List<string> Listen()
    {
        var heard = new List<string>();
        // Listen has to be called on the thread that runs the frames, as that one is taken as the
        // right one.
        int thread = Environment.CurrentManagedThreadId;
        void Hear(string what) => heard.Add(Environment.CurrentManagedThreadId == thread ? what : "wrong thread");
        var ads = App.Instance.VideoAds;
        ads.RewardedVideoSuccess += placement => Hear($"reward {placement}");
        ads.RewardedVideoCanceled += placement => Hear($"canceled {placement}");
        ads.RewardedVideoFailed += () => Hear("failed");
        ads.InterstitialVideoSuccess += () => Hear("go on");
        ads.InterstitialVideoFailed += () => Hear("no interstitial");
        return heard;
    }

    /// <summary>
    /// The second argument lets trouble be shown to the player; with false a refusal stays silent.
    /// </summary>
    private static ClipScene Start(Placement placement)
    {
        App.Instance.VideoAds.StartRewardedVideo(placement, true);
        return WaitForClip();
    }

    /// <summary>
    /// Passes over a clip that is closing, or a second video in the same test would be handed the
    /// first one's screen.
    /// </summary>
    private static ClipScene WaitForClip()
    {
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ClipScene>() is { IsClosing: false });
        return ClientWorld.FindScreen<ClipScene>()!;
    }

    private static void ExpectNoPopup() => ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible(), 0.05);

    /// <summary>
    /// The long frame of 0.3 gives the screen time to react to the tap.
    /// </summary>
    private static void Tap(SceneObject button)
    {
        ScriptedInput.Click(button.Box);
        ClientWorld.RunFrame(0.3);
    }

    [Fact]
    public void OnlyWhoWatchesToTheEndIsRewarded()
    {
        using var world = new PlayWorld();
        var heard = Listen();

        // Two taps are one video.
        App.Instance.VideoAds.StartRewardedVideo(Placement.Double, true);
        // The second request comes while the first is still under way. The server must be asked
        // once and one clip must appear.
        var clip = Start(Placement.Double);
        Assert.Equal(1, world.Client.CountRequests("video/bookable"));
        ClientWorld.RunUntil(() => clip.earned!.ActiveSelf, 0.25);
        // Earning the reward is not yet receiving it: listeners hear of it after the player has
        // left the clip.
        Assert.Empty(heard);
        Tap(clip.leave!);
        ExpectNoPopup();
        Assert.Equal(["reward Double"], heard);

        // He is asked first, and what the last video earned does not count for this one.
        clip = Start(Placement.Reduction);
        // Leaving before the end brings up a question first. Only the confirmed exit counts as
        // canceled, and the reward of the earlier clip must not carry over.
        Tap(clip.leave!);
        Assert.True(clip.question!.ActiveSelf);
        clip.LeaveForGood();
        ExpectNoPopup();
        Assert.Equal(["reward Double", "canceled Reduction"], heard);
    }

    [Fact]
    public void AVideoThatCannotBeHadEndsInAWordToThePlayer()
    {
        using var world = new PlayWorld();
        var heard = Listen();
        // Fails one request, so the start at the end of the test can succeed and show that the
        // failure left nothing blocked.
        world.Client.Backend.Faults.Add(new Fault("ads/next") { Status = 503, Times = 1 });
        App.Instance.VideoAds.StartRewardedVideo(Placement.Default, true);
        ClientWorld.RunUntil(() => heard.Count > 0 && ClientWorld.FindScreen<ErrorScene>() != null);
        Assert.Equal(["failed"], heard);
        ClientWorld.FindScreen<ErrorScene>()!.CloseScene();
        ExpectNoPopup();

        Start(Placement.Default);
    }

    /// <summary>
    /// The clip's scene opens, but its content is not there in time. The video then has to count as
    /// failed and the scene has to go.
    /// </summary>
    [Fact]
    public void AClipThatIsTooLateDoesNotBegin()
    {
        const string Clip = "localads/scenes/" + ClientWorld.Lost;
        var screens = PlayWorld.ReadLayouts();
        // Borrows the layout of an existing clip, so that the scene can be opened under the lost
        // name.
        screens[Clip] = screens["localads/scenes/dragon-lantern"];
        using var world = new ClientWorld(screens) { Mode = StartUp.Mode.AutoLoadLobby };
        File.WriteAllText(world.LostContentIsMade, "");
        ClientWorld.Start();
        ClientWorld.RunUntilConnected();
        var heard = Listen();
        world.Backend.Faults.Add(new Fault("ads/next") { Body = $$"""{"status":200,"clip":"{{ClientWorld.Lost}}"}""" });
        App.Instance.VideoAds.StartRewardedVideo(Placement.Default, true);
        ClientWorld.RunUntil(() => App.Instance.Scenes.IsSceneOpen(Clip));
        // Larger time steps of 0.25 reach the end of the client's patience in fewer frames.
        ClientWorld.RunUntil(() => heard.Count > 0, 0.25);
        Assert.Equal(["failed"], heard);
        Assert.False(App.Instance.Scenes.IsSceneOpen(Clip));
    }

    [Fact]
    public void NoVideoBeginsWhenTheClientBeganAnewMeanwhile()
    {
        using var world = new PlayWorld();
        // Keeps the server's answer back until Dispose, so that the client can be restarted
        // between question and answer.
        using var answer = new HeldAnswer(world.Client.Backend, "video/bookable");
        App.Instance.VideoAds.StartRewardedVideo(Placement.Default, true);
        ClientWorld.RunUntil(() => answer.IsMade);
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        ClientWorld.RunUntilStarted();
        // The answer is released into a client that has started anew, and must not open anything
        // there.
        world.Client.Listen(answer.Dispose);
        Assert.False(App.Instance.Scenes.IsPopUpVisible());
    }

    [Fact]
    public void WhoComesTooEarlyIsToldWhen()
    {
        using var world = new PlayWorld();
        var heard = Listen();
        // The server answers properly but says that no video is due yet, which is a case of its
        // own and not a failure.
        world.Client.Backend.Faults.Add(new Fault("video/bookable") { Body = """{"status":200,"video":{"video":false,"nextVideo":91}}""" });
        // With false the refusal passes without a popup; the same request with true tells the
        // player.
        App.Instance.VideoAds.StartRewardedVideo(Placement.Default, false);
        ClientWorld.RunUntil(() => !App.Instance.VideoAds.IsBusy);
        Assert.False(App.Instance.Scenes.IsPopUpVisible());
        App.Instance.VideoAds.StartRewardedVideo(Placement.Default, true);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() != null);
        Assert.Empty(heard);
        // The results fit adding 30, dividing by 60 and rounding up: 30 gives 60/60 = 1, 31 gives
        // just over 1 and so 2, 3600 gives 60.5 and so 61. Even 0 yields 1, so the player is not
        // told of zero minutes.
        Assert.Equal([1, 1, 2, 2, 3, 61], new[] { 0, 30, 31, 90, 91, 3600 }.Select(VideoAdManager.MinutesUntil));
    }

    [Fact]
    public void WhoGetsNoGiftCanLeave()
    {
        using var world = new PlayWorld();
        world.Client.Backend.Faults.Add(new Fault("video/bookRandom") { Body = """{"status":1}""" });
        App.Instance.Scenes.ShowPopupScene(Source.Features.GiftBox.Feature.GiftBoxScenePath);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<GiftBoxScene>() != null);
        var gifts = ClientWorld.FindScreen<GiftBoxScene>()!;
        // The box can be picked, but the booking brings no gift, so the screen has to show its
        // trouble and let Escape close it.
        gifts.PickBox(gifts.boxes[0]);
        ClientWorld.RunUntil(() => gifts.trouble!.ActiveSelf);
        ClientWorld.RunFrame(0.3);
        ScriptedInput.Press(Key.Escape);
        ExpectNoPopup();
    }

    [Fact]
    public void TheGameGoesOnWithAndWithoutAnInterstitial()
    {
        using var world = new PlayWorld();
        var heard = Listen();
        var ads = App.Instance.VideoAds;
        // Interstitials are not allowed yet, so the callback runs without a clip.
        ads.ShowInterstitial(() => heard.Add("not allowed"));
        ads.AllowInterstitial(true);
        ads.StartInterstitialOnGameStart(() => heard.Add("first"));
        var clip = WaitForClip();
        // The game may go on while the clip is still open; it is closed further down.
        ClientWorld.RunUntil(() => heard.Count == 3);
        // A second start on the same day calls back at once and shows no further clip.
        ads.StartInterstitialOnGameStart(() => heard.Add("same day"));
        Assert.Equal(["not allowed", "first", "go on", "same day"], heard);
        clip.CloseScene();
        ExpectNoPopup();

        heard.Clear();
        world.Client.Backend.Faults.Add(new Fault("ads/next") { Status = 503 });
        ads.ShowInterstitial(() => heard.Add("failed"));
        ClientWorld.RunUntil(() => heard.Count == 3);
        // Even without a clip the game's callback comes first, then the word to go on, and the
        // failure last.
        Assert.Equal(["failed", "go on", "no interstitial"], heard);
        ExpectNoPopup();
    }

    [Fact]
    public void TheLibraryTellsHowItsNetworksHaveStarted()
    {
        using var world = ClientWorld.WithFeatures();
        Dictionary<string, AdapterStatus?>? networks = null;
        VastrelAds.Initialize(status => networks = status.getAdapterStatusMap(), new Settings(false, "", false, true, false));
        // The status arrives through the callback, so networks stays null until the library has
        // finished starting.
        ClientWorld.RunUntil(() => networks != null);
        Assert.Equal(AdapterState.Ready, Assert.Single(networks!).Value!.InitializationState);
    }
}

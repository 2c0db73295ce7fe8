/*
 * Plays the bonus wheel against a backend that draws the field, pays the prize and sets the next
 * waiting time. Open waits until the wheel's data has arrived, Turn also spins it, and WatchVideo
 * sits through the clip that shortens a wait or doubles a prize. Payments are checked in the
 * client's wallet and, where it matters, in the backend's own record, because the two can differ
 * until a push arrives. Other tests hand old heartbeats to SetWheelData, or use the small lobby
 * wheel, whose state follows the clock.
 */
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Features.LocalAds.Scenes;
using Source.Features.MagicBonusWheel;
using Source.Features.MagicBonusWheel.Components;
using Source.Features.MagicBonusWheel.Network;
using Source.Features.MagicBonusWheel.Scenes;
using Source.Network;
using Tests.Core;
using Tests.Play;
using static Tests.Features.PlayerWorld;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Tests.Features;

public class MagicBonusWheelTests
{
    private static Feature Moon => Feature.Instance;

    /// <summary>
    /// What the client knows, which may lag behind the backend's figure from FindPlayer.
    /// </summary>
    private static long Chips => App.Instance.Data.User.WalletChips;

    private static MagicBonusWheelScene Open()
    {
        // The wheel's data comes some time after the start; until then the amount is 0 and there
        // is nothing to open.
        RunUntil(() => Moon.WinningFieldAmount > 0);
        Moon.OpenMainLayer();
        return Wait<MagicBonusWheelScene>();
    }

    /// <summary>Turns the wheel and waits for its two buttons.</summary>
    private static MagicBonusWheelScene Turn()
    {
        var scene = Open();
        scene.Spin();
        // An alpha of 1 means that the buttons have fully faded in, so callers can click them at
        // once.
        RunUntil(() => scene.duplicateReward!.GetComponent<CanvasGroup>()!.Alpha == 1);
        return scene;
    }

    private static void WatchVideo()
    {
        // A clip that is just closing does not count, or the click further down would go to the
        // previous one.
        RunUntil(() => ClientWorld.FindScreen<ClipScene>() is { IsClosing: false });
        var clip = ClientWorld.FindScreen<ClipScene>()!;
        // Runs in steps of 0.25 to get through the clip in fewer frames, and leaves once the
        // reward is earned.
        ClientWorld.RunUntil(() => clip.earned!.ActiveSelf, 0.25);
        ScriptedInput.Click(clip.leave!.Box);
    }

    [Fact]
    public void ItStopsAtWhatTheBackendHasDrawnPaysOnceAndSaysWhenItCouldNot()
    {
        using var world = new PlayWorld(typeof(Feature));
        var scene = Turn();
        var wheel = scene.magicBonusWheel!;
        // The field in focus must agree with the drawn one in both index and amount, so a wheel
        // with its fields in another order fails too.
        Assert.Equal((Moon.WinningFieldIndex, (long)Moon.WinningFieldAmount), (wheel.FieldInFocus, wheel.Fields[wheel.FieldInFocus].PrizeAmount));
        // A tap beside its buttons must not start the game that lies below.
        Assert.Same(scene.SceneObject.Scene, Pointers.ObjectAt(new System.Numerics.Vector2(Display.PixelWidth - 5, 5))?.Scene);

        // One refusal: the chips stay as they were and the prize stays collectable, which is what
        // makes another try possible.
        world.Client.Backend.Faults.Add(new Fault(ApiEndpoints.Bonus) { Times = 1, Status = 503 });
        long before = Chips, won = Moon.SumToCollect;
        ScriptedInput.Click(scene.duplicateReward!.refuseBtn!.Box);
        RunUntil(() => scene.trouble!.ActiveSelf);
        Assert.Equal((before, true), (Chips, Moon.IsCollectAble));
        scene.TryAgain();
        // The second call comes while the first is under way and must not add a second prize.
        scene.TryAgain();
        WaitForEnd<MagicBonusWheelScene>();
        Assert.Equal(before + won, Chips);
        Assert.False(Moon.IsCollectAble);

        // Whoever asks again hears the same and gets nothing more.
        Assert.Equal(won, ClientWorld.Await(new BonusRequest(true).RequestAsync())!.Amount);
        Assert.Equal(before + won, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Chips);
    }

    [Fact]
    public void OneVideoShortensTheWaitAndAnotherDoublesThePrize()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Moon.WinningFieldAmount > 0);
        long before = Chips, won = Moon.SumToCollect;
        // The word of the client alone doubles nothing.
        Assert.Equal(won, ClientWorld.Await(Moon.Collect(true))!.Amount);
        Assert.Equal(before + won, Chips);
        // Collecting starts a wait of ten minutes; the range leaves room for the time the test
        // itself takes.
        Assert.InRange(Moon.TimeUntilCollect.TotalMinutes, 9.9, 10.1);
        // Without a watched video the backend grants no reduction, and the answer is null.
        Assert.Null(ClientWorld.Await(new BonusVideoReductionRequest().RequestAsync()));

        App.Instance.Session.Reload(true);
        RunUntil(() => Moon.ReduceTimeEnabled);
        App.Instance.VideoAds.StartRewardedVideo(Placement.Reduction, true);
        WatchVideo();
        // The video takes the wait from about ten minutes to about five, and the offer to shorten
        // it goes away.
        RunUntil(() => Moon.TimeUntilCollect.TotalMinutes < 5.1 && !Moon.ReduceTimeEnabled);

        // 5.1 minutes is more than what is left, so the wheel is ready again. The starting chips
        // are then taken from the backend, since the client's figure may still change through a
        // late push.
        world.Client.Clock.Advance(TimeSpan.FromMinutes(5.1));
        (before, won) = (world.Client.Backend.FindPlayer(App.Instance.UserId)!.Chips, Moon.SumToCollect);
        var scene = Turn();
        ScriptedInput.Click(scene.duplicateReward!.acceptBtn!.Box);
        WatchVideo();
        WaitForEnd<MagicBonusWheelScene>();
        RunUntil(() => Chips == before + 2 * won); // what was pushed before may come later than the answer
        Assert.Equal(Chips, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Chips);
    }

    /// <summary>Heartbeats may come late, or be refused so soon after another one.</summary>
    [Fact]
    public void ACollectedWheelAndAShortenedWaitNeedNoHeartbeat()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Moon.WinningFieldAmount > 0);
        // Keeps the heartbeat from before the collection. Handing it over again below plays the
        // late arrival, and the wheel must not become collectable through it.
        var before = App.Instance.Data.CurrentHeartbeat!;
        ClientWorld.Await(Moon.Collect(false));
        Moon.SetWheelData(before); // it was late
        Assert.False(Moon.IsCollectAble);
        App.Instance.Session.Reload(true);
        // Waits for open requests as well, so that none of them changes the heartbeat kept below.
        RunUntil(() => Moon.ReduceTimeEnabled && !App.Instance.Api.IsBusy);
        // Books a video first, because a reduction without one comes back as null.
        ClientWorld.Await(new Source.Network.Endpoints.Video.VideoBookableRequest().ForceRequestAsync());
        before = App.Instance.Data.CurrentHeartbeat!;
        ClientWorld.Await(new BonusVideoReductionRequest().RequestAsync());
        Moon.SetWheelData(before);
        // The old heartbeat still tells of the long wait and of a possible reduction; neither may
        // return.
        Assert.Equal((true, false), (Moon.TimeUntilCollect.TotalMinutes < 5.1, Moon.ReduceTimeEnabled));
    }

    [Fact]
    public void WithoutAVideoTheButtonsStayAndTwoTapsOnTheCrossCollect()
    {
        using var world = new PlayWorld(typeof(Feature));
        var scene = Turn();
        // A regular answer that has no video to give, so the accept button leads to an error popup
        // and no clip.
        world.Client.Backend.Faults.Add(new Fault(ApiEndpoints.VideoBookable) { Body = """{"status":200,"video":{"video":false,"nextVideo":60}}""" });
        ScriptedInput.Click(scene.duplicateReward!.acceptBtn!.Box);
        RunUntil(() => ClientWorld.FindScreen<ErrorScene>() != null);
        ClientWorld.FindScreen<ErrorScene>()!.CloseScene();
        WaitForEnd<ErrorScene>();
        Assert.Equal(1, scene.duplicateReward.GetComponent<CanvasGroup>()!.Alpha);

        long before = Chips, won = Moon.SumToCollect;
        scene.OnTapCloseScene();
        Assert.False(scene.IsClosing);
        // The first tap leaves the scene open; the second one collects the single prize and closes
        // it.
        scene.OnTapCloseScene();
        WaitForEnd<MagicBonusWheelScene>();
        Assert.Equal(before + won, Chips);

        // Too early: it tells how long it takes, and goes at the first tap.
        scene = Open();
        Assert.Equal((true, false), (scene.waiting!.ActiveSelf, scene.spin!.ActiveSelf));
        scene.OnTapCloseScene();
        WaitForEnd<MagicBonusWheelScene>();
    }

    [Theory]
    [InlineData(-5, false, MagicWheelButton.WheelState.Collectable)]
    [InlineData(60, true, MagicWheelButton.WheelState.Upgradable)]
    [InlineData(60, false, MagicWheelButton.WheelState.Waiting)]
    public void TheSmallWheelFollowsTheTimeByItself(int nextBook, bool canReduce, MagicWheelButton.WheelState expected)
    {
        using var world = new PlayWorld(typeof(Feature));
        // Clears what the start has brought, so that the values checked below come from the next
        // beat.
        HeartbeatTests.Beat(world.Client, $"\"magicwheelBonus\":null,\"advertisements\":null");
        HeartbeatTests.Beat(world.Client, $"\"magicwheelBonus\":{{\"nextBook\":{nextBook},\"winnerField\":1,\"allFields\":{{\"1\":100,\"2\":200}}}},\"advertisements\":{{\"magicWheelRefreshReduce\":{(canReduce ? "true" : "false")}}}");
        // The backend numbers its fields from 1 and the feature from 0: winnerField 1 becomes
        // index 0, and field "2" with 200 becomes AllFields[1].
        Assert.Equal((0, 200), (Moon.WinningFieldIndex, Moon.AllFields[1]));
        var button = SceneFiles.Instantiate("magicbonuswheel/teaser/bar teaser", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponentInChildren<MagicWheelButton>()!;
        ClientWorld.RunFrame();
        Assert.Equal(expected, button.State);
        // nextBook counts seconds, so 61 of them end a wait of 60. No further beat is sent: the
        // button has to notice the time itself.
        world.Client.Clock.Advance(TimeSpan.FromSeconds(61));
        RunUntil(() => button.State == MagicWheelButton.WheelState.Collectable);
    }
}

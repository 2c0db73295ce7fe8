/*
 * Hangs won jackpot wheels on a player at the server and follows them through the client until
 * they are paid. Hang puts a wheel there, Advance lets it reach the client, and the wheel scene
 * turns, shows its popup and collects. Tests shorten the turning with Hurry, which they call once
 * the scene is there, and read the payment from the player's chips at the server. Further tests
 * feed a heartbeat with wheel data and a broadcast about somebody else's jackpot.
 */
using Backend.Core;
using Backend.Features;
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Features.JackpotWheel;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class JackpotWheelTests
{
    /// <summary>
    /// The two sums are separate: amount is the size of the jackpot and won is what gets paid, so
    /// 200,000 and 20,000 pay 20,000. With isSeen false the wheel is held back from the ordinary
    /// showing.
    /// </summary>
    private static void Hang(PlayerWorld world, long amount, long won, bool isSeen = true, string game = "midnight-orchard") => world.Let((host, player) =>
        host.Feature<JackpotWheels>().Hang(player, host.Feature<Games>().Find(game), game + "-grand", "normal", amount, won, 1000, isSeen));

    /// <summary>Three wait, one of them from a run of the bot that is not over; while they turn a fourth one is hit.</summary>
    [Fact]
    public void WheelsThatWaitComeAsOneAndPayWhatWasShown()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        Hang(world, 100_000, 100_000, isSeen: false);
        Hang(world, 200_000, 20_000);
        Hang(world, 400_000, 50_000);
        long before = world.Chips;
        world.Advance(0.2);
        var scene = Wait<JackpotWheelScene>();
        RunUntil(() => scene.IsActiveAndEnabled);
        // Hit while the scene is already open, so it must not slip into the sum that is about to
        // be collected.
        Hang(world, 900_000, 900_000);
        scene.Hurry();
        RunUntil(() => scene.winPopup!.ActiveSelf);
        // The wheel can stand on one prize only, here 50,000, while collecting pays both waiting
        // wheels: 20,000 + 50,000 = 70,000.
        Assert.Equal(50_000, scene.wheel!.Fields[scene.wheel.FieldInFocus].PrizeAmount);
        Assert.True(scene.others!.SceneObject.ActiveSelf);
        Button(scene, "collect").Ask();
        WaitForEnd<JackpotWheelScene>();
        Assert.Equal(before + 70_000, world.Chips);

        // Calls up what is still left: the unseen wheel with 100,000 and the late one with
        // 900,000, together 1,000,000.
        world.Let((host, player) => host.Feature<JackpotWheels>().Show(player.Id, isCalled: true));
        scene = Wait<JackpotWheelScene>();
        scene.Hurry();
        RunUntil(() => scene.winPopup!.ActiveSelf);
        Button(scene, "collect").Ask();
        WaitForEnd<JackpotWheelScene>();
        Assert.Equal(before + 70_000 + 1_000_000, world.Chips);
    }

    [Fact]
    public void AWheelThatWasLeftComesBackAndPaysOnceHoweverOftenTheAnswerGetsLost()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        const long won = 92_110;
        Hang(world, 184_220, won);
        world.Advance(0.2);
        // The scene is destroyed without collecting, then the client starts anew. Nothing hangs a
        // second wheel, so the scene that appears has to show the one left behind.
        Wait<JackpotWheelScene>().DestroyScene();
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var scene = Wait<JackpotWheelScene>();
        RunUntil(() => scene.winPopup!.ActiveSelf);
        var wheel = scene.wheel!;
        Assert.Equal(won, wheel.Fields[wheel.FieldInFocus].PrizeAmount);

        long before = world.Chips;
        // Refused before anything is paid: the chips stay, and the collect button remains for
        // another try.
        world.Faults.Add(new Fault("jackpot-wheel/collect") { Times = 1, Status = 503 });
        Button(scene, "collect").Ask();
        RunUntil(() => Button(scene, "collect").HasTrouble);
        Assert.Equal((before, true), (world.Chips, scene.collect!.ActiveSelf));
        Assert.NotNull(scene.SceneObject.GetComponentInChildren<Source.Components.Touch.CloseButton>()); // nobody is held by what can't be collected
        // This time the server does its work and only the answer is lost, so the client must ask
        // again and the server must not pay again.
        world.Faults.Add(new Fault("jackpot-wheel/collect") { Times = 1, Drop = Drop.AfterWork });
        // A click and a direct Ask follow each other, so the button is also triggered twice; the
        // chips still rise by 92,110 once.
        ScriptedInput.Click(scene.collect.Box);
        Button(scene, "collect").Ask();
        WaitForEnd<JackpotWheelScene>();
        Assert.Equal(before + won, world.Chips);
        RunUntil(() => App.Instance.Data.User.WalletChips == before + won);
        // A fresh look at the server must not bring the paid wheel back.
        world.Refresh();
        Assert.False(App.Instance.Scenes.IsOverlayVisible());
    }

    /// <summary>The catalogue of who is no guest there names none of its games.</summary>
    [Fact]
    public void AJackpotOfTheLoungeIsPaidAlsoWhenTheStayIsOver()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // The game belongs to the lounge, where this player is no guest, so the scene has to
        // manage without finding it in his catalogue.
        Hang(world, 500_000, 50_000, game: "the-last-trophy");
        long before = world.Chips;
        world.Advance(0.2);
        var scene = Wait<JackpotWheelScene>();
        RunUntil(() => scene.IsActiveAndEnabled);
        scene.Hurry();
        RunUntil(() => scene.winPopup!.ActiveSelf);
        Button(scene, "collect").Ask();
        WaitForEnd<JackpotWheelScene>();
        Assert.Equal(before + 50_000, world.Chips);
    }

    /// <summary>Two fields with the prize, one, and none: then it stands on the first.</summary>
    [Theory]
    [InlineData("""{"type":"normal","jackpotStatus":"NEW","amount":70,"wheelValues":[9,8,70,6,5,4,3,70,1,2,3,4]}""", 70L)]
    [InlineData("""{"type":"joker","jackpotStatus":"COLLECTABLE","amount":5,"wheelValues":[9,8,70,6,5,4,3,70,1,2,3,4]}""", 5L)]
    [InlineData("""{"type":"jumbo","jackpotStatus":"NEW","amount":77,"wheelValues":[9,8,70,6,5,4,3,70,1,2,3,4]}""", 77L)]
    [InlineData("""{"type":"normal","jackpotStatus":"COLLECTED","amount":70,"wheelValues":[70]}""", null)]
    [InlineData("""{"type":"normal","jackpotStatus":"NEW","amount":70}""", null)]
    public void TheWheelStopsAtAFieldWithThePrize(string data, long? prize)
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // The data is sent as a raw piece of the heartbeat's JSON. A prize of 70 stands on two
        // fields and 5 on one; 77 stands on none, so the field in focus has to take that value.
        HeartbeatTests.Beat(world.Client, $"\"jackpotV2\":{data}");
        // A wheel already collected, or one without values for its fields, must open nothing.
        if (prize == null)
        {
            Assert.False(App.Instance.Scenes.IsOverlayVisible());
            return;
        }
        var wheel = Wait<JackpotWheelScene>().wheel!;
        // Both waits are needed: before it starts the wheel isn't spinning either, so the second
        // alone could end too early.
        RunUntil(() => wheel.IsSpinning);
        RunUntil(() => !wheel.IsSpinning);
        Assert.Equal(prize, wheel.Fields[wheel.FieldInFocus].PrizeAmount);
    }

    [Fact]
    public void OthersHearWhoHasHitAJackpot()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        ComeToRest();
        world.Let((host, _) => host.Push.Broadcast("suite", "notification", new
        {
            type = "jackpot", avatarData = new { name = "Rosa" }, slug = "midnight-orchard", amount = 12_345,
        }));
        JackpotNotificationPrefab? banner = null;
        // The banner can be found before its text is filled in, so the wait also asks for a text
        // that isn't empty.
        RunUntil(() => (banner = Scene.FindAnywhere<JackpotNotificationPrefab>()) != null && banner.chips!.Value != "");
        Assert.Equal("12 345", banner!.chips!.Value);
    }
}

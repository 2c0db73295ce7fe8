/*
 * Tests the personal jackpot, for which a player collects numbers over time and then lets the
 * wheel draw against them. Tests wait until NumbersCollected has arrived, as the feature knows
 * nothing before that, and OpenWheel then returns the scene once one of its views is ready. The
 * longest test takes a drawing through a warning, faults, a reopened scene and the payout. The
 * others cover numbers that come with time, news about other winners, a wheel that fails to load,
 * and the names of rewards.
 */
using Backend.Core;
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Data;
using Source.Features.Orvanta;
using Source.Features.Orvanta.Components;
using Source.Features.Orvanta.Network;
using Source.Features.Orvanta.Scenes;
using Tests.Core;
using Tests.Play;
using static Source.Features.Orvanta.Components.BallSlot;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class OrvantaTests
{
    private static Feature Jackpot => Feature.Instance;

    private static BallTypeEnum[] Kinds(BallSlot[] slots) => [.. slots.Select(slot => slot.BallType)];

    private static WheelScene OpenWheel()
    {
        Jackpot.OpenWheel();
        var scene = Wait<WheelScene>();
        // Any of three views ends the wait: the wheel, the summary of a finished drawing, or the
        // failure. Callers must check which one they got.
        RunUntil(() => scene.mainPanel!.ActiveSelf || scene.summary!.SceneObject.ActiveSelf || scene.failed!.ActiveSelf);
        return scene;
    }

    [Fact]
    public void ADrawingAsksFirstSurvivesFaultsGoesOnWhereItStoodAndPaysOnce()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Jackpot.NumbersCollected is { Length: 1 });

        var scene = OpenWheel();
        Assert.True(scene.notification!.ActiveSelf);
        ScriptedInput.Click(scene.wheel!.spinButton!.Box);
        Wait<WarningScene>();
        ScriptedInput.Press(Key.Escape);
        RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        // Escape answers the warning with no, so the drawing hasn't begun and the button is still
        // there.
        Assert.Equal((Feature.JackpotStatus.Open, true), (Jackpot.Status, scene.wheel.spinButton.SceneObject.ActiveSelf));

        // Two numbers come, and then no answer: the button returns.
        world.Client.Backend.Faults.Add(new Fault(ApiEndpoints.OrvantaSpin) { Skip = 2, Times = 1, Status = 503 });
        scene.StartJackpot();
        Wait<WarningScene>().Yes();
        RunUntil(() => scene.trouble!.ActiveSelf);
        Assert.True(scene.wheel.spinButton.SceneObject.ActiveSelf);
        Assert.Equal("6", scene.spinsLeft!.Value);

        // A number that the wheel doesn't have ends the same way.
        world.Client.Backend.Faults.Add(new Fault(ApiEndpoints.OrvantaSpin) { Times = 1, Body = """{ "status": 0, "data": { "status": 1, "drawCurrentNumber": 50 } }""" });
        scene.StartJackpot();
        // The trouble of the first fault must vanish before the next wait, which would otherwise
        // be met by the old message.
        RunUntil(() => !scene.trouble!.ActiveSelf);
        RunUntil(() => scene.trouble!.ActiveSelf);

        scene.CloseScene();
        RunUntil(() => ClientWorld.FindScreen<WheelScene>() == null);
        scene = OpenWheel();
        // The reopened wheel shows the two numbers that were really drawn; the 50 has left no
        // ball.
        Assert.Equal(2, scene.spunBalls.Count(ball => ball.BallType == BallTypeEnum.Spun));
        scene.StartJackpot();
        RunUntil(() => scene.summary!.SceneObject.ActiveSelf);
        int[] own = Jackpot.NumbersCollected!;
        Assert.Equal(own.Length, scene.summaryBalls.Count(ball => ball.BallType != BallTypeEnum.Empty));
        // A drawn ball glows exactly when some drawn number is among his own, so the check holds
        // whatever the backend draws.
        Assert.Equal(scene.summarySpunBalls.Any(ball => own.Contains(ball.Number)), Kinds(scene.summarySpunBalls).Contains(BallTypeEnum.Glow));

        // The amount is shown with spaces between its groups of digits, which long.Parse doesn't
        // take by default.
        long before = App.Instance.Data.User.WalletChips, won = long.Parse(scene.winAmount!.Value.Replace(" ", ""));
        // The draw decides whether he has won or gets the consolation, and the two are paid by
        // different endpoints. The fault has to hit the one in use.
        string payout = scene.consolation!.ActiveSelf ? ApiEndpoints.OrvantaCollectSolatium : ApiEndpoints.OrvantaCollectChips;
        world.Client.Backend.Faults.Add(new Fault(payout) { Times = 1, Status = 503 });
        PlayerWorld.Button(scene, "collect").Ask();
        // The fault works once. Were this second press sent too, it would be paid, and the trouble
        // awaited below could be missed.
        PlayerWorld.Button(scene, "collect").Ask();
        RunUntil(() => PlayerWorld.Button(scene, "collect").HasTrouble);
        PlayerWorld.Button(scene, "collect").Ask();
        RunUntil(() => App.Instance.Data.User.WalletChips != before);
        RunUntil(() => ClientWorld.FindScreen<WheelScene>() == null);
        // Collecting again after the payout must add nothing; the jackpot is then open again with
        // an empty list.
        ClientWorld.Await(new CollectRequest().RequestAsync());
        RunUntil(() => Jackpot.Status == Feature.JackpotStatus.Open && Jackpot.NumbersCollected is []);
        Assert.Equal(before + won, App.Instance.Data.User.WalletChips);
    }

    [Fact]
    public void ANumberThatComesBeforeTheDrawingJoinsTheOthers()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Jackpot.NumbersCollected is { Length: 1 });
        var scene = OpenWheel();
        // The indicator's place is remembered because a further number has to move it along the
        // prizes.
        var prize = scene.winBar!.indicator!.Position;
        // A number comes every four minutes, so 4.1 are enough for the second one.
        world.Client.Clock.Advance(TimeSpan.FromMinutes(4.1));
        ClientWorld.Await(new GetRequest().RequestAsync());
        RunUntil(() => scene.winBar.indicator.Position != prize);
        // Compares order as well as content: the balls have to stand as the numbers were
        // collected.
        Assert.Equal(Jackpot.NumbersCollected, scene.balls.Where(ball => ball.BallType == BallTypeEnum.Regular).Select(ball => ball.Number));
    }

    [Fact]
    public void TheNextNumberIsCountedDownToAlsoAfterOneWasPushed()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Jackpot.NumbersCollected is { Length: 1 });
        world.Client.Clock.Advance(TimeSpan.FromMinutes(4.1));
        App.Instance.Scenes.ShowPopupScene("orvanta/scenes/MyLuckyNumbers");
        var scene = Wait<MyLuckyNumbersScene>();
        // NextNumberIn must be above zero again after the second number, or there would be nothing
        // to count down to.
        RunUntil(() => scene.time!.SceneObject.Parent!.ActiveSelf && Jackpot.NextNumberIn > TimeSpan.Zero);
        Assert.Equal(2, scene.balls.Count(ball => ball.BallType == BallTypeEnum.Regular));
    }

    [Fact]
    public void OnlyWhatOthersHaveWonIsNews()
    {
        using var world = new PlayerWorld(level: 5, typeof(Feature));
        void Announce(string id, long chips) => world.Let((host, _) => host.Push.Broadcast("suite", "notification",
            new { type = "personal-jackpot", avatarData = new { _id = id, name = "Rosa" }, numbersHit = 4, amountChips = chips }));
        ComeToRest();
        // His own win is announced first on purpose: if it weren't left out, 1000 would be the
        // first amount to appear.
        Announce(App.Instance.UserId, 1000);
        Announce("companion-1", 2000);
        RunUntil(() => Scene.FindAnywhere<OrvantaNotificationPrefab>()?.chips?.Value is { Length: > 0 });
        Assert.StartsWith("2000", Scene.FindAnywhere<OrvantaNotificationPrefab>()!.chips!.Value);
    }

    [Fact]
    public void AWheelThatCannotLoadOffersAnotherTry()
    {
        using var world = new PlayWorld(typeof(Feature));
        RunUntil(() => Jackpot.NumbersCollected != null);
        // The loading fails once, so the button inside the failure view can succeed with the same
        // request.
        world.Client.Backend.Faults.Add(new Fault(ApiEndpoints.OrvantaInitSpin) { Times = 1, Status = 503 });
        var scene = OpenWheel();
        Assert.True(scene.failed!.ActiveSelf);
        ScriptedInput.Click(scene.failed.GetComponentInChildren<DefaultButton>()!.Box);
        RunUntil(() => scene.mainPanel!.ActiveSelf);
        Assert.False(scene.failed.ActiveSelf);
    }

    [Fact]
    public void NumbersComeWithTimeAndSixMakeASet()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        ClientWorld.RunUntil(() => Jackpot.NumbersCollected is { Length: 1 });
        // Fetches the numbers, then asks for the wheel and checks which scene was requested. The
        // list of shown scenes is cleared in between, so an empty string means that this call
        // opened nothing.
        void Expect(int count, string openedWhenFull)
        {
            ClientWorld.Await(new GetRequest().ForceRequestAsync());
            ClientWorld.Scenes.Shown.Clear();
            Jackpot.OpenWheelOnlyIfMaxNumberCollected();
            Assert.Equal((count, openedWhenFull), (Jackpot.NumbersCollected!.Distinct().Count(), string.Concat(ClientWorld.Scenes.Shown.Select(shown => shown.Address))));
        }
        Expect(1, "");
        Assert.InRange(Jackpot.NextNumberIn.TotalMinutes, 3.9, 4.1);
        // 16.5 minutes hold four full waits of four minutes, and the first number makes five.
        world.Clock.Advance(TimeSpan.FromMinutes(16.5));
        Expect(5, "");
        // Two hours would bring thirty more, but the set ends at six, and only then does the wheel
        // open.
        world.Clock.Advance(TimeSpan.FromHours(2));
        Expect(6, "orvanta/scenes/Wheel");
        Assert.True(Jackpot.HasNotification);
    }

    /// <summary>
    /// The multiplier comes from SubType, or from Data when SubType is empty: "3" wins over "7",
    /// and "" gives way to "7". A number in the key itself, as in pjpbooster5, goes into the name
    /// as _x5, and the plain jackpot gets no multiplier even with a SubType.
    /// </summary>
    [Theory]
    [InlineData("pjpbooster5", null, null, "personal-jackpot-booster_x5", null)]
    [InlineData("personaljackpotbooster", "3", "7", "personal-jackpot-booster", "3")]
    [InlineData("personaljackpotspinbooster", "", "7", "personal-jackpot-booster", "7")]
    [InlineData("personaljackpot", "3", null, "personal-jackpot", null)]
    public void RewardsOfTheJackpotHaveOneNameEach(string key, string? subType, string? data, string expected, string? multiplier)
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        var reward = new SerializedReward { SubType = subType, Data = data };
        // The key goes in by reference, because the feature puts the common name in its place.
        Jackpot.HandleReward(ref key, reward);
        Assert.Equal((expected, multiplier), (key, reward.Multiplier));
    }
}

/*
 * Books free spins in a test backend and checks that the client's count of open ones per game
 * follows. Most tests change the backend through world.Let and then wait with RunUntil, because
 * the client hears of the change only later. Others hand a message or a reward straight to the
 * client's code and check the result at once. The state lies in Feature.Instance and App.Instance,
 * so a world must be set up before either is read.
 */
using Backend.Core;
using Backend.Features;
using Source.Core;
using Source.Data;
using Tests.Core;
using Tests.Play;
using Tests.Web;
using static Tests.Features.PlayerWorld;
using Feature = Source.Features.SpecialSpins.Feature;
using PrizeFeature = Source.Features.PrizeTool.Feature;

namespace Tests.Features;

public class SpecialSpinsTests
{
    private static Source.Data.Game Orchard => App.Instance.Data.Games.GetGame("midnight-orchard")!;

    /// <summary>
    /// Zero as long as the game has no entry, so a test may wait on this before the first news has
    /// come. The key is the Game itself, not its slug.
    /// </summary>
    private static int Open => Feature.Instance.OpenFreeSpins.GetValueOrDefault(Orchard);

    [Fact]
    public void SpinsAddUpFallAsTheyArePlayedAndCostNothing()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // Two bookings for one game must add up, 3 + 5 = 8; a count that took over the latest one
        // would stop at 5.
        foreach (int count in new[] { 3, 5 })
            world.Let((host, player) => host.Goods.Book(player, host.Feature<SpecialSpins>().Spins(count, 1000, game: "midnight-orchard")));
        RunUntil(() => Open == 8);
        // The lobby begins with that game.
        RunUntil(() => App.Instance.Data.ContentControl.GetGameSlugsFromCluster("highlights")?[0] == "midnight-orchard");
        long before = world.Chips;
        world.Let((host, player) =>
        {
            var game = host.Feature<Games>().Find("midnight-orchard");
            // The round asks for a bet of 100 but names booked spins. TellStart then makes it
            // free, puts their bet of 1000 in place of the 100 and uses one up, which leaves 8 - 1
            // = 7.
            var round = new global::Backend.Core.SlotRound(player, game, 100) { FreeSpins = host.Feature<SpecialSpins>().Next(player, game)!.Id };
            host.TellStart(round);
            Assert.Equal((true, 1000), (round.IsFree, round.Bet));
        });
        RunUntil(() => Open == 7);
        Assert.Equal(before, world.Chips);
        Assert.True(Feature.Instance.GameHasSpecialSpins(Orchard));
    }

    [Fact]
    public void SpinsThatComeWhileTheyAreCountedCountToo()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        void Book(int count) => world.Let((host, player) => host.Goods.Book(player, host.Feature<SpecialSpins>().Spins(count, 1000, game: "midnight-orchard")));
        Book(3);
        RunUntil(() => Open == 3);
        // Five more are booked while the count is being fetched. An answer that still says 3 must
        // not replace the 8 that the client already knows.
        world.Overtake("freespins/get", () => new Source.Features.SpecialSpins.GetOpenSpinsRequest().Request(), () =>
        {
            Book(5);
            RunUntil(() => Open == 8);
        });
        Assert.Equal(8, Open);
    }

    /// <summary>Whose session is over is let in and sent away again, as long as the program runs.</summary>
    [Fact]
    public void WhoIsSentAwayAgainAndAgainAsksOnce()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        RunUntil(() => !App.Instance.Api.IsBusy);
        int before = world.Client.CountRequests("freespins/get"), connections = 0;
        App.Instance.Socket.SocketConnected += () => connections++;
        // Sessions end before the sockets are cut, so that the client comes back with a session
        // that is already over.
        world.Client.Backend.ExpireSessions();
        world.Client.Backend.CutSockets();
        RunUntil(() => connections >= 4 && !App.Instance.Api.IsBusy);
        Assert.Equal(before + 1, world.Client.CountRequests("freespins/get"));
    }

    [Fact]
    public void SpinsThatComeBeforeALateFirstConnectionCountToo()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        world.Faults.Add(new Fault("socket.io") { Status = 503 });
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        RunUntil(() => !App.Instance.Api.IsBusy);
        ClientWorld.RunFrame(3);
        // The socket is still refused here, so no push can bring these three. The client must
        // learn of them once the fault is cleared and it connects.
        world.Let((host, player) => host.Goods.Book(player, host.Feature<SpecialSpins>().Spins(3, 1000, game: "midnight-orchard")));
        world.Faults.Clear();
        RunUntil(() => Open == 3);
    }

    [BrowserFact]
    public void TheGameCountsThemDownAtTheirOwnBetAndThenShowsThePlayersAgain()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        world.Let((host, player) => host.Goods.Book(player, host.Feature<SpecialSpins>().Spins(2, 5000, game: "koi-garden")));
        PlayWorld.Play("koi-garden");
        // Compares three things in one text: "false/2/5000" means that the button can be clicked,
        // two spins are left and the bet is 5000.
        static void WaitFor(string left, string bet) => RunUntil(() =>
            PlayWorld.Run("spin.disabled + '/' + document.getElementById('left').textContent + '/' + window.bet.textContent") == $"false/{left}/{bet}");
        WaitFor("2", "5000");
        PlayWorld.Run("spin.click()");
        WaitFor("1", "5000");
        PlayWorld.Run("spin.click()");
        WaitFor("", "1000");
        world.Let((host, player) => Assert.Equal(0, host.Feature<SpecialSpins>().Find(player, 1)!.Left));
    }

    [Fact]
    public void SpinsOfAnUnknownKindCountAsNone()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // Only the second entry counts: the 9 are of an unknown variant, and the null must not
        // stop the parser.
        new Source.Features.SpecialSpins.BookedParser().ParseMessage(Newtonsoft.Json.Linq.JObject.Parse("""
            {"payload":{"1":{"_id":"1","variant":"moon-spins","value":"midnight-orchard","amount":9},"2":{"_id":"2","variant":"spins","value":"midnight-orchard","amount":4},"3":null}}
            """));
        Assert.Equal(4, Open);
    }

    [Fact]
    public void OnceAnHourTheresAPacketAsAPresent()
    {
        using var world = new PlayerWorld(1, typeof(Feature), typeof(PrizeFeature));
        int Sum() => Feature.Instance.OpenFreeSpins.Values.Sum();
        world.Advance(6);
        for (int i = 0; i < 3; i++) PrizeFeature.Instance.Request();
        RunUntil(() => Sum() == 10);
        // A further request within the hour must leave the sum at 10. After the clock has moved on
        // by 61 the next ten come without a call from here.
        PrizeFeature.Instance.Request();
        RunUntil(() => !App.Instance.Api.IsBusy);
        Assert.Equal(10, Sum());
        world.Advance(61);
        RunUntil(() => Sum() == 20);
    }

    [Theory]
    [InlineData("targetValue=koi-garden|variant=special-spins|betAmount=100", "special-spins")]
    [InlineData("targetValue=koi-garden|variant=spins|betAmount=100", "freespins")]
    public void ARewardSaysItsGameItsKindAndItsBetInOneText(string data, string expected)
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        var (key, reward) = ("freespins", new SerializedReward { Data = data });
        // The key goes in by reference because the variant may change it: "special-spins" replaces
        // "freespins", while "spins" leaves it. The game goes to SubType and the bet, as text, to
        // Extra.
        Feature.Instance.HandleReward(ref key, reward);
        Assert.Equal((expected, "koi-garden", "100"), (key, reward.SubType, reward.Extra));
    }
}

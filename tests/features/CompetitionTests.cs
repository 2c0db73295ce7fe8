using Backend.Core;
using Competitions2;
using Engine;
using Source.Core;
using Source.Events.Competition2Shared;
using Source.Events.Derby.Components;
using Tests.Core;
using Player = Source.Events.Competition2Shared.Player;

namespace Tests.Features;

/// <summary>What all races share: messages in bytes, and what a client makes of them.</summary>
public class CompetitionTests
{
    private static readonly object?[] Ann = ["ann", "0", "7", "1e-05"], Ben = ["ben", "2.0", "3000000000", "57.9", true, null, null, "4"];

    private static byte[] Game(GameStatus status, double secondsToStart = 0, object?[][]? steps = null, params object?[][] users)
    {
        long start = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        if (App.Instance is { } app) start = new DateTimeOffset(app.Data.ServerTime).ToUnixTimeMilliseconds();
        return FlatMessage.Write([null, (byte)ClientPayload.ClientGame,
            new object?[] { null, $"{start + (long)(secondsToStart * 1000)}", (byte)status, new object?[][] { [null, users] }, null, "1500000000000", steps ?? [] }]);
    }

    private static void Tell(Service service, byte[] message) => service.Receive(new PushEvent("race", [], [message]));

    [Fact]
    public void AMessageTellsWhoRidesAndWhatLiesOnTheWay()
    {
        using var world = new ClientWorld();
        var service = new Service("", "race");
        var heard = new List<string>();
        service.NewPlayerAdded = player => heard.Add("new " + player.UserId);
        service.PlayerUpdated = player => heard.Add("known " + player.UserId);
        service.AdditionalRewardsUpdated = steps => heard.Add(string.Join(' ', steps.Select(step => step.Progress)));
        service.GameFinished = () => heard.Add("finished");
        service.StatusUnknown = () => heard.Add("unknown");

        Tell(service, Game(GameStatus.RUNNING, steps: [["50.5"], ["?"], ["9"]], users: [Ann, Ben, Ann]));
        Assert.Equal(["new ann", "new ben", "known ann", "9 50.5 ?"], heard);
        var (ann, ben) = (service.Players["ann"], service.Players["ben"]);
        Assert.Equal((1, 0, 7), (ann.Place, ann.Progress, ann.Reward));
        Assert.Equal((2, 57, 3_000_000_000, 4), (ben.Place, ben.Progress, ben.Reward, ben.Index));

        heard.Clear();
        Tell(service, Game(GameStatus.PREPARING, users: [Ann]));
        Tell(service, Game(GameStatus.FINISHED));
        Tell(service, FlatMessage.Write([null, (byte)ClientPayload.ClientStatus, new object?[] { null, null, null, "1.000" }]));
        Assert.Equal(["new ann", "", "", "finished", "unknown"], heard);
        Assert.Equal(1, service.WagerAmount);

        service.Reset();
        heard.Clear();
        Tell(service, Game(GameStatus.FINISHED, users: [Ann]));
        Assert.Equal([""], heard); // who joined the rewards leaves them himself
    }

    [Theory]
    [InlineData(30.4, 30, 0)]
    [InlineData(-2, null, 0)]
    [InlineData(4100, null, 99)]
    [InlineData(4100, 4000, 102)]
    public void AStartIsAnnouncedInTime(double ahead, int? announced, double waits)
    {
        using var world = new ClientWorld();
        var (service, other) = (new Service("", "race"), new Service("", "other"));
        int? heard = null;
        service.GamePreparing = seconds => heard = seconds;
        Tell(service, Game(GameStatus.PREPARING, ahead));
        Tell(other, Game(GameStatus.PREPARING, 9000)); // has a countdown of its own
        for (double time = 0; time < waits; time += 0.5) ClientWorld.RunFrame(0.5);
        Assert.Equal(announced, heard);
    }

    [Fact]
    public void ADamagedMessageCostsOneLineAndNothingElse()
    {
        using var world = new ClientWorld();
        var service = new Service("", "race");
        var sound = Game(GameStatus.RUNNING, steps: [["25", new object?[] { "Chips", null, "1", "1" }]], users: [Ann, Ben]);
        var luck = new Random(7);
        var random = new byte[300];
        luck.NextBytes(random);
        byte[][] damaged = [[], [1, 2, 3], sound[..^12], sound[..(sound.Length / 2)], random, [.. Enumerable.Repeat((byte)255, 64)]];
        foreach (var message in damaged)
        {
            ClientWorld.ForgetLines();
            Tell(service, message);
            Assert.Single(world.Lines);
            Assert.Empty(service.Players);
        }
        // Single wrong bytes may leave it readable; they must never do more harm than that.
        for (int i = 0; i < 3000; i++)
        {
            byte[] wrong = [.. sound];
            wrong[luck.Next(wrong.Length)] = (byte)luck.Next(256);
            Tell(service, wrong);
        }
        Assert.Empty(world.Failures);
        service.Players.Clear();
        Tell(service, sound);
        Assert.Equal(2, service.Players.Count);
    }

    [Fact]
    public void RacersMoveAlikeAtAnyFrameRate()
    {
        using var world = new ClientWorld();
        var user = ((ClientGame)ClientMessage.Read(Game(GameStatus.RUNNING, users: [["ann", "1", "0", "60"]]), static table => new RaceStatus(table)).Payload!).Teams[0].Users[0];
        float WayAt(int framesPerSecond, double seconds)
        {
            var player = new Player("ann");
            var racer = new SceneObject("racer").AddComponent<Racer>();
            racer.Initialize(player, new SceneObject("way").AddComponent<Route>());
            player.Update(user);
            for (int i = 0; i < seconds * framesPerSecond; i++) racer.Move(1f / framesPerSecond);
            return racer.Progress;
        }
        foreach (var seconds in new[] { 1.0, 2, 4, 9 }) Assert.Equal(WayAt(60, seconds), WayAt(30, seconds), 0.005);
        Assert.Equal(0.6, WayAt(1, 60), 0.001); // even a client that hangs never runs past its place
    }
}

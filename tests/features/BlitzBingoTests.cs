using System.Text.Json.Nodes;
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Events.BlitzBingo;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class BlitzBingoTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task TwentyRoundsBringAGameThatPaysOnceEvenWhenTheEventEndsFirst(bool endsFirst)
    {
        await using var backend = await Start(options => options with { Events = ["bingo2"], EventsTakeTurns = false, Draw = most => most - 1 });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        await Play("run");
        for (var i = 0; i < 20; i++)
        {
            Assert.Equal("running", (string?)(await Play("start"))["status"]);
            await backend.Post("slot/spin", new { token, round = $"{i}", bet = 0 });
        }
        var before = Chips();
        Assert.Equal(Refusal.BadRequest, Code(await backend.Post("bingo2/game/upgrade", new { guest.SessionId, upgradeCostAmount = 1 })));
        var game = await Play("upgrade", cost: 2500);
        Assert.Equal(("started", before - 2500), ((string?)game["status"], Chips()));
        Assert.Equal(25, game["ticketBalls"]!.AsArray().Select(ball => (int)ball!["number"]!).Distinct().Count());

        var early = (int)game["ticketBalls"]![0]!["number"]!;
        Assert.False((bool)(await Play("ball/click", early))["ticketBalls"]![0]!["clicked"]!);
        for (var i = 0; i < 20; i++)
        {
            game = await Play("ball/draw");
            game = await Play("ball/click", (int)game["drawing"]![i]!["number"]!);
        }
        Assert.Equal("collectable", (string?)game["status"]);
        var hits = game["ticketBalls"]!.AsArray().Count(ball => (bool)ball!["clicked"]!);
        var won = hits * 50 + ((bool)game["hasBingo"]! ? 14_000 : 0);
        Assert.True(hits > 0);

        if (endsFirst) backend.Clock.Advance(TimeSpan.FromHours(5));
        else for (var i = 0; i < 2; i++) Assert.Equal("pending", (string?)(await Play("collect"))["status"]);
        Assert.Equal(before - 2500 + won, Chips());

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<JsonNode> Play(string what, int ball = 0, long cost = 0) =>
            (await backend.Post($"bingo2/game/{what}", new { guest.SessionId, ball, upgradeCostAmount = cost }))["data"]!;
    }

    [Fact]
    public void NewsFromTheBackendChangeTheGameAndAnswersReplaceIt()
    {
        using var _ = ClientWorld.WithFeatures(typeof(BlitzBingoEvent));
        var bingo = BlitzBingoEvent.Instance;
        ClientWorld.RunUntil(() => bingo.TotalCollectableBalls == 20);
        Assert.False(bingo.HasNotification);
        bingo.OptIn();
        ClientWorld.RunUntil(() => bingo.Status == BlitzBingoEvent.BingoStatus.Running);
        bingo.ParseMessage(JObject.Parse("""{ "payload": { "status": "playable", "ballsCurrent": 20 } }"""));
        Assert.True(bingo.HasNotification);
        Assert.Equal((BlitzBingoEvent.BingoStatus.Playable, 20), (bingo.Status, bingo.TotalCollectableBalls));
        bingo.StartBingo(useUpgrade: false); // the backend knows better than the message
        ClientWorld.RunUntil(() => bingo.Status == BlitzBingoEvent.BingoStatus.Running);
    }
}

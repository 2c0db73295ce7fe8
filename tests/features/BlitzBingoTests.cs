/*
 * Follows a bingo ticket from opting in, through twenty rounds that fill it, to drawing, clicking
 * and collecting. The first two tests post to the backend directly and check what is paid; the
 * others drive the client's BlitzBingoEvent and BingoScene, with messages, a restart and a failed
 * answer in between. The last one checks the bounce of a ball by itself.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Events.BlitzBingo;
using Source.Events.BlitzBingo.Scenes;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class BlitzBingoTests
{
    /// <summary>
    /// Both cases must end with the same chips: once by collecting, once because the event's end
    /// pays what was still open.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task TwentyRoundsBringAGameThatPaysOnceEvenWhenTheEventEndsFirst(bool endsFirst)
    {
        // Draw replaces chance by the highest possible pick, so each run gives the same ticket and
        // balls.
        await using var backend = await Start(options => options with { Events = ["bingo2"], Draw = most => most - 1 });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        await Play("run");
        for (var i = 0; i < 20; i++)
        {
            // Asked before each of the twenty spins, when at most 19 are done, so the game must
            // not start yet.
            Assert.Equal("running", (string?)(await Play("start"))["status"]);
            await backend.Post("slot/spin", new { token, round = $"{i}", bet = 0 });
        }
        var before = Chips();
        // A price of 1 is refused. The balance was read before this, so a charge made here would
        // show in the next comparison.
        Assert.Equal(Refusal.BadRequest, Code(await backend.Post("bingo2/game/upgrade", new { guest.SessionId, upgradeCostAmount = 1 })));
        var game = await Play("upgrade", cost: 2500);
        Assert.Equal(("started", before - 2500), ((string?)game["status"], Chips()));
        Assert.Equal(25, game["ticketBalls"]!.AsArray().Select(ball => (int)ball!["number"]!).Distinct().Count());

        // A click on a number that is not drawn yet must leave it unclicked.
        var early = (int)game["ticketBalls"]![0]!["number"]!;
        Assert.False((bool)(await Play("ball/click", early))["ticketBalls"]![0]!["clicked"]!);
        for (var i = 0; i < 20; i++)
        {
            game = await Play("ball/draw");
            // Each draw adds one ball to the end of the drawing, so index i is the ball that has
            // just come.
            game = await Play("ball/click", (int)game["drawing"]![i]!["number"]!);
        }
        Assert.Equal("collectable", (string?)game["status"]);
        var hits = game["ticketBalls"]!.AsArray().Count(ball => (bool)ball!["clicked"]!);
        // Each hit pays 50 and a bingo 14,000 on this dearer ticket: 14 hits with a bingo would
        // make 700 + 14,000 = 14,700.
        var won = hits * 50 + ((bool)game["hasBingo"]! ? 14_000 : 0);
        Assert.True(hits > 0);

        // The second collect gets the same answer as the first but must not pay again, which the
        // balance below proves.
        if (endsFirst) backend.Clock.Advance(TimeSpan.FromHours(5));
        else for (var i = 0; i < 2; i++) Assert.Equal("pending", (string?)(await Play("collect"))["status"]);
        Assert.Equal(before - 2500 + won, Chips());

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // Returns the data of the answer. Ball and cost go along with each action, as 0 where none
        // is given.
        async Task<JsonNode> Play(string what, int ball = 0, long cost = 0) =>
            (await backend.Post($"bingo2/game/{what}", new { guest.SessionId, ball, upgradeCostAmount = cost }))["data"]!;
    }

    /// <summary>
    /// No start, draw or click is sent here, only the twenty rounds. The end of the event still
    /// pays 14 × 50 + 5,000 = 5,700; the bingo is worth 5,000 here because the upgrade for 2,500
    /// was not bought.
    /// </summary>
    [Fact]
    public async Task AFullTicketThatNobodyBeganPaysWhenTheEventEnds()
    {
        await using var backend = await Start(options => options with { Events = ["bingo2"], Draw = most => most - 1 });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        await backend.Post("bingo2/game/run", new { guest.SessionId });
        for (var i = 0; i < 20; i++) await backend.Post("slot/spin", new { token, round = $"{i}", bet = 0 });
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        backend.Clock.Advance(TimeSpan.FromHours(5));
        // The highest numbers are drawn, and the ticket has the highest of each column: 14 hits, and full lines among them.
        Assert.Equal(before + 14 * 50 + 5000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    [Fact]
    public void NewsFromTheBackendChangeTheGameAndAnswersReplaceIt()
    {
        using var world = ClientWorld.WithFeatures(typeof(BlitzBingoEvent));
        var bingo = BlitzBingoEvent.Instance;
        ClientWorld.RunUntil(() => bingo.TotalCollectableBalls == 20);
        Assert.False(bingo.HasNotification);
        _ = bingo.OptIn();
        ClientWorld.RunUntil(() => bingo.Status == BlitzBingoEvent.BingoStatus.Running);
        // The message alone changes status and count, without a request to the backend.
        bingo.ParseMessage(JObject.Parse("""{ "payload": { "status": "playable", "ballsCurrent": 20 } }"""));
        Assert.True(bingo.HasNotification);
        Assert.Equal((BlitzBingoEvent.BingoStatus.Playable, 20), (bingo.Status, bingo.TotalCollectableBalls));
        _ = bingo.StartBingo(useUpgrade: false); // the backend knows better than the message
        // No round was played in this world, so the answer to the start puts Running back in place
        // of the message's Playable.
        ClientWorld.RunUntil(() => bingo.Status == BlitzBingoEvent.BingoStatus.Running);
    }

    /// <summary>The player leaves in the middle, comes back, and cannot collect at once.</summary>
    [Fact]
    public void ATicketIsPlayedToItsEndAndPaidOnce()
    {
        using var world = new PlayerWorld(level: 3, typeof(BlitzBingoEvent));
        var bingo = BlitzBingoEvent.Instance;
        PlayerWorld.RunUntil(() => bingo.TotalCollectableBalls == 20);
        ClientWorld.Await(bingo.OptIn());
        // Twenty bets fill the ticket, one ball for each.
        for (var i = 0; i < 20; i++) world.Bet(100);
        PlayerWorld.RunUntil(() => bingo.Status == BlitzBingoEvent.BingoStatus.Playable);

        // The dearer ticket costs more than he has.
        var panel = SceneFiles.Instantiate("blitzbingo/blitz bingo game teaser", null).GetComponent<GameTeaser>()!;
        panel.Activate();
        // Leaves 2,000 chips, less than the 2,500 of the upgrade. The refresh then brings the
        // client the new balance, which it needs to refuse the tap.
        world.Let((_, player) => player.TryPay(player.Chips - 2000));
        world.Refresh();
        panel.playableView!.OnTapWager();
        Assert.True(panel.playableView.tooFewChips!.SceneObject.ActiveSelf);
        // The refused tap must neither start the game nor cost anything.
        Assert.Equal((BlitzBingoEvent.BingoStatus.Playable, 2000), (bingo.Status, world.Chips));
        panel.SceneObject.Destroy();
        Assert.True(ClientWorld.Await(bingo.StartBingo(useUpgrade: false)));

        App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/bingo");
        PlayerWorld.Wait<BingoScene>();
        // The model counts a miss before the label does, so the screen does not give away the
        // result of a ball in motion.
        PlayerWorld.RunUntil(() => bingo.MissCount > 0);
        Assert.Equal("0", ClientWorld.FindScreen<BingoScene>()!.missCount!.Value);      // its ball still rolls
        PlayerWorld.RunUntil(() => bingo.DrawnBalls >= 6);      // the first hit may come later
        ClientWorld.FindScreen<BingoScene>()!.CloseScene();
        PlayerWorld.WaitForEnd<BingoScene>();
        ClientWorld.Start(); // as after the program was killed
        ClientWorld.RunUntilStarted();
        // The restart makes a new event instance; the old reference would show the state from
        // before.
        bingo = BlitzBingoEvent.Instance;
        PlayerWorld.RunUntil(() => bingo.DrawnBalls >= 6);
        App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/bingo");
        var game = PlayerWorld.Wait<BingoScene>();
        var letter = game.FieldsMatrix![0, 0];
        // Marks the corner field by hand, to see later that the draws that follow do not clear its
        // overlay.
        letter.Bingo(0);
        // The condition below runs again and again, and Clicked turns true only with the backend's
        // answer. The set keeps a number from being tapped twice in the meantime.
        var tapped = new HashSet<int>();
        PlayerWorld.RunUntil(() =>
        {
            foreach (var ball in bingo.Fields)
                if (ball is { Drawn: true, Clicked: false } && tapped.Add(ball.Number)) game.OnNumberHit(ball.Number);
            // The answer to the last tap may come after the result.
            return game.collectLayerContent!.ActiveSelf && bingo.MissCount == 0;
        });
        Assert.Equal((20, 0), (bingo.DrawnBalls, bingo.MissCount));
        Assert.True(letter.bingoOverlay!.ActiveSelf);      // those of a full line stay while more balls come

        // Read before collecting, because the event's fields are emptied once the reward is paid.
        long before = world.Chips, won = bingo.TotalCollectAmount;
        // The first collect gets an answer with a failure status, which must leave the button
        // usable. Of the two taps that follow, only one may pay.
        world.Faults.Add(new Fault("bingo2/game/collect") { Body = """{"status":1}""", Times = 1 });
        PlayerWorld.Button(game, "collect").Ask();
        PlayerWorld.RunUntil(() => PlayerWorld.Button(game, "collect").HasTrouble);
        PlayerWorld.Button(game, "collect").Ask();
        PlayerWorld.Button(game, "collect").Ask();
        // The numbers behind the result stay until the screen is gone.
        var hits = game.hitCount!.Value;
        PlayerWorld.RunUntil(() => bingo.Fields.Count == 0);
        // The label must keep its number after the model is emptied, and that number must not be
        // 0, or the comparison would prove nothing.
        Assert.Equal((hits, false), (game.hitCount.Value, hits == "0"));
        PlayerWorld.WaitForEnd<BingoScene>();
        Assert.Equal(before + won, world.Chips);
    }

    [Fact]
    public void WhoPlaysWhenTheEventEndsIsTold()
    {
        using var world = new PlayerWorld(level: 3, typeof(BlitzBingoEvent));
        var bingo = BlitzBingoEvent.Instance;
        PlayerWorld.RunUntil(() => bingo.TotalCollectableBalls == 20);
        ClientWorld.Await(bingo.OptIn());
        for (var i = 0; i < 20; i++) world.Bet(100);
        Assert.True(ClientWorld.Await(bingo.StartBingo(useUpgrade: false)));
        App.Instance.Scenes.ShowOverlayScene("blitzbingo/scenes/bingo");
        var game = PlayerWorld.Wait<BingoScene>();
        // A heartbeat that does not mention the event counts as its end, and the open game has to
        // show this.
        HeartbeatTests.Beat(world.Client, "\"nothing\":0");
        PlayerWorld.RunUntil(() => game.over!.ActiveSelf);
    }

    /// <summary>
    /// The wall's normal points up, so only y changes its sign. A speed of (3, -4) has length 5;
    /// with a least speed of 6 it grows by 6/5 to (3.6, 4.8). A ball at rest stays at rest,
    /// whatever the least speed.
    /// </summary>
    [Theory]
    [InlineData(3, -4, 0, 3, 4)]
    [InlineData(3, -4, 6, 3.6f, 4.8f)]
    [InlineData(0, 0, 6, 0, 0)]
    public void ABallLeavesTheWallAsItCame(float x, float y, float least, float newX, float newY) =>
        Assert.True(System.Numerics.Vector2.Distance(new(newX, newY), BallBouncer.Reflect(new(x, y), System.Numerics.Vector2.UnitY, least)) < 0.001f);
}

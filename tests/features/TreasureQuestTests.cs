/*
 * Checks the quest from both ends. The asynchronous tests post to a TestBackend with a fixed queue
 * of dice and compare the answers with the chips and jokers booked on the server. The others drive
 * the board and its layers in a PlayerWorld, spoil, delay or lose single answers, and wait until
 * the client has settled. Two short tests call the data update and the jump rule directly.
 * StartQuest and Play serve the backend tests only.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Events.TreasureQuest;
using Source.Events.TreasureQuest.Components.Map.Fields;
using Source.Events.TreasureQuest.Components.Rewards;
using Source.Events.TreasureQuest.Network;
using Source.Events.TreasureQuest.Scenes;
using Source.Features.JokerBailout;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class TreasureQuestTests
{
    /// <summary>Whatever the player forgets to collect is booked once: at his next visit, with his next throw, or at the end.</summary>
    [Theory]
    [InlineData("dice/rewards/collect")]
    [InlineData("get")]
    [InlineData("dice/roll")]
    [InlineData("")]
    public async Task ARewardOfTheDiceIsBookedOnce(string next)
    {
        // A throw takes two values: 0 and 4 lead to field 4, and the answer carries a reward of
        // the dice. 1 and 2 remain for the case in which the next request is another throw.
        var faces = new Queue<int>([0, 4, 1, 2]);
        await using var backend = await StartQuest(faces);
        var guest = await backend.SignIn();
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        var game = await Play(backend, guest, "dice/roll");
        Assert.Equal((4, 1), ((int)game["fieldPosition"]!, (int)game["amountThrows"]!));
        Assert.Equal(before, backend.Server.FindPlayer(guest.PlayerId)!.Chips);

        // The empty case sends nothing and lets the quest run out. The others send their request
        // twice, so that a second booking would show up in the chips.
        if (next == "") backend.Clock.Advance(TimeSpan.FromHours(5));
        else for (var i = 0; i < 2; i++) await backend.Post("board-game2/game/" + next, new { guest.SessionId });
        Assert.Equal(before + (long)game["diceRewards"]![0]!["amount"]!, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    [Fact]
    public async Task ThrowsThatWerePaidForWaitForTheNextQuest()
    {
        await using var backend = await StartQuest(new([1, 2]));
        var guest = await backend.SignIn();
        for (var i = 0; i < 3; i++) await Play(backend, guest, "dice/roll/buy");
        // The quest starts with 2 throws: 2 + 3 bought - 1 thrown = 4.
        Assert.Equal(4, (int)(await Play(backend, guest, "dice/roll"))["amountThrows"]!);
        backend.Clock.Advance(TimeSpan.FromHours(5));
        guest = await backend.SignIn();
        // The 3 bought throws move on and join the 2 of the new quest, which makes 5. The free
        // throw left over from the old quest is not carried along.
        Assert.Equal(5, (int)(await Play(backend, guest, "get"))["amountThrows"]!);
    }

    [Fact]
    public async Task ThrowsLeadOverLaddersAndSnakesToOneTreasureAfterTheOther()
    {
        // Two values make one throw. 1 + 2 goes from 0 to 3, where a ladder leads to 11; 6 + 1
        // goes on to 18, where a snake leads back to 11; 6 + 6 then reaches 23, the treasure.
        var faces = new Queue<int>([1, 2, 6, 1, 6, 6]);
        await using var backend = await StartQuest(faces);
        var guest = await backend.SignIn();
        Assert.Equal(new[] { 1, 2, 3, 11 }, Way(await Play(backend, guest, "dice/roll")));
        Assert.Equal(new[] { 12, 13, 14, 15, 16, 17, 18, 11 }, Way(await Play(backend, guest, "dice/roll")));
        // Both throws of the start are used up, so the server has to refuse a third.
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("board-game2/game/dice/roll", new { guest.SessionId })));

        var jokers = backend.Server.FindPlayer(guest.PlayerId)!.Jokers;
        // Each purchase costs one joker. Buying until none is left provides the throw needed below
        // and also sets up the refusal that follows.
        while (jokers > 0)
        {
            await Play(backend, guest, "dice/roll/buy");
            Assert.Equal(--jokers, backend.Server.FindPlayer(guest.PlayerId)!.Jokers);
        }
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("board-game2/game/dice/roll/buy", new { guest.SessionId })));

        var game = await Play(backend, guest, "dice/roll");
        Assert.Equal((23, "collectable"), ((int)game["fieldPosition"]!, (string?)game["status"]));
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // The treasure may hold other kinds of reward, so only the chips are summed for the
        // comparison with the balance.
        var chips = game["finalRewards"]!.AsArray().Where(reward => (string?)reward!["type"] == "chips").Sum(reward => (long)reward!["amount"]!);
        // The second collecting must change nothing: the stage rises by one only, and the chips
        // are booked once.
        for (var i = 0; i < 2; i++) game = await Play(backend, guest, "collect");
        Assert.Equal((1, 0, "pending"), ((int)game["stage"]!, (int)game["fieldPosition"]!, (string?)game["status"]));
        Assert.Equal(before + chips, backend.Server.FindPlayer(guest.PlayerId)!.Chips);

        static int[] Way(JsonNode game) => [.. game["movement"]!.AsArray().Select(step => (int)step!["newFieldPosition"]!)];
    }

    /// <summary>
    /// Draws with a most of 8 take the next queued face and all others give 0, which makes the way
    /// predictable. The queue needs two values for each throw that is carried out, since Dequeue
    /// throws when it is empty.
    /// </summary>
    private static Task<TestBackend> StartQuest(Queue<int> faces) =>
        Start(options => options with { Events = ["board-game"], Draw = most => most == 8 ? faces.Dequeue() : 0 });

    /// <summary>
    /// Hands out the data of an answer that is expected to succeed. It does not look at the status,
    /// so tests for a refusal use Post and Code instead.
    /// </summary>
    private static async Task<JsonNode> Play(TestBackend backend, Guest guest, string what) =>
        (await backend.Post($"board-game2/game/{what}", new { guest.SessionId }))["data"]!;

    /// <summary>The first answer gets lost, the player leaves on the way, starts the program again, and cannot collect the treasure at once.</summary>
    [Fact]
    public void TheBoardLeadsToTheTreasureAndToTheNextOne()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var quest = Event.Instance;
        PlayerWorld.RunUntil(() => quest.Data != null);
        EarnThrow();
        PlayerWorld.RunUntil(() => quest.Data!.AmountThrows == 3);

        quest.OpenGameScene();
        var board = PlayerWorld.Wait<GameScene>();
        // The server carries out the throw but its answer is lost, and the dice are tapped twice
        // as well. Still only one throw may be spent: 3 - 1 = 2.
        world.Faults.Add(new Fault("board-game2/game/dice/roll") { Drop = Drop.AfterWork, Times = 1 });
        board.gameBoard!.RollDice();
        board.gameBoard!.RollDice();
        PlayerWorld.RunUntil(() => quest.Data!.AmountThrows < 3);
        Assert.Equal(2, quest.Data!.AmountThrows);
        board.CloseScene();
        // The closing board has to be gone first, or the next Wait could return it instead of the
        // new one.
        PlayerWorld.WaitForEnd<GameScene>();
        quest.OpenGameScene();
        board = PlayerWorld.Wait<GameScene>();
        Assert.False(board.shakeAndThrowAnimation!.SceneObject.ActiveSelf);

        // The number of rounds depends on the dice, so each round earns a throw of its own before
        // it rolls.
        while (quest.Data!.Status != GameStatus.Collectable)
        {
            EarnThrow();
            PlayerWorld.RunUntil(() => quest.Data!.AmountThrows > 0);
            board.gameBoard!.RollDice();
            // The condition also acts: it presses collect whenever a reward layer is open. Waiting
            // for the roll alone would not be enough, since a layer may stay open until somebody
            // collects.
            PlayerWorld.RunUntil(() =>
            {
                if (ClientWorld.FindScreen<RewardLayer>() is { } won) PlayerWorld.Button(won, "collect").Ask();
                return !board.gameBoard!.IsRolling && !RewardLayer.IsOpen;
            });
            if (quest.Data.Status != GameStatus.Collectable) PlayerWorld.RunUntil(() => board.gameBoard!.Box.AnchoredPosition.Y > 0); // it is back
        }
        ClientWorld.RunUntilReload(() => App.Instance.Reload("The player starts it again"));
        ClientWorld.RunUntilStarted();
        // The instance is fetched again after the reload, and its data has to arrive before the
        // board is opened.
        quest = Event.Instance;
        PlayerWorld.RunUntil(() => quest.Data != null);
        quest.OpenGameScene();
        var treasure = PlayerWorld.Wait<FinalRewardLayer>(); // by itself after a while
        world.Faults.Add(new Fault("board-game2/game/collect") { Body = """{"status":1}""", Times = 1 });
        PlayerWorld.Button(treasure, "collect").Ask();
        // The spoiled answer must leave the layer open with trouble on its button, so that the
        // same button can be pressed again.
        PlayerWorld.RunUntil(() => PlayerWorld.Button(treasure, "collect").HasTrouble);
        PlayerWorld.Button(treasure, "collect").Ask();
        PlayerWorld.Wait<NextStageLayer>().CloseScene();
        PlayerWorld.WaitForEnd<NextStageLayer>();
        // Collecting alone does not end the test: after the layer for the next stage is closed,
        // the quest has to be running again in stage 1.
        PlayerWorld.RunUntil(() => quest.Data is { Stage: 1, Status: GameStatus.Running });

        // Eight bets of 100 are expected to earn one throw, as the first call shows by raising the
        // count to 3.
        void EarnThrow()
        {
            for (int i = 0; i < 8; i++) world.Bet(100);
            world.Advance(0.1); // until the reels stand still
        }
    }

    [Fact]
    public void WhoClosesTheTreasureBeforeTheAnswerCanThrowAgain()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var quest = Event.Instance;
        // Puts the quest straight into its collectable state, with a treasure of 5 chips, so that
        // no throws are needed to get there.
        world.Faults.Add(new Fault("board-game2/game/get") { Body = """{ "status": 200, "data": { "status": "collectable", "finalRewards": [{ "type": "chips", "amount": "5" }] } }""" });
        quest.EnterBoard();
        var board = PlayerWorld.Wait<GameScene>();
        board.gameMap!.OpenTreasure();
        var treasure = PlayerWorld.Wait<FinalRewardLayer>();
        // The delay of half a second leaves time to close the layer while the request is still on
        // its way.
        world.Faults.Add(new Fault("board-game2/game/collect") { Delay = TimeSpan.FromSeconds(0.5) });
        PlayerWorld.Button(treasure, "collect").Ask();
        treasure.CloseScene();
        // The answer has to take effect although the layer that asked for it has been closed. The
        // header then shows that the board is back in use.
        PlayerWorld.RunUntil(() => quest.Data!.Status != GameStatus.Collectable && ClientWorld.FindScreen<FinalRewardLayer>() == null);
        PlayerWorld.RunUntil(() => board.header!.ActiveSelf);
    }

    /// <summary>Its backend has booked what he won; he sees it to its end, and is told.</summary>
    [Fact]
    public void AThrowIsPlayedToItsEndWhenTheEventIsOver()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var quest = Event.Instance;
        PlayerWorld.RunUntil(() => quest.Data != null);
        quest.OpenGameScene();
        var board = PlayerWorld.Wait<GameScene>();
        world.Faults.Add(new Fault("board-game2/game/dice/roll")
        {
            Body = """{ "status": 200, "data": { "amountThrows": 1, "fieldPosition": 1, "movement": [{ "newFieldPosition": 1 }], "fieldReward": { "type": "chips", "amount": "500" } } }""",
        });
        board.gameBoard!.RollDice();
        // Without its name in the heartbeat the event counts as over. The refresh comes only after
        // the answer of the throw has been taken in, so the end falls into the middle of the roll.
        world.Faults.Add(new Fault("heartbeat") { Spoil = text => text.Replace("board-game", "over") });
        PlayerWorld.RunUntil(() => quest.Data!.AmountThrows == 1);
        world.Refresh();
        // The event is inactive, but the roll goes on and the notice of its end is held back until
        // the reward has been collected.
        Assert.Equal((false, true, false), (quest.IsActive, board.gameBoard!.IsRolling, board.over!.ActiveSelf));
        var won = PlayerWorld.Wait<RewardLayer>();
        PlayerWorld.Button(won, "collect").Ask();
        Assert.True(App.Instance.Purse.IsFilling);
        PlayerWorld.WaitForEnd<RewardLayer>();
        PlayerWorld.RunUntil(() => board.over.ActiveSelf);
    }

    [Fact]
    public void WhoHasNoThrowBuysOne()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var quest = Event.Instance;
        PlayerWorld.RunUntil(() => quest.Data != null);
        // Throwing them might lead to a treasure, which comes first.
        int held = quest.Data!.AmountThrows;
        // Only the client's count is set to 0; the server still has the held throws. That is why
        // the purchase below ends at held + 1 and not at 1.
        quest.Data.AmountThrows = 0;
        quest.OpenGameScene();
        PlayerWorld.Wait<GameScene>().gameBoard!.RollDice();
        PlayerWorld.Wait<NoDiceLayer>().GoToShop();

        var shop = PlayerWorld.Wait<BuyDiceLayer>();
        world.Faults.Add(new Fault("board-game2/game/dice/roll/buy") { Body = """{"status":1}""", Times = 1 });
        PlayerWorld.Button(shop, "buy").Ask();
        PlayerWorld.RunUntil(() => PlayerWorld.Button(shop, "buy").HasTrouble);
        // This time the server books the purchase and only the answer is lost. Together with the
        // extra tap on the closing shop it may cost one joker and bring one throw.
        world.Faults.Add(new Fault("board-game2/game/dice/roll/buy") { Drop = Drop.AfterWork, Times = 1 });
        int jokers = App.Instance.Data.User.WalletJoker;
        PlayerWorld.Button(shop, "buy").Ask();
        ClientWorld.RunUntil(() => shop.IsClosing);
        PlayerWorld.Button(shop, "buy").Ask(); // tapped twice
        PlayerWorld.WaitForEnd<BuyDiceLayer>();
        PlayerWorld.RunUntil(() => App.Instance.Data.User.WalletJoker < jokers);
        Assert.Equal((held + 1, jokers - 1), (quest.Data.AmountThrows, App.Instance.Data.User.WalletJoker));

        // With no jokers left the same button must lead to the bailout, and the number of throws
        // must stay as it was.
        world.Let((_, player) => player.TryPayJokers(player.Jokers));
        world.Refresh();
        quest.OpenBuyDiceLayer();
        PlayerWorld.Button(PlayerWorld.Wait<BuyDiceLayer>(), "buy").Ask();
        PlayerWorld.Wait<JokerBailoutScene>();
        Assert.Equal(held + 1, quest.Data.AmountThrows);

        // After the event nothing is for sale.
        world.Faults.Add(new Fault("heartbeat") { Spoil = text => text.Replace("board-game", "over") });
        world.Refresh();
        PlayerWorld.WaitForEnd<BuyDiceLayer>();
    }

    /// <summary>
    /// The rows are a field of 99, far beyond the 23 of the treasure, a throw without movement, a
    /// missing step, and rewards without usable content. Each one still names 1 throw, which the
    /// client must take over so that the next roll can start.
    /// </summary>
    [Theory]
    [InlineData("""{ "status": 200, "data": { "amountThrows": 1, "fieldPosition": 99, "movement": [{ "newFieldPosition": 1 }, { "newFieldPosition": 99 }] } }""")]
    [InlineData("""{ "status": 200, "data": { "amountThrows": 1 } }""")]
    [InlineData("""{ "status": 200, "data": { "amountThrows": 1, "movement": [null, { "newFieldPosition": 1 }] } }""")]
    [InlineData("""{ "status": 200, "data": { "amountThrows": 1, "rolledDices": {}, "diceRewards": [{}], "fieldReward": { "type": "stardust", "amount": "much" } } }""")]
    public void AnOddThrowLeavesTheBoardPlayable(string answer)
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var quest = Event.Instance;
        PlayerWorld.RunUntil(() => quest.Data != null);
        quest.OpenGameScene();
        var board = PlayerWorld.Wait<GameScene>();
        world.Faults.Add(new Fault("board-game2/game/dice/roll") { Body = answer, Times = 1 });
        board.gameBoard!.RollDice();
        PlayerWorld.RunUntil(() => !board.gameBoard!.IsRolling);
        Assert.Equal(1, quest.Data!.AmountThrows);
        board.gameBoard!.RollDice();
        Assert.True(board.gameBoard!.IsRolling);
    }

    [Fact]
    public void NewsChangeOnlyWhatTheyName()
    {
        var game = new DataResponse { StatusString = "collectable", Progress = 50, FieldPosition = 7, AmountThrows = 2, Stage = 9 };
        // An empty status and a progress that is no number are ignored, and the missing field
        // position stays 7. Only the throws change, from 2 to 3. The stage was set to 9 but reads
        // as 3.
        game.UpdateData(JObject.Parse("""{ "status": "", "amountThrows": 3, "progress": "much" }"""));
        Assert.Equal((GameStatus.Collectable, 50, 7, 3, 3), (game.Status, game.Progress, game.FieldPosition, game.AmountThrows, game.Stage));
    }

    /// <summary>
    /// A step is compared with the one before it: 5 to 6 is a normal move, 6 to 9 skips fields and
    /// is a jump up, 9 to 8 goes back and is a jump down. Step 0 has nothing before it and counts
    /// as normal.
    /// </summary>
    [Theory]
    [InlineData(0, JumpType.Normal)]
    [InlineData(1, JumpType.Normal)]
    [InlineData(2, JumpType.JumpUp)]
    [InlineData(3, JumpType.JumpDown)]
    public void LaddersAndSnakesAreKnownByTheirSteps(int step, JumpType expected) => Assert.Equal(expected, FieldsController.CalculateJumpType([5, 6, 9, 8], step));
}

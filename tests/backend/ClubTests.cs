/*
 * Plays through the life of a club: founding, joining, leading and leaving it, its challenge with
 * tasks and vault, its jackpot, presents and chat. Call posts a request with the player's session,
 * and Get also demands success and unwraps "data". Start fixes the draws so that chance can't
 * change the outcome, and the tests advance backend.Clock to let companions, challenges and
 * jackpots move on. Where something is paid, the request is made twice and the balance compared,
 * since a repeated request has to give the same answer without paying again.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class ClubTests
{
    /// <summary>
    /// These numbers are the status of a member. Challenges, tasks, vault and rewards have numbers
    /// of their own, written out in the tests, so a 3 there does not mean Refused.
    /// </summary>
    private const int Confirmed = 0, Requested = 1, Pending = 2, Refused = 3, Dismissed = 4, Banned = 5;

    /// <summary>Draws the highest number, so no companion refuses and no jackpot falls early.</summary>
    private static Task<TestBackend> Start(Func<int, int>? draw = null) => TestBackend.Start(options => options with { Draw = draw ?? (most => Math.Min(most - 1, 100)) });

    private static int StatusOf(JsonNode club) => (int)club["user"]!["status"]!;

    /// <summary>
    /// The fields are written to JSON and parsed again, because an anonymous object can't be given
    /// a session id afterwards. The answer comes back unchecked, so refusals can be tested.
    /// </summary>
    private static async Task<JsonNode> Call(TestBackend backend, Guest guest, string path, object? fields = null)
    {
        var body = JsonNode.Parse(Json.Write(fields ?? new { }))!;
        body["sessionId"] = guest.SessionId;
        return await backend.Post("clubs/" + path, body);
    }

    /// <summary>
    /// For requests that must succeed: a refusal fails the test here, not later on a missing
    /// "data".
    /// </summary>
    private static async Task<JsonNode> Get(TestBackend backend, Guest guest, string path = "user/get", object? fields = null)
    {
        var answer = await Call(backend, guest, path, fields);
        Assert.Equal(0, Code(answer));
        return answer["data"]!;
    }

    /// <summary>
    /// Level 3 comes first, for a new guest is not allowed to found a club. Under the rule
    /// "private" newcomers have to be confirmed; "public" lets them in at once.
    /// </summary>
    private static async Task<JsonNode> Found(TestBackend backend, Guest guest, string rule = "private")
    {
        backend.Server.Change(guest.PlayerId, player => player.Reach(3));
        return await Get(backend, guest, "club/create", new { name = "Late Larks", logo = "owls", accessRule = rule, locale = "en_GB", levelMin = 1 });
    }

    /// <summary>
    /// The draw decides the answer: the lowest number, 0, makes the club refuse, and 3 lets the
    /// guest in.
    /// </summary>
    [Theory]
    [InlineData(3, Confirmed)]
    [InlineData(0, Refused)]
    public async Task APrivateClubAnswersAfterTwentySeconds(int drawn, int expected)
    {
        // The smaller of the two keeps the draw below its bound: with 3 wanted and only two
        // numbers to draw from, it gives 1.
        await using var backend = await Start(most => Math.Min(most - 1, drawn));
        var guest = await backend.SignIn();
        var club = (await Get(backend, guest, "club/search", new { query = "" })).AsArray().First(club => (int)club!["accessRule"]! == 1)!;
        var clubId = (string)club["clubId"]!;
        // Asking a second time must neither fail nor change the open request.
        for (var i = 0; i < 2; i++) Assert.Equal(Requested, StatusOf(await Get(backend, guest, "club/join", new { clubId })));
        // The answer is not there after 10 seconds and is there after 21, which puts the twenty
        // seconds between the two checks.
        backend.Clock.Advance(TimeSpan.FromSeconds(10));
        Assert.Equal(Requested, StatusOf(await Get(backend, guest)));
        backend.Clock.Advance(TimeSpan.FromSeconds(11));
        var answer = await Get(backend, guest);
        Assert.Equal((expected, clubId), (StatusOf(answer), (string?)answer["club"]!["clubId"]));
        // A refused player still sees the club that refused him, and leaving it sets him back to
        // Pending. An accepted one must raise the member count seen in the search by exactly one.
        if (expected == Refused) Assert.Equal(Pending, StatusOf(await Get(backend, guest, "club/leave")));
        else Assert.Equal((int)club["userCurrent"]! + 1, (int)answer["club"]!["userCurrent"]!);
    }

    [Fact]
    public async Task AFounderLeadsAndOnlyHe()
    {
        await using var backend = await Start();
        var (leader, other) = (await backend.SignIn(), await backend.SignIn("other"));
        Assert.Equal(Refusal.NotAllowed, Code(await Call(backend, leader, "club/create", new { name = "Too early", logo = "owls", locale = "en_GB" })));
        var club = await Found(backend, leader);
        Assert.Equal(Refusal.BadRequest, Code(await Call(backend, leader, "club/update", new { name = "abc", logo = "owls", locale = "en_GB" })));

        var clubId = (string)club["club"]!["clubId"]!;
        Assert.Equal(Requested, StatusOf(await Get(backend, other, "club/join", new { clubId })));
        // The applicant tries to decide on his own request. Both attempts must leave it open, for
        // the leader confirms it right afterwards.
        foreach (var what in new[] { "confirm", "refuse" })
            Assert.Equal(Refusal.NotAllowed, Code(await Call(backend, other, "club/member/" + what, new { userId = other.PlayerId })));
        await Get(backend, leader, "club/member/confirm", new { userId = other.PlayerId });
        Assert.Equal(Confirmed, StatusOf(await Get(backend, other)));

        // Within a minute a companion asks to join. The other player is confirmed by now, so
        // Single finds that one request and no second.
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        var guests = (await Get(backend, leader))["users"]!.AsArray().Where(user => (int)user!["status"]! == Requested).ToList();
        var companion = (string)Assert.Single(guests)!["userId"]!;
        Assert.Equal(companion, (string?)(await Get(backend, leader, "club/member/refuse", new { userId = companion }))["userId"]);
        Assert.DoesNotContain((await Get(backend, leader))["users"]!.AsArray(), user => (string?)user!["userId"] == companion);

        await Get(backend, leader, "club/leader/transfer", new { userId = other.PlayerId });
        // The same path that turns down a request also removes a confirmed member, who then reads
        // Dismissed. It succeeds only because the lead has passed to the other player.
        await Get(backend, other, "club/member/refuse", new { userId = leader.PlayerId });
        Assert.Equal(Dismissed, StatusOf(await Get(backend, leader)));
        // With the founder dismissed, the last player leaves, and the club must vanish from the
        // search.
        await Get(backend, other, "club/leave");
        Assert.DoesNotContain((await Get(backend, other, "club/search", new { query = "" })).AsArray(), found => (string?)found!["clubId"] == clubId);
    }

    [Fact]
    public async Task WhoLeavesThreeClubsIsBannedForAWhile()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        for (var i = 0; i < 3; i++)
        {
            Assert.Equal(Confirmed, StatusOf(await Get(backend, guest, "club/join", new { autoJoin = true })));
            // The first two departures end in Pending and the third in a ban. It blocks joining
            // and has to run out by itself within six minutes.
            Assert.Equal(i < 2 ? Pending : Banned, StatusOf(await Get(backend, guest, "club/leave")));
        }
        Assert.Equal(Refusal.NotAllowed, Code(await Call(backend, guest, "club/join", new { autoJoin = true })));
        backend.Clock.Advance(TimeSpan.FromMinutes(6));
        Assert.Equal(Pending, StatusOf(await Get(backend, guest)));
    }

    [Fact]
    public async Task WhoOnlyWatchesAWholeChallengeHasToGo()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        using var line = await backend.Listen(guest);
        // Waiting for the first payload makes sure the line is open before he joins. It stays open
        // to the end of the test, and he never spins.
        await line.Next("payload");
        await Get(backend, guest, "club/join", new { autoJoin = true });
        // The 45 minutes that follow pass one at a time, so what falls due is handled at its own
        // time and not in one leap. They have to cover the rest of the running challenge and a
        // whole one after it.
        backend.Clock.Advance(TimeSpan.FromSeconds(3));
        // The challenge that ran when he came is not held against him.
        for (var i = 0; i < 45; i++) backend.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(Dismissed, StatusOf(await Get(backend, guest)));
    }

    /// <summary>
    /// A lone founder does all eight tasks, takes everything twice, and gets it once: as much as he saw, though he bets higher by then,
    /// and though he never opens the safe.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task TasksKeysAndSafePayOnce(bool isOpened)
    {
        var insider = new RoundTasksTests.Insider();
        // The helper above takes only a draw, so the backend is started directly here to pass the
        // insider as well, with the same draw.
        await using var backend = await TestBackend.Start(options => options with { Draw = most => Math.Min(most - 1, 100), Features = [insider] });
        var guest = await backend.SignIn();
        var club = await Found(backend, guest);
        var games = new Dictionary<string, string>();
        // The loop ends when the challenge reaches status 3. The limit of 2000 rounds only keeps a
        // challenge that never finishes from running forever; the check after the loop would then
        // fail.
        for (var round = 0; round < 2000; round++)
        {
            var challenge = (await Get(backend, guest))["challenge"]!;
            if ((int)challenge["status"]! == 3) break;
            // Tasks are played one at a time, the first with status 1 each round. A game is opened
            // once and its token kept for later tasks.
            var task = challenge["tasks"]!.AsArray().First(task => (int)task!["status"]! == 1)!;
            var game = (string)task["game"]!;
            if (!games.ContainsKey(game)) games[game] = await backend.OpenGame(guest, game);
            // Topped up before each ten spins so the bets stay covered. The round name holds both
            // counters, such as 7/3, so no spin repeats an earlier one.
            backend.Server.Change(guest.PlayerId, player => player.Earn(10_000));
            for (var i = 0; i < 10; i++) Assert.Equal(0, Code(await backend.Post("slot/spin", new { token = games[game], round = $"{round}/{i}", bet = 3 })));
        }
        club = await Get(backend, guest);
        Assert.Equal((3, 8, 0), ((int)club["challenge"]!["status"]!, (int)club["challenge"]!["taskFinished"]!, (int)club["challenge"]!["vault"]!["status"]!));

        long before = Chips();
        // The second pass asks for the same eight rewards and must get status 3 again, while the
        // balance grows by 8,000 in all and not by 16,000.
        for (var twice = 0; twice < 2; twice++)
            for (var taskId = 1; taskId <= 8; taskId++) Assert.Equal(3, (int)(await Get(backend, guest, "user/task/rewards/collect", new { taskId }))["status"]!);
        Assert.Equal(before + 8 * 1000, Chips());

        before = Chips();
        // Collecting the tasks has brought the four keys and moved the vault from status 0 to 1.
        // Its amount is read here, before the usual bet changes.
        var vault = (await Get(backend, guest))["challenge"]!["vault"]!;
        Assert.Equal((1, 4), ((int)vault["status"]!, vault["symbolCollected"]!.AsArray().Count));
        // A thousand bets of 100,000 raise what the backend takes for his usual bet. The vault
        // must still pay the amount shown before.
        backend.Server.Change(guest.PlayerId, player =>
        {
            for (var i = 0; i < 1000; i++) insider.Host.UsualBets.Learn(player, 100_000);
        });
        // Without opening, the loop ends at its first check. Ten minutes later the challenge is
        // over and both cases must come to the same balance: opened twice it pays once, and left
        // shut it is paid at the end.
        for (var twice = 0; isOpened && twice < 2; twice++) Assert.Equal(2, (int)(await Get(backend, guest, "user/vault/collect"))["status"]!);
        backend.Clock.Advance(TimeSpan.FromMinutes(10));
        Assert.Equal(0, (int)(await Get(backend, guest))["challenge"]!["status"]!);
        Assert.Equal(before + (long)vault["rewards"]![0]!["amount"]!, Chips());

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
    }

    [Fact]
    public async Task AClubLivesOnWhenTheClockWasPutBack()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await Found(backend, guest);
        backend.Clock.Advance(TimeSpan.FromDays(30));
        var before = await CountAsking();
        backend.Clock.Advance(TimeSpan.FromDays(-30));
        // The count is not needed, but the request is: it lets the club meet the clock that was
        // put back. A minute later one more companion must ask, instead of 30 days later.
        await CountAsking();
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(before + 1, await CountAsking());

        async Task<int> CountAsking() => (await Get(backend, guest))["users"]!.AsArray().Count(user => (int)user!["status"]! == Requested);
    }

    [Fact]
    public async Task MissingKeysHaveTheBackendsPrice()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await Get(backend, guest, "club/join", new { autoJoin = true });
        // Sixteen minutes without a spin lead to a challenge of status 1, whose vault still lacks
        // keys.
        for (var i = 0; i < 16; i++)
        {
            backend.Clock.Advance(TimeSpan.FromMinutes(1));
            await Get(backend, guest);
        }
        var challenge = (await Get(backend, guest))["challenge"]!;
        Assert.Equal(1, (int)challenge["status"]!);
        int price = (int)challenge["vault"]!["unlockJokerPrice"]!, jokers = backend.Server.FindPlayer(guest.PlayerId)!.Jokers;
        Assert.Equal(8, price);
        // The price in the request is only compared with the backend's own, so offering 1 joker
        // instead of 8 is refused and costs nothing.
        Assert.Equal(Refusal.BadRequest, Code(await Call(backend, guest, "user/vault/unlock", new { unlockJokerPrice = 1 })));
        // Both requests answer with status 1, but only the first takes the 8 jokers.
        for (var twice = 0; twice < 2; twice++) Assert.Equal(1, (int)(await Get(backend, guest, "user/vault/unlock", new { unlockJokerPrice = price }))["status"]!);
        Assert.Equal(jokers - price, backend.Server.FindPlayer(guest.PlayerId)!.Jokers);

        // Whoever has paid for the keys and never opens it gets its chips all the same.
        var chips = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        backend.Clock.Advance(TimeSpan.FromMinutes(10));
        await Get(backend, guest);
        Assert.True(backend.Server.FindPlayer(guest.PlayerId)!.Chips > chips);
    }

    [Fact]
    public async Task TheJackpotFallsForAllWhoPlayedAndEachShareIsPaidOnce()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await Get(backend, guest, "club/join", new { autoJoin = true });
        backend.Clock.Advance(TimeSpan.FromSeconds(3));
        var jackpot = (await Get(backend, guest))["jackpot"]!;
        var token = await backend.OpenGame(guest, (string)jackpot["game"]!);
        // The spins are made in the game the jackpot names, which gives the guest a part in it
        // before it falls.
        for (var i = 0; i < 5; i++) await backend.Post("slot/spin", new { token, round = $"{i}", bet = 4 });
        for (var i = 0; i < 16; i++)
        {
            backend.Clock.Advance(TimeSpan.FromMinutes(1));
            jackpot = (await Get(backend, guest))["jackpot"]!;
        }
        // This fails if the jackpot has not fallen within the sixteen minutes, for openWin is
        // missing until there is a share to collect.
        var share = (long)jackpot["openWin"]!["rewards"]![0]!["amount"]!;
        Assert.InRange(share, 1, 100_000);
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // The open win is gone after the first request and stays gone after the second, and the
        // share is booked once. The history must show the same amount for him.
        for (var twice = 0; twice < 2; twice++) Assert.Null((await Get(backend, guest, "user/jackpot/collect"))["jackpot"]!["openWin"]);
        Assert.Equal(before + share, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        var last = await Get(backend, guest, "club/jackpot/history/get", new { historyPosition = 1 });
        Assert.Contains(last["payout"]!["userShares"]!.AsArray(), entry => (string?)entry!["userId"] == guest.PlayerId && (long)entry["chipAmount"]! == share);
    }

    [Fact]
    public async Task PresentsArePaidOnceAndPagesOfTheChatLoseNothing()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await Get(backend, guest, "club/join", new { autoJoin = true });
        JsonNode? gift = null;
        // Waits for a present for at most 60 steps of 25 seconds, 25 minutes in all. Messages
        // without a reward have no rewardStatus; the nullable cast turns that into null, which is
        // not 0.
        for (var i = 0; i < 60 && gift == null; i++)
        {
            backend.Clock.Advance(TimeSpan.FromSeconds(25));
            gift = (await Get(backend, guest))["messages"]!.AsArray().FirstOrDefault(message => (int?)message!["rewardStatus"] == 0);
        }
        var (messageId, before) = ((int)gift!["messageId"]!, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        for (var twice = 0; twice < 2; twice++) Assert.Equal(1, (int)(await Get(backend, guest, "user/message/rewards/collect", new { messageId }))["rewardStatus"]!);
        Assert.Equal(before + (long)gift["rewards"]![0]!["amount"]!, backend.Server.FindPlayer(guest.PlayerId)!.Chips);

        // Forty messages fill several pages of ten. The test does not advance the clock between
        // them, so paging by time must not lose messages written at the same moment.
        for (var i = 0; i < 40; i++) await Get(backend, guest, "user/message/post", new { text = $"{i}" });
        Assert.Equal(Refusal.BadRequest, Code(await Call(backend, guest, "user/message/post", new { text = "   " })));
        var known = new SortedSet<int>();
        // Goes back page by page from the oldest message at hand, page[0], until a page brings no
        // new id. Count has to look at every message, so each id is added; Any would stop at the
        // first. An empty page counts 0 and ends the loop before page[0] is read.
        for (var page = (await Get(backend, guest))["messages"]!.AsArray(); page.Count(message => known.Add((int)message!["messageId"]!)) > 0;)
            page = (await Get(backend, guest, "user/messages/get", new { createdBefore = (long)page[0]!["created"]!, limit = 10 })).AsArray();
        // Ids start at 1 and have no gaps, so a message skipped between two pages would show as a
        // missing number.
        Assert.Equal(Enumerable.Range(1, known.Max), known);
    }

    [Fact]
    public async Task AMessageIsNewUntilThePlayerHasReadIt()
    {
        await using var backend = await Start();
        var (leader, member) = (await backend.SignIn(), await backend.SignIn("other"));
        var clubId = (string)(await Found(backend, leader, "public"))["club"]!["clubId"]!;
        await Get(backend, member, "club/join", new { clubId });
        await Get(backend, leader, "user/message/post", new { text = "one" });
        // Fetching the messages twice shows that looking at them does not mark them as read; only
        // the separate request below does.
        for (var twice = 0; twice < 2; twice++) Assert.Equal(["one"], await New());
        var newest = (await Get(backend, member))["messages"]!.AsArray().Max(message => (int)message!["messageId"]!);
        await Call(backend, member, "user/messages/read", new { messageId = newest });
        Assert.Empty(await New());
        await Call(backend, member, "user/messages/read", new { messageId = int.MaxValue });       // what is not written yet can't be read
        // Had the huge id been kept as the last one read, this message would never count as new.
        await Get(backend, leader, "user/message/post", new { text = "two" });
        Assert.Equal(["two"], await New());

        async Task<string[]> New() => [.. (await Get(backend, member))["messages"]!.AsArray().Where(message => (bool)message!["isNew"]!)
            .Select(message => (string)message!["text"]!)];
    }
}

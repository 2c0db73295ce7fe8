/*
 * Checks how rewards grow with the bet a player usually makes, and that a sum once shown is the
 * sum paid. Both tests reach the host through an insider feature and touch the player inside
 * Server.Change. The second one notes in sums what each screen shows and how to collect it,
 * changes the bet, and then collects everything. Later lines pick entries by position, so the
 * order of the See calls matters.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;

namespace Tests.Backend;

public class UsualBetsTests
{
    /// <summary>Neither a few high bets nor a full purse make gifts larger; who plays so all the time gets more, until he plays for less.</summary>
    /// <param name="rounds">Each as number/bet.</param>
    [Theory]
    [InlineData("", 100)]
    [InlineData("20/1000000", 100)]
    [InlineData("1000/10000", 100)]
    [InlineData("1000/100000", 900)]
    [InlineData("1000/100000 10/100", 900)]
    [InlineData("1000/100000 1000/1000", 100)]
    public async Task RewardsFollowTheBetThatAPlayerUsuallyMakes(string rounds, long reward)
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await TestBackend.Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player =>
        {
            // The purse is full in every case, yet the case without rounds still expects 100:
            // wealth alone counts for nothing.
            player.Earn(1_000_000_000);
            // "1000/100000 10/100" becomes 1000, 100000, 10, 100 and then two pairs of number and
            // bet. Dropping empty entries lets the empty text mean no rounds, where parsing it
            // would fail.
            foreach (var played in rounds.Split([' ', '/'], StringSplitOptions.RemoveEmptyEntries).Select(long.Parse).Chunk(2))
                for (var i = 0; i < played[0]; i++) insider.Host.UsualBets.Learn(player, played[1]);
            // Fit scales chips, given as a number or as a reward: 100 become 900 after a thousand
            // rounds at 100,000. Jokers stay at 2 whatever the bets.
            Assert.Equal(reward, insider.Host.Goods.Fit(player, 100));
            Assert.Equal(Reward.Chips(reward), insider.Host.Goods.Fit(player, Reward.Chips(100)));
            Assert.Equal(Reward.Jokers(2), insider.Host.Goods.Fit(player, Reward.Jokers(2)));
        });
    }

    /// <summary>What was shown is paid, though he bets higher, or lower, before he collects it.</summary>
    [Theory]
    [InlineData(1000, 100_000)]
    [InlineData(100_000, 1000)]
    public async Task APlayerGetsTheSumsThatHeSaw(int before, int after)
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await TestBackend.Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        Bet(before);
        backend.Server.Change(guest.PlayerId, player =>
        {
            var game = insider.Host.Feature<Games>().All.First();
            // The boosted rounds fill the album and the calendar, so that there is something to
            // collect at the bet set before.
            for (var i = 0; i < 60; i++) insider.Host.TellRound(new SlotRound(player, game, before) { Boosts = { ["symbols-booster"] = 100, [PlusCalendar.Booster] = 2 } });
            insider.Host.Goods.Book(player, [new Reward("slot-race", 5), new Reward("paymentbox_1")]);
        });
        // Single fails unless exactly one chapter is complete, so the number of rounds and the
        // boost must fit the size of the album.
        var chapter = (await Post("symbols/collect-all"))["data"]!["userChapters"]!.AsArray().Single(chapter => (bool)chapter!["isCompleted"]!)!["id"]!;
        var sums = new List<(long Sum, Func<JsonNode, JsonNode?> Where, string Collect, object Body)>();
        await See("symbols/get", answer => answer["data"]!["completionRewards"]!["userChapters"]![$"{chapter}"],
            "symbols/collect-chapter-completion", new { guest.SessionId, userChapterId = (int)chapter });
        await See("competitions2/initial", answer => answer["config"]!["rewards"]![0]!["reward"]!["amount"],
            "competitions2/bookSingleSlotRaceReward", new { guest.SessionId, level = 1 });
        await See("plus-calendar/calendar/get", answer => answer["data"]!["stages"]![0]!["rewardsFree"]![0]!["amount"],
            "plus-calendar/calendar/reward/collect", new { guest.SessionId, number = 1 });
        await See("daily-bonus-calendar2/user/initial", answer => answer["daily-bonus-calendar"]!["data"]!["calendar"]!["rewards"]![0]!["reward"]!["amount"],
            "daily-bonus-calendar2/user/day-reward/collect", new { guest.SessionId, day = 0 });
        await See("daily-login-bonus/userLogin", answer => answer["data"]!["rewards"]!["1"]!["reward"]!["amount"], "daily-login-bonus/collectReward", new { guest.SessionId });
        await See("payment-box/get", answer => answer["data"]!["active"]![0]!["rewards"]![0]!["amount"], "payment-box/collect", new { guest.SessionId });
        Bet(after);
        foreach (var (sum, where, collect, body) in sums)
        {
            // The balance is read anew for each collection, since the ones before have raised it.
            // The path stands in the compared pair so that a failure names it.
            var had = Chips();
            var answer = await backend.Post(collect, body);
            Assert.Equal((collect, sum), (collect, Chips() - had));
            // What the answer says is celebrated.
            if (collect.StartsWith("daily")) Assert.Equal(sum, (long)where(answer)!);
        }
        // An open door goes on showing what it has paid.
        await See("daily-bonus-calendar2/user/initial", sums[3].Where, "", "");
        // sums[3] is the calendar's first door and sums[^1] the entry just added by See. Its empty
        // path is never posted, as the collecting is over.
        Assert.Equal(sums[3].Sum, sums[^1].Sum);
        // So does a day of the chain, when the next one pays otherwise.
        backend.Clock.Advance(TimeSpan.FromDays(1));
        await See("daily-login-bonus/userLogin", sums[4].Where, "", "");
        // sums[4] is day 1 of the login chain, read again on the next day.
        Assert.Equal(sums[4].Sum, sums[^1].Sum);

        // Overwrites the note of the usual bet, so the change works at once instead of after many
        // rounds.
        void Bet(long bet) => backend.Server.Change(guest.PlayerId, player => insider.Host.Players.Remember(player, "usual-bet", new { Bet = bet, Mean = bet }));
        Task<JsonNode> Post(string path) => backend.Post(path, new { guest.SessionId });
        // A screen without the sum fails here, because a missing number cannot be cast.
        async Task See(string path, Func<JsonNode, JsonNode?> where, string collect, object body) => sums.Add(((long)where(await Post(path))!, where, collect, body));
        long Chips()
        {
            long chips = 0;
            backend.Server.Change(guest.PlayerId, player => chips = player.Chips);
            return chips;
        }
    }
}

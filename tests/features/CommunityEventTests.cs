using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Tests.Backend;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class CommunityEventTests
{
    /// <summary>Gives everybody some of the calendar's currency, and makes him one who usually bets high.</summary>
    private sealed class Purse : IFeature
    {
        public void Register(FeatureHost host)
        {
            host.Answer("test/bets", call =>
            {
                for (int i = 0; i < 1000; i++) host.UsualBets.Learn(call.Player, 100_000);
                return null;
            });
            host.Answer("test/keys", call =>
            {
                host.Goods.Book(call.Player, new Reward(DailyBonusCalendar.Currency, 20));
                return null;
            });
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task AFilledMilestonePaysOnceAndWrongSharesChangeNothing(bool endsFirst)
    {
        await using var backend = await Start(options => options with { Events = ["community-event"], Features = [new Purse()] });
        var guest = await backend.SignIn();
        await backend.Post("test/keys", new { guest.SessionId });
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        Task<JsonNode> Pay(int payIn) => backend.Post("community-event/event/participate", new { guest.SessionId, payIn });
        Task<JsonNode> Collect() => backend.Post("community-event/event/reward/collect", new { guest.SessionId, milestone = 1 });

        foreach (int wrong in new[] { -2, 0, 3, 26, 100_000 }) Assert.NotEqual(0, Code(await Pay(wrong)));
        Assert.Equal(6, (int)(await Pay(6))["data"]!["user"]!["paidIn"]!);
        await backend.Post("test/bets", new { guest.SessionId }); // he gets what he was promised
        var before = Chips();
        Assert.NotEqual(0, Code(await Collect()));
        backend.Clock.Advance(TimeSpan.FromMinutes(endsFirst ? 31 : 5.1));
        for (int i = 0; i < 2 && !endsFirst; i++)
            Assert.Equal("collected", (string?)(await Collect())["data"]!["userRewards"]![0]!["rewardStatus"]);
        Assert.Equal(before + 1500, Chips());
    }
}

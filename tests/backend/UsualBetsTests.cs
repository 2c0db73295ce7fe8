using Backend.Core;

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
            player.Earn(1_000_000_000);
            foreach (var played in rounds.Split([' ', '/'], StringSplitOptions.RemoveEmptyEntries).Select(long.Parse).Chunk(2))
                for (var i = 0; i < played[0]; i++) insider.Host.UsualBets.Learn(player, played[1]);
            Assert.Equal(reward, insider.Host.Goods.Fit(player, 100));
            Assert.Equal(Reward.Chips(reward), insider.Host.Goods.Fit(player, Reward.Chips(100)));
            Assert.Equal(Reward.Jokers(2), insider.Host.Goods.Fit(player, Reward.Jokers(2)));
        });
    }
}

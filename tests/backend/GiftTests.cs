/*
 * Checks that gifts with a waiting time are booked once per period, even if the answer is lost.
 * The call number in the address tells a repeated request from a new one: the same number must
 * bring the old answer back, a new one asks for another gift.
 */
using Backend.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class GiftTests
{
    [Theory]
    [InlineData("bonuses/triggerDailyShopBonus", 24 * 60)]
    [InlineData("video/bookRandom", 10)]
    public async Task A_gift_comes_once_in_a_while_even_when_its_answer_gets_lost(string path, int minutes)
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        backend.Server.Faults.Add(new Fault(path) { Drop = Drop.AfterWork, Times = 1 });
        await Assert.ThrowsAsync<HttpRequestException>(() => Ask(1));
        var chips = Chips();
        Assert.True(chips > 100_000);

        // Tells the amount already booked; nothing is added.
        Assert.Equal(chips - 100_000, await Ask(1));
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(0, await Ask(2));
        Assert.Equal(chips, Chips());
        // Together with the minute above, exactly the full wait.
        backend.Clock.Advance(TimeSpan.FromMinutes(minutes - 1));
        // Ask runs before Chips is read, so the difference contains the new gift.
        Assert.Equal(await Ask(3), Chips() - chips);

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<long> Ask(int call)
        {
            var answer = await backend.Post($"{path}?call={call}", new { guest.SessionId });
            // The shop bonus gives a number and the video its amount as text; with neither,
            // nothing was given.
            return (long?)answer["bonus"]?["booked"] ?? long.Parse((string?)answer["video"]?["reward"]?["amount"] ?? "0");
        }
    }
}

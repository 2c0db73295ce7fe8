using Backend.Core;
using Tests.Backend;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class SpinBotTests
{
    [Fact]
    public async Task TheBotPlaysRealRoundsAndItsSummaryMatchesTheWallet()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        long before = Chips(), bet = 10;
        var config = (await backend.Post("idleslot/config", new { guest.SessionId }))["data"]!;
        bet = (long)config["bets"]![0]!;

        foreach (var (wrong, limit) in new[] { (bet + 1, 0L), (-bet, 0L), (bet, before) })
            Assert.NotEqual(0, Code(await backend.Post("idleslot/start", new { guest.SessionId, bet = wrong, spins = 10, wallet = limit })));
        Assert.Equal(before, Chips());

        await backend.Post("idleslot/start", new { guest.SessionId, bet, spins = 10, wallet = before - 1000 * bet });
        for (int i = 0; i < 12; i++) backend.Clock.Advance(TimeSpan.FromSeconds(2));
        var run = (await backend.Post("idleslot/get", new { guest.SessionId }))["data"]!;
        Assert.Equal(("finished", 10), ((string?)run["slot"]!["status"], (int)run["stats"]!["spins"]!));
        Assert.Equal(before - 10 * bet + (long)run["stats"]!["won"]!, Chips());
    }
}

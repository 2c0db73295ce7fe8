using Backend.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

/// <summary>What players get while nobody shows it to them.</summary>
public class PresentTests
{
    /// <summary>Who goes away in the middle of an event is told of all chips that he finds in his purse, and of none twice.</summary>
    [Theory]
    [InlineData("bingo2", "bingo2/game/run")]
    [InlineData("board-game", "board-game2/game/dice/roll")]
    [InlineData("community-event", "community-event/event/participate")]
    [InlineData("competitions3", "competitions3/triggerGameAction")]
    [InlineData("DEAL-OR-NO-DEAL")]
    [InlineData("penthouse-party")]
    [InlineData("personal-jackpots-leaderboard")]
    [InlineData("the-wall")]
    public async Task A_purse_that_rises_by_itself_says_why(string name, string? action = null)
    {
        BackendOptions? files = null;
        await using var backend = await Start(options => files = options with { Events = [name], Draw = new Random(1).Next });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        for (var i = 0; i < 150; i++)
        {
            if (action != null) await backend.Post(action, new { guest.SessionId, payIn = 2, type = "dig-up", data = new { x = 1 + i % 4, y = 1 + i / 4 % 7 } });
            await backend.Post("slot/spin", new { token, round = $"{i}", bet = 1 });
            backend.Clock.Advance(TimeSpan.FromSeconds(2));
        }
        await using var other = await LocalBackend.StartAsync(files!);
        long before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // The event ends first. On later days he finds what else he has left: the bonus of the day before, what lay in his calendars.
        foreach (var days in (double[])[0.02, 0.001, 1, 60])
        {
            backend.Clock.Advance(TimeSpan.FromDays(days));
            await backend.Restart();
            await backend.Post("daily-login-bonus/userLogin", new { guest.SessionId });
            await backend.Post("heartbeat", new { guest.SessionId }); // nobody has seen yet what this one tells
            var user = (await backend.Post("heartbeat", new { guest.SessionId }))["user"]!;
            var presents = user["inventory"]!["available"]!["booked-rewards"]?.AsArray() ?? [];
            var told = presents.SelectMany(present => present!["rewards"]!.AsArray())
                .Where(reward => (string?)reward!["type"] == Goods.Chips).Sum(reward => (long)reward!["amount"]!);
            Assert.Equal((days != 0.001, before + told), (told > 0, (long)user["wallet"]!["chips"]!));
            before += told;
            foreach (var present in presents) await backend.Post("offers/impression", new { guest.SessionId, offerId = $"{present!["id"]}" });
        }
    }
}

/*
 * Checks through heartbeats that a client older than Newest is told of the update, and is paid
 * 25,000 chips once when it reports the newest version afterwards.
 */
using System.Text.Json.Nodes;

namespace Tests.Backend;

public class UpdateTests
{
    [Fact]
    public async Task WhoFetchesTheNewestVersionIsThankedOnce()
    {
        await using var backend = await TestBackend.Start(options => options with { Newest = (new Version(1, 10, 0), false) });
        var guest = await backend.SignIn();
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<JsonNode?> Update(string version) => (await backend.Post("heartbeat", new { guest.SessionId, version }))["update"];
        long before = Chips();
        Assert.Null(await Update("1.10.0"));
        // 1.9.0 is older than 1.10.0 by number, though not when compared as text.
        Assert.Equal("1_10_0", (string?)(await Update("1.9.0"))!["currentVersion"]);
        Assert.Equal(before, Chips());
        // The second heartbeat must pay nothing, or the sum would be 50,000.
        for (int i = 0; i < 2; i++) Assert.Null(await Update("1.10.0"));
        Assert.Equal(before + 25_000, Chips());
    }
}

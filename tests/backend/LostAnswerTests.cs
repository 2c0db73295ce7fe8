/*
 * Checks that a purchase repeated under the same call number is booked once, even when its first
 * answer never reached the client. Buy asks properly and returns the balances; Leave sends the
 * same request over a bare socket and hangs up, after which Buy asks again with that number. The
 * balances tell what was booked: a purchase takes 2 jokers and gives 3 tickets, and a new guest
 * starts with 10 jokers.
 */
using System.Net.Sockets;
using System.Text;
using System.Text.Json;
using Backend.Core;
using Tests.Backend.Samples;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class LostAnswerTests
{
    private const string Path = "joker-stall/buy";

    [Fact]
    public async Task Two_thousand_purchases_are_each_booked_once_though_every_answer_was_cut_off_and_asked_for_again()
    {
        await using var backend = await Start(options => options with { Features = [new JokerStall()] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player => player.EarnJokers(4000));
        for (var i = 1; i <= 2000; i++)
        {
            switch (i % 3)
            {
                case 0: // on the way
                    // The purchase is booked before the connection breaks, so Buy throws although
                    // the jokers are gone. The fault has to be cleared again, or the repeat below
                    // would be cut off as well.
                    backend.Server.Faults.Add(new Fault(Path) { Drop = Drop.AfterWork });
                    await Assert.ThrowsAsync<HttpRequestException>(() => Buy(backend, guest, i));
                    backend.Server.Faults.Clear();
                    break;
                case 1: // the client leaves at once
                    await Leave(backend, guest, i, seesAnswer: false);
                    break;
                default: // the client leaves when the answer is there, and never reads it
                    await Leave(backend, guest, i, seesAnswer: true);
                    break;
            }
            // After i = 3 this expects 4004 jokers and 9 tickets. A purchase booked twice or not
            // at all would shift this and later sums.
            Assert.Equal((10 + 4000 - 2 * i, 3 * i), await Buy(backend, guest, i));
        }
    }

    [Fact]
    public async Task Two_wanted_purchases_stay_two_and_a_lost_answer_outlives_a_restart()
    {
        await using var backend = await Start(options => options with { Features = [new JokerStall()] });
        var guest = await backend.SignIn();
        Assert.Equal((8, 3), await Buy(backend, guest, 1));
        Assert.Equal((6, 6), await Buy(backend, guest, 2));
        await Leave(backend, guest, 3, seesAnswer: true);
        await backend.Restart();
        backend.Clock.Advance(TimeSpan.FromMinutes(9));
        // Still the third purchase told again. Two minutes later, eleven after it was booked, the
        // same number counts as a new purchase, and the repeat in between has not prolonged that
        // time.
        Assert.Equal((4, 9), await Buy(backend, guest, 3));
        backend.Clock.Advance(TimeSpan.FromMinutes(2));
        Assert.Equal((2, 12), await Buy(backend, guest, 3));
    }

    [Fact]
    public async Task The_same_number_from_another_player_or_at_the_same_time_is_no_trouble()
    {
        await using var backend = await Start(options => options with { Features = [new JokerStall()] });
        var (one, other) = (await backend.SignIn(), await backend.SignIn("another"));
        // Each player sends number 1 twice at once. One booking for each leaves 8 jokers and 3
        // tickets in all four answers.
        Assert.Equal([(8, 3), (8, 3), (8, 3), (8, 3)], await Task.WhenAll(new[] { one, other, one, other }.Select(guest => Task.Run(() => Buy(backend, guest, 1)))));
    }

    private static async Task<(int Jokers, int Tickets)> Buy(TestBackend backend, Guest guest, int call)
    {
        var answer = await backend.Post($"{Path}?call={call}", new { guest.SessionId });
        return ((int)answer["jokers"]!, (int)answer["tickets"]!);
    }

    /// <summary>Sends the same bytes as <see cref="Buy"/>, and closes the connection without reading.</summary>
    private static async Task Leave(TestBackend backend, Guest guest, int call, bool seesAnswer)
    {
        // Disposing it on return is what cuts the connection. With seesAnswer the loop at the end
        // first waits until bytes have come in, but leaves them unread.
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        await socket.ConnectAsync(backend.Server.Address.Host, backend.Server.Address.Port);
        var body = JsonSerializer.Serialize(new { guest.SessionId }, JsonSerializerOptions.Web);
        await socket.SendAsync(Encoding.ASCII.GetBytes($"POST /{Path}?call={call} HTTP/1.1\r\nHost: {backend.Server.Address.Authority}\r\nContent-Length: {body.Length}\r\n\r\n{body}"));
        while (seesAnswer && socket.Available == 0) await Task.Yield();
    }
}

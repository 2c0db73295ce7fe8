using System.Net.Http.Json;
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
                    backend.Server.Faults.Add(new Fault(Path) { Drop = Drop.AfterWork, Times = 1 });
                    await Assert.ThrowsAsync<HttpRequestException>(() => Buy(backend, guest));
                    backend.Server.Faults.Clear();
                    break;
                case 1: // the client leaves at once
                    await Leave(backend, guest, seesAnswer: false);
                    break;
                default: // the client leaves when the answer is there, and never reads it
                    await Leave(backend, guest, seesAnswer: true);
                    break;
            }
            Assert.Equal((10 + 4000 - 2 * i, 3 * i), await Buy(backend, guest));
        }
    }

    [Fact]
    public async Task A_purchase_whose_answer_arrived_can_be_made_again_and_a_lost_answer_waits_half_a_minute()
    {
        await using var backend = await Start(options => options with { Features = [new JokerStall()] });
        var guest = await backend.SignIn();
        Assert.Equal((8, 3), await Buy(backend, guest));
        // A client may well close its connection once it has read all.
        using (var http = new HttpClient()) await http.PostAsJsonAsync(new Uri(backend.Server.Address, Path), new { guest.SessionId });
        Assert.Equal((4, 9), await Buy(backend, guest));
        await Leave(backend, guest, seesAnswer: true);
        backend.Clock.Advance(TimeSpan.FromSeconds(31));
        Assert.Equal((0, 15), await Buy(backend, guest));
    }

    private static async Task<(int Jokers, int Tickets)> Buy(TestBackend backend, Guest guest)
    {
        var answer = await backend.Post(Path, new { guest.SessionId });
        return ((int)answer["jokers"]!, (int)answer["tickets"]!);
    }

    /// <summary>Sends the same bytes as <see cref="Buy"/>, and closes the connection without reading.</summary>
    private static async Task Leave(TestBackend backend, Guest guest, bool seesAnswer)
    {
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        await socket.ConnectAsync(backend.Server.Address.Host, backend.Server.Address.Port);
        var body = JsonSerializer.Serialize(new { guest.SessionId }, JsonSerializerOptions.Web);
        await socket.SendAsync(Encoding.ASCII.GetBytes($"POST /{Path} HTTP/1.1\r\nHost: {backend.Server.Address.Authority}\r\nContent-Length: {body.Length}\r\n\r\n{body}"));
        while (seesAnswer && socket.Available == 0) await Task.Yield();
    }
}

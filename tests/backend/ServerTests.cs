/*
 * Tests the server from outside, over HTTP and push sockets, and its database by damaging the
 * file. Most tests start a backend of their own, sign in a guest and compare the answers with the
 * state that the server holds. Where the usual helper would hide what matters, they go lower: a
 * plain HttpClient for spoiled answers and foreign host names, a TCP connection for paths that
 * must arrive unchanged. The last database test needs no server and opens Database directly.
 */
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using Backend.Core;
using Engine;
using Tests.Backend.Samples;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class ServerTests
{
    [Fact]
    public async Task Faults_hit_the_requests_they_are_meant_for()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        backend.Server.Faults.Add(Fault.Parse("user/setNewsletter drop=before times=1"));
        // Skip counts requests that another fault has hit, too. So the four faults take turns: the
        // first hits request 1, this one request 2, the next request 3, and the last, which has no
        // limit, each one from the fourth on.
        backend.Server.Faults.Add(Fault.Parse("user/setNewsletter drop=after skip=1 times=1"));
        backend.Server.Faults.Add(Fault.Parse("user/setNewsletter skip=2 times=1 status=503 body=out of order"));
        backend.Server.Faults.Add(new Fault("user/setNewsletter") { Skip = 3, Spoil = answer => answer[..9] });

        await Assert.ThrowsAsync<HttpRequestException>(Subscribe);
        // Dropped before the work, the request has changed nothing; dropped after it, the
        // newsletter is set although the client sees the same exception.
        Assert.False(Subscribed());
        await Assert.ThrowsAsync<HttpRequestException>(Subscribe);
        Assert.True(Subscribed());
        Assert.Equal("out of order", await Subscribe());
        Assert.Equal("{\"status\"", await Subscribe());
        // The last fault is still in force here, but it does not touch other paths.
        Assert.Equal(0, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        backend.Server.Faults.Clear();
        Assert.EndsWith("}}}", await Subscribe());

        bool Subscribed() => backend.Server.FindPlayer(guest.PlayerId)!.Newsletter;
        async Task<string> Subscribe()
        {
            // Returns the bare text whatever the status, because the 503 and the answer cut to
            // nine characters are no JSON that could be parsed.
            using var http = new HttpClient();
            using var body = new StringContent($$"""{"sessionId":"{{guest.SessionId}}","newsletter":"1"}""");
            return await (await http.PostAsync(new Uri(backend.Server.Address, "user/setNewsletter"), body)).Content.ReadAsStringAsync();
        }
    }

    /// <summary>
    /// A text without a path, a delay that is no number and an unknown word must fail at once;
    /// otherwise a mistyped fault would leave a test running undisturbed.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("play delay=soon")]
    [InlineData("play explode")]
    public void A_fault_that_nobody_understands_is_refused(string text) => Assert.Throws<FormatException>(() => Fault.Parse(text));

    [Fact]
    public async Task A_cut_client_finds_its_wallet_when_it_comes_back()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        using (var client = await backend.Listen(guest))
        {
            Assert.NotNull(await client.Next());
            backend.Server.CutSockets();
            // Null means that the socket was closed without a further message.
            Assert.Null(await client.Next());
        }
        // Earned while nobody listens, so no push can have told of it. The first message on the
        // new socket has to bring the whole wallet, here the 100,000 of a new player and these 7.
        backend.Server.Change(guest.PlayerId, player => player.Earn(7));
        using var again = await backend.Listen(guest);
        Assert.Equal(100_007, (long)(await again.Next())!.Value.Payload["user"]!["wallet"]!["chips"]!);
    }

    [Fact]
    public async Task Strangers_hear_nothing()
    {
        await using var backend = await Start(options => options with { Features = [new RaftRace()] });
        var guest = await backend.SignIn();
        var raft = (string)(await backend.Post("raft-race/enter", new { guest.SessionId }))["socket"]!;
        // An id is no secret, and a secret opens one socket only.
        foreach (var key in new[] { "", guest.PlayerId, raft.Split('/')[^2] })
        {
            // The connection itself succeeds, but it closes without a message. A foreign origin
            // below is refused earlier, so there Listen throws.
            using var stranger = await backend.Listen(guest with { PushKey = key });
            Assert.Null(await stranger.Next());
        }
        Assert.Equal(raft, (string)(await backend.Post("raft-race/enter", new { guest.SessionId }))["socket"]!);
        await Assert.ThrowsAsync<WebSocketException>(() => backend.Listen(guest, origin: "http://elsewhere.example"));
    }

    [Fact]
    public async Task Pages_that_point_their_own_name_here_and_endless_calls_are_refused()
    {
        await using var backend = await Start(options => options with { HostNames = ["casino.example"] });
        var guest = await backend.SignIn();
        using var http = new HttpClient();
        // The limit depends on the path: 300,000 characters are too many for a heartbeat but not
        // for an avatar, which in turn is refused at 9,000,000. A host that is not known gets 421,
        // and a port after a known name does no harm.
        foreach (var (host, path, size, status) in new[]
        {
            ("127.0.0.1", "heartbeat", 1000, 200),
            ("casino.example:8360", "heartbeat", 1000, 200),
            ("evil.example", "heartbeat", 1000, 421),
            ("127.0.0.1", "heartbeat", 300_000, 413),
            ("127.0.0.1", "user/uploadAvatar", 300_000, 200),
            ("127.0.0.1", "user/uploadAvatar", 9_000_000, 413),
        })
        {
            using var call = new HttpRequestMessage(HttpMethod.Post, new Uri(backend.Server.Address, path));
            // Every call goes to the same address; only this header pretends another name.
            call.Headers.Host = host;
            // The client asks before it sends the body. So a refusal arrives as an answer with its
            // status, not as a connection broken in the middle of the upload.
            call.Headers.ExpectContinue = true;
            call.Content = new StringContent($$"""{"sessionId":"{{guest.SessionId}}","imageBase64":"{{new string('A', size)}}"}""");
            using var answer = await http.SendAsync(call);
            // The inputs stand on both sides only so that a failure names its row.
            Assert.Equal((host, path, size, status), (host, path, size, (int)answer.StatusCode));
        }
    }

    [Fact]
    public async Task Long_work_holds_up_nobody()
    {
        // Starts at zero, so the slow call waits until the test releases it.
        using var others = new SemaphoreSlim(0);
        await using var backend = await Start(options => options with { Features = [new Slow(others)] });
        var slow = backend.Post("slow", new { });
        // Must finish while the slow call is waiting. If that call held up the others, the release
        // would come only after its 60 seconds had run out, and waited would be false.
        await backend.SignIn();
        others.Release();
        Assert.True((bool)(await slow)["waited"]!);
    }

    private sealed class Slow(SemaphoreSlim others) : IFeature
    {
        /// <summary>
        /// The outer function does the waiting and returns a second one, which builds the answer
        /// from the result.
        /// </summary>
        public void Register(FeatureHost host) => host.AnswerAnyone("slow", _ => new LongWork(() =>
        {
            var waited = others.Wait(TimeSpan.FromSeconds(60));
            return _ => new { waited };
        }));
    }

    [Fact]
    public async Task Content_is_served_and_nothing_else()
    {
        var content = Directory.CreateTempSubdirectory("content");
        Directory.CreateDirectory(Path.Combine(content.FullName, "games-live", "koi-garden"));
        File.WriteAllText(Path.Combine(content.FullName, "games-live", "koi-garden", "thumbnail.png"), "koi");
        await using var backend = await Start(options => options with { ContentFolder = content.FullName });

        // There is no folder koi-garden-7, yet its request must get the picture of koi-garden; the
        // query does not matter either.
        foreach (var path in new[] { "games-live/koi-garden/thumbnail.png", "games-live/koi-garden-7/thumbnail.png?__cv=3" })
        {
            using var answer = await backend.Get(path);
            Assert.Equal("koi", await answer.Content.ReadAsStringAsync());
            Assert.Equal(3, answer.Content.Headers.ContentLength);
            Assert.NotNull(answer.Headers.ETag);
        }
        // A path that climbs out of the content folder to the backend's own database. It is tried
        // plainly, with dots and slashes encoded, and behind a slot prefix.
        var secret = Path.GetRelativePath(content.FullName, Path.Combine(backend.Folder, "players.db"));
        foreach (var path in new[] { secret, secret.Replace("..", "%2e%2e").Replace("/", "%2f"), "slot/" + secret })
            Assert.Contains(await RawStatus(backend, path), new[] { "400", "404" });
        content.Delete(recursive: true);
    }

    [Fact]
    public async Task A_file_that_is_still_being_made_is_waited_for()
    {
        var content = Directory.CreateTempSubdirectory("content");
        var file = Path.Combine(content.FullName, "koi");
        // The empty file with this ending tells the server that koi is still to come.
        File.WriteAllText(file + ".later", "");
        var asked = new SemaphoreSlim(0);
        await using var backend = await Start(options => options with { ContentFolder = content.FullName, Arrived = _ => asked.Release() });
        // Not awaited yet, because the file is written only after the second request has arrived,
        // which shows that the first was put off.
        var download = new Http(TimeSpan.FromSeconds(60)) { Patience = 0 }.DownloadAsync(new Uri(backend.Server.Address, "koi"), 3, static _ => { });
        // He hears that it is not there yet, and asks again.
        for (int i = 0; i < 2; i++) Assert.True(await asked.WaitAsync(TimeSpan.FromSeconds(60)));
        // The file must be there before its marker goes; the other way round a request in between
        // would find neither.
        File.WriteAllText(file, "koi");
        File.Delete(file + ".later");
        Assert.Equal("koi", (await download).Text);
        content.Delete(recursive: true);
    }

    [Fact]
    public async Task A_damaged_database_is_set_aside()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        // The server has to let go of the database before the file is overwritten.
        await backend.Server.DisposeAsync();
        File.WriteAllText(Path.Combine(backend.Folder, "players.db"), new string('?', 9000));
        await backend.Restart();
        // The same sign-in gets a new player, since the old one was lost with the file. The
        // damaged file itself is kept under a name with .broken-.
        Assert.NotEqual(guest.PlayerId, (await backend.SignIn()).PlayerId);
        Assert.Single(Directory.GetFiles(backend.Folder, "*.broken-*"));
    }

    [Fact]
    public void Damage_in_one_place_costs_only_what_lay_there()
    {
        const int players = 300, page = 4096;
        var folder = Directory.CreateTempSubdirectory("database").FullName;
        var file = Path.Combine(folder, "players.db");
        // The block closes the database before its bytes are read, so that all players are in the
        // file.
        using (var database = new Database(file))
        {
            var all = new Players(database, TimeProvider.System);
            for (var i = 0; i < players; i++) all.Create("en_GB");
        }
        var sound = File.ReadAllBytes(file);
        // Players still found after each damage, one entry for each page. Fewer than 240 of the
        // 300 may remain in two cases at most.
        var left = new List<long>();
        for (var place = 0; place < sound.Length; place += page)
        {
            // Each pass starts from the sound bytes and spoils the first 64 of one page only, so
            // damages do not add up.
            var damaged = sound.ToArray();
            damaged.AsSpan(place, 64).Fill(0xFF);
            File.WriteAllBytes(file, damaged);
            using var database = new Database(file);
            // Asks for the table first, because counting in a missing one would fail; it is
            // entered as 0.
            left.Add(database.One("select count(*) from sqlite_schema where name = 'players'", row => row.GetInt64(0)) == 0
                ? 0 : database.One("select count(*) from players", row => row.GetInt64(0)));
        }
        // Only without the first page or the table's root nothing can be found any more.
        Assert.True(left.Count(count => count < players * 0.8) <= 2, string.Join(' ', left));
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Sends the path as it is; the usual client tidies it up first.</summary>
    private static async Task<string> RawStatus(TestBackend backend, string path)
    {
        using var tcp = new TcpClient();
        await tcp.ConnectAsync(IPAddress.Loopback, backend.Server.Address.Port);
        await using var stream = tcp.GetStream();
        var request = $"GET /{path} HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n";
        await stream.WriteAsync(Encoding.ASCII.GetBytes(request));
        using var reader = new StreamReader(stream);
        // The first line reads like "HTTP/1.1 404 Not Found", whose second word is the status.
        return (await reader.ReadLineAsync())!.Split(' ')[1];
    }
}

/*
 * Exercises accounts from sign-in to deletion: guests, sessions, sign-up, passwords, mailed codes,
 * sign-on through other services, and avatars. Each test starts a backend of its own, takes a
 * Guest from SignIn and posts JSON to a path, with the session id in the body. The answer's Code
 * is then compared with 0 for success or with a constant of Refusal. Tests pass time by advancing
 * backend.Clock, and reach past the paths into backend.Server to change, expire or delete a player
 * directly.
 */
using System.Net;
using System.Text.Json.Nodes;
using Backend.Core;
using SkiaSharp;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class AccountTests
{
    [Fact]
    public async Task A_guest_stays_himself_over_restarts_and_expired_sessions()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player => player.Earn(5));

        await backend.Restart();
        // The session id from before the restart is sent again, so both the session and the five
        // chips must have been stored. 100,005 is the 100,000 the guest held before plus the 5
        // earned.
        var heartbeat = await backend.Post("heartbeat", new { guest.SessionId });
        Assert.Equal(100_005, (long)heartbeat["user"]!["wallet"]!["chips"]!);

        // Only the session ends here. Signing in again without naming a device must lead back to
        // the same player, not to a new one.
        backend.Server.ExpireSessions();
        Assert.Equal(Refusal.SessionExpired, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        Assert.Equal(guest.PlayerId, (await backend.SignIn()).PlayerId);
    }

    [Fact]
    public async Task A_session_lasts_as_long_as_its_player_comes_back()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        // The second heartbeat comes 120 days after sign-in and still succeeds, so an accepted
        // heartbeat has to renew the session. The pause counts, not the age: 60 days are allowed,
        // 91 are too many.
        foreach (var (days, code) in new[] { (60, 0), (60, 0), (91, Refusal.SessionExpired) })
        {
            backend.Clock.Advance(TimeSpan.FromDays(days));
            Assert.Equal(code, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        }
    }

    [Fact]
    public async Task Banned_and_deleted_players_are_told_so()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();

        // A ban must not drop the session, for the same id has to work again as soon as the status
        // is back to Active.
        backend.Server.Change(guest.PlayerId, player => player.Status = PlayerStatus.Banned);
        Assert.Equal(Refusal.Banned, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        backend.Server.Change(guest.PlayerId, player => player.Status = PlayerStatus.Active);
        Assert.Equal(0, Code(await backend.Post("heartbeat", new { guest.SessionId })));

        // Deletion takes effect with a delay that ends between day 6 and day 8. The heartbeat on
        // day 6 succeeds and must not call the deletion off.
        await backend.Post("user/deleteAccount", new { guest.SessionId });
        backend.Clock.Advance(TimeSpan.FromDays(6));
        Assert.Equal(0, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        backend.Clock.Advance(TimeSpan.FromDays(2));
        Assert.Equal(Refusal.AccountDeleted, Code(await backend.Post("heartbeat", new { guest.SessionId })));
        // The device no longer leads to the deleted player, so signing in there creates another
        // one.
        Assert.NotEqual(guest.PlayerId, (await backend.SignIn()).PlayerId);

        // The time may also come while the backend is closed, as the client's own mostly is.
        guest = await backend.SignIn();
        await backend.Post("user/deleteAccount", new { guest.SessionId });
        // The server is stopped before the clock moves. No running server sees the due time pass,
        // so the deletion has to be caught up from stored data after Restart.
        await backend.Server.DisposeAsync();
        backend.Clock.Advance(TimeSpan.FromDays(8));
        await backend.Restart();
        Assert.Equal(Refusal.AccountDeleted, Code(await backend.Post("heartbeat", new { guest.SessionId })));
    }

    [Fact]
    public async Task A_registered_player_gets_in_by_password_and_leaves_the_device_to_others()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        Assert.Equal(0, Code(await SignUp(guest, "Marlene", "marlene@home.example")));
        Assert.Equal(0, Code(await SignUp(guest, "Marlene", "marlene@home.example"))); // its answer got lost

        Assert.NotEqual(guest.PlayerId, (await backend.SignIn()).PlayerId);
        // A wrong password and an unknown address get the same code, so the answer does not tell
        // which addresses are registered.
        Assert.Equal(Refusal.WrongPassword, Code(await LogIn("marlene@home.example", "rose")));
        Assert.Equal(Refusal.WrongPassword, Code(await LogIn("nobody@home.example", "tulip")));
        // The address was registered with a small m, so log-in has to ignore case. Enter turns the
        // answer into a Guest on the given device.
        var player = await backend.Enter(guest.DeviceId, await LogIn("Marlene@home.example", "tulip"));
        Assert.Equal(guest.PlayerId, player.PlayerId);

        var other = await backend.SignIn("other machine");
        // Each of these four requests has one thing wrong, so each code has one cause: a name
        // taken apart from its case, a mail address taken, no mail address at all, and markup as a
        // name.
        Assert.Equal(Refusal.NameTaken, Code(await SignUp(other, "marlene", "m@home.example")));
        Assert.Equal(Refusal.MailTaken, Code(await SignUp(other, "Merle", "marlene@home.example")));
        Assert.Equal(Refusal.BadRequest, Code(await SignUp(other, "Merle", "merle")));
        Assert.Equal(Refusal.BadRequest, Code(await SignUp(other, "<size=90>", "merle@home.example")));

        Task<JsonNode> SignUp(Guest who, string username, string email) =>
            backend.Post("signup", new { who.SessionId, username, email, password = "tulip", age = true });
        Task<JsonNode> LogIn(string email, string password) => backend.Post("login", new { email, password });
    }

    [Fact]
    public async Task Guessing_a_password_takes_long()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await backend.Post("signup", new { guest.SessionId, username = "Marlene", email = "m@home.example", password = "tulip", age = true });

        // The twenty guesses go out together, so the limit has to count exactly even when requests
        // overlap: five are checked, and the other fifteen must get a different code.
        var guesses = await Task.WhenAll(Enumerable.Range(0, 20).Select(number => LogIn("rose" + number)));
        Assert.Equal(5, guesses.Count(code => code == Refusal.WrongPassword));
        // Even the right password is refused while the limit holds. A minute later it works, and a
        // wrong one is again answered as wrong instead of as one too many.
        Assert.Equal(Refusal.TooManyTries, await LogIn("tulip"));
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(0, await LogIn("tulip"));
        Assert.Equal(Refusal.WrongPassword, await LogIn("rose"));

        async Task<int> LogIn(string password) => Code(await backend.Post("login", new { email = "m@home.example", password }));
    }

    [Fact]
    public async Task A_forgotten_password_is_replaced_by_a_mailed_code()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        const string email = "m@home.example";
        await backend.Post("signup", new { guest.SessionId, username = "Marlene", email, password = "tulip", age = true });

        await backend.Post("forgotPassword", new { email });
        // Single fails unless there is exactly one mail, so signing up must not have written one
        // too.
        var mail = File.ReadAllLines(Directory.GetFiles(Path.Combine(backend.Folder, "mail")).Single());
        // The code is found by its shape, the one line of 40 characters without a space. The
        // variable's name matters as well, for the anonymous objects below send it as the JSON
        // property.
        var dl = mail.Single(line => line.Length == 40 && !line.Contains(' '));
        var player = await backend.Enter(guest.DeviceId, await backend.Post("userLogin", new { type = "directLogin", dl }));
        Assert.Equal(guest.PlayerId, player.PlayerId);

        // It works a second time, for the answer might have been lost, but not for long.
        Assert.Equal(0, Code(await backend.Post("userLogin", new { type = "directLogin", dl })));
        backend.Clock.Advance(TimeSpan.FromMinutes(6));
        Assert.Equal(Refusal.WrongPassword, Code(await backend.Post("userLogin", new { type = "directLogin", dl })));
    }

    [Fact]
    public async Task Sign_on_joins_a_guest_and_never_hands_over_a_registered_account()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var anna = await Token("google", "anna");

        // A guest takes his progress along, and whoever plays next on the machine is somebody else.
        Assert.Equal(guest.PlayerId, await Enter("sso/google", new { guest.SessionId, idToken = anna }));
        // The first player now belongs to the Google account, so the device gets a new guest.
        // Signing on with the same token leads to the first player, while the session of next
        // still stands for next and is used again below.
        var next = await backend.SignIn();
        Assert.NotEqual(guest.PlayerId, next.PlayerId);
        Assert.Equal(guest.PlayerId, await Enter("sso/google", new { next.SessionId, idToken = anna }));

        // Somebody new who signs on while a registered player is in gets an account of his own.
        Assert.NotEqual(guest.PlayerId, await Enter("sso/google", new { guest.SessionId, idToken = await Token("google", "ben") }));

        // The same account name at another service is another identity, so this one is free to be
        // linked to next.
        var facebook = await Token("facebook", "anna");
        Assert.Equal(next.PlayerId, await Enter("facebookConnect", new { next.SessionId, accessToken = facebook, age = true }));
        Assert.Equal(Refusal.LinkedElsewhere,
            Code(await backend.Post("facebookConnect", new { guest.SessionId, accessToken = facebook, age = true })));
        Assert.Equal(next.PlayerId, await Enter("facebookLogin", new { accessToken = facebook, age = true }));
        var another = await Token("facebook", "ben");
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("facebookConnect", new { next.SessionId, accessToken = another, age = true })));
        // The codes for "taken" would lead the client away from the guest whose session got lost.
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("facebookConnect", new { accessToken = facebook, age = true })));

        // The token was issued for Google, so Apple's path must not accept it.
        Assert.Equal(Refusal.SignOnRefused, Code(await backend.Post("sso/apple", new { idToken = anna })));
        Assert.Equal(Refusal.FacebookRefused, Code(await backend.Post("facebookLogin", new { accessToken = "made up", age = true })));

        async Task<string> Token(string service, string account) =>
            (string)(await backend.Post("identity/token", new { guest.DeviceId, service, account }))["token"]!;
        async Task<string> Enter(string path, object body) =>
            (await backend.Enter(guest.DeviceId, await backend.Post(path, body))).PlayerId;
    }

    [Fact]
    public async Task Only_pictures_become_avatars()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var picture = Picture(300, 600);
        var answer = await Upload(picture);
        var address = (string)answer["userAvatars"]!["upload"]!["big"]!;
        using var served = SKBitmap.Decode(await (await backend.Get(address)).Content.ReadAsByteArrayAsync());
        Assert.Equal((256, 256), (served.Width, served.Height));

        // A text, half a file, and a small file that would fill the memory.
        foreach (var bytes in new[] { "<svg>"u8.ToArray(), picture[..(picture.Length / 2)], Picture(8000, 7000) })
            Assert.Equal(Refusal.BadRequest, Code(await Upload(bytes)));
        // Text that can't be decoded has to be answered like a bad picture, and after all the
        // refused uploads the earlier avatar must still be served.
        Assert.Equal(Refusal.BadRequest, Code(await backend.Post("user/uploadAvatar", new { guest.SessionId, imageBase64 = "no base64!" })));
        Assert.Equal(HttpStatusCode.OK, (await backend.Get(address)).StatusCode);

        backend.Server.Delete(guest.PlayerId);
        Assert.Equal(HttpStatusCode.NotFound, (await backend.Get(address)).StatusCode);

        Task<JsonNode> Upload(byte[] bytes) => backend.Post("user/uploadAvatar", new { guest.SessionId, imageBase64 = Convert.ToBase64String(bytes) });
        static byte[] Picture(int width, int height)
        {
            // Nothing is drawn, so the PNG of one colour stays small whatever its size: 8000 by
            // 7000 is 56 million pixels, at least 56 MB once decoded.
            using var bitmap = new SKBitmap(width, height, SKColorType.Gray8, SKAlphaType.Opaque);
            return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        }
    }
}

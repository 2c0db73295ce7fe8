/*
 * Checks how a fresh installation takes over the session, login data and settings that an older
 * app left in its folder. StartWith writes the given files, removes the client's own last login
 * and starts the client, which reads the folder named by NativeBridge.OldAppFolder. It needs a
 * ClientWorld to exist, because the folder lies under LocalStorage.Root. The tests then look at
 * the restored session, the stored files and the event log.
 */
using Plugins.NativeLibrary;
using Source.Core;
using Source.Core.Data;
using Source.Utils;

namespace Tests.Core;

/// <summary>A player comes over from the older app.</summary>
public sealed class LegacyAppTests : IDisposable
{
    /// <summary>
    /// The folder is static and outlives the test; left set, later starts in other tests would look
    /// for an older app too.
    /// </summary>
    public void Dispose() => NativeBridge.OldAppFolder = null;

    /// <summary>A new installation that finds these files of the older app.</summary>
    private static Session StartWith(params (string Name, string Text)[] files)
    {
        var folder = LocalStorage.Root + "/old";
        Directory.CreateDirectory(folder);
        foreach (var (name, text) in files) File.WriteAllText($"{folder}/{name}", text);
        // With a last login of its own the client would not count as new, so this has to be gone
        // before the start.
        File.Delete(LocalStorage.SaveFolder + "/LastLogin.json");
        NativeBridge.OldAppFolder = folder;
        ClientWorld.Start();
        return App.Instance.Session;
    }

    [Fact]
    public void He_stays_signed_in_to_his_account()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // Read before StartWith, which starts the client anew. The session is one that the backend
        // really opened, so the sign-in further down can succeed with it.
        var (player, session) = (App.Instance.UserId, App.Instance.Session.SessionId);
        StartWith(
            ("session.cfg", $$"""{"session":{"id":"{{session}}","validUntil":4102444800000},"user":{"id":"{{player}}"} }"""),
            ("autologin.cfg", """{"lastLoginType":"email","email":"ann@mail.example","pass":"pass-word-1"}"""),
            ("localConfig.json", """{"appsflyerEventLevelGreater5":true,"appsFlyerEventLevelGreater10":false,"kelvoMigrationToken":"tok-en-2"}"""));

        var last = App.Instance.Session.LastSession;
        Assert.Equal((session, 4102444800000, LoginType.Email, "ann@mail.example", "pass-word-1"),
            (last.SessionId, last.ValidUntil, last.LastLoginType, last.Email, last.Password));
        // The older app wrote the first key with a small f, and it must arrive under the client's
        // own spelling. A flag that was false leaves no entry at all.
        Assert.Equal((true, false), (LocalStorage.GetPlayerPref("appsFlyerEventLevelGreater5", false), LocalStorage.TryGetPlayerPref<bool>("appsFlyerEventLevelGreater10", out _)));
        Assert.Equal("tok-en-2", ProtectedText.Unprotect(LocalStorage.Settings.Get("kelvoMigrationToken")));
        // The old files hold both secrets in plain text, so they are deleted first; what is
        // searched is what the client itself wrote and logged.
        Directory.Delete(LocalStorage.Root + "/old", recursive: true);
        Assert.DoesNotMatch("pass-word-1|tok-en-2", world.StoredFiles + string.Concat(world.Lines));

        ClientWorld.SignIn();
        Assert.Equal(player, App.Instance.UserId);
        var events = OutsideServiceTests.Read("events");
        // The negated class also matches line breaks, so the pattern demands these four events in
        // this order with anything but a dollar sign between them.
        Assert.Matches("no_kelvo_session[^$]*solar2d_session_restored[^$]*solar2d_login_data_restored[^$]*solar2d_userid_match_success", events);
    }

    /// <summary>
    /// No session at all and a file cut off in the middle are both told as a missing session. A
    /// readable session without autologin.cfg gets one step further and lacks the login data. All
    /// of them end in a working guest login.
    /// </summary>
    [Theory]
    [InlineData("{}", "no_solar2d_session")]
    [InlineData("""{"session":{"id":"gone","validUntil":1},"user":{"id":"u"}}""", "no_solar2d_login_data")]
    [InlineData("""{"session":{"id":"go""", "no_solar2d_session")]
    public void Who_left_little_behind_starts_as_a_guest(string session, string told)
    {
        using var world = new ClientWorld();
        Assert.Equal(LoginType.Device, StartWith(("session.cfg", session)).LastSession.LastLoginType);
        Assert.Equal(Session.SessionResultType.Loaded, ClientWorld.SignIn().Type);
        // The blanks on both sides make sure that the whole event name is matched.
        Assert.Contains($" {told} ", OutsideServiceTests.Read("events"));
    }
}

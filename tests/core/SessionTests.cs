/*
 * Checks which player a client ends up with after restarts, lost sessions, refusals and changes of
 * account. Each test makes one ClientWorld with its own backend, signs in, and then starts or
 * reloads the client inside that world, so what the device and the backend remember is carried
 * from one start to the next. PlayerId and Session go through App.Instance and are read after a
 * sign-in, so they describe the application running at that moment. The last test gathers secrets
 * along several flows and then searches the log lines and the stored files for them.
 */
using Backend.Core;
using Source.Core;
using Source.Core.Data;
using Source.Core.Localization;
using Source.Core.Network.Request;
using Source.Core.SingleSignOn;
using Source.Utils;
using static Source.Core.Session.SessionResultType;

namespace Tests.Core;

public class SessionTests
{
    private const string Mail = "bobby@mail.test", Password = "correct horse";

    /// <summary>
    /// Looked up anew at each use, because a reload replaces App.Instance and a kept Session would
    /// belong to the old application.
    /// </summary>
    private static Session Session => App.Instance.Session;
    private static string PlayerId => App.Instance.Data.User.Id;

    [Fact]
    public void A_guest_stays_the_same_over_restarts_and_lost_sessions()
    {
        using var world = new ClientWorld();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        // Both values are kept in locals before the restart, since afterwards the properties
        // answer for the new client.
        var (player, session) = (PlayerId, Session.SessionId);

        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal((player, session), (PlayerId, Session.SessionId));

        LocalizationManager.ChangeLanguage("de_DE");
        // The change of language must have left the client before the sessions expire, or a
        // request still under way would meet the expiry.
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        // Nor do the settings, which are written all the time, take him along when they break.
        world.Backend.ExpireSessions();
        File.WriteAllText(LocalStorage.Root + "/settings.json", "");
        // Assigning Root to itself is done for the effect of its setter, because settings.json was
        // just emptied behind the storage's back.
        LocalStorage.Root = LocalStorage.Root;
        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal(player, PlayerId);
        // A new session for the same player shows that the old one was really refused and that
        // something other than the session identified him. The language still holds although the
        // settings were emptied.
        Assert.NotEqual(session, Session.SessionId);
        Assert.Equal("de_DE", App.Instance.Data.User.LocaleLong);
    }

    [Fact]
    public void A_guest_can_play_when_the_device_has_no_room_for_him()
    {
        using var world = new ClientWorld();
        foreach (var file in Directory.GetFiles(LocalStorage.SaveFolder)) File.Delete(file);
        // The blocked names get ".new" appended, so the test relies on the storage writing to such
        // a name first. If that suffix changes, the files can be written again and the test passes
        // without testing a full device.
        string[] files = [$"Saves/device_{App.Instance.Config.AppBundleId}.txt", "Saves/LastLogin.json", "settings.json"];
        // Where a folder lies no file can be written.
        foreach (var file in files) Directory.CreateDirectory($"{LocalStorage.Root}/{file}.new");
        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        var player = PlayerId;

        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal(player, PlayerId);
    }

    [Fact]
    public void Refused_players_end_where_the_backend_sends_them()
    {
        using var world = new ClientWorld();
        // The player must exist in the backend before his status can be changed.
        ClientWorld.SignIn();
        var player = PlayerId;
        world.Backend.Change(player, known => known.Status = PlayerStatus.Banned);
        ClientWorld.Start();
        Assert.Equal(Banned, ClientWorld.SignIn().Type);

        world.Backend.Change(player, known => known.Status = PlayerStatus.Deleted);
        ClientWorld.Start();
        Assert.Equal(Deleted, ClientWorld.SignIn().Type);

        // The third start in a row without a player asks him to sign in, whatever went wrong.
        world.Backend.Faults.Add(new Fault("heartbeat") { Status = 500 });
        ClientWorld.Start();
        Assert.Equal(UserLogin, ClientWorld.SignIn().Type);
        // The starts as Banned and Deleted were the first two without a player and the failed
        // heartbeat made the third, hence UserLogin. The same fault now gives a plain Error, so
        // the count began again after the log in was asked for.
        ClientWorld.Start();
        Assert.Equal(Error, ClientWorld.SignIn().Type);
    }

    /// <summary>
    /// The records are broken in different ways: JSON cut off in the middle, an empty file, valid
    /// JSON that is no object, and an object whose values have the wrong types.
    /// </summary>
    [Theory]
    [InlineData("""{"SessionId": "half a rec""")]
    [InlineData("")]
    [InlineData("[1]")]
    [InlineData("""{"SessionId":5,"ValidUntil":"x","Password":{},"LastLoginType":99,"GoogleSsoToken":"aes-gcm:AAAA"}""")]
    public void A_broken_record_of_the_last_log_in_never_stops_a_start(string record)
    {
        using var world = new ClientWorld();
        // Written before Start, so that this start is the one that meets the broken record.
        File.WriteAllText(LocalStorage.SaveFolder + "/LastLogin.json", record);
        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
    }

    [Fact]
    public void A_registered_player_is_signed_in_again_with_his_password_until_the_backend_refuses_it()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var player = PlayerId;
        ClientWorld.RunUntilReload(() => Session.ConnectWithEmail(Mail, "Bobby", Password, false, null));
        world.Backend.ExpireSessions();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal(player, PlayerId);
        // Switching to the address just connected leads to the same player, but it records Email
        // as the last way in. The restart below depends on that record once the session has
        // expired.
        ClientWorld.RunUntilReload(() => Session.SwitchUserWithEmail(Mail, Password, null));
        Assert.Equal(LoginType.Email, Session.LastSession.LastLoginType);

        world.Backend.ExpireSessions();
        ClientWorld.Start();
        Assert.Equal(Loaded, ClientWorld.SignIn().Type);
        Assert.Equal(player, PlayerId);

        world.Backend.ExpireSessions();
        // Without a hash the backend refuses the stored password, and with the session expired as
        // well no way in is left.
        world.Backend.Change(player, known => known.PasswordHash = null);
        ClientWorld.Start();
        Assert.Equal(UserLogin, ClientWorld.SignIn().Type);
        // The refusal also clears the stored password and puts the login type back to Device, so a
        // later start does not offer the refused password again.
        Assert.Equal((null, null, LoginType.Device), (Session.SessionId, Session.LastSession.Password, Session.LastSession.LastLoginType));
    }

    [Fact]
    public void Connecting_never_ends_in_the_account_of_an_earlier_attempt()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // The Facebook account is still free in this new world, so this connects it to the first
        // guest, who is Alice from here on.
        ClientWorld.RunUntilReload(() => Session.ConnectWithFacebook(null, showError: true));
        ClientWorld.SignIn();
        var alice = PlayerId;

        // Playing directly gives a new guest, which the test needs as a second player without a
        // Facebook account.
        ClientWorld.RunUntilReload(Session.SwitchUserToDirectPlay);
        ClientWorld.SignIn();
        var bob = PlayerId;
        Assert.NotEqual(alice, bob);

        // Bob tries Alice's Facebook account, is told that it is taken, and then tries a Google account that is taken as well.
        RequestError? error = null;
        // With showError false the refusal only reaches the callback, and code 111 is the one for
        // an account that is taken.
        Session.ConnectWithFacebook(e => error = e, showError: false);
        ClientWorld.RunUntil(() => error != null);
        Assert.Equal(111, error!.ErrorStatusCode);
        world.Backend.Faults.Add(new Fault("sso/google") { Body = """{"status":400,"error":{"code":111,"message":"taken"}}""" });
        error = null;
        Session.ConnectWithGoogle(e => error = e, showError: true);
        // With showError true a popup comes first, and it has to be continued before the error is
        // looked at.
        ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Count > 0);
        ClientWorld.Scenes.ContinueAfterError();
        Assert.Equal(111, error!.ErrorStatusCode);

        // Loading the session again would open Alice's account if the earlier Facebook attempt
        // were still remembered after the Google one.
        ClientWorld.Await(Session.LoadSessionDataAsync());
        Assert.Equal(bob, PlayerId);

        // Only the account of the very attempt is opened instead.
        ClientWorld.RunUntilReload(() => Session.ConnectWithFacebook(null, showError: true));
        ClientWorld.SignIn();
        Assert.Equal(alice, PlayerId);
    }

    /// <summary>
    /// Notes the token of a sign-in before handing the same data on, so the secret is known before
    /// the application can use or log it. Data without a "token" entry throws here and does not
    /// pass unnoticed.
    /// </summary>
    private sealed class Eavesdropper(ISingleSignOnProvider provider, List<string> tokens) : ISingleSignOnProvider
    {
        public void SignIn(Action<Dictionary<string, string>> callback) => provider.SignIn(data =>
        {
            tokens.Add(data["token"]);
            callback(data);
        });
    }

    [Fact]
    public void No_secret_reaches_a_log_line_or_a_file()
    {
        using var world = new ClientWorld();
        var secrets = new List<string> { Password, ApiServiceConfig.Current.QuickPlayPassword };
        // Runs one flow up to its reload, signs in and collects the secrets of the new
        // application. The providers are wrapped after each reload because the new application
        // brings its own, so tokens are caught from the second flow on.
        void Next(Action flow)
        {
            ClientWorld.RunUntilReload(flow);
            Assert.Equal(Loaded, ClientWorld.SignIn().Type);
            secrets.AddRange([Session.SessionId!, App.Instance.Data.User.DeviceId!, App.Instance.Device.NativeId]);
            var providers = App.Instance.SingleSignOn;
            providers.Facebook = new Eavesdropper(providers.Facebook, secrets);
            providers.Google = new Eavesdropper(providers.Google, secrets);
            providers.Apple = new Eavesdropper(providers.Apple, secrets);
        }

        ClientWorld.SignIn();
        Next(() => Session.ConnectWithEmail(Mail, "Bobby", Password, true, null));
        Next(() => Session.SwitchUserWithEmail(Mail, Password, null));
        // Stays outside Next, which waits for a reload that a wrong password does not bring.
        Session.SwitchUserWithEmail(Mail, "wrong", null);
        Next(Session.SwitchUserToDirectPlay);
        Next(() => Session.ConnectWithGoogle(null, true));
        Next(() => Session.SwitchUserWithFacebook(null));
        Next(() => Session.SwitchUserWithApple(null));

        // Guards the loop below, which would pass just as well if hardly any secrets had been
        // gathered.
        Assert.True(secrets.Distinct().Count() > 12);
        var session = Session.SessionId;
        foreach (var secret in secrets)
        {
            Assert.DoesNotContain(world.Lines, line => line.Contains(secret));
            // The current session id is the one exception, because the next start resumes with it;
            // the last assertion demands it in LastLogin.json. Ids of earlier sessions must be
            // gone from the files.
            if (secret != session) Assert.DoesNotContain(secret, world.StoredFiles);
        }
        Assert.DoesNotContain(world.Lines, line => line.Contains(Mail));
        Assert.Contains(session!, File.ReadAllText(LocalStorage.SaveFolder + "/LastLogin.json"));
    }
}

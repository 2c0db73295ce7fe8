using System.Net.Mail;
using Backend.Core;
using Microsoft.AspNetCore.Identity;
using Microsoft.Extensions.Options;

namespace Backend.Features;

/// <summary>Signs players in as guests of their device, by e-mail and password, or by a secret they were given.</summary>
public sealed class LogIn : IFeature
{
    /// <summary>Clients tell by this domain that an account has no address of its own.</summary>
    public const string GuestMailDomain = "guest.pellora.example";

    /// <summary>Every client sends this with a guest's log-in. It protects nothing: the device id does.</summary>
    private const string GuestPassword = "mossy-fin-orb";

    private static readonly TimeSpan SessionLifetime = TimeSpan.FromDays(90);

    private readonly PasswordHasher<Player> _hasher = new(Options.Create(new PasswordHasherOptions { IterationCount = 210_000 }));
    private readonly Lazy<string> _nobodysHash;
    private FeatureHost _host = null!;

    public LogIn() => _nobodysHash = new Lazy<string>(() => _hasher.HashPassword(null!, Tokens.Random(20)));

    public void Register(FeatureHost host)
    {
        _host = host;
        host.AnswerAnyone("quickSignup", Guest);
        host.AnswerAnyone("login", ByMail);
        host.AnswerAnyone("userLogin", call => BySecret(TokenKind.DirectLogin, call.Text("dl")));
        host.AnswerAnyone("loginByMigrationToken", call => BySecret(TokenKind.Migration, call.Text("token")));
        host.AnswerAnyone("forgotPassword", SendCode);
        host.Answer("signup", SignUp);
    }

    /// <summary>Opens a session for a player whose identity is proven.</summary>
    public object Open(Player player) => new
    {
        session = new
        {
            id = _host.Tokens.Issue(TokenKind.Session, player.Id, SessionLifetime),
            validUntil = (_host.Now + SessionLifetime).ToUnixTimeSeconds(),
        },
    };

    /// <summary>A session lasts as long as its player keeps coming back.</summary>
    public void Prolong(Call call) => _host.Tokens.Prolong(call.RequiredText("sessionId"), SessionLifetime);

    /// <summary>
    /// From now on the account has a key of its own. The device forgets it, or whoever plays next on this machine as a
    /// guest would be let in.
    /// </summary>
    public void LeaveDevice(Player player) => _host.Database.Run("update devices set guest = null where guest = $1", player.Id);

    public static void RequireAge(Call call)
    {
        if (!call.Flag("age")) throw new Refusal(Refusal.BadRequest, "Only adults may play.");
    }

    private object Guest(Call call)
    {
        RequireAge(call);
        if (call.Text("password") != GuestPassword) throw new Refusal(Refusal.WrongPassword, "The password is wrong.");
        var device = Tokens.Digest(call.RequiredText("deviceId"));
        var guest = _host.Database.One("select ifnull(guest, '') from devices where id = $1", row => row.GetString(0), device)
            ?? throw new Refusal(Refusal.BadRequest, "This device is unknown.");

        if (_host.Players.Find(guest) is { Status: not PlayerStatus.Deleted } player) return Open(player);
        player = _host.Players.Create(_host.Feature<Init>().LocaleOf(call));
        _host.Database.Run("update devices set guest = $2 where id = $1", device, player.Id);
        return Open(player);
    }

    private object ByMail(Call call)
    {
        var player = _host.Players.FindByEmail(call.RequiredText("email").Trim());
        if (!Matches(player, call.RequiredText("password")) || player == null)
            throw new Refusal(Refusal.WrongPassword, "The e-mail address or the password is wrong.");
        return Open(player);
    }

    /// <summary>Nobody's password takes as long to check as a player's, so the time tells no stranger who plays here.</summary>
    private bool Matches(Player? player, string password) =>
        _hasher.VerifyHashedPassword(player!, player?.PasswordHash ?? _nobodysHash.Value, password) != PasswordVerificationResult.Failed;

    private object BySecret(TokenKind kind, string? secret)
    {
        // It stays good for a moment after its first use: when the answer gets lost, the client asks again.
        var player = _host.Players.Find(_host.Tokens.Find(kind, secret)?.PlayerId);
        if (player == null) throw new Refusal(Refusal.WrongPassword, "This code is not valid any more.");
        _host.Tokens.Prolong(secret!, TimeSpan.FromMinutes(5));
        return Open(player);
    }

    private object? SignUp(Call call)
    {
        RequireAge(call);
        var player = call.Player;
        var name = call.RequiredText("username").Trim();
        var email = call.RequiredText("email").Trim();
        var password = call.RequiredText("password");
        if (player.Email != null)
        {
            // When the answer got lost, the client asks again for what is done.
            if (player.Email == email && Matches(player, password)) return null;
            throw new Refusal(Refusal.BadRequest, "This account already has an e-mail address.");
        }
        // Clients show names in texts where "<" begins a format.
        if (name.Length is < 4 or > 30 || name.Any(letter => char.IsControl(letter) || letter is '<' or '>'))
            throw new Refusal(Refusal.BadRequest, "A name has 4 to 30 letters, and no < or >.");
        if (email.Length > 254 || !MailAddress.TryCreate(email, out var address) || address.Address != email)
            throw new Refusal(Refusal.BadRequest, "This is no e-mail address.");
        if (password.Length > 200) throw new Refusal(Refusal.BadRequest, "The password is too long.");
        if (_host.Players.FindByName(name) is { } namesake && namesake != player)
            throw new Refusal(Refusal.NameTaken, "This name is taken.");
        if (_host.Players.FindByEmail(email) != null) throw new Refusal(Refusal.MailTaken, "This e-mail address is taken.");

        (player.Name, player.Email, player.Newsletter) = (name, email, call.Flag("newsletter"));
        player.PasswordHash = _hasher.HashPassword(player, password);
        _host.Feature<SignUpBonus>().Pay(player);
        LeaveDevice(player);
        return null;
    }

    /// <summary>There is no post here: mails land as files in the data folder. The code opens the log-in screen's e-mail field.</summary>
    private object? SendCode(Call call)
    {
        var player = _host.Players.FindByEmail(call.RequiredText("email").Trim())
            ?? throw new Refusal(Refusal.BadRequest, "Nobody here has this e-mail address.");
        var code = _host.Tokens.Issue(TokenKind.DirectLogin, player.Id, TimeSpan.FromHours(1));
        var folder = Directory.CreateDirectory(Path.Combine(_host.Options.DataFolder, "mail")).FullName;
        var (greeting, explanation) = player.Locale == "de_DE"
            ? ("Hallo", "mit diesem Code statt der E-Mail-Adresse kommst du eine Stunde lang ohne Passwort hinein:")
            : ("Hello", "for one hour this code, entered in place of the e-mail address, lets you in without a password:");
        File.WriteAllText(Path.Combine(folder, $"{_host.Now:yyyyMMdd-HHmmss}-{player.Id}.txt"),
            $"To: {player.Email}\n\n{greeting} {player.Name},\n\n{explanation}\n\n{code}\n");
        return null;
    }
}

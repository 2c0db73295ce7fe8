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

    /// <summary>After so many wrong passwords each further one takes its time.</summary>
    private const int FreeTries = 5;

    private const int LongestMail = 254;

    private static readonly TimeSpan PauseBetweenTries = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan SessionLifetime = TimeSpan.FromDays(90);

    private readonly PasswordHasher<Player> _hasher = new(Options.Create(new PasswordHasherOptions { IterationCount = 210_000 }));
    private readonly Lazy<string> _nobodysHash;

    /// <summary>Tries by address since the last success.</summary>
    private readonly Dictionary<string, (int Count, DateTimeOffset Last)> _tries = new(StringComparer.OrdinalIgnoreCase);
    private FeatureHost _host = null!;

    public LogIn() => _nobodysHash = new Lazy<string>(() => _hasher.HashPassword(null!, Tokens.Random(20)));

    /// <summary>A guest has an account of his own now.</summary>
    public event Action<Player>? SignedUp;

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
        var email = call.RequiredText("email").Trim();
        var password = call.RequiredText("password");
        if (email.Length > LongestMail) throw new Refusal(Refusal.WrongPassword, "There is no such address.");
        CountTry(email);
        var hash = _host.Players.FindByEmail(email)?.PasswordHash;
        return new LongWork(() =>
        {
            var matches = Matches(hash, password);
            return _ =>
            {
                if (!matches || _host.Players.FindByEmail(email) is not { } player || player.PasswordHash != hash)
                    throw new Refusal(Refusal.WrongPassword, "The e-mail address or the password is wrong.");
                _tries.Remove(email);
                return Open(player);
            };
        });
    }

    /// <summary>Counts before the password is checked: of many guesses at once only the first ones get that far.</summary>
    private void CountTry(string email)
    {
        if (_tries.Count > 10_000) _tries.Clear(); // made-up addresses must not fill the memory
        var (count, last) = _tries.GetValueOrDefault(email);
        if (count >= FreeTries && _host.Now - last < PauseBetweenTries)
            throw new Refusal(Refusal.TooManyTries, "Too many wrong passwords. Please wait a moment.");
        _tries[email] = (count + 1, _host.Now);
    }

    /// <summary>Nobody's password takes as long to check as a player's, so the time tells no stranger who plays here.</summary>
    private bool Matches(string? hash, string password) =>
        _hasher.VerifyHashedPassword(null!, hash ?? _nobodysHash.Value, password) != PasswordVerificationResult.Failed;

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
            var (known, hash) = (player.Email, player.PasswordHash);
            return new LongWork(() =>
            {
                var isSame = known == email && Matches(hash, password);
                return _ => isSame ? null : throw new Refusal(Refusal.BadRequest, "This account already has an e-mail address.");
            });
        }
        CheckNew(player, name, email, password);
        return new LongWork(() =>
        {
            var hash = _hasher.HashPassword(null!, password);
            return again =>
            {
                CheckNew(again.Player, name, email, password); // somebody may have been quicker
                (again.Player.Name, again.Player.Email, again.Player.Newsletter, again.Player.PasswordHash) = (name, email, again.Flag("newsletter"), hash);
                _host.Feature<SignUpBonus>().Pay(again.Player);
                SignedUp?.Invoke(again.Player);
                LeaveDevice(again.Player);
                return null;
            };
        });
    }

    private void CheckNew(Player player, string name, string email, string password)
    {
        if (player.Email != null) throw new Refusal(Refusal.BadRequest, "This account already has an e-mail address.");
        // Clients show names in texts where "<" begins a format.
        if (name.Length is < 4 or > 30 || name.Any(letter => char.IsControl(letter) || letter is '<' or '>'))
            throw new Refusal(Refusal.BadRequest, "A name has 4 to 30 letters, and no < or >.");
        if (email.Length > LongestMail || !MailAddress.TryCreate(email, out var address) || address.Address != email)
            throw new Refusal(Refusal.BadRequest, "This is no e-mail address.");
        if (password.Length > 200) throw new Refusal(Refusal.BadRequest, "The password is too long.");
        if (_host.Players.FindByName(name) is { } namesake && namesake != player)
            throw new Refusal(Refusal.NameTaken, "This name is taken.");
        if (_host.Players.FindByEmail(email) != null) throw new Refusal(Refusal.MailTaken, "This e-mail address is taken.");
    }

    /// <summary>There is no post here: mails land as files in the data folder. The code opens the log-in screen's e-mail field.</summary>
    private object? SendCode(Call call)
    {
        var player = _host.Players.FindByEmail(call.RequiredText("email").Trim())
            ?? throw new Refusal(Refusal.BadRequest, "Nobody here has this e-mail address.");
        var code = _host.Tokens.Issue(TokenKind.DirectLogin, player.Id, TimeSpan.FromHours(1));
        var folder = Directory.CreateDirectory(Path.Combine(_host.Options.DataFolder, "mail")).FullName;
        var (greeting, explanation) = player.IsGerman
            ? ("Hallo", "mit diesem Code statt der E-Mail-Adresse kommst du eine Stunde lang ohne Passwort hinein:")
            : ("Hello", "for one hour this code, entered in place of the e-mail address, lets you in without a password:");
        File.WriteAllText(Path.Combine(folder, $"{_host.Now:yyyyMMdd-HHmmss}-{player.Id}.txt"),
            $"To: {player.Email}\n\n{greeting} {player.Name},\n\n{explanation}\n\n{code}\n");
        return null;
    }
}

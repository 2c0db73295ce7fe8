using System.Security.Cryptography;
using System.Text;

namespace Backend.Core;

/// <summary>What a secret opens.</summary>
public enum TokenKind { Session, Play, DirectLogin, Migration, Identity, Push }

/// <summary>A secret's meaning: whose it is and what else its maker noted down.</summary>
public sealed record Token(string? PlayerId, string Note);

/// <summary>
/// Random secrets handed to clients. Only their digests are kept, so a stolen database opens nobody's session.
/// </summary>
public sealed class Tokens
{
    private readonly Database _database;
    private readonly TimeProvider _clock;

    public Tokens(Database database, TimeProvider clock)
    {
        (_database, _clock) = (database, clock);
        database.Run("""
            create table if not exists tokens (
                digest text primary key, kind text not null, player text, note text not null, expires integer not null
            ) without rowid
            """);
        database.Run("create index if not exists tokens_expires on tokens (expires)");
    }

    /// <summary>Random bytes as lower-case hexadecimal digits.</summary>
    public static string Random(int bytes) => RandomNumberGenerator.GetHexString(bytes * 2, lowercase: true);

    /// <summary>Makes a secret of 40 digits; people type some of them, and the log-in screen knows them by their length.</summary>
    public string Issue(TokenKind kind, string? playerId, TimeSpan lifetime, string note = "")
    {
        var secret = Random(20);
        _database.Run("delete from tokens where expires <= $1", Now);
        _database.Run("insert into tokens (digest, kind, player, note, expires) values ($1, $2, $3, $4, $5)",
            Digest(secret), kind.ToString(), playerId, note, Now + (long)lifetime.TotalSeconds);
        return secret;
    }

    /// <summary>
    /// The secret with which the caller's client connects to a socket. It follows from his session, so that he gets the
    /// same one as long as that lasts, and tells nobody the session.
    /// </summary>
    public string PushSecret(Call call, string socket)
    {
        var secret = Digest($"push/{socket}/{call.RequiredText("sessionId")}")[..40];
        if (Find(TokenKind.Push, secret) == null)
            _database.Run("insert or replace into tokens (digest, kind, player, note, expires) values ($1, $2, $3, $4, $5)",
                Digest(secret), nameof(TokenKind.Push), call.Player.Id, socket, Now + 86400);
        return secret;
    }

    public Token? Find(TokenKind kind, string? secret) => secret == null ? null : _database.One(
        "select player, note from tokens where digest = $1 and kind = $2 and expires > $3",
        row => new Token(row.IsDBNull(0) ? null : row.GetString(0), row.GetString(1)),
        Digest(secret), kind.ToString(), Now);

    public void Prolong(string secret, TimeSpan lifetime) =>
        // A few minutes more or less are not worth writing.
        _database.Run("update tokens set expires = $2 where digest = $1 and abs(expires - $2) > 600", Digest(secret), Now + (long)lifetime.TotalSeconds);

    public void Note(string secret, string note) =>
        _database.Run("update tokens set note = $2 where digest = $1", Digest(secret), note);

    /// <summary>Ends the secrets of one kind, of one player or of all.</summary>
    public void Expire(TokenKind kind, string? playerId) =>
        _database.Run("delete from tokens where kind = $1 and ($2 is null or player = $2)", kind.ToString(), playerId);

    private long Now => _clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>How a secret is kept here: it tells whether somebody knows the secret, but not the secret itself.</summary>
    public static string Digest(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));
}

using System.Security.Cryptography;
using System.Text;

namespace Backend.Core;

/// <summary>
/// Clients give each call a number, and send it again with the same one when its answer got lost. What a call has changed is
/// answered once and kept for a while, so nothing is done twice; and since two wanted purchases have two numbers, they stay two.
/// </summary>
/// <remarks>An answer is kept together with what it tells of, or not at all: neither a crash nor a restart parts them.</remarks>
internal sealed class KeptAnswers
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10);

    private readonly Database _database;
    private readonly TimeProvider _clock;

    public KeptAnswers(Database database, TimeProvider clock)
    {
        (_database, _clock) = (database, clock);
        database.Run("create table if not exists answers (call text primary key, time integer not null, answer blob not null) without rowid");
        database.Run("create index if not exists answers_time on answers (time)");
    }

    private long Now => _clock.GetUtcNow().ToUnixTimeSeconds();

    public byte[]? Find(NumberedCall call) => _database.One("select answer from answers where call = $1 and time > $2",
        row => call.Open(row.GetFieldValue<byte[]>(0)), call.Name, Now - (long)Lifetime.TotalSeconds);

    public void Keep(NumberedCall call, byte[] answer)
    {
        _database.Run("delete from answers where time <= $1", Now - (long)Lifetime.TotalSeconds);
        _database.Run("insert into answers (call, time, answer) values ($1, $2, $3)", call.Name, Now, call.Seal(answer));
    }
}

/// <summary>
/// A call with the number that its client gave it. Another path, body or player makes it another call, whatever its number.
/// </summary>
internal sealed class NumberedCall
{
    private static readonly byte[] Nonce = new byte[AesGcm.NonceByteSizes.MaxSize];
    private static readonly int TagLength = AesGcm.TagByteSizes.MaxSize;

    /// <summary>Answers hold secrets, so only who makes the same call again can read them.</summary>
    private readonly byte[] _key;

    public NumberedCall(string number, string path, ReadOnlySpan<byte> body)
    {
        _key = HMACSHA256.HashData(Encoding.UTF8.GetBytes($"{number} {path.ToLowerInvariant()}"), body);
        Name = Convert.ToHexStringLower(SHA256.HashData(_key));
    }

    public string Name { get; }

    public byte[] Seal(byte[] answer)
    {
        var result = new byte[TagLength + answer.Length];
        using var cipher = new AesGcm(_key, TagLength);
        // Each key seals one answer.
        cipher.Encrypt(Nonce, answer, result.AsSpan(TagLength), result.AsSpan(0, TagLength));
        return result;
    }

    public byte[] Open(byte[] sealedAnswer)
    {
        var answer = new byte[sealedAnswer.Length - TagLength];
        using var cipher = new AesGcm(_key, TagLength);
        cipher.Decrypt(Nonce, sealedAnswer.AsSpan(TagLength), sealedAnswer.AsSpan(0, TagLength), answer);
        return answer;
    }
}

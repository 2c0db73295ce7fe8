using System.Security.Cryptography;
using System.Text;

namespace Source.Utils;

/// <summary>
/// Secrets as they may lie in a file: encrypted with a key of this device, which Windows ties to the user's account. Elsewhere the
/// desktop's secret store keeps it, and its file only names it there; without a store the file holds it, for the user's eyes only.
/// </summary>
public static class ProtectedText
{
    private const string Mark = "aes-gcm:", Elsewhere = "store:";
    private const int KeyLength = 32, NonceLength = 12, TagLength = 16;

    /// <summary>Asking a store takes a moment.</summary>
    private static (string Path, byte[] Key)? _known;

    private static string KeyPath => LocalStorage.Root + "/device.key";

    public static string? Protect(string? plain)
    {
        if (string.IsNullOrEmpty(plain)) return null;
        var text = Encoding.UTF8.GetBytes(plain);
        var packed = new byte[NonceLength + TagLength + text.Length];
        var (nonce, tag, cipher) = Split(packed);
        RandomNumberGenerator.Fill(nonce.Span);
        using var aes = new AesGcm(ReadKey() ?? MakeKey(), TagLength);
        aes.Encrypt(nonce.Span, text, cipher.Span, tag.Span);
        return Mark + Convert.ToBase64String(packed);
    }

    /// <summary>A text that was never protected comes back as it is; one whose key is gone is lost.</summary>
    public static string? Unprotect(string? stored)
    {
        if (stored == null || !stored.StartsWith(Mark, StringComparison.Ordinal)) return stored;
        try
        {
            var packed = Convert.FromBase64String(stored[Mark.Length..]);
            var (nonce, tag, cipher) = Split(packed);
            var text = new byte[cipher.Length];
            using var aes = new AesGcm(ReadKey() ?? throw new CryptographicException("The key is missing."), TagLength);
            aes.Decrypt(nonce.Span, cipher.Span, tag.Span, text);
            return Encoding.UTF8.GetString(text);
        }
        catch (Exception e) when (e is CryptographicException or FormatException or ArgumentException)
        {
            Log.Warning("A stored secret cannot be read any more: " + e.Message, "session");
            return null;
        }
    }

    /// <summary>The next secret asks for the key again.</summary>
    internal static void Forget() => _known = null;

    private static (Memory<byte> Nonce, Memory<byte> Tag, Memory<byte> Cipher) Split(byte[] packed) =>
        (packed.AsMemory(0, NonceLength), packed.AsMemory(NonceLength, TagLength), packed.AsMemory(NonceLength + TagLength));

    private static byte[]? ReadKey()
    {
        if (!File.Exists(KeyPath)) return null;
        if (_known is { } known && known.Path == KeyPath) return known.Key;
        var key = DeviceFile.WhenFree(() => File.ReadAllBytes(KeyPath));
        try
        {
            if (OperatingSystem.IsWindows()) key = ProtectedData.Unprotect(key, null, DataProtectionScope.CurrentUser);
            else if (Encoding.ASCII.GetString(key) is var text && text.StartsWith(Elsewhere, StringComparison.Ordinal)) key = SecretStore.Find(text[Elsewhere.Length..]) ?? [];
            else if (key.Length == KeyLength && SecretStore.IsUsed) Keep(key); // from before there was a store
        }
        catch (CryptographicException)
        {
            return null;
        }
        if (key.Length != KeyLength) return null;
        _known = (KeyPath, key);
        return key;
    }

    private static byte[] MakeKey()
    {
        var key = RandomNumberGenerator.GetBytes(KeyLength);
        Keep(key);
        _known = (KeyPath, key);
        return key;
    }

    private static void Keep(byte[] key)
    {
        var id = Guid.NewGuid().ToString("N");
        var stored = OperatingSystem.IsWindows() ? ProtectedData.Protect(key, null, DataProtectionScope.CurrentUser)
            : SecretStore.TryKeep(id, key) ? Encoding.ASCII.GetBytes(Elsewhere + id)
            : key;
        SafeFile.Write(KeyPath, stored, outlastsPowerCut: true);
    }
}

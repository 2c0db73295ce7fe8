using System.Security.Cryptography;
using System.Text;

namespace Source.Utils;

/// <summary>Digests that name cache files and compare contents. They protect nothing.</summary>
public static class Encryption
{
    public static string GetMD5Hash(string plainText) => ByteArrayToHexadecimalString(MD5.HashData(Encoding.UTF8.GetBytes(plainText)));

    public static string GetSHA1Hash(string plainText) => ByteArrayToHexadecimalString(SHA1.HashData(Encoding.UTF8.GetBytes(plainText)));

    public static string ByteArrayToHexadecimalString(byte[] bytes) => Convert.ToHexStringLower(bytes);
}

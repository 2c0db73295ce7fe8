using System.Text.RegularExpressions;
using Newtonsoft.Json;

namespace Source.Core.Network;

/// <summary>Makes texts safe to log: credentials are hidden, e-mail addresses and device ids shortened.</summary>
public static partial class Secrets
{
    private const string Hidden = "******";

    /// <summary>Masks JSON text of any shape, damaged text included, because that is logged as well.</summary>
    public static string Mask(string json) => SecretMember().Replace(SocketAddress().Replace(json, "$1" + Hidden), match =>
    {
        var (key, value) = (match.Groups["key"], match.Groups["value"].Value);
        return match.Value[..(match.Groups["value"].Index - match.Index)] + key.Value.ToLowerInvariant() switch
        {
            "email" => MaskEmail(value),
            "deviceid" or "uniqueid" or "solaruniqueid" => Quoted(value, Shorten),
            "url" => Quoted(value, WithoutQuery),
            _ => $"\"{Hidden}\"",
        };
    });

    /// <summary>For whatever text others wrote: the last chance to keep credentials and the queries of addresses out of a file.</summary>
    public static string MaskText(string text) => Query().Replace(Mask(text), "?" + Hidden);

    /// <summary>The same, for what leaves the player's own log: e-mail addresses go whole.</summary>
    public static string MaskReport(string text) => MailAddress().Replace(MaskText(text), Hidden);

    /// <summary>Keeps the inner letters of the name and the domain; names of one or two letters stay readable.</summary>
    public static string MaskEmail(string email)
    {
        var parts = email.Trim('"').Split('@');
        if (parts.Length != 2 || parts[0].Length <= 2) return email;
        return Quoted(email, _ => $"**{parts[0][1..^1]}**@{parts[1]}");
    }

    /// <summary>Enough of an id to tell two apart, too little to sign in with.</summary>
    public static string Shorten(string? id) => id is not { Length: > 0 } ? "" : id[..Math.Min(4, id.Length / 2)] + Hidden;

    /// <summary>Addresses of game pages carry the session in their query.</summary>
    public static string WithoutQuery(string address)
    {
        int query = address.IndexOf('?');
        return query < 0 ? address : address[..query] + "?" + Hidden;
    }

    /// <summary>Conversion errors quote the value that did not fit, so only their place is told.</summary>
    public static string Describe(Exception e) => e switch
    {
        JsonReaderException json => $"Unreadable JSON at '{json.Path}'",
        JsonSerializationException json => $"Unexpected JSON value at '{json.Path}'",
        _ => e.ToString(),
    };

    private static string Quoted(string value, Func<string, string> mask) =>
        value.StartsWith('"') ? $"\"{mask(value.Trim('"'))}\"" : mask(value);

    [GeneratedRegex("""(?<=\w+://[^\s"'?]*)\?[^\s"')]+""")]
    private static partial Regex Query();

    // A feature's socket knows its player by the last part of its path.
    [GeneratedRegex("""(/socket\.io/[^/\s"]+/)[^/\s"]+""")]
    private static partial Regex SocketAddress();

    // Begins only where a word begins, else a long text without any address would take for ever.
    [GeneratedRegex(@"(?<![\w.+*%-])[\w.+*%-]+@[\w-]+(\.[\w-]+)+")]
    private static partial Regex MailAddress();

    // "id" is a secret only inside "session". A value may be cut off by the end of a damaged text.
    [GeneratedRegex("""
        "(?<key>password|sessionId|token|idToken|accessToken|dl|receipt|signature|email|deviceId|uniqueId|solarUniqueId|url
            |(?<="session"\s*:\s*\{[^{}]*")id)"
        \s*:\s*(?<value>"(?:[^"\\]|\\.)*(?:"|\\?$)|[^\s",\[\]{}]+)
        """, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.Singleline | RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex SecretMember();
}

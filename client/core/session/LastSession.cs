using Newtonsoft.Json.Linq;

namespace Source.Core.Data;

/// <summary>What the client keeps about the last log-in: the session, and what renews it without asking the player.</summary>
public sealed class LastSession
{
    public string? SessionId { get; set; }
    public long ValidUntil { get; set; }
    public string? Email { get; set; }
    public string? Password { get; set; }
    public LoginType LastLoginType { get; set; }
    public string? GoogleSsoToken { get; set; }
    public string? FacebookSsoToken { get; set; }
    public string? AppleSsoToken { get; set; }

    public void Clear()
    {
        (SessionId, ValidUntil) = (null, 0);
        ClearCredentials();
    }

    public void ClearCredentials()
    {
        Email = Password = GoogleSsoToken = FacebookSsoToken = AppleSsoToken = null;
        LastLoginType = LoginType.Device;
    }

    /// <summary>Reads what it can: missing and unusable members are empty.</summary>
    public static LastSession FromJson(JObject json)
    {
        string? Text(string key) => json[key] is JValue { Type: JTokenType.String } value ? (string?)value : null;
        string? Secret(string key) => ProtectedText.Unprotect(Text(key));
        long Number(string key) => json[key] is JValue { Value: long value } ? value : 0;
        return new LastSession
        {
            SessionId = Text(nameof(SessionId)),
            ValidUntil = Number(nameof(ValidUntil)),
            Email = Text(nameof(Email)),
            Password = Secret(nameof(Password)),
            LastLoginType = (LoginType)Number(nameof(LastLoginType)) is var type && Enum.IsDefined(type) ? type : LoginType.Device,
            GoogleSsoToken = Secret(nameof(GoogleSsoToken)),
            FacebookSsoToken = Secret(nameof(FacebookSsoToken)),
            AppleSsoToken = Secret(nameof(AppleSsoToken)),
        };
    }

    /// <summary>The record as it is stored: password and tokens only in protected form.</summary>
    public JObject ToJson() => new()
    {
        [nameof(SessionId)] = SessionId,
        [nameof(ValidUntil)] = ValidUntil,
        [nameof(Email)] = Email,
        [nameof(Password)] = ProtectedText.Protect(Password),
        [nameof(LastLoginType)] = (int)LastLoginType,
        [nameof(GoogleSsoToken)] = ProtectedText.Protect(GoogleSsoToken),
        [nameof(FacebookSsoToken)] = ProtectedText.Protect(FacebookSsoToken),
        [nameof(AppleSsoToken)] = ProtectedText.Protect(AppleSsoToken),
    };
}

/*
 * Posts a Google token, which must be in the log-in data, and stores it with the new session.
 */
namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with a Google account.</summary>
public class GoogleLoginRequest : LoginRequest
{
    public GoogleLoginRequest(IReadOnlyDictionary<string, string> loginData) : base(ApiEndpoints.SsoGoogle, true) =>
        AddField("idToken", loginData["token"]);

    /// <summary>
    /// The name idToken must match the constructor's.
    /// </summary>
    protected override void Store(Session session, string id, long validUntil) =>
        session.SetGoogleSession(id, validUntil, PostData.Value<string>("idToken")!);
}

/*
 * Posts a Facebook access token and stores it with the session that comes back.
 */
namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with a Facebook account.</summary>
public class FacebookLoginRequest : LoginRequest
{
    public FacebookLoginRequest(IReadOnlyDictionary<string, string> loginData) : this(ApiEndpoints.FacebookLogin, false, loginData) { }

    /// <summary>
    /// Lets a subclass use the same fields and storing with another endpoint and with the current
    /// session attached.
    /// </summary>
    protected FacebookLoginRequest(string path, bool addSession, IReadOnlyDictionary<string, string> loginData) : base(path, addSession)
    {
        // The indexer throws when there is no token, so the request cannot be built without one.
        AddField("accessToken", loginData["token"]);
        AddField("age", true);
    }

    protected override void Store(Session session, string id, long validUntil) =>
        session.SetFacebookSession(id, validUntil, PostData.Value<string>("accessToken")!);
}

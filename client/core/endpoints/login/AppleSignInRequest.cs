/*
 * Posts the Apple log-in data and, once LoginRequest has found a session id in the answer, hands
 * the session to its owner together with the posted token.
 */
namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with an Apple account, or ties the current account to it.</summary>
public sealed class AppleSignInRequest : LoginRequest
{
    private const string Tag = "sso";

    public AppleSignInRequest(IReadOnlyDictionary<string, string> loginData) : base(ApiEndpoints.SsoApple, true)
    {
        // A key that the log-in data lacks gives null here, where the indexer would throw.
        AddField("idToken", loginData.GetValueOrDefault("token"));
        AddField("appleUser", loginData.GetValueOrDefault("appleUserId"));
        AddField("givenName", loginData.GetValueOrDefault("givenName"));
        AddField("familyName", loginData.GetValueOrDefault("familyName"));
        AddField("email", loginData.GetValueOrDefault("email"));
        Log.Print("Apple SignInRequest", Tag);
    }

    protected override void Store(Session session, string id, long validUntil)
    {
        Log.Print("calling sso apple mapi-endpoint succeeded", Tag);
        // Reads back the field posted by the constructor, so the name idToken must change in both
        // places together.
        session.SetAppleSession(id, validUntil, PostData.Value<string>("idToken")!);
    }

    protected internal override void HandleError(RequestError requestError) =>
        Log.Print("calling sso apple mapi-endpoint failed " + requestError.Message, Tag);
}

/*
 * Posts the address and password and, when the answer brings a session, stores them with it.
 */
namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with an e-mail address and a password.</summary>
public sealed class EmailLoginRequest : LoginRequest
{
    public EmailLoginRequest(string? email, string? password) : base(ApiEndpoints.Login, false)
    {
        AddField("email", email);
        AddField("password", password);
    }

    /// <summary>
    /// Both values are read back from the posted fields, so the names must match the constructor's.
    /// </summary>
    protected override void Store(Session session, string id, long validUntil) =>
        session.SetEmailSession(id, validUntil, PostData.Value<string>("email")!, PostData.Value<string>("password")!);
}

namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with the token that an earlier app left on this device.</summary>
public sealed class KelvoMigrationLoginRequest : LoginRequest
{
    public KelvoMigrationLoginRequest(string token) : base(ApiEndpoints.LoginByMigrationToken, true) => AddField("token", token);

    // The flow that sends it takes the session itself, because the stored kind of log-in stays.
    protected override void Store(Session session, string id, long validUntil) { }
}

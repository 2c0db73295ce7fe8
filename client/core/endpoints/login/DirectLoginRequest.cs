using Source.Core.Data;

namespace Source.Network.Endpoints.Login;

/// <summary>Signs in with the hash of a link that the player was sent.</summary>
public sealed class DirectLoginRequest : LoginRequest
{
    public DirectLoginRequest(string directLoginHash) : base(ApiEndpoints.UserLogin, false)
    {
        AddField("type", "directLogin");
        AddField("dl", directLoginHash);
    }

    protected override void Store(Session session, string id, long validUntil) =>
        session.SetSession(id, validUntil, LoginType.Device, true);
}

using Source.Core.Data;

namespace Source.Network.Endpoints.Login;

/// <summary>Signs in the guest of this device, who is made on first sight.</summary>
public sealed class DeviceLoginRequest : LoginRequest
{
    public DeviceLoginRequest() : base(ApiEndpoints.QuickSignUp, false)
    {
        AddField("password", ApiServiceConfig.Current.QuickPlayPassword);
        AddField("age", true);
    }

    protected override void Store(Session session, string id, long validUntil) =>
        session.SetSession(id, validUntil, LoginType.Device, true);
}

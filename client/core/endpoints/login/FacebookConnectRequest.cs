namespace Source.Network.Endpoints.Login;

/// <summary>Ties the current account to a Facebook account.</summary>
public sealed class FacebookConnectRequest : FacebookLoginRequest
{
    public FacebookConnectRequest(IReadOnlyDictionary<string, string> loginData) : base(ApiEndpoints.FacebookConnect, true, loginData) =>
        NotTraceableInternalErrorCodes.Add(Session.LinkedToAnotherPlayer);
}

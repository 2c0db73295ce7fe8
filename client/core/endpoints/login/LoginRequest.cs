using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.Login;

/// <summary>Base of the requests that bring a session. An answer without one is a failure.</summary>
public abstract class LoginRequest(string path, bool addSession) : GenericRequest<LoginResponse>(path, addSession)
{
    protected sealed override LoginResponse? FinalizeResponse(LoginResponse response, JObject objectResponse, string jsonResponse) =>
        string.IsNullOrEmpty(response.Session?.Id) ? null : response;

    protected sealed override void HandleResponse(LoginResponse finalResponse) =>
        Store(App.Instance.Session, finalResponse.Session!.Id!, finalResponse.Session.ValidUntil);

    /// <summary>Hands the session to its owner together with what the player signed in with.</summary>
    protected abstract void Store(Session session, string id, long validUntil);
}

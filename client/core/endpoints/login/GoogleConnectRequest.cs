namespace Source.Network.Endpoints.Login;

/// <summary>Ties the current account to a Google account; the backend knows by itself whether it has to.</summary>
public sealed class GoogleConnectRequest(IReadOnlyDictionary<string, string> loginData) : GoogleLoginRequest(loginData);

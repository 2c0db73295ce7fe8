namespace Source.Network.Endpoints.Login;

/// <summary>The session that every way of signing in ends with.</summary>
public sealed class LoginResponse : BaseResponse
{
    public SessionData? Session { get; set; }

    public sealed class SessionData
    {
        public string? Id { get; set; }

        /// <summary>Kept as the backend gives it; only the backend decides what has expired.</summary>
        public long ValidUntil { get; set; }
    }
}

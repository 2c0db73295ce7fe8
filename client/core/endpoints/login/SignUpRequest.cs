namespace Source.Network.Endpoints.Login;

/// <summary>Gives the current guest an e-mail address and a password.</summary>
public sealed class SignUpRequest : GenericRequest<BaseResponse>
{
    public SignUpRequest(string email, string username, string password, bool newsletter) : base(ApiEndpoints.SignUp)
    {
        AddField("email", email);
        AddField("username", username);
        AddField("password", password);
        AddField("age", true);
        AddField("newsletter", newsletter);
    }
}

namespace Source.Network.Endpoints.Login;

/// <summary>Asks for a mail with which the player sets a new password.</summary>
public sealed class ForgotPasswordRequest : GenericRequest<BaseResponse>
{
    public ForgotPasswordRequest(string email) : base(ApiEndpoints.ForgotPassword) => AddField("email", email);
}

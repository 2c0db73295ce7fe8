using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Network.Endpoints.User;

/// <summary>The player as he is after a change of his account.</summary>
public sealed class UserSetResponse : BaseResponse
{
    public UserResponseData? User { get; set; }
}

/// <summary>Changes something about the account. An answer that does not say how the player is now counts as a failure.</summary>
public abstract class UserSetRequest(string path) : GenericRequest<UserSetResponse>(path)
{
    /// <summary>What the client knew about purses and level when it asked.</summary>
    private readonly int _newsBefore = App.Instance.Data.User.News;

    protected override UserSetResponse? FinalizeResponse(UserSetResponse response, JObject objectResponse, string jsonResponse) =>
        string.IsNullOrEmpty(response.User?.Id) ? null : response;

    protected override void HandleResponse(UserSetResponse finalResponse) => App.Instance.Data.User.Set(finalResponse.User!, _newsBefore);
}

public sealed class UserSetNewsLetterRequest : UserSetRequest
{
    public UserSetNewsLetterRequest(bool status) : base(ApiEndpoints.UserSetNewsLetter) => AddField("newsletter", status ? "1" : "0");
}

/// <summary>The account will be deleted after some days; until then the player may change his mind.</summary>
public sealed class UserDeleteAccountRequest() : UserSetRequest(ApiEndpoints.UserDeleteAccount);

public sealed class UserCancelDeleteAccountRequest() : UserSetRequest(ApiEndpoints.UserCancelDeleteAccount);

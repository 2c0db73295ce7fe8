/*
 * Sends a new locale for the account and, once the answer is handled, writes the same locale into
 * the local player record. A failed call only logs, so the record keeps its old language.
 */
namespace Source.Network.Endpoints.User;

/// <summary>Changes the language of the account; the texts follow the player record.</summary>
public sealed class UserSetLocaleRequest : GenericRequest<BaseResponse>
{
    private readonly string _localeLong;

    public UserSetLocaleRequest(string localeLong) : base(ApiEndpoints.UserSetLocale)
    {
        // Only the length is tested: "de_DE" passes, while "de" throws before anything is sent.
        if (localeLong.Length != 5)
            throw new ArgumentException($"The locale ({localeLong}) was not formatted correctly!", nameof(localeLong));
        _localeLong = localeLong;
        AddField("locale", localeLong);
    }

    protected override void HandleResponse(BaseResponse finalResponse) => App.Instance.Data.User.LocaleLong = _localeLong;

    protected internal override void HandleError(RequestError requestError) => Log.Error("Couldn't change language to: " + _localeLong);
}

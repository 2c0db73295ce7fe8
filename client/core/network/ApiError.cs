namespace Source.Core.Network;

/// <summary>Everything known about a failed request, as one log text without secrets.</summary>
public sealed record ApiError(string Message, string Raw, string URL, string PostData)
{
    public const int LoggedAnswerLength = 4000;

    public ApiError(string message, BaseRequest request, string url, string answer = "")
        : this(message, Secrets.Mask(answer.Truncate(LoggedAnswerLength)), url, request.PostData.ToJsonDataSave()) { }

    public override string ToString() => $"{Message} \nRaw: {Raw}: \nURL: {URL} \nPost: {PostData}";
}

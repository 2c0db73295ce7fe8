namespace Source.Core.Network.Request;

/// <summary>Why a request failed: in the transfer, in its answer or by the backend's decision.</summary>
/// <param name="HttpStatus">Status of the answer; -1 when none arrived.</param>
/// <param name="Response">The raw answer. It may hold credentials: never log it unmasked.</param>
/// <param name="ErrorStatusCode">
/// The backend's error code, 406 for maintenance, the HTTP status for unusable answers, 0 without an answer.
/// </param>
public sealed record RequestError(int HttpStatus, string Message, string Response, int ErrorStatusCode)
{
    public const int Maintenance = 406;

    /// <summary>The player has read of the lost connection and wants to try again.</summary>
    public bool WasShown { get; init; }

    public override string ToString() => $"{Message} (code {ErrorStatusCode}, status {HttpStatus})";
}

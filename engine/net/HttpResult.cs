using System.Text;

namespace Engine;

/// <summary>How a transfer ended. An answer of any status counts as finished.</summary>
public enum HttpState { Finished, Failed, Aborted, ConnectTimedOut, TimedOut }

/// <summary>The end of one transfer: the answer, or the reason why there is none.</summary>
public sealed class HttpResult
{
    public required Uri Address { get; init; }
    public required HttpState State { get; init; }
    public int Status { get; init; }
    public byte[] Body { get; init; } = [];

    /// <summary>Where a redirecting answer points to; some servers encode the whole address. It is never followed here: the caller decides.</summary>
    public Uri? Redirect { get; init; }

    public Exception? Exception { get; init; }

    /// <summary>The server hung up before it had answered.</summary>
    public bool ServerClosed { get; init; }

    public bool IsSuccess => State == HttpState.Finished && Status is >= 200 and < 300 or 304;
    public bool IsTimeOut => State is HttpState.TimedOut or HttpState.ConnectTimedOut;
    public string Text => Encoding.UTF8.GetString(Body).TrimStart('\uFEFF');
}

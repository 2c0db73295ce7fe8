using System.Net;
using System.Net.Http.Headers;

namespace Engine;

/// <summary>
/// Sends HTTP requests. A transfer never throws: whatever happens is told by its result, which an awaiting
/// caller on the main thread gets through the main-thread queue.
/// </summary>
public sealed class Http(TimeSpan connectLimit)
{
    /// <summary>The sender that everybody uses, so that connections are reused.</summary>
    public static readonly Http Shared = new(TimeSpan.FromSeconds(7));

    public static readonly TimeSpan DownloadLimit = TimeSpan.FromMinutes(1);

    private const int MaxAnswerBytes = 256 << 20;

    private readonly HttpClient _client = new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        ConnectTimeout = connectLimit,
        // Shorter than servers keep idle connections, and new often enough to follow a server that moved.
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(30),
        PooledConnectionLifetime = TimeSpan.FromMinutes(10),
        UseCookies = false,
    })
    {
        MaxResponseContentBufferSize = MaxAnswerBytes,
        Timeout = Timeout.InfiniteTimeSpan,
    };

    public Task<HttpResult> GetAsync(Uri address, CancellationToken cancel = default) =>
        SendAsync(HttpMethod.Get, address, null, DownloadLimit, cancel);

    public Task<HttpResult> PostAsync(Uri address, byte[] body, string contentType, TimeSpan limit, CancellationToken cancel = default) =>
        SendAsync(HttpMethod.Post, address, new Upload(body, contentType), limit, cancel);

    private async Task<HttpResult> SendAsync(HttpMethod method, Uri address, Upload? upload, TimeSpan limit, CancellationToken cancel)
    {
        using var request = new HttpRequestMessage(method, address) { Content = upload };
        using var time = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        time.CancelAfter(limit);
        try
        {
            using var answer = await _client.SendAsync(request, time.Token).ConfigureAwait(false);
            return new HttpResult
            {
                Address = address,
                State = HttpState.Finished,
                Status = (int)answer.StatusCode,
                Body = await answer.Content.ReadAsByteArrayAsync(CancellationToken.None).ConfigureAwait(false),
                Redirect = answer.Headers.Location is { } target ? new Uri(address, target) : null,
            };
        }
        catch (OperationCanceledException e)
        {
            // The two limits may be equal: what was never sent was still waiting for its connection.
            var connecting = !time.IsCancellationRequested || upload is { Started: false };
            var state = cancel.IsCancellationRequested ? HttpState.Aborted : connecting ? HttpState.ConnectTimedOut : HttpState.TimedOut;
            return new HttpResult { Address = address, State = state, Exception = e };
        }
        catch (Exception e)
        {
            var closed = e is HttpRequestException { HttpRequestError: HttpRequestError.ResponseEnded };
            return new HttpResult { Address = address, State = HttpState.Failed, Exception = e, ServerClosed = closed };
        }
    }

    /// <summary>A request body that knows whether a connection has begun to take it.</summary>
    private sealed class Upload : ByteArrayContent
    {
        public Upload(byte[] body, string contentType) : base(body) => Headers.ContentType = MediaTypeHeaderValue.Parse(contentType);

        public bool Started { get; private set; }

        protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancel)
        {
            Started = true;
            return base.SerializeToStreamAsync(stream, context, cancel);
        }
    }
}

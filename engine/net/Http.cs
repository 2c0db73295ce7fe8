using System.Diagnostics;
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;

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

    private static readonly TimeSpan SilenceLimit = TimeSpan.FromSeconds(7), ShortestPause = TimeSpan.FromSeconds(0.1);

    private const int MaxAnswerBytes = 256 << 20;

    private readonly HttpClient _client = new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        ConnectTimeout = connectLimit,
        // Shorter than servers keep idle connections, and new often enough to follow a server that moved.
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(30),
        PooledConnectionLifetime = TimeSpan.FromMinutes(10),
        Proxy = new OutsideProxy(HttpClient.DefaultProxy),
        UseCookies = false,
    })
    {
        MaxResponseContentBufferSize = MaxAnswerBytes,
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>Seconds after which a host that is still making a file has to say so: fewer than the limit of silence.</summary>
    internal int Patience { get; init; } = 4;

    public Task<HttpResult> GetAsync(Uri address, CancellationToken cancel = default) =>
        SendAsync(HttpMethod.Get, address, null, DownloadLimit, cancel);

    /// <summary>Fetches a large file. The limit counts for each silence, not for the whole; longer answers than expected fail.</summary>
    /// <param name="received">Told the number of bytes so far, from any thread.</param>
    public async Task<HttpResult> DownloadAsync(Uri address, long maxBytes, Action<long> received, CancellationToken cancel = default)
    {
        using var silence = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        silence.CancelAfter(SilenceLimit);
        try
        {
            using var answer = await BeginDownloadAsync(address, silence).ConfigureAwait(false);
            using var body = new MemoryStream();
            using var stream = await answer.Content.ReadAsStreamAsync(silence.Token).ConfigureAwait(false);
            var part = new byte[64 << 10];
            for (int count; (count = await stream.ReadAsync(part, silence.Token).ConfigureAwait(false)) > 0;)
            {
                body.Write(part, 0, count);
                if (body.Length > maxBytes) throw new InvalidDataException($"The answer is longer than {maxBytes} bytes.");
                silence.CancelAfter(SilenceLimit);
                received(body.Length);
            }
            return new HttpResult { Address = address, State = HttpState.Finished, Status = (int)answer.StatusCode, Body = body.ToArray() };
        }
        catch (OperationCanceledException e)
        {
            var state = cancel.IsCancellationRequested ? HttpState.Aborted : HttpState.TimedOut;
            return new HttpResult { Address = address, State = state, Exception = e };
        }
        catch (Exception e)
        {
            return new HttpResult { Address = address, State = HttpState.Failed, Exception = e };
        }
    }

    /// <summary>A host may still be making the file. It says so before its silence gets too long, and is asked again.</summary>
    private async Task<HttpResponseMessage> BeginDownloadAsync(Uri address, CancellationTokenSource silence)
    {
        long start = Stopwatch.GetTimestamp();
        while (true)
        {
            using var request = new HttpRequestMessage(HttpMethod.Get, address) { Headers = { { "Prefer", $"wait={Patience}" } } };
            var answer = await _client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, silence.Token).ConfigureAwait(false);
            if (answer is not { StatusCode: HttpStatusCode.ServiceUnavailable, Headers.RetryAfter.Delta: { } pause }) return answer;
            if (pause < ShortestPause) pause = ShortestPause;
            if (Stopwatch.GetElapsedTime(start) + pause > DownloadLimit) return answer;
            answer.Dispose();
            silence.CancelAfter(pause + SilenceLimit);
            await Task.Delay(pause, silence.Token).ConfigureAwait(false);
        }
    }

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
                Redirect = answer.Headers.Location is { } target ? new Uri(address, Uri.UnescapeDataString(target.OriginalString)) : null,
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
            var closed = e is HttpRequestException { HttpRequestError: HttpRequestError.ResponseEnded }
                || e.GetBaseException() is SocketException { SocketErrorCode: SocketError.ConnectionReset };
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

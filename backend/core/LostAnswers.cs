using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Backend.Core;

/// <summary>An answer on its way to a client.</summary>
internal sealed class Delivery(string call, ClientLine line, DateTimeOffset time)
{
    private readonly TaskCompletionSource<bool> _hasFailed = new(TaskCreationOptions.RunContinuationsAsynchronously);

    public string Call => call;
    public DateTimeOffset Time => time;

    /// <summary>What the client must not miss. A call that changed nothing has none: it can be answered anew.</summary>
    public byte[]? Answer { get; set; }

    /// <summary>The client has left already. He may have called again elsewhere, so this call is none any more.</summary>
    public bool IsAbandoned => line.IsClosed;

    /// <summary>Sends the answer, and sees whether somebody is there to take it.</summary>
    public async Task Send(Func<Task> send)
    {
        var isAlone = IsAbandoned;
        await send();
        if (isAlone || line.HasFailed) End(hasFailed: true);
    }

    /// <summary>Waits until the answer is sent, and tells whether the client missed it.</summary>
    public async Task<bool> IsLost() => await _hasFailed.Task || await line.WasReset();

    public void End(bool hasFailed) => _hasFailed.TrySetResult(hasFailed);
}

/// <summary>
/// Clients send a call again when its answer got lost. The answer is kept for a while and given to the next identical call,
/// so nothing is done twice; and since only an answer that did not arrive is given again, two wanted purchases stay two.
/// </summary>
internal sealed class LostAnswers(TimeProvider clock)
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromSeconds(30);

    private readonly Dictionary<string, Delivery> _deliveries = [];
    private DateTimeOffset _lastCleaning;

    /// <summary>Begins to answer a call. The delivery has its answer already when that of the same call got lost.</summary>
    public async Task<Delivery> Begin(HttpContext http, string path, ReadOnlyMemory<byte> body)
    {
        var line = http.Features.Get<ClientLine>()!;
        var call = Name(path, body.Span);
        Delivery? before = null;
        var isLost = false;
        while (true)
        {
            lock (_deliveries)
            {
                // Who calls again on the same line has read what came before.
                if (line.Last is { } read) Forget(read);
                var now = clock.GetUtcNow();
                CleanUp(now);
                var present = _deliveries.GetValueOrDefault(call);
                if (present == before)
                {
                    var delivery = new Delivery(call, line, now) { Answer = isLost ? before!.Answer : null };
                    _deliveries[call] = line.Last = delivery;
                    http.Features.Set(delivery);
                    return delivery;
                }
                before = present;
            }
            // While the same call is being answered, nobody knows yet what this one wants.
            isLost = before != null && await before.IsLost();
        }
    }

    /// <summary>Sees how an answer ends. It surrounds everything that could keep it from the client.</summary>
    public async Task Watch(HttpContext http, RequestDelegate next)
    {
        var hasFailed = true;
        try
        {
            await next(http);
            hasFailed = !http.Response.HasStarted;
        }
        finally
        {
            if (http.Features.Get<Delivery>() is { } delivery)
            {
                if (delivery.Answer == null) Forget(delivery);
                delivery.End(hasFailed);
            }
        }
    }

    private static string Name(string path, ReadOnlySpan<byte> body) =>
        path.ToLowerInvariant() + " " + Convert.ToHexString(SHA256.HashData(body));

    private void Forget(Delivery delivery)
    {
        lock (_deliveries)
            if (_deliveries.GetValueOrDefault(delivery.Call) == delivery) _deliveries.Remove(delivery.Call);
    }

    private void CleanUp(DateTimeOffset now)
    {
        if (now - _lastCleaning < Lifetime / 30) return;
        _lastCleaning = now;
        foreach (var old in _deliveries.Values.Where(delivery => now - delivery.Time > Lifetime).ToList()) _deliveries.Remove(old.Call);
    }
}

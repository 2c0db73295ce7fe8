/*
 * Sends commands to a browser as JSON and matches its answers to them by number. CallAsync files a
 * waiting task under a new id and Send queues the bytes, which the Write thread puts on the pipe;
 * the Read thread cuts the incoming bytes into messages, and Take completes the waiting task or
 * raises Happened. The token of _gone ties it all together: once it is cancelled, by Dispose or by
 * the end of the answers, waiting calls fail, the writer stops and new commands are dropped.
 */
using System.Buffers;
using System.Collections.Concurrent;
using System.Text.Json;

namespace Engine;

/// <summary>The browser refused a command, or is gone.</summary>
internal sealed class DevToolsException(string message) : BrowserException(message);

/// <summary>Speaks with a browser through two pipes: JSON messages that end with a zero byte.</summary>
internal sealed class DevTools : IDisposable
{
    /// <summary>
    /// The parameters are valid only during the call, since their document is disposed afterwards;
    /// a handler that keeps them must Clone them. The session is null when the message names none.
    /// </summary>
    public delegate void EventHandler(string method, string? session, JsonElement parameters);

    private readonly Stream _commands, _answers;
    private readonly ConcurrentDictionary<int, TaskCompletionSource<JsonElement>> _calls = new();
    private readonly BlockingCollection<byte[]> _outgoing = [];
    private readonly CancellationTokenSource _gone = new();
    private int _lastId;

    public DevTools(Stream commands, Stream answers)
    {
        (_commands, _answers) = (commands, answers);
        new Thread(Read) { IsBackground = true, Name = "browser answers" }.Start();
        // A browser that hangs stops reading; the client must not wait for it.
        new Thread(Write) { IsBackground = true, Name = "browser commands" }.Start();
    }

    /// <summary>What happens in the browser; on a thread of its own.</summary>
    public event EventHandler? Happened;

    /// <summary>A command whose answer matters.</summary>
    public async Task<JsonElement> CallAsync(string method, object? parameters = null, string? session = null)
    {
        int id = Interlocked.Increment(ref _lastId);
        // Filed before sending, or a quick answer would find no entry and be lost. Continuations
        // run asynchronously so that the caller's code can't hold up the reading thread.
        var answer = _calls[id] = new TaskCompletionSource<JsonElement>(TaskCreationOptions.RunContinuationsAsynchronously);
        // On a token that is already cancelled this runs at once, so a call made after the end
        // fails instead of waiting for ever.
        using var whenGone = _gone.Token.Register(() => answer.TrySetException(new DevToolsException("The browser is gone.")));
        Send(id, method, parameters, session);
        return await answer.Task.ConfigureAwait(false);
    }

    /// <summary>A command whose answer nobody needs. The browser works through all commands in order.</summary>
    public void Post(string method, object? parameters = null, string? session = null) => Send(Interlocked.Increment(ref _lastId), method, parameters, session);

    private void Send(int id, string method, object? parameters, string? session)
    {
        var message = new ArrayBufferWriter<byte>(256);
        using (var json = new Utf8JsonWriter(message))
        {
            json.WriteStartObject();
            json.WriteNumber("id", id);
            json.WriteString("method", method);
            if (session != null) json.WriteString("sessionId", session);
            if (parameters != null)
            {
                json.WritePropertyName("params");
                JsonSerializer.Serialize(json, parameters);
            }
            json.WriteEndObject();
        }
        // The zero byte ends the message. JSON text can't contain one, as the writer escapes it
        // within strings.
        message.Write("\0"u8);
        if (!_gone.IsCancellationRequested) _outgoing.Add(message.WrittenSpan.ToArray());
    }

    private void Write()
    {
        try
        {
            foreach (var message in _outgoing.GetConsumingEnumerable(_gone.Token))
            {
                _commands.Write(message);
                _commands.Flush();
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or OperationCanceledException)
        {
        }
    }

    private void Read()
    {
        byte[] buffer = new byte[1 << 18];
        int filled = 0, searched = 0;
        try
        {
            while (true)
            {
                // Leftovers are moved to the front after each read, so the buffer is full only
                // when a single unfinished message fills it. Without more room the next read would
                // ask for 0 bytes, get 0 and pass for the end of the pipe.
                if (filled == buffer.Length) Array.Resize(ref buffer, buffer.Length * 2);
                int read = _answers.Read(buffer, filled, buffer.Length - filled);
                if (read <= 0) break;
                filled += read;
                int start = 0;
                // Bytes before searched hold no zero of the current message, which begins at
                // start. With "abc", zero, "de", Take gets 3 bytes and "de" moves to the front,
                // leaving filled and searched at 2. When "f", zero follows, the search begins at
                // 2, finds length 1, and Take gets 2 + 1 - 0 = 3 bytes: "def".
                while (buffer.AsSpan(searched, filled - searched).IndexOf((byte)0) is >= 0 and var length)
                {
                    Take(buffer.AsMemory(start, searched + length - start));
                    start = searched += length + 1;
                }
                buffer.AsSpan(start, filled - start).CopyTo(buffer);
                searched = filled -= start;
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
        }
        // Fails the calls still waiting and ends the writer, which may be blocked on an empty
        // queue.
        _gone.Cancel();
    }

    private void Take(ReadOnlyMemory<byte> message)
    {
        // Disposed on return, while the caller of CallAsync reads its result later; that is why
        // the result is cloned.
        using var document = JsonDocument.Parse(message);
        var root = document.RootElement;
        if (!root.TryGetProperty("id", out var id))
        {
            Happened?.Invoke(root.GetProperty("method").GetString()!, root.TryGetProperty("sessionId", out var session) ? session.GetString() : null, root.GetProperty("params"));
            return;
        }
        // Answers to posted commands have no entry and end here, errors included.
        if (!_calls.TryRemove(id.GetInt32(), out var call)) return;
        if (root.TryGetProperty("error", out var error)) call.TrySetException(new DevToolsException(error.GetProperty("message").GetString()!));
        else call.TrySetResult(root.GetProperty("result").Clone());
    }

    /// <summary>Closes the pipes, which the browser takes as its end.</summary>
    public void Dispose()
    {
        // Comes before the pipes close, so that Send stops queueing and waiting calls get their
        // exception.
        _gone.Cancel();
        _commands.Dispose();
        _answers.Dispose();
    }
}

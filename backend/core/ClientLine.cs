using System.IO.Pipelines;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Connections.Features;

namespace Backend.Core;

/// <summary>
/// A client's connection. It knows whether the client left without reading all that was sent to him: then the system
/// resets the connection, while one that has served its purpose ends in order.
/// </summary>
internal sealed class ClientLine(Socket socket, IDuplexPipe pipe) : PipeReader, IDuplexPipe
{
    private readonly TaskCompletionSource<bool> _wasReset = new(TaskCreationOptions.RunContinuationsAsynchronously);

    PipeReader IDuplexPipe.Input => this;
    PipeWriter IDuplexPipe.Output => pipe.Output;

    /// <summary>The answer whose arrival is not certain yet.</summary>
    public Delivery? Last { get; set; }

    /// <summary>The client has closed his side, whatever he had read by then.</summary>
    public bool IsClosed => Ask(() => socket.Poll(0, SelectMode.SelectRead) && socket.Available == 0, otherwise: true);

    /// <summary>What was sent just now has met a client who had closed his side already.</summary>
    public bool HasFailed => Ask(() => socket.Poll(0, SelectMode.SelectError), otherwise: true);

    /// <summary>The client is gone and left something unread.</summary>
    public async Task<bool> WasReset() => IsClosed && await _wasReset.Task;

    public static ConnectionDelegate Watch(ConnectionDelegate next) => async connection =>
    {
        var line = new ClientLine(connection.Features.Get<IConnectionSocketFeature>()!.Socket, connection.Transport);
        connection.Features.Set(line);
        connection.Transport = line;
        try
        {
            await next(connection);
        }
        finally
        {
            line.FindOutHowItEnded();
        }
    };

    public override async ValueTask<ReadResult> ReadAsync(CancellationToken cancellationToken = default)
    {
        try
        {
            return await pipe.Input.ReadAsync(cancellationToken);
        }
        catch (ConnectionResetException)
        {
            _wasReset.TrySetResult(true);
            throw;
        }
    }

    public override bool TryRead(out ReadResult result) => pipe.Input.TryRead(out result);
    public override void AdvanceTo(SequencePosition consumed) => pipe.Input.AdvanceTo(consumed);
    public override void AdvanceTo(SequencePosition consumed, SequencePosition examined) => pipe.Input.AdvanceTo(consumed, examined);
    public override void CancelPendingRead() => pipe.Input.CancelPendingRead();

    public override void Complete(Exception? exception = null)
    {
        FindOutHowItEnded();
        pipe.Input.Complete(exception);
    }

    private void FindOutHowItEnded()
    {
        try
        {
            // Nobody may have read on after the end, and only reading tells how it came.
            pipe.Input.TryRead(out ReadResult _);
        }
        catch (ConnectionResetException)
        {
            _wasReset.TrySetResult(true);
        }
        catch (InvalidOperationException)
        {
            // Somebody was reading: the end did not come from the client.
        }
        _wasReset.TrySetResult(false);
    }

    private static bool Ask(Func<bool> question, bool otherwise)
    {
        try
        {
            return question();
        }
        catch (Exception e) when (e is ObjectDisposedException or SocketException)
        {
            return otherwise;
        }
    }
}

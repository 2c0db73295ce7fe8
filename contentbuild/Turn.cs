using System.Text;
using Engine;

namespace ContentBuild;

/// <summary>Lets one after the other do the same work, also when they are several programs on this machine.</summary>
internal sealed class Turn : IDisposable
{
    private readonly Mutex _mutex;

    /// <summary>Waits for it. The thread that has it gives it back.</summary>
    public Turn(string work)
    {
        // Each terminal is a session of its own.
        _mutex = new Mutex(false, "pellora-" + Catalogue.HashOf(Encoding.UTF8.GetBytes(work)), new NamedWaitHandleOptions { CurrentSessionOnly = false });
        try
        {
            _mutex.WaitOne();
        }
        catch (AbandonedMutexException)
        {
            // Whoever had it was ended; now it is this one's turn.
        }
    }

    public void Dispose()
    {
        _mutex.ReleaseMutex();
        _mutex.Dispose();
    }
}

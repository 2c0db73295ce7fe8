using Engine;

namespace Tests.Engine;

/// <summary>An empty world on the test's own thread.</summary>
public abstract class WorldTest : IDisposable
{
    protected WorldTest()
    {
        MainThread.Claim();
        Loop.Reset();
    }

    protected static void Frames(int count, double seconds = 1.0 / 60)
    {
        // Since the constructor the runner has put a context of its own before the world's, and would wait for ever for what no frame
        // brings to its end after the test.
        MainThread.Claim();
        for (int i = 0; i < count; i++) Loop.RunFrame(seconds);
    }

    public virtual void Dispose()
    {
        Loop.Reset();
        SynchronizationContext.SetSynchronizationContext(null);
        GC.SuppressFinalize(this);
    }
}

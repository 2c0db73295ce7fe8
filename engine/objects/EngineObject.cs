using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>Anything that can be destroyed: scene objects, their components and loaded assets.</summary>
public abstract class EngineObject
{
    // All ids are equally long, so that two of them side by side are unique as well.
    private static int _lastId = 1_000_000_000;

    /// <summary>Unique within the process and never used again.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref _lastId);

    public bool IsDestroyed { get; internal set; }
}

public static class EngineObjectExtensions
{
    /// <summary>False for nothing and for something destroyed. Long work asks this after every wait.</summary>
    public static bool IsAlive([NotNullWhen(true)] this EngineObject? something) => something is { IsDestroyed: false };
}

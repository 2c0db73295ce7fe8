namespace Source.Components.Testing;

/// <summary>Whether this program was built for developers. A player's build knows none of their signs.</summary>
public static class DebugBuild
{
    public static bool IsThis { get; internal set; } =
#if DEBUG
        true;
#else
        false;
#endif
}

namespace Source.Components.Testing;

/// <summary>Whether this program was built for developers. A player's build knows none of their signs.</summary>
public static class DebugBuild
{
#if DEBUG
    public static bool IsThis => true;
#else
    public static bool IsThis => false;
#endif
}

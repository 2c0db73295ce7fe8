namespace Source.Utils;

/// <summary>Bit flags in plain numbers.</summary>
public static class FlagsHelper
{
    /// <summary>Whether both share at least one bit.</summary>
    public static bool IsSet(int flags, int flag) => (flags & flag) != 0;

    public static bool IsSet<T>(T flags, T flag) where T : struct, Enum => (Convert.ToInt64(flags) & Convert.ToInt64(flag)) != 0;

    public static int Set(int flags, int flag) => flags | flag;

    public static int Unset(int flags, int flag) => flags & ~flag;
}

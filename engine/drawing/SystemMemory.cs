using System.Runtime.InteropServices;

namespace Engine;

/// <summary>How the system's library hands out the memory of pictures.</summary>
internal static partial class SystemMemory
{
    private const int MmapThreshold = -3, Large = 1 << 20;

    /// <summary>
    /// Large blocks go back to the system as soon as they are free. By itself the library keeps ever larger ones, and a screen's
    /// pictures leave holes behind that nobody fills.
    /// </summary>
    public static void GiveBackLargeBlocks()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            _ = SetOption(MmapThreshold, Large);
        }
        catch (Exception e) when (e is EntryPointNotFoundException or DllNotFoundException)
        {
            // Other libraries do so anyway.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}

using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>How the system's library hands out the memory of pictures.</summary>
public static partial class SystemMemory
{
    private const int MmapThreshold = -3, Large = 1 << 20;

    /// <summary>After many pictures have gone: what was kept for them goes, too. Takes some milliseconds beside the game.</summary>
    public static void ClearUp() => Task.Run(() =>
    {
        SKGraphics.PurgeResourceCache();
        // The sounds of closed screens wait for a full collection, which by itself comes late. This one runs beside the game.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        if (OperatingSystem.IsLinux()) Try(static () => Trim(0));
    });

    /// <summary>
    /// Large blocks go back to the system as soon as they are free. By itself the library keeps ever larger ones, and a screen's
    /// pictures leave holes behind that nobody fills.
    /// </summary>
    internal static void GiveBackLargeBlocks()
    {
        if (OperatingSystem.IsLinux()) Try(static () => SetOption(MmapThreshold, Large));
    }

    private static void Try(Func<int> call)
    {
        try
        {
            call();
        }
        catch (Exception e) when (e is EntryPointNotFoundException or DllNotFoundException)
        {
            // Other libraries do so anyway.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint left);
}

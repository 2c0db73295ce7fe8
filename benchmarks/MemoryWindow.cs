/*
 * Lends the engine one zeroed block of native memory to draw into, four bytes a pixel and rows
 * without gaps; showing a frame does nothing.
 */
using System.Runtime.InteropServices;
using Engine;

namespace Benchmarks;

/// <summary>A window that nobody sees, drawn like one without a graphics card.</summary>
internal sealed unsafe class MemoryWindow(int width, int height) : PresentTarget, IDisposable
{
    private readonly byte* _pixels = (byte*)NativeMemory.AllocZeroed((nuint)(width * height * 4));

    public override int Width => width;
    public override int Height => height;

    public override bool TryGetPixels(out nint pixels, out int bytesPerRow)
    {
        (pixels, bytesPerRow) = ((nint)_pixels, width * 4);
        return true;
    }

    public override void Show() { }

    /// <summary>
    /// Call it once, after the last drawing: pointers handed out earlier die here.
    /// </summary>
    public void Dispose() => NativeMemory.Free(_pixels);
}

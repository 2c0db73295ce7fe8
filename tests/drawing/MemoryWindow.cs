/*
 * Gives the engine a zeroed block of native memory to draw into, which At and Pixels read back.
 * Addresses and spans handed out are valid only until Dispose frees the block.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine;

namespace Tests.Drawing;

/// <summary>A window in memory whose pixels a test can read.</summary>
internal sealed unsafe class MemoryWindow(int width, int height) : PresentTarget, IDisposable
{
    private readonly byte* _pixels = (byte*)NativeMemory.AllocZeroed((nuint)(width * height * 4));

    public override int Width => width;
    public override int Height => height;
    public bool IsMinimised { get; set; }
    public override bool IsSeen => !IsMinimised;
    public int Shown { get; private set; }
    public ReadOnlySpan<byte> Pixels => new(_pixels, width * height * 4);

    /// <summary>Counted from the lower left, as everything in the engine.</summary>
    public Color At(Vector2 place)
    {
        // Rows are stored top first, so y is flipped: with a height of 720, y 0 reads row 719.
        // Each pixel takes four bytes, blue first.
        byte* pixel = _pixels + ((height - 1 - (int)place.Y) * width + (int)place.X) * 4;
        return new Color(pixel[2] / 255f, pixel[1] / 255f, pixel[0] / 255f);
    }

    public override bool TryGetPixels(out nint pixels, out int bytesPerRow)
    {
        (pixels, bytesPerRow) = ((nint)_pixels, width * 4);
        return true;
    }

    public override void Show() => Shown++;

    public void Dispose() => NativeMemory.Free(_pixels);
}

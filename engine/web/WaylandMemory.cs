using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Memory that the browser shares with the client: pictures lie in it one after the other.</summary>
internal sealed unsafe partial class WaylandMemory(int file, nint length)
{
    private const int ReadOnly = 1, Shared = 1;
    private nint _length = length;
    private byte* _start = Map(file, length);

    /// <summary>The pool itself and each picture in it.</summary>
    private int _users = 1;

    public void Join() => _users++;

    public void Leave()
    {
        if (--_users > 0) return;
        Unmap();
        CloseFile(file);
    }

    public void Resize(nint length)
    {
        Unmap();
        _start = Map(file, length);
        _length = length;
    }

    /// <summary>Nothing when the picture would reach beyond the memory.</summary>
    public byte* At(int offset, int bytesPerRow, int rows) =>
        _start != null && offset >= 0 && bytesPerRow > 0 && rows > 0 && offset + (long)bytesPerRow * rows <= _length ? _start + offset : null;

    private static byte* Map(int file, nint length)
    {
        var start = MapFile(null, length, ReadOnly, Shared, file, 0);
        return (nint)start == -1 ? null : start;
    }

    private void Unmap()
    {
        if (_start != null) UnmapFile(_start, _length);
        _start = null;
    }

    [LibraryImport("libc", EntryPoint = "mmap")]
    private static partial byte* MapFile(void* address, nint length, int protection, int flags, int file, nint offset);

    [LibraryImport("libc", EntryPoint = "munmap")]
    private static partial int UnmapFile(void* address, nint length);

    [LibraryImport("libc", EntryPoint = "close")]
    internal static partial int CloseFile(int file);
}

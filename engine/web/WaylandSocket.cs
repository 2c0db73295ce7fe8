/*
 * Turns a stream socket into Wayland messages and back. Receive adds bytes to _incoming and file
 * descriptors to _files; TryRead then cuts off one whole message at a time, and TryTakeFile hands
 * out the descriptors. Answers are built by Begin, Add and End, or by Say, and stay in _outgoing
 * until Send. There is no lock in here: WaylandClient reads on one thread only and writes under
 * the display's Gate. Free may come only after the last Receive has returned, while Close may
 * interrupt one.
 */
using System.Buffers.Binary;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>Reads and writes messages of the Wayland protocol, with the files that travel beside them.</summary>
internal sealed unsafe partial class WaylandSocket(Socket socket)
{
    /// <summary>
    /// The first three are Linux values: two error numbers and a flag that keeps received files
    /// from being inherited by started programs.
    /// </summary>
    private const int TryAgain = 11, Interrupted = 4, CloseOnExec = 0x40000000, MostFiles = 28;

    /// <summary>
    /// A message states its length in 16 bits, so even the longest, 65535 bytes, fits.
    /// </summary>
    private readonly byte[] _incoming = new byte[1 << 16];
    private readonly Queue<int> _files = new();
    /// <summary>
    /// Bytes from _read up to _filled have arrived but are not yet read.
    /// </summary>
    private int _filled, _read;
    private byte[] _outgoing = new byte[1 << 12];
    private int _written, _begun;

    /// <summary>Waits for more; false when the other side is gone.</summary>
    public bool Receive()
    {
        // Moves an unfinished message to the front to make room. With _read 88 and _filled 100, 12
        // bytes move and new ones follow at 12.
        _incoming.AsSpan(_read, _filled - _read).CopyTo(_incoming);
        (_filled, _read) = (_filled - _read, 0);
        byte* beside = stackalloc byte[sizeof(FileHeader) + MostFiles * sizeof(int)];
        fixed (byte* target = &_incoming[_filled])
        {
            while (true)
            {
                var part = new MemoryPart { Start = target, Length = _incoming.Length - _filled };
                // Built anew each turn, because the call overwrites BesideLength with the length
                // it received.
                var message = new SocketMessage { Parts = &part, PartCount = 1, Beside = beside, BesideLength = sizeof(FileHeader) + MostFiles * sizeof(int) };
                nint received = ReceiveMessage((int)socket.Handle, &message, CloseOnExec);
                if (received > 0)
                {
                    TakeFiles((FileHeader*)beside, message.BesideLength);
                    _filled += (int)received;
                    return true;
                }
                // Zero bytes mean that the other side closed; error 0 then leads to the false
                // below.
                int error = received == 0 ? 0 : Marshal.GetLastPInvokeError();
                // A handle that does not block reports that nothing is there, so Poll does the
                // waiting. An interrupted call is simply repeated.
                if (error == TryAgain) socket.Poll(-1, SelectMode.SelectRead);
                else if (error != Interrupted) return false;
            }
        }
    }

    private void TakeFiles(FileHeader* header, nint length)
    {
        if (length < sizeof(FileHeader)) return;
        var files = (int*)(header + 1);
        // The stated length includes the header: 24 bytes less a header of 16 leave 8, so two
        // files.
        for (int i = 0; i < (header->Length - sizeof(FileHeader)) / sizeof(int); i++) _files.Enqueue(files[i]);
    }

    /// <summary>The next whole message: whom it is for, what it asks, and its words.</summary>
    public bool TryRead(out uint target, out int request, out ReadOnlySpan<uint> words)
    {
        (target, request) = (0, 0);
        words = default;
        var rest = _incoming.AsSpan(_read, _filled - _read);
        if (rest.Length < 8) return false;
        uint head = BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]);
        // The upper half is the length with its 8 bytes of header, the lower half the request:
        // 0x000C0001 is request 1 with 12 bytes, so one word.
        int length = (int)(head >> 16);
        // An incomplete message stays where it is, as _read has not moved, until Receive brings
        // the rest.
        if (length < 8 || rest.Length < length) return false;
        _read += length;
        (target, request) = (BinaryPrimitives.ReadUInt32LittleEndian(rest), (int)(head & 0xffff));
        // The words lie in _incoming itself, so they hold only until the next Receive.
        words = MemoryMarshal.Cast<byte, uint>(rest[8..length]);
        return true;
    }

    /// <summary>
    /// Files come out in order of arrival, and whoever takes one must close it.
    /// </summary>
    public bool TryTakeFile(out int file) => _files.TryDequeue(out file);

    public WaylandSocket Begin(uint sender, int happening)
    {
        // Kept as an offset, not a pointer, since Add may replace the array. Only one message can
        // be open at a time.
        _begun = _written;
        return Add(sender).Add((uint)happening);
    }

    public WaylandSocket Add(uint word)
    {
        if (_written + 4 > _outgoing.Length) Array.Resize(ref _outgoing, _outgoing.Length * 2);
        BinaryPrimitives.WriteUInt32LittleEndian(_outgoing.AsSpan(_written), word);
        _written += 4;
        return this;
    }

    /// <summary>A text ends with a zero and fills whole words.</summary>
    public WaylandSocket Add(string text)
    {
        // The length counts the closing zero but not the padding: "page" gives 5, then 8 bytes, so
        // three words in all.
        int length = Encoding.UTF8.GetByteCount(text) + 1;
        var padded = new byte[(length + 3) & ~3];
        Encoding.UTF8.GetBytes(text, padded);
        Add((uint)length);
        foreach (uint word in MemoryMarshal.Cast<byte, uint>(padded)) Add(word);
        return this;
    }

    /// <summary>
    /// Fills in the length, left zero by Begin, in the upper half of the second word.
    /// </summary>
    public void End() => BinaryPrimitives.WriteUInt16LittleEndian(_outgoing.AsSpan(_begun + 6), (ushort)(_written - _begun));

    public void Say(uint sender, int happening, params ReadOnlySpan<uint> words)
    {
        Begin(sender, happening);
        foreach (uint word in words) Add(word);
        End();
    }

    public void Send()
    {
        try
        {
            if (_written > 0) socket.Send(_outgoing.AsSpan(0, _written));
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The reading side notices the end.
        }
        // Emptied after a failure too, or answers for a lost connection would pile up.
        _written = 0;
    }

    /// <summary>Ends the waiting in <see cref="Receive"/>.</summary>
    public void Close()
    {
        try
        {
            // Only shut down, not disposed: the reading thread may still be using the handle, and
            // this makes its call return.
            socket.Shutdown(SocketShutdown.Both);
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
        }
    }

    /// <summary>Once nobody reads any more.</summary>
    public void Free()
    {
        while (_files.TryDequeue(out int file)) WaylandMemory.CloseFile(file);
        socket.Dispose();
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct MemoryPart
    {
        public void* Start;
        public nint Length;
    }

    /// <summary>
    /// The order of fields is that of msghdr in libc, which the call reads directly; sequential
    /// layout adds the gaps between them.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct SocketMessage
    {
        public void* Name;
        public int NameLength;
        public MemoryPart* Parts;
        public nint PartCount;
        public void* Beside;
        public nint BesideLength;
        public int Flags;
    }

    /// <summary>
    /// Matches cmsghdr; the descriptors follow right behind it, where TakeFiles reads them.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct FileHeader
    {
        public nint Length;
        public int Level, Type;
    }

    /// <summary>
    /// Without SetLastError, Receive could not tell an empty socket from a broken one.
    /// </summary>
    [LibraryImport("libc", EntryPoint = "recvmsg", SetLastError = true)]
    private static partial nint ReceiveMessage(int socket, SocketMessage* message, int flags);
}

using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Who shuts down or logs off closes the window, too. Windows ends the program as soon as each of its windows has answered that it knows.
/// So an unseen one, with a thread of its own, keeps the answer back until the program has come to its end by itself.
/// </summary>
internal static unsafe partial class SessionEnd
{
    private const string Library = "user32";
    private const int EndSession = 0x16, Procedure = -4, MessageSize = 48;

    /// <summary>After the window library has begun, which first tells Windows how the program treats dense screens.</summary>
    public static void Watch() => new Thread(Listen) { IsBackground = true, Name = "Session" }.Start();

    private static void Listen()
    {
        nint window = CreateWindow(0, "Static", null, 0, 0, 0, 0, 0, 0, 0, 0, 0);
        SetWindowLong(window, Procedure, &Answer);
        byte* message = stackalloc byte[MessageSize];
        while (GetMessage(message, 0, 0, 0) > 0) DispatchMessage(message);
    }

    /// <param name="isSure">0 when another program kept the session from ending.</param>
    [UnmanagedCallersOnly]
    private static nint Answer(nint window, uint message, nint isSure, nint reason)
    {
        if (message != EndSession || isSure == 0) return AnswerAsUsual(window, message, isSure, reason);
        Window.Quit();
        Thread.Sleep(Timeout.Infinite);
        return 0;
    }

    [LibraryImport(Library, EntryPoint = "CreateWindowExW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint CreateWindow(
        uint look, string kind, string? title, uint style, int x, int y, int width, int height, nint parent, nint menu, nint program, nint state);

    [LibraryImport(Library, EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLong(nint window, int index, delegate* unmanaged<nint, uint, nint, nint, nint> value);

    [LibraryImport(Library, EntryPoint = "GetMessageW")]
    private static partial int GetMessage(byte* message, nint window, uint first, uint last);

    [LibraryImport(Library, EntryPoint = "DispatchMessageW")]
    private static partial nint DispatchMessage(byte* message);

    [LibraryImport(Library, EntryPoint = "DefWindowProcW")]
    private static partial nint AnswerAsUsual(nint window, uint message, nint word, nint more);
}

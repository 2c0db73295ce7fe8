using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// What the window library leaves out under X. A press is told twice there: by the mouse, and by the screen's pointer when the window manager
/// has let it pass; a quick tap would count as two clicks. Both tellings bear the same time, and only the first counts.
/// Another program may take the window away, and the desktop reads two names from it, of which the library sets one. Nor does the library
/// bring the window forward from another work space, or say when others cover it.
/// </summary>
internal static unsafe partial class XWindow
{
    private const string Library = "libX11.so.6";
    private const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5, VisibilityNotify = 15, DestroyNotify = 17, ClientMessage = 33;
    private const long VisibilityChanges = 1 << 16;
    private const long ToWindowManager = 1 << 19 | 1 << 20;

    private static long _now, _pressed, _released, _window;
    private static nint _display;

    /// <summary>The window was taken away, and whatever still asks for it may wait for ever.</summary>
    public static bool IsGone { get; private set; }

    /// <summary>Other windows hide all of it. Desktops that draw windows for themselves first never say so.</summary>
    public static bool IsCovered { get; private set; }

    /// <param name="name">What the desktop calls the window; it reads it when the window appears.</param>
    public static void Watch(SDL_Window* window, string name)
    {
        IsGone = IsCovered = false;
        if (!OperatingSystem.IsLinux() || !Environment.Is64BitProcess) return;
        var properties = SDL_GetWindowProperties(window);
        _window = SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        if (_window == 0) return;
        _display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        SDL_SetX11EventHook(&Note, 0);
        SDL_SetEventFilter(&IsNew, 0);
        // Else the first refusal ends the program on the spot, and nothing is saved.
        SetErrorHandler(&NoteRefusal);
        nint text = Marshal.StringToCoTaskMemUTF8(name);
        var names = (Instance: text, Class: text);
        SetClassHint(_display, _window, &names);
        Marshal.FreeCoTaskMem(text);
        Attributes now;
        if (GetAttributes(_display, _window, &now) != 0) SelectEvents(_display, _window, now.Events | VisibilityChanges);
    }

    /// <summary>To the work space where the player is: window managers turn to another one for him alone, not for a program.</summary>
    public static void ComeToPlayer()
    {
        if (_window == 0 || IsGone) return;
        const int one = 1, anyType = 0, byThePlayer = 2, bitsOfEachValue = 32;
        long root = FindRoot(_display), type, count, rest;
        int format;
        long* workSpace = null;
        GetProperty(_display, root, FindAtom(_display, "_NET_CURRENT_DESKTOP", false), 0, one, false, anyType, &type, &format, &count, &rest, &workSpace);
        if (workSpace == null) return;
        // As large as the display library's own record.
        var wish = stackalloc long[24];
        new Span<long>(wish, 24).Clear();
        (wish[0], wish[4], wish[5], wish[6]) = (ClientMessage, _window, FindAtom(_display, "_NET_WM_DESKTOP", false), bitsOfEachValue);
        (wish[7], wish[8]) = (*workSpace, byThePlayer);
        Free(workSpace);
        SendEvent(_display, root, false, ToWindowManager, wish);
    }

    /// <summary>The library takes back only one of the two wishes with which it has kept the screen lit.</summary>
    public static void LetScreenRest()
    {
        if (_window == 0 || IsGone || !NativeLibrary.TryLoad("libXss.so.1", out nint library)
            || !NativeLibrary.TryGetExport(library, "XScreenSaverSuspend", out nint keepLit)) return;
        ((delegate* unmanaged<nint, int, void>)keepLit)(_display, 0);
    }

    /// <summary>Sees what the display says before the window library makes something of it.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Note(nint state, nint told)
    {
        var header = (Header*)told;
        bool isButton = header->Type == GenericEvent && header->Kind is ButtonPress or ButtonRelease && header->Data != null;
        _now = isButton ? (long)header->Data->Time : 0;
        const int fullyObscured = 2;
        if (header->Type == VisibilityNotify && header->Window == _window) IsCovered = header->Visibility == fullyObscured;
        if (header->Type != DestroyNotify || header->Destroyed != _window) return true;
        IsGone = true;
        Window.Quit();
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int NoteRefusal(nint display, Refusal* refusal)
    {
        LogConsole.Warning($"The display refused a request ({refusal->Request}.{refusal->Part}, error {refusal->Error}).");
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool IsNew(nint state, SDL_Event* e) => _now == 0 || e->Type switch
    {
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN => Replace(ref _pressed),
        SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP => Replace(ref _released),
        _ => true,
    };

    private static bool Replace(ref long last)
    {
        bool isNew = last != _now;
        last = _now;
        return isNew;
    }

    [LibraryImport(Library, EntryPoint = "XSetErrorHandler")]
    private static partial nint SetErrorHandler(delegate* unmanaged[Cdecl]<nint, Refusal*, int> handler);

    [LibraryImport(Library, EntryPoint = "XSetClassHint")]
    private static partial int SetClassHint(nint display, long window, void* names);

    [LibraryImport(Library, EntryPoint = "XInternAtom", StringMarshalling = StringMarshalling.Utf8)]
    private static partial long FindAtom(nint display, string name, [MarshalAs(UnmanagedType.Bool)] bool onlyIfExists);

    [LibraryImport(Library, EntryPoint = "XDefaultRootWindow")]
    private static partial long FindRoot(nint display);

    [LibraryImport(Library, EntryPoint = "XSendEvent")]
    private static partial int SendEvent(nint display, long window, [MarshalAs(UnmanagedType.Bool)] bool propagate, long mask, long* message);

    [LibraryImport(Library, EntryPoint = "XGetWindowProperty")]
    private static partial int GetProperty(nint display, long window, long name, long from, long length, [MarshalAs(UnmanagedType.Bool)] bool delete,
        long wantedType, long* type, int* format, long* count, long* rest, long** value);

    [LibraryImport(Library, EntryPoint = "XGetWindowAttributes")]
    private static partial int GetAttributes(nint display, long window, Attributes* attributes);

    [LibraryImport(Library, EntryPoint = "XSelectInput")]
    private static partial int SelectEvents(nint display, long window, long mask);

    [LibraryImport(Library, EntryPoint = "XFree")]
    private static partial int Free(void* value);

    // What is read of the display library's records, laid out as on 64-bit systems.

    [StructLayout(LayoutKind.Explicit)]
    private struct Header
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(32)] public long Window;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(40)] public long Destroyed;
        [FieldOffset(40)] public int Visibility;
        [FieldOffset(48)] public DeviceEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit, Size = 136)]
    private struct Attributes
    {
        [FieldOffset(104)] public long Events;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct DeviceEvent
    {
        [FieldOffset(40)] public nuint Time;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct Refusal
    {
        [FieldOffset(32)] public byte Error;
        [FieldOffset(33)] public byte Request;
        [FieldOffset(34)] public byte Part;
    }
}

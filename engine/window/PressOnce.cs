using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// Under an X window manager a press is told twice: by the mouse, and by the screen's pointer when the manager has let it pass. The window
/// library takes a quick tap for two clicks then. Both tellings bear the same time, and only the first counts.
/// </summary>
internal static unsafe class PressOnce
{
    private const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    private static long _now, _pressed, _released;

    public static void Watch()
    {
        if (!OperatingSystem.IsLinux() || !Environment.Is64BitProcess) return;
        SDL_SetX11EventHook(&NoteTime, 0);
        SDL_SetEventFilter(&IsNew, 0);
    }

    /// <summary>Sees what the display says before the window library makes something of it.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool NoteTime(nint state, nint told)
    {
        var header = (GenericHeader*)told;
        bool isButton = header->Type == GenericEvent && header->Kind is ButtonPress or ButtonRelease && header->Data != null;
        _now = isButton ? (long)header->Data->Time : 0;
        return true;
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

    // What is read of the display library's records, laid out as on 64-bit systems.

    [StructLayout(LayoutKind.Explicit)]
    private struct GenericHeader
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public DeviceEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct DeviceEvent
    {
        [FieldOffset(40)] public nuint Time;
    }
}

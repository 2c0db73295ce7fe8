using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>The window cannot be opened on this machine; the message says why in one sentence for the player.</summary>
public sealed class WindowException(string message) : Exception(message);

/// <summary>The program's one window: brings input in, runs the frames at a steady rate and shows the picture.</summary>
public static unsafe class Window
{
    private const int SmallestWidth = 1024, SmallestHeight = 576, IconSize = 256;

    /// <summary>In nanoseconds, and in units of the desktop.</summary>
    private const ulong DoubleClickTime = 500_000_000;
    private const float DoubleClickWay = 8, DoubleTapWay = 32;

    /// <summary>Within this time a window that is maximised has told of its new size and why.</summary>
    private const double MaximiseSeconds = 0.5;

    /// <summary>
    /// Frames a second while nobody sees the window and something is under way, and milliseconds between two of them while nothing is:
    /// what the player comes back to is up to date.
    /// </summary>
    private const int UnseenFrameRate = 10, LongestRest = 1000;

    /// <summary>Width by height of the windows that screens are made for.</summary>
    private const float Narrowest = 3 / 2f, Widest = 7 / 3f;

    private static SDL_Window* _window;
    internal static unsafe SDL_Window* Handle => _window;
    private static WindowTarget? _target;
    private static volatile bool _isQuitting, _isAsleep;
    private static bool _hasFocus, _isInFrame;
    private static Vector2 _mouse;
    private static SDL_Rect _caret;
    private static (ulong Time, Vector2 Place) _lastPress;
    private static double _frameBegan, _placeNotedAt;
    private static WindowPlace _placeBefore;

    /// <summary>The player turned to the window (true) or away from it.</summary>
    public static event Action<bool>? FocusChanged;

    public static bool FullScreen
    {
        get => _window != null && (SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set
        {
            if (_window != null) SDL_SetWindowFullscreen(_window, value);
        }
    }

    /// <summary>Something runs that is watched without a touch: the screen stays on as long as the player has turned to the window.</summary>
    public static bool IsPlayed
    {
        get;
        set
        {
            field = value;
            if (_window != null) LetScreenRest();
        }
    }

    /// <summary>Brings the window before all others, also when it was minimised or on another work space.</summary>
    public static void Raise()
    {
        if (_window == null) return;
        XWindow.ComeToPlayer();
        if ((SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(_window);
        SDL_RaiseWindow(_window);
    }

    /// <summary>Where the player has put the window; still known when it is closed.</summary>
    public static WindowPlace Place { get; private set; }

    /// <summary>Opens the window. Width and height are in interface units, enlarged on dense screens and reduced on small ones.</summary>
    /// <param name="place">Where it was the last time. It counts in place of the size, as long as there is a screen.</param>
    public static void Open(string title, int width = 1280, int height = 720, WindowPlace? place = null)
    {
        _ = Task.Run(Skia.WarmUp);
        // Without this a picture drawn in memory takes a detour through OpenGL.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        SDL_SetHint(SDL_HINT_APP_NAME, title);
        // Desktops find the program's entry by it.
        SDL_SetHint(SDL_HINT_APP_ID, title.ToLowerInvariant());
        // Windows lets no program come forward by itself; here the player asked for it by starting the game again.
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1"u8);
        // Until something is played.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        // There is no Wayland without this folder; looking for it would only fill the terminal with complaints.
        if (OperatingSystem.IsLinux() && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")))
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        try
        {
            if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new WindowException($"{title} needs a display, but none can be opened ({SDL_GetError()}).");
        }
        catch (DllNotFoundException)
        {
            throw new WindowException($"{title} cannot load its window library for this system ({RuntimeInformation.RuntimeIdentifier}).");
        }
        if (OperatingSystem.IsWindows()) SessionEnd.Watch();
        SDL_Rect room;
        float density = Math.Max(1, SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay()));
        if (SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room) && room.w > 0)
            density = Math.Min(density, Math.Min((float)room.w / width, (float)room.h / height));
        (width, height) = (Math.Max(SmallestWidth, (int)(width * density)), Math.Max(SmallestHeight, (int)(height * density)));
        var before = place?.On(WindowPlace.Screens());
        if (before != null) (width, height) = (before.Value.Width, before.Value.Height);
        if (!TryOpenOnCard(title, width, height)) Display.PresentTo(_target = PixelTarget.Open(title, width, height, out _window));
        SDL_SetWindowMinimumSize(_window, SmallestWidth, SmallestHeight);
        SDL_SetWindowAspectRatio(_window, Narrowest, Widest);
        // Before the window tells of itself: it may be closed earlier, or begin maximised.
        Place = place ?? default;
        if (before is { } at) SDL_SetWindowPosition(_window, at.X, at.Y);
        if (OperatingSystem.IsWindows()) KeepTitleBarOnScreen();
        XWindow.Watch(_window, title.ToLowerInvariant());
        SDL_ShowWindow(_window);
        if (before is { IsMaximised: true }) SDL_MaximizeWindow(_window);
        Clipboard.Read = () => SDL_GetClipboardText() ?? "";
        Clipboard.Write = static text => SDL_SetClipboardText(text);
        Focus.Changed += FollowFocus;
    }

    /// <summary>Windows adds the title bar above what was asked for. Beyond the screen's edge nobody could move or close the window by it.</summary>
    private static void KeepTitleBarOnScreen()
    {
        int top, left, bottom, right, x, y, width, height;
        SDL_Rect room;
        if (!SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right)
            || !SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &room)) return;
        SDL_GetWindowPosition(_window, &x, &y);
        SDL_GetWindowSize(_window, &width, &height);
        float fit = Math.Min(1, Math.Min((float)(room.w - left - right) / width, (float)(room.h - top - bottom) / height));
        int narrower = (int)(width * fit), lower = (int)(height * fit);
        if (fit < 1) SDL_SetWindowSize(_window, narrower, lower);
        SDL_SetWindowPosition(_window, x + (width - narrower) / 2, Math.Max(y, room.y + top));
    }

    /// <summary>What title bar and task list show, from a picture file; without one, the system's own.</summary>
    public static void SetIcon(string path)
    {
        if (!File.Exists(path)) return;
        using var picture = SKBitmap.Decode(path, new SKImageInfo(IconSize, IconSize, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        if (picture == null) return;
        var surface = SDL_CreateSurfaceFrom(picture.Width, picture.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, picture.GetPixels(), picture.RowBytes);
        SDL_SetWindowIcon(_window, surface);
        SDL_DestroySurface(surface);
    }

    private static bool TryOpenOnCard(string title, int width, int height)
    {
        if (GlTarget.TryOpen(title, width, height, out _window) is not { } card) return false;
        try
        {
            Display.PresentTo(_target = card);
            return true;
        }
        catch (NotSupportedException e)
        {
            LogConsole.Warning($"Pictures are drawn without the graphics card: {e.Message}");
            card.Dispose();
            SDL_DestroyWindow(_window);
            return false;
        }
    }

    /// <summary>Runs frames until the player closes the window or the game quits.</summary>
    public static void Run()
    {
        // Ending the program from the terminal, or closing that, is a way of closing the window, too.
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitBySignal);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitBySignal);
        using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, QuitBySignal);
        SDL_AddEventWatch(&RunFrameWhileResizing, 0);
        MainThread.WorkCame += WakeUp;
        var pace = new FramePace(_frameBegan = Time.SinceStart);
        while (!_isQuitting)
        {
            ReadEvents();
            RunFrame();
            FollowCaret();
            bool isSeen = _target!.IsSeen;
            if (!isSeen && !IsAnythingUnderWay)
            {
                Sleep();
                continue;
            }
            double rest = pace.Next(_frameBegan, 1.0 / (isSeen ? Loop.TargetFrameRate : UnseenFrameRate)) - Time.SinceStart;
            if (rest <= 0) continue;
            if (Loop.IsInHurry) MainThread.WaitForWork(TimeSpan.FromSeconds(rest));
            else SDL_DelayNS((ulong)(rest * 1e9));
        }
        MainThread.WorkCame -= WakeUp;
        SDL_RemoveEventWatch(&RunFrameWhileResizing, 0);
        // Who closes the window leaves it.
        SetFocus(false);
        Loop.Quit();
        Close();
    }

    /// <summary>Something that must not stand still while nobody looks.</summary>
    private static bool IsAnythingUnderWay => IsPlayed || Loop.IsInHurry || MainThread.HasWork || SoundMixer.IsAnythingHeard;

    /// <summary>Until the system has something to tell, another thread has brought work, or the longest rest is over.</summary>
    private static void Sleep()
    {
        _isAsleep = true;
        // What came before that has woken nobody.
        if (!MainThread.HasWork && !_isQuitting) SDL_WaitEventTimeout(null, LongestRest);
        _isAsleep = false;
    }

    private static void WakeUp()
    {
        if (!_isAsleep) return;
        _isAsleep = false;
        var call = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
        SDL_PushEvent(&call);
    }

    private static void RunFrame()
    {
        // A frame may itself change the window's size.
        if (_isInFrame) return;
        _isInFrame = true;
        double now = Time.SinceStart, elapsed = now - _frameBegan;
        _frameBegan = now;
        Loop.RunFrame(elapsed);
        _isInFrame = false;
    }

    /// <summary>Some systems keep the program inside the reading of events as long as the player drags the window's edge.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool RunFrameWhileResizing(nint state, SDL_Event* e)
    {
        if (e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && e->window.data1 == 1) RunFrame();
        return true;
    }

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit()
    {
        _isQuitting = true;
        WakeUp();
    }

    private static void QuitBySignal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        Quit();
    }

    /// <summary>Opens a web or mail address, or a page of an application store, in the player's own program for it.</summary>
    public static bool OpenOutside(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" or "mailto" or "ms-windows-store" or "market" or "amzn"
        && SDL_OpenURL(uri.AbsoluteUri);

    private static void Close()
    {
        Display.PresentTo(null);
        Focus.Changed -= FollowFocus;
        (Clipboard.Read, Clipboard.Write) = (null, null);
        _target?.Dispose();
        if (!XWindow.IsGone)
        {
            SDL_DestroyWindow(_window);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        }
        _window = null;
        (_target, _isQuitting, _hasFocus) = (null, false, false);
    }

    private static void ReadEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT: _isQuitting = true; break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED: Display.ShowAgain(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_MOVED or SDL_EventType.SDL_EVENT_WINDOW_RESIZED
                    or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                    NotePlace();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED: SetFocus(true); break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: SetFocus(false); break;
                case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL_TOUCH_MOUSEID:
                    Input.MovePointer(_mouse = ToPixels(e.motion.x, e.motion.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when IsPrimary(e.button):
                    Input.PressPointer(_mouse = ToPixels(e.button.x, e.button.y), isSecond: IsSecond(e.button.timestamp, new(e.button.x, e.button.y), DoubleClickWay));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when IsPrimary(e.button):
                    Input.ReleasePointer(_mouse = ToPixels(e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    float sign = e.wheel.direction == SDL_MouseWheelDirection.SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
                    Input.TurnWheel(_mouse, new Vector2(e.wheel.x, e.wheel.y) * sign);
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                    Input.PressPointer(FingerPlace(e.tfinger), Finger(e.tfinger),
                        IsSecond(e.tfinger.timestamp, FingerPlace(e.tfinger) / SDL_GetWindowPixelDensity(_window), DoubleTapWay));
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_MOTION: Input.MovePointer(FingerPlace(e.tfinger), Finger(e.tfinger)); break;
                case SDL_EventType.SDL_EVENT_FINGER_UP: Input.ReleasePointer(FingerPlace(e.tfinger), Finger(e.tfinger)); break;
                case SDL_EventType.SDL_EVENT_FINGER_CANCELED: Input.LetGoOfAll(); break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN: PressKey(e.key); break;
                case SDL_EventType.SDL_EVENT_KEY_UP: Input.ReleaseKey(Keys.Translate(e.key.key)); break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT: Input.TypeText(e.text.GetText() ?? ""); break;
            }
        }
    }

    /// <summary>A maximised window keeps in mind where it was before, and one in full screen or minimised all of it.</summary>
    private static void NotePlace()
    {
        var flags = SDL_GetWindowFlags(_window);
        if ((flags & (SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MINIMIZED)) != 0) return;
        if ((flags & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0)
        {
            // X tells of the larger size first, and then that it is a maximised one.
            bool isTooLarge = Time.SinceStart - _placeNotedAt < MaximiseSeconds && _placeBefore != default;
            Place = (isTooLarge ? _placeBefore : Place) with { IsMaximised = true };
            return;
        }
        if (Time.SinceStart - _placeNotedAt >= MaximiseSeconds) _placeBefore = Place;
        _placeNotedAt = Time.SinceStart;
        int x, y, width, height;
        SDL_GetWindowPosition(_window, &x, &y);
        SDL_GetWindowSize(_window, &width, &height);
        Place = new WindowPlace(x, y, width, height, false);
    }

    private static void PressKey(SDL_KeyboardEvent pressed)
    {
        var key = Keys.Translate(pressed.key);
        bool alt = (pressed.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;
        if (key == Key.F11 || key == Key.Return && alt)
        {
            if (!pressed.repeat) FullScreen = !FullScreen;
        }
        else if (key != Key.None) Input.PressKey(key, pressed.repeat);
    }

    private static bool IsPrimary(SDL_MouseButtonEvent button) => button.Button == SDLButton.SDL_BUTTON_LEFT && button.which != SDL_TOUCH_MOUSEID;

    /// <summary>Of a double click or tap. The library's own count is too high where it is told of each press twice.</summary>
    private static bool IsSecond(ulong time, Vector2 place, float way)
    {
        var moved = Vector2.Abs(place - _lastPress.Place);
        bool isSecond = time - _lastPress.Time < DoubleClickTime && Math.Max(moved.X, moved.Y) < way;
        // A third one begins anew.
        _lastPress = isSecond ? default : (time, place);
        return isSecond;
    }

    private static Vector2 ToPixels(float x, float y)
    {
        float density = SDL_GetWindowPixelDensity(_window);
        return new Vector2(x * density, _target!.Height - y * density);
    }

    private static Vector2 FingerPlace(SDL_TouchFingerEvent finger) => new(finger.x * _target!.Width, (1 - finger.y) * _target.Height);

    /// <summary>0 is the mouse's number.</summary>
    private static int Finger(SDL_TouchFingerEvent finger) => (int)((ulong)finger.fingerID % int.MaxValue) + 1;

    private static void SetFocus(bool hasFocus)
    {
        if (_hasFocus == hasFocus) return;
        _hasFocus = hasFocus;
        LetScreenRest();
        if (!hasFocus) Input.LetGoOfAll();
        FocusChanged?.Invoke(hasFocus);
    }

    /// <summary>Not for who watches a game, but for a window that was left, and a lobby before which nobody sits.</summary>
    private static void LetScreenRest()
    {
        bool mayRest = !_hasFocus || !IsPlayed;
        if (SDL_ScreenSaverEnabled() == mayRest) return;
        if (!mayRest) SDL_DisableScreenSaver();
        else
        {
            SDL_EnableScreenSaver();
            XWindow.LetScreenRest();
        }
    }

    /// <summary>Only while something takes text: input methods and on-screen keyboards open with it.</summary>
    private static void FollowFocus()
    {
        if (Focus.WantsText) SDL_StartTextInput(_window);
        else SDL_StopTextInput(_window);
    }

    /// <summary>Input methods show what can be chosen beside the place where the player writes.</summary>
    private static void FollowCaret()
    {
        if (Focus.WritingPlace is not { } place) return;
        float density = SDL_GetWindowPixelDensity(_window);
        var caret = new SDL_Rect
        {
            x = (int)(place.X / density), y = (int)((_target!.Height - place.Max.Y) / density),
            w = (int)(place.Width / density), h = (int)(place.Height / density),
        };
        if ((caret.x, caret.y, caret.w, caret.h) == (_caret.x, _caret.y, _caret.w, _caret.h)) return;
        _caret = caret;
        SDL_SetTextInputArea(_window, &caret, 0);
    }
}

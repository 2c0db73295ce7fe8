using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// The machine's loudspeakers. Without any the game runs on in silence. An open device works all the time, so it rests while there is
/// nothing to hear.
/// </summary>
public static unsafe class SoundDevice
{
    private const int BytesPerFrame = 2 * sizeof(float);

    /// <summary>Seconds of silence before the device rests. Opening it takes a moment.</summary>
    private const double Patience = 20;

    private static readonly float[] Buffer = GC.AllocateArray<float>(2 * 4096, pinned: true);
    private static nint _stream;

    /// <summary>Opens or closes the device beside the game, and yields the stream that there is afterwards.</summary>
    private static Task<nint>? _change;
    private static double _lastWish;
    private static Vector2 _mouse;

    /// <summary>Starts the sound; false, with a line in the log, when there is no device.</summary>
    public static bool Open()
    {
        if (_stream != 0) return true;
        QuietenSystem();
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) Use(OpenStream());
        if (_stream == 0)
        {
            LogConsole.Warning($"There is no sound, because no sound device can be opened ({SDL_GetError()}).");
            return false;
        }
        _lastWish = Time.SinceStart;
        Loop.StepTweens += Follow;
        return true;
    }

    public static void Close()
    {
        Loop.StepTweens -= Follow;
        if (_change != null) _stream = _change.Result;
        _change = null;
        if (_stream != 0) CloseStream(_stream);
        Use(0);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>Closes the device after a long silence, and opens it for the next sound or when one is near.</summary>
    private static void Follow()
    {
        if (_change is { IsCompleted: false }) return;
        if (_change != null) Use(_change.Result);
        _change = null;
        bool isOpen = _stream != 0, isWanted = SoundMixer.IsAnythingHeard || IsClickNear(), isLongAgo = Time.SinceStart - _lastWish > Patience;
        // Where the device is gone, sounds go by unheard until the next attempt.
        SoundMixer.IsDeviceResting = !isOpen && isLongAgo;
        if (isWanted && (isOpen || isLongAgo)) _lastWish = Time.SinceStart;
        if (isWanted != isOpen && isLongAgo) _change = Task.Run(() => isOpen ? CloseStream(_stream) : OpenStream());
    }

    /// <summary>Who reaches for the mouse soon clicks, and hears it at once when the device is open by then.</summary>
    private static bool IsClickNear()
    {
        bool hasMoved = Pointers.MousePosition != _mouse;
        _mouse = Pointers.MousePosition;
        return hasMoved && SoundMixer.IsOn;
    }

    private static void Use(nint stream)
    {
        _stream = stream;
        SoundMixer.HasDevice = stream != 0;
        if (stream != 0) SDL_ResumeAudioStreamDevice((SDL_AudioStream*)stream);
    }

    private static nint OpenStream()
    {
        var form = new SDL_AudioSpec { channels = 2, format = SDL_AUDIO_F32, freq = SoundMixer.SampleRate };
        return (nint)SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &form, &Fill, 0);
    }

    private static nint CloseStream(nint stream)
    {
        SDL_DestroyAudioStream((SDL_AudioStream*)stream);
        return 0;
    }

    /// <summary>On a Linux machine without a sound card the system's library would fill the terminal with its own complaints.</summary>
    private static void QuietenSystem()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out nint library)
            && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint set))
        {
            ((delegate* unmanaged<delegate* unmanaged<nint, int, nint, int, nint, void>, int>)set)(&SayNothing);
        }
    }

    [UnmanagedCallersOnly]
    private static void SayNothing(nint file, int line, nint function, int error, nint format) { }

    /// <summary>Runs on the sound thread: it allocates nothing and waits for nobody.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint state, SDL_AudioStream* stream, int wanted, int total)
    {
        while (wanted > 0)
        {
            int frames = Math.Min(wanted / BytesPerFrame + 1, Buffer.Length / 2);
            SoundMixer.Render(Buffer.AsSpan(0, 2 * frames));
            SDL_PutAudioStreamData(stream, (nint)Unsafe.AsPointer(ref Buffer[0]), frames * BytesPerFrame);
            wanted -= frames * BytesPerFrame;
        }
    }
}

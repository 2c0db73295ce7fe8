using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The machine's loudspeakers. Without any the game runs on in silence.</summary>
public static unsafe class SoundDevice
{
    private const int BytesPerFrame = 2 * sizeof(float);

    private static SDL_AudioStream* _stream;
    private static readonly float[] Buffer = GC.AllocateArray<float>(2 * 4096, pinned: true);

    /// <summary>Starts the sound; false, with a line in the log, when there is no device.</summary>
    public static bool Open()
    {
        if (_stream != null) return true;
        QuietenSystem();
        var form = new SDL_AudioSpec { channels = 2, format = SDL_AUDIO_F32, freq = SoundMixer.SampleRate };
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &form, &Fill, 0);
        if (_stream == null)
        {
            LogConsole.Warning($"There is no sound, because no sound device can be opened ({SDL_GetError()}).");
            return false;
        }
        SoundMixer.HasDevice = true;
        SDL_ResumeAudioStreamDevice(_stream);
        return true;
    }

    public static void Close()
    {
        if (_stream == null) return;
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        SoundMixer.HasDevice = false;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>On a Linux machine without a sound card the system's library would fill the terminal with its own complaints.</summary>
    private static void QuietenSystem()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out nint library) && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint set))
            ((delegate* unmanaged<delegate* unmanaged<nint, int, nint, int, nint, void>, int>)set)(&SayNothing);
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

namespace Engine;

/// <summary>One clip that sounds. The main thread sets it, the sound thread plays it; neither ever waits for the other.</summary>
internal sealed class Voice(AudioClip clip)
{
    public const float Softest = 1e-5f;
    private const float Scale = 1f / 32768;

    private AudioMixerGroup _group = AudioMixer.MasterMixer.Groups[0];
    private volatile bool _paused, _stopped, _over;
    private volatile float _volume, _pitch;
    private volatile bool _loop;
    private double _position, _seek = -1;
    private float _gain = -1;

    /// <summary>What a stopped sound loses with each sample.</summary>
    private float _fall;

    public AudioMixerGroup Group => Volatile.Read(ref _group);
    public bool IsPaused { get => _paused; set => _paused = value; }
    public bool IsOver => _over || _stopped;

    /// <summary>Whether anybody could hear it now.</summary>
    public bool IsHeard => !_paused && !IsOver && Level > Softest;

    private float Level => _volume * Volatile.Read(ref _group).Gain * AudioListener.Volume * (_loop ? SoundMixer.LoopLevel : 1);
    public double Time => (Volatile.Read(ref _seek) is >= 0 and var wanted ? wanted : Volatile.Read(ref _position)) / clip.SampleRate;

    public void Set(AudioMixerGroup group, float volume, float pitch, bool loop)
    {
        Volatile.Write(ref _group, group);
        (_volume, _pitch, _loop) = (volume, pitch, loop);
    }

    public void Seek(double seconds) => Volatile.Write(ref _seek, Math.Clamp(seconds * clip.SampleRate, 0, clip.FrameCount));
    public void Stop() => _stopped = true;

    /// <summary>Adds its sound to a stereo buffer. False when it has ended.</summary>
    public bool Mix(Span<float> output)
    {
        double seek = Interlocked.Exchange(ref _seek, -1);
        double position = seek >= 0 ? seek : _position;
        bool silent = _paused || _stopped;
        float target = silent ? 0 : Level;
        // Levels glide over one buffer, since a jump would click; only a beginning starts at its full level.
        if (_gain < 0) _gain = target;
        if (_stopped && _group.FadeTime > 0)
        {
            if (_fall == 0) _fall = _gain / (_group.FadeTime * SoundMixer.SampleRate);
            target = Math.Clamp(_gain - _fall * output.Length / 2, 0, Level);
        }
        if (silent && _gain == 0)
        {
            Volatile.Write(ref _position, position);
            return End(_stopped);
        }
        int frames = output.Length / 2, count = clip.FrameCount;
        float glide = (target - _gain) / frames;
        double step = _pitch * clip.SampleRate / SoundMixer.SampleRate;
        bool over = count == 0;
        // Who has turned the music off pays nothing for it; it only goes on.
        bool isHeard = Math.Max(_gain, target) > Softest;
        for (int i = 0; i < frames && !over; i++)
        {
            while (position >= count && !over)
            {
                if (_loop) position -= count;
                else over = true;
            }
            if (over) break;
            _gain += glide;
            if (isHeard)
            {
                int at = (int)position;
                float part = (float)(position - at);
                output[2 * i] += Sample(at, 0, part) * _gain;
                output[2 * i + 1] += Sample(at, clip.Channels > 1 ? 1 : 0, part) * _gain;
            }
            position += step;
        }
        _gain = target;
        Volatile.Write(ref _position, position);
        return End(over || _stopped && target == 0);
    }

    private bool End(bool over)
    {
        if (over) _over = true;
        return !over;
    }

    /// <summary>The curve through four neighbouring samples; straight lines between them would dull the sound.</summary>
    private float Sample(int at, int channel, float part)
    {
        float a, b, c, d;
        // Nearly all of a clip has neighbours on both sides; looking for each of them would be most of what sound costs.
        if (at > 0 && at + 2 < clip.FrameCount)
        {
            int channels = clip.Channels;
            var near = clip.Samples.AsSpan((at - 1) * channels, 4 * channels);
            (a, b, c, d) = (near[channel] * Scale, near[channels + channel] * Scale, near[2 * channels + channel] * Scale, near[3 * channels + channel] * Scale);
        }
        else (a, b, c, d) = (Raw(at - 1, channel), Raw(at, channel), Raw(at + 1, channel), Raw(at + 2, channel));
        if (part == 0) return b;
        float slope = (c - a) / 2, next = (d - b) / 2, way = c - b;
        return b + part * (slope + part * (3 * way - 2 * slope - next + part * (slope + next - 2 * way)));
    }

    private float Raw(int at, int channel)
    {
        int count = clip.FrameCount;
        if ((uint)at >= (uint)count)
        {
            if (!_loop) return 0;
            at = (at + count) % count;
        }
        return clip.Samples[at * clip.Channels + channel] * Scale;
    }
}

/// <summary>Adds up all voices. The sound device calls it from its own thread; without a device the frame loop does, so that sounds still end.</summary>
internal static class SoundMixer
{
    public const int SampleRate = 48000;
    private const int MaxVoices = 64;

    private static readonly Voice?[] Voices = new Voice?[MaxVoices];
    private static readonly float[] Unheard = new float[2 * 1024];
    private static double _unheardDebt;

    /// <summary>Tunes and other sounds without an end are for who looks at the window. They fade away with it, and come back.</summary>
    public static volatile float LoopLevel = 1;
    private const float LoopFadeTime = 1;

    /// <summary>True while a device asks for sound.</summary>
    public static volatile bool HasDevice;

    /// <summary>The device is closed because there was nothing to hear. What is to be heard waits until it is open again.</summary>
    public static bool IsDeviceResting;

    /// <summary>The player has not turned off all sound.</summary>
    public static bool IsOn => AudioMixer.MasterMixer.Groups[0].Gain * AudioListener.Volume > Voice.Softest;

    public static bool IsAnythingHeard
    {
        get
        {
            foreach (var voice in Voices)
                if (voice is { IsHeard: true }) return true;
            return false;
        }
    }

    static SoundMixer()
    {
        Loop.StepTweens += FollowWindow;
        Loop.StepTweens += AdvanceUnheard;
    }

    public static Voice? Start(AudioClip clip, AudioMixerGroup group, float volume, float pitch, bool loop)
    {
        var voice = new Voice(clip);
        voice.Set(group, volume, pitch, loop);
        for (int i = 0; i < Voices.Length; i++)
            if (Interlocked.CompareExchange(ref Voices[i], voice, null) == null) return voice;
        // With so many at once, nobody hears that one is missing.
        return null;
    }

    public static bool IsHeard(AudioMixerGroup group, Voice? except)
    {
        foreach (var voice in Voices)
            if (voice is { IsOver: false, IsPaused: false } && voice != except && voice.Group == group) return true;
        return false;
    }

    /// <summary>Fills a buffer of left and right samples in turn.</summary>
    public static void Render(Span<float> output)
    {
        output.Clear();
        bool any = false;
        for (int i = 0; i < Voices.Length; i++)
        {
            if (Volatile.Read(ref Voices[i]) is not { } voice) continue;
            any = true;
            if (!voice.Mix(output)) Volatile.Write(ref Voices[i], null);
        }
        if (!any) return;
        // Loud moments are bent instead of cut off.
        foreach (ref float sample in output)
            if (Math.Abs(sample) > 0.8f) sample = Math.Sign(sample) * (0.8f + 0.2f * MathF.Tanh((Math.Abs(sample) - 0.8f) / 0.2f));
    }

    private static void FollowWindow()
    {
        float step = (float)Time.UnscaledDelta / LoopFadeTime;
        LoopLevel += Math.Clamp((Display.IsSeen ? 1 : 0) - LoopLevel, -step, step);
    }

    private static void AdvanceUnheard()
    {
        if (HasDevice || IsDeviceResting && IsAnythingHeard) return;
        _unheardDebt = Math.Min(_unheardDebt + Time.UnscaledDelta * SampleRate, SampleRate);
        while (_unheardDebt >= 1)
        {
            int frames = (int)Math.Min(_unheardDebt, Unheard.Length / 2);
            Render(Unheard.AsSpan(0, 2 * frames));
            _unheardDebt -= frames;
        }
    }
}

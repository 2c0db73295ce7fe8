namespace Engine;

/// <summary>Plays a clip. Hiding or destroying its object stops it.</summary>
public sealed class AudioSource : Component
{
    private AudioClip? _clip;
    private AudioMixerGroup _group = AudioMixer.MasterMixer.Groups[0];
    private float _volume = 1, _pitch = 1;
    private bool _loop;
    private Voice? _voice;

    /// <summary>Another clip ends the one that plays.</summary>
    [Authored]
    public AudioClip? Clip
    {
        get => _clip;
        set
        {
            if (_clip == value) return;
            Stop();
            _clip = value;
        }
    }

    public AudioMixerGroup Group
    {
        get => _group;
        set
        {
            _group = value;
            Update();
        }
    }

    /// <summary>The group by its name in the master mixer.</summary>
    [Authored]
    public string GroupName
    {
        get => _group.Name;
        set => Group = AudioMixer.MasterMixer.FindGroup(value) ?? throw new ArgumentException($"The mixer has no group '{value}'.");
    }

    /// <summary>From 0 to 1.</summary>
    [Authored]
    public float Volume
    {
        get => _volume;
        set
        {
            _volume = Math.Clamp(value, 0, 1);
            Update();
        }
    }

    /// <summary>Speed and height of the sound; 1 is the clip's own, 0 holds it.</summary>
    [Authored]
    public float Pitch
    {
        get => _pitch;
        set
        {
            _pitch = Math.Clamp(value, 0, 3);
            Update();
        }
    }

    [Authored]
    public bool Loop
    {
        get => _loop;
        set
        {
            _loop = value;
            Update();
        }
    }

    public bool IsPlaying => Current is { IsPaused: false };

    /// <summary>Whether another source plays in the same group.</summary>
    public bool HasCompany => SoundMixer.IsHeard(_group, Current);

    /// <summary>Seconds into the clip.</summary>
    public double Time
    {
        get => Current?.Time ?? 0;
        set => Current?.Seek(value);
    }

    private Voice? Current => _voice is { IsOver: false } ? _voice : null;

    /// <summary>From the beginning, or on from where it was paused.</summary>
    public void Play()
    {
        if (_clip == null || !IsActiveAndEnabled) return;
        if (Current is { IsPaused: true } paused) paused.IsPaused = false;
        else
        {
            Stop();
            _voice = SoundMixer.Start(_clip, _group, _volume, _pitch, _loop);
        }
    }

    public void Pause()
    {
        if (Current is { } voice) voice.IsPaused = true;
    }

    public void Stop()
    {
        _voice?.Stop();
        _voice = null;
    }

    private void Update() => Current?.Set(_group, _volume, _pitch, _loop);

    protected override void OnDisable() => Stop();
}

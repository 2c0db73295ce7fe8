namespace Engine;

/// <summary>One channel of the mixer. All but the first run through the first one.</summary>
public sealed class AudioMixerGroup
{
    private readonly AudioMixerGroup? _parent;
    private float _decibel, _gain = 1;

    internal AudioMixerGroup(string name, AudioMixerGroup? parent) => (Name, _parent) = (name, parent);

    public string Name { get; }

    /// <summary>Seconds in which a sound of this group falls silent when it is stopped. Music that breaks off startles.</summary>
    public float FadeTime { get; init; }

    /// <summary>0 leaves the sound as it is, -80 and below is silence.</summary>
    public float Decibel
    {
        get => _decibel;
        set
        {
            _decibel = value;
            _gain = value <= -80 ? 0 : MathF.Pow(10, value / 20);
        }
    }

    /// <summary>Whether anything plays in it.</summary>
    public bool IsHeard => SoundMixer.IsHeard(this, null);

    /// <summary>Read by the sound thread: a plain number, so that it never waits.</summary>
    internal float Gain => _gain * (_parent?.Gain ?? 1);

    public override string ToString() => Name;
}

/// <summary>Named groups of sounds with a level each.</summary>
public sealed class AudioMixer
{
    private AudioMixer(string name, string first, params string[] others)
    {
        Name = name;
        var master = new AudioMixerGroup(first, null);
        Groups = [master, .. others.Select(other => new AudioMixerGroup(other, master) { FadeTime = other == "Music" ? 0.8f : 0 })];
    }

    /// <summary>The mixer that all sounds of the program run through.</summary>
    public static AudioMixer MasterMixer { get; } =
        new("MasterMixer", "Master", "Slots", "Music", "SFX", "SFXReverb", "Notifications", "Events", "DBC");

    public string Name { get; }
    public IReadOnlyList<AudioMixerGroup> Groups { get; }

    public AudioMixerGroup? FindGroup(string name) => Groups.FirstOrDefault(group => group.Name == name);

    /// <summary>A group's level in decibels, under the group's name. False when there is no such group.</summary>
    public bool TryGetLevel(string parameter, out float decibel)
    {
        var group = FindGroup(parameter);
        decibel = group?.Decibel ?? 0;
        return group != null;
    }

    public bool SetLevel(string parameter, float decibel)
    {
        if (FindGroup(parameter) is not { } group) return false;
        group.Decibel = decibel;
        return true;
    }
}

/// <summary>The player's ear: one volume over everything.</summary>
public static class AudioListener
{
    /// <summary>0 is silence, 1 leaves the sound as it is.</summary>
    public static float Volume { get; set; } = 1;
}

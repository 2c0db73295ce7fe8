/*
 * Turns volumes from 0 to 1 into decibels for the mixer and back. The constructor reads the level
 * that the mixer has for each channel and keeps it as that channel's full volume, so the singleton
 * has to exist before other code moves those levels. Later reads ask the mixer again rather than a
 * stored number. Muting one channel lowers its mixer level and remembers the volume, while Muted
 * works on the listener and leaves the mixer alone.
 */
namespace Source.Core;

/// <summary>All sound levels of the client: volumes from 0 to 1, where 1 is the level that the mixer was made with.</summary>
public sealed class AudioManager
{
    /// <summary>
    /// The names are also the mixer's parameter and group names through ToString, so renaming one
    /// here cuts it off from the mixer.
    /// </summary>
    public enum Channel { Master, Slots, Music, SFX, SFXReverb, Notifications, Events, DBC }

    private sealed class ChannelProperties
    {
        public float VolumeRange;
        public bool Muted;

        /// <summary>Comes back when the channel is heard again.</summary>
        public float PreMuteVolume;
    }

    /// <summary>
    /// Stands in for 0, whose logarithm is minus infinity; with a range of 1 it gives -140 dB.
    /// </summary>
    private const float Silence = 0.0000001f;

    private readonly Dictionary<Channel, ChannelProperties> _channels;
    private bool _muted;

    private AudioManager() => _channels = Enum.GetValues<Channel>()
        .ToDictionary(channel => channel, channel => new ChannelProperties { VolumeRange = GetVolumeRaw(channel) });

    public static AudioManager Instance => field ??= new AudioManager();

    public AudioMixer MasterMixer => AudioMixer.MasterMixer;

    /// <summary>For sounds that others play, such as web pages.</summary>
    public event Action? MutedChanged;

    /// <summary>Silences everything without touching a channel's volume.</summary>
    public bool Muted
    {
        get => _muted;
        set
        {
            _muted = value;
            AudioListener.Volume = value ? 0 : 1;
            MutedChanged?.Invoke();
        }
    }

    public float MasterVolume { get => GetVolume(Channel.Master); set => SetVolume(Channel.Master, value); }
    public float SlotsVolume { get => GetVolume(Channel.Slots); set => SetVolume(Channel.Slots, value); }
    public float MusicVolume { get => GetVolume(Channel.Music); set => SetVolume(Channel.Music, value); }
    public float SFXVolume { get => GetVolume(Channel.SFX); set => SetVolume(Channel.SFX, value); }
    public float SFXReverbVolume { get => GetVolume(Channel.SFXReverb); set => SetVolume(Channel.SFXReverb, value); }
    public float NotificationsVolume { get => GetVolume(Channel.Notifications); set => SetVolume(Channel.Notifications, value); }
    public float EventsVolume { get => GetVolume(Channel.Events); set => SetVolume(Channel.Events, value); }
    public float DbcVolume { get => GetVolume(Channel.DBC); set => SetVolume(Channel.DBC, value); }

    /// <summary>
    /// A name that the mixer does not know counts as 0 dB, which is a raw volume of 1.
    /// </summary>
    public float GetDecibel(Channel channel) => MasterMixer.TryGetLevel(channel.ToString(), out float decibel) ? decibel : 0;

    public float GetVolumeRaw(Channel channel) => MathF.Pow(10, GetDecibel(channel) / 20);

    /// <summary>
    /// With a start level of -6.02 dB the range is 0.5; a mixer now at -12.04 dB has a raw volume
    /// of 0.25, so the result is 0.5.
    /// </summary>
    public float GetVolume(Channel channel) => GetVolumeRaw(channel) / _channels[channel].VolumeRange;

    public void SetVolume(Channel channel, float volume)
    {
        volume = Math.Clamp(volume, Silence, 1);
        var properties = _channels[channel];
        if (properties.Muted) properties.PreMuteVolume = volume;
        else MasterMixer.SetLevel(channel.ToString(), 20 * MathF.Log10(volume * properties.VolumeRange));
    }

    public bool IsChannelMuted(Channel channel) => _channels[channel].Muted;

    public void MuteChannel(Channel channel, bool mute)
    {
        var properties = _channels[channel];
        if (!mute) UnmuteChannel(channel);
        else if (!properties.Muted)
        {
            properties.PreMuteVolume = GetVolume(channel);
            // Must come before Muted is set, or SetVolume would overwrite PreMuteVolume with
            // silence and leave the mixer loud.
            SetVolume(channel, 0);
            properties.Muted = true;
        }
    }

    public void UnmuteChannel(Channel channel)
    {
        var properties = _channels[channel];
        if (!properties.Muted) return;
        // Cleared first, or SetVolume would only store the volume again.
        properties.Muted = false;
        SetVolume(channel, properties.PreMuteVolume);
    }

    public static AudioMixerGroup GetMixerGroup(Channel channel) => AudioMixer.MasterMixer.FindGroup(channel.ToString())!;
}

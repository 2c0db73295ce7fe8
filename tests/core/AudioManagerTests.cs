/*
 * Checks that muting a channel keeps its volume for later, and that muting everything works on the
 * listener instead.
 */
using Engine;
using Source.Core;
using static Source.Core.AudioManager;

namespace Tests.Core;

public class AudioManagerTests
{
    /// <summary>
    /// One instance serves all tests, so volumes left by one are seen by the next.
    /// </summary>
    private readonly AudioManager _audio = Instance;

    [Fact]
    public void AMutedChannelRemembersTheLastVolumeAskedFor()
    {
        _audio.MusicVolume = 0.5f;
        _audio.MuteChannel(Channel.Music, true);
        // Muting twice must not store the silence as the volume to return to.
        _audio.MuteChannel(Channel.Music, true);
        Assert.InRange(_audio.MusicVolume, 0, 0.000001f);
        _audio.UnmuteChannel(Channel.Music);
        Assert.Equal(0.5f, _audio.MusicVolume, 3);

        _audio.MuteChannel(Channel.Music, true);
        _audio.MusicVolume = 0.25f;
        Assert.InRange(_audio.MusicVolume, 0, 0.000001f);
        _audio.MuteChannel(Channel.Music, false);
        Assert.Equal(0.25f, _audio.MusicVolume, 3);
        // Volumes above 1 are cut to 1.
        _audio.MusicVolume = 7;
        Assert.Equal(1, _audio.MusicVolume, 3);
    }

    [Fact]
    public void SilencingEverythingTouchesNoChannel()
    {
        _audio.Muted = true;
        Assert.Equal(0, AudioListener.Volume);
        Assert.Equal(1, _audio.SFXVolume, 3);
        _audio.Muted = false;
        Assert.Equal(1, AudioListener.Volume);
    }
}

/*
 * Checks the mixer, sound sources and the reading of sound data without a real device. Source
 * makes a constant tone at half level, so that Heard can read the product of the volumes straight
 * from a rendered buffer. Frames moves the time of a source on, while Heard renders at once.
 * Volumes, groups and device state are static, so Dispose and the finally blocks put them back for
 * the next test.
 */
using System.Text;
using Engine;
using Tests.Drawing;
using Tests.Engine;

namespace Tests.Controls;

public class SoundTests : WorldTest
{
    private static AudioSource Source(double seconds = 1)
    {
        var samples = new short[(int)(48000 * seconds)];
        // 16384 is half of 32768, so the tone is heard as 0.5 at full volume.
        Array.Fill(samples, (short)16384);
        var source = new SceneObject("source").AddComponent<AudioSource>();
        source.Clip = new AudioClip("half", samples, 1, 48000);
        return source;
    }

    /// <summary>The last left sample of a buffer, when all levels have settled.</summary>
    private static float Heard()
    {
        var buffer = new float[512];
        // The first buffer takes the change of level. Left and right alternate, so the last left
        // sample is the one before the last.
        SoundMixer.Render(buffer);
        SoundMixer.Render(buffer);
        return MathF.Round(buffer[^2], 4);
    }

    public override void Dispose()
    {
        foreach (var group in AudioMixer.MasterMixer.Groups) group.Decibel = 0;
        AudioListener.Volume = 1;
        base.Dispose();
    }

    [Fact]
    public void VolumeGroupMasterAndListenerMultiply()
    {
        var source = Source();
        source.GroupName = "SFX";
        source.Play();
        Assert.Equal(0.5f, Heard());
        source.Volume = 0.5f;
        Assert.Equal(0.25f, Heard());
        // About -6.02 decibels halve the level, since 10 to the power of -6.0206 / 20 is 0.5. Each
        // step here therefore halves the value before, and the level of Music leaves a source in
        // SFX alone.
        Assert.True(AudioMixer.MasterMixer.SetLevel("SFX", -6.0206f));
        Assert.Equal(0.125f, Heard());
        AudioMixer.MasterMixer.SetLevel("Master", -6.0206f);
        Assert.Equal(0.0625f, Heard());
        AudioMixer.MasterMixer.SetLevel("Music", -80);
        Assert.Equal(0.0625f, Heard());
        AudioListener.Volume = 0;
        Assert.Equal(0, Heard());
    }

    [Fact]
    public void ASoundEndsPausesLoopsAndFallsSilentWithItsObject()
    {
        var source = Source(0.5);
        source.Play();
        Frames(20);
        source.Pause();
        Frames(60);
        Assert.False(source.IsPlaying);
        // Twenty frames take about a third of a second, and the 60 frames of the pause add
        // nothing.
        Assert.InRange(source.Time, 0.3, 0.4);
        source.Play();
        // Play goes on from a third of a second. Five frames lead to about 0.42, before the end at
        // 0.5, and ten more lead past it.
        Frames(5);
        Assert.True(source.IsPlaying);
        Frames(10);
        Assert.False(source.IsPlaying);

        source.Loop = true;
        source.Pitch = 2;
        source.Play();
        Frames(120);
        Assert.True(source.IsPlaying);
        source.SceneObject.SetActive(false);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, Heard());
    }

    [Fact]
    public void MusicNeverBreaksOffButFollowsTheSwitch()
    {
        var source = Source(10);
        source.GroupName = "Music";
        source.Play();
        Assert.Equal(0.5f, Heard());
        source.Stop();
        // A stopped tune fades: the next buffers are a little below 0.5 instead of silent, though
        // its group no longer counts as heard.
        Assert.InRange(Heard(), 0.4f, 0.499f);
        Assert.False(source.Group.IsHeard);
        AudioListener.Volume = 0;
        Assert.Equal(0, Heard());
        AudioListener.Volume = 1;
        // Turning the volume up again must not bring back the rest of the fade.
        Assert.Equal(0, Heard());
    }

    [Fact]
    public void ATuneRestsWhileNobodySeesTheWindow()
    {
        using var window = new MemoryWindow(1280, 720);
        Display.PresentTo(window);
        try
        {
            // The two differ in looping alone: the looping one falls silent while the window is
            // minimised, the other is still heard.
            var (tune, sound) = (Source(60), Source(60));
            tune.Loop = true;
            tune.Play();
            window.IsMinimised = true;
            Frames(90);
            Assert.Equal(0, Heard());
            sound.Play();
            Assert.Equal(0.5f, Heard());
            // Stopped first, so that the level measured next comes from the tune alone.
            sound.Stop();
            window.IsMinimised = false;
            Frames(90);
            Assert.Equal(0.5f, Heard());
        }
        finally
        {
            Display.PresentTo(null);
        }
    }

    [Fact]
    public void WhatIsToBeHeardWaitsForARestingDevice()
    {
        var source = Source();
        SoundMixer.IsDeviceResting = true;
        try
        {
            source.Play();
            // A sound that would be heard keeps its start until the device is ready. At volume 0
            // there is nothing to miss, so time runs on.
            Frames(20);
            Assert.Equal(0, source.Time);
            AudioListener.Volume = 0;
            Frames(20);
            Assert.InRange(source.Time, 0.3, 0.4);
        }
        finally
        {
            SoundMixer.IsDeviceResting = false;
        }
    }

    /// <summary>A sound file, with a part in it that players do not know.</summary>
    internal static byte[] Wav(short kind, short bits, short channels, int rate, byte[] data)
    {
        var file = new MemoryStream();
        using var writer = new BinaryWriter(file, Encoding.ASCII);
        // The LIST part has an odd length of 3, so a filling byte follows it, as chunks start at
        // even places. A reader has to skip both to find the format.
        writer.Write("RIFF____WAVELIST\u0003\0\0\0abc\0fmt "u8);
        writer.Write(16);
        writer.Write(kind);
        writer.Write(channels);
        writer.Write(rate);
        // Bytes per second; the next value is the size of one frame, such as 4 for two channels of
        // 16 bits.
        writer.Write(rate * channels * bits / 8);
        writer.Write((short)(channels * bits / 8));
        writer.Write(bits);
        writer.Write("data"u8);
        writer.Write(data.Length);
        writer.Write(data);
        return file.ToArray();
    }

    [Theory]
    [InlineData(1, 8, "C0")]
    [InlineData(1, 16, "0040")]
    [InlineData(1, 24, "000040")]
    [InlineData(3, 32, "0000003F")]
    public void WavFilesOfAllUsualKindsAreRead(short kind, short bits, string half)
    {
        // Each text is one half in its own kind: 8 bits are unsigned around 128, so C0, or 192, is
        // 64 of 128 above the middle; the others are little-endian, the last a float of 0.5.
        byte[] sample = Convert.FromHexString(half);
        var clip = AudioClip.Decode("clip", Wav(kind, bits, 2, 44100, [.. sample, .. sample]))!;
        Assert.Equal((2, 44100, 1), (clip.Channels, clip.SampleRate, clip.FrameCount));
        // Scaling 0.5 to 16 bits may give 16383 or 16384, depending on factor and rounding.
        Assert.All(clip.Samples, read => Assert.InRange(read, 16383, 16384));
    }

    [Theory]
    [InlineData("")]
    [InlineData("RIFF")]
    [InlineData("RIFF____WAVEdata")]
    [InlineData("OggS no sound at all")]
    [InlineData("a text")]
    public void ABrokenSoundIsNone(string file)
    {
        LogConsole.WriteToTerminal = false;
        // Data that is empty, cut short or of another kind gives null instead of an exception.
        Assert.Null(AudioClip.Decode("broken", Encoding.ASCII.GetBytes(file)));
        LogConsole.WriteToTerminal = true;
    }
}

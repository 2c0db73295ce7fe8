/*
 * Tests a Jukebox that plays the audio sources below its object as tracks, a JukeboxPlayer that
 * starts such a track by itself, and one-shot sounds loaded by address. The constructor makes a
 * new jukebox for each test case, and Track hangs silent clips under it. Frames then moves time
 * on, so that fades and delays can be checked partway.
 */
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Core;
using Tests.Assets;
using Tests.Engine;

namespace Tests.Controls;

public class JukeboxTests : WorldTest
{
    private readonly Jukebox _jukebox;

    public JukeboxTests() => _jukebox = new SceneObject("sounds").AddComponent<Jukebox>();

    /// <summary>
    /// Ten seconds are 480000 samples, longer than these tests let a track run, so one that stops
    /// was told to.
    /// </summary>
    private AudioSource Track(string name, double seconds = 10)
    {
        var source = new SceneObject(name, _jukebox.SceneObject).AddComponent<AudioSource>();
        source.Clip = new AudioClip(name, new short[(int)(48000 * seconds)], 1, 48000);
        return source;
    }

    [Fact]
    public void TracksAreCalledByNameAddressAndPlace()
    {
        AudioSource win = Track("win"), lose = Track("lose");
        // Switched off while the injector is added, so that the address is set before it wakes.
        lose.SceneObject.SetActive(false);
        var injector = lose.SceneObject.AddComponent<SkinableAudioInjector>();
        injector.address = "sounds/sfx/lose";
        lose.SceneObject.SetActive(true);
        var hidden = Track("hidden");
        hidden.SceneObject.SetActive(false);
        // The track with the injector answers to its object's name and to its address, so two
        // tracks give three names. A track that is switched off gives none.
        Assert.Equal(["win", "lose", "sounds/sfx/lose"], _jukebox.TrackNames);
        Assert.Null(_jukebox.GetTrack("hidden"));

        _jukebox.PlayTrack("win");
        _jukebox.PlayTrack("sounds/sfx/lose");
        Assert.True(win.IsPlaying && lose.IsPlaying);
        _jukebox.PauseTrack(0);
        _jukebox.StopTrack(1);
        Assert.False(win.IsPlaying || lose.IsPlaying);

        // It is enough that these calls do not throw. The flag is static and has to be set back
        // afterwards.
        LogConsole.WriteToTerminal = false;
        _jukebox.PlayTrack("nobody");
        _jukebox.FadeOut(7);
        _jukebox.PlayAsOneShot("win");
        LogConsole.WriteToTerminal = true;
    }

    [Fact]
    public void AFadedTrackIsAsLoudAsBeforeWhenItPlaysAgain()
    {
        var music = Track("music");
        music.Volume = 0.8f;
        _jukebox.PlayTrack("music");
        _jukebox.FadeOut("music");
        Frames(30);
        Assert.InRange(music.Volume, 0.05f, 0.7f);
        // This fade begins at a volume the first one has already lowered, yet it must give back
        // 0.8. Half a second is 30 frames: after 29 the track still plays, after 32 it has
        // stopped.
        _jukebox.FadeAllOut(0.5f);
        Frames(29);
        Assert.True(music.IsPlaying);
        Frames(3);
        Assert.Equal((false, 0.8f), (music.IsPlaying, music.Volume));
    }

    /// <summary>
    /// Either flag is enough to start the track. With a delay of 0.5 it is silent after 2 frames
    /// and plays after 42.
    /// </summary>
    [Theory]
    [InlineData("music", true, false, 0, true)]
    [InlineData("music", false, true, 0, true)]
    [InlineData("music", true, false, 0.5f, false)]
    [InlineData("nobody", true, true, 0, false)]
    public void APlayerStartsItsTrackByItself(string track, bool onAwake, bool onEnable, float delay, bool playsAtOnce)
    {
        var music = Track("music");
        var thing = new SceneObject("player");
        thing.SetActive(false);
        var player = thing.AddComponent<JukeboxPlayer>();
        (player.jukebox, player.SoundIndex, player.playOnAwake, player.playOnEnable, player.playWithDelay) = (_jukebox, track, onAwake, onEnable, delay);
        thing.SetActive(true);
        Frames(2);
        Assert.Equal(playsAtOnce, music.IsPlaying);
        Frames(40);
        Assert.Equal(track == "music", music.IsPlaying);
    }

    /// <summary>
    /// Values out of range are cut to the nearest end: volume 1.5 becomes 1 and pitch -1 becomes 0.
    /// Even at pitch 0 the sound has to end and leave.
    /// </summary>
    [Theory]
    [InlineData(1.5f, -1, 1, 0)]
    [InlineData(0.5f, 1, 0.5f, 1)]
    public void AOneShotPlaysInItsChannelAndLeaves(float volume, float pitch, float heardVolume, float heardPitch)
    {
        using var world = new ContentWorld();
        world.Put("plain", "sounds", "sounds/sfx/click_button", "sound", SoundTests.Wav(1, 16, 1, 48000, new byte[19200])).Publish().Start();
        var task = Jukebox.PlayOneShot("sounds/sfx/click_button", AudioManager.Channel.SFX, volume, pitch);
        // PlayOneShot hands back a task and not the source, so the source is found by its object's
        // name.
        static AudioSource? Sound() => Scene.Active.FindAll<AudioSource>().FirstOrDefault(source => source.SceneObject.Name == "One shot audio");
        ContentWorld.RunUntil(() => Sound() != null);
        var sound = Sound()!;
        Assert.Equal(("SFX", heardVolume, heardPitch), (sound.GroupName, sound.Volume, sound.Pitch));
        Assert.True(sound.IsPlaying);
        ContentWorld.Wait(task);
        Assert.False(sound.IsAlive());
        ContentWorld.Wait(Jukebox.PlayOneShot("sounds/sfx/nothing"));
    }
}

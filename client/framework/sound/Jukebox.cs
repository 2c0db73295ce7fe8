using Source.AssetManagement.Assets;

namespace Source.Components.Common;

/// <summary>The sounds of a screen: one track for each audio source on it or below it, called by object name or content address.</summary>
public class Jukebox : Component
{
    private const float FadeTime = 1;

    /// <summary>In seconds. Two of the same that begin so close to each other sound like one that is too loud and hollow.</summary>
    private const double Apart = 0.06;

    private static readonly Dictionary<string, double> LastStarts = [];

    private Dictionary<string, AudioSource>? _tracks;
    private List<AudioSource>? _trackList;
    private readonly Dictionary<AudioSource, (Tween Tween, float Volume)> _fading = [];

    /// <summary>Asked for while the screen was still loading, which hides everything below its root.</summary>
    private readonly List<string> _early = [];
    private bool _isShown;

    // What is hidden has no tracks: that must not be remembered.
    public IReadOnlyDictionary<string, AudioSource> Tracks => _tracks ?? (SceneObject.ActiveInHierarchy ? _tracks = FindTracks() : FindTracks());
    public IReadOnlyList<AudioSource> TrackList => _trackList ?? (SceneObject.ActiveInHierarchy ? _trackList = FindSources() : FindSources());
    public List<string> TrackNames => [.. Tracks.Keys];

    protected override void OnStart()
    {
        _isShown = true;
        foreach (string trackName in _early) PlayTrack(trackName);
        _early.Clear();
    }

    private List<AudioSource> FindSources() => SceneObject.GetComponentsInChildren<AudioSource>();

    private Dictionary<string, AudioSource> FindTracks()
    {
        var tracks = new Dictionary<string, AudioSource>();
        foreach (var source in TrackList)
        {
            tracks.TryAdd(source.SceneObject.Name, source);
            if (source.GetComponent<SkinableAudioInjector>() is { } injector) tracks.TryAdd(injector.Address, source);
        }
        return tracks;
    }

    public AudioSource? GetTrack(string trackName) => Tracks.GetValueOrDefault(trackName);

    /// <summary>As <see cref="GetTrack"/>, but a track that is missing is reported: it is a mistake of the screen.</summary>
    public AudioSource? GetAudioSource(string trackName)
    {
        var track = GetTrack(trackName);
        if (track == null) Log.Warning($"{this} has no track '{trackName}'.");
        return track;
    }

    public AudioSource? GetAudioSource(int index)
    {
        if (index >= 0 && index < TrackList.Count) return TrackList[index];
        Log.Warning($"{this} has no track {index}.");
        return null;
    }

    /// <summary>A track that is asked for before the screen shows begins with it.</summary>
    public void PlayTrack(string trackName)
    {
        if (_isShown || SceneObject.ActiveInHierarchy) GetAudioSource(trackName)?.Play();
        else _early.Add(trackName);
    }

    public void PlayTrack(int index) => GetAudioSource(index)?.Play();
    public void PauseTrack(string trackName) => GetAudioSource(trackName)?.Pause();
    public void PauseTrack(int index) => GetAudioSource(index)?.Pause();
    public void StopTrack(string trackName) => GetAudioSource(trackName)?.Stop();
    public void StopTrack(int index) => GetAudioSource(index)?.Stop();

    public void PlayRandomTrack()
    {
        if (TrackList.Count > 0) TrackList[Random.Shared.Next(TrackList.Count)].Play();
    }

    /// <summary>Plays a track's sound so that it can overlap itself.</summary>
    public void PlayAsOneShot(string trackName)
    {
        if (GetAudioSource(trackName) is { } track && track.GetComponent<SkinableAudioInjector>() is { } injector)
            _ = PlayOneShot(injector.Address, track.Group, track.Volume, track.Pitch);
    }

    public void FadeOut(string trackName) => FadeOut(trackName, FadeTime);
    public void FadeOut(int index) => FadeOut(index, FadeTime);
    public void FadeOut(string trackName, float duration) => FadeOut(GetAudioSource(trackName), duration);
    public void FadeOut(int index, float duration) => FadeOut(GetAudioSource(index), duration);

    public void FadeAllOut(float duration)
    {
        foreach (var source in TrackList) FadeOut(source, duration);
    }

    private void FadeOut(AudioSource? source, float duration)
    {
        if (source == null) return;
        // A second fade during the first must bring back the resting volume, not what was left of it.
        float volume = source.Volume;
        if (_fading.Remove(source, out var running))
        {
            running.Tween.Kill();
            volume = running.Volume;
        }
        var fade = Tween.Count(source.Volume, 0, duration, value => source.Volume = value).OnComplete(() =>
        {
            _fading.Remove(source);
            if (!source.IsAlive()) return;
            source.Stop();
            source.Volume = volume;
        });
        _fading[source] = (fade, volume);
    }

    /// <summary>Plays the sound at a content address once; ends with the sound.</summary>
    public static Task PlayOneShot(string address, AudioManager.Channel outputChannel = AudioManager.Channel.SFX, float volume = 1, float pitch = 1) =>
        PlayOneShot(address, AudioManager.GetMixerGroup(outputChannel), volume, pitch);

    public static async Task PlayOneShot(string address, AudioMixerGroup group, float volume, float pitch)
    {
        var (clip, handle) = await AssetManager.LoadSkinnedAssetAsync<AudioClip>(address, true, null);
        if (clip == null) return;
        if (Math.Abs(Time.SinceStart - LastStarts.GetValueOrDefault(address, double.MinValue)) < Apart)
        {
            AssetManager.Release(handle);
            return;
        }
        LastStarts[address] = Time.SinceStart;
        var source = new SceneObject("One shot audio", plain: true).AddComponent<AudioSource>();
        (source.Clip, source.Group, source.Volume, source.Pitch) = (clip, group, Math.Clamp(volume, 0, 1), Math.Clamp(pitch, 0, 3));
        source.Play();
        await Task.Delay((int)(clip.Length * Math.Max(Time.Scale, 0.01) * 1000));
        // It begins late when the sound device had to be woken for it. What stands still never ends.
        while (source.IsPlaying && source.Pitch > 0) await Task.Delay(50);
        AssetManager.Release(handle);
        source.SceneObject.Destroy();
    }
}

using Source.Components.Touch;

namespace Source.Events.DailyBonusCalendar.Components;

/// <summary>Silences the client while the calendar is open. Down is silence.</summary>
public sealed class SoundButton : SwapButton
{
    protected override void OnStart() => Active = AudioManager.Instance.Muted;

    protected override void ActualClick()
    {
        base.ActualClick();
        Event.Instance.SoundEnabled = Active;
    }
}

/// <summary>
/// Plays the calendar's sounds. It is the only one that mutes the client, as the player has chosen for the calendar, and gives the sound
/// back as it was when the calendar closes.
/// </summary>
public sealed class SoundController : Component
{
    public enum DefaultSounds
    {
        Ambient, Intro1, Intro2, Intro3, DayClick1, DayClick2, DayClick3, DayClick4, DayClick5, DayClick6, DayClick7,
        ShowDayReward, OpenDay01, OpenDay02, AmbientFX01, AmbientFX02,
    }

    private static readonly Dictionary<DefaultSounds, string> SoundTrackNameMapping = new()
    {
        [DefaultSounds.Ambient] = "", [DefaultSounds.Intro1] = "intro01", [DefaultSounds.Intro2] = "intro02", [DefaultSounds.Intro3] = "intro03",
        [DefaultSounds.DayClick1] = "dayclick01", [DefaultSounds.DayClick2] = "dayclick02", [DefaultSounds.DayClick3] = "dayclick03",
        [DefaultSounds.DayClick4] = "dayclick04", [DefaultSounds.DayClick5] = "dayclick05", [DefaultSounds.DayClick6] = "dayclick06",
        [DefaultSounds.DayClick7] = "dayclick07", [DefaultSounds.ShowDayReward] = "showdayreward", [DefaultSounds.OpenDay01] = "openday01",
        [DefaultSounds.OpenDay02] = "openday02", [DefaultSounds.AmbientFX01] = "ambientfx01", [DefaultSounds.AmbientFX02] = "ambientfx02",
    };

    private static SoundController? _instance;

    public Jukebox? jukebox;

    private bool _wasMuted;

    private static Jukebox? Tracks => _instance.IsAlive() ? _instance!.jukebox : null;

    protected override void OnCreate()
    {
        // A calendar that opens over one that is still closing must not take its silence for the client's.
        _wasMuted = _instance.IsAlive() ? _instance!._wasMuted : AudioManager.Instance.Muted;
        _instance = this;
        Event.Instance.SoundStatusChanged += UpdateSoundStatus;
        // Who has turned the sound off everywhere hears no calendar either, unless he asks for it here.
        AudioManager.Instance.Muted = _wasMuted || LocalStorage.GetPlayerPref(Event.Instance.SoundStatusKey, false);
    }

    protected override void OnDestroy()
    {
        Event.Instance?.SoundStatusChanged -= UpdateSoundStatus;
        if (_instance != this) return;
        _instance = null;
        AudioManager.Instance.Muted = _wasMuted;
    }

    public void UpdateSoundStatus(bool isMute)
    {
        AudioManager.Instance.Muted = isMute;
        LocalStorage.SetPlayerPref(Event.Instance.SoundStatusKey, isMute);
    }

    // ---- sounds; nothing plays while no calendar is open

    public static void PlayIntro() => Play(GetRandomSfx([DefaultSounds.Intro1, DefaultSounds.Intro2, DefaultSounds.Intro3]), false);

    public static void PlayDayClick() => Play(GetRandomSfx(
        [DefaultSounds.DayClick1, DefaultSounds.DayClick2, DefaultSounds.DayClick3, DefaultSounds.DayClick4,
            DefaultSounds.DayClick5, DefaultSounds.DayClick6, DefaultSounds.DayClick7]), false);

    public static void PlayOpenDay() => Play(GetRandomSfx([DefaultSounds.OpenDay01, DefaultSounds.OpenDay02]), false);

    public static void PlayAmbientFx() => Play(GetRandomSfx([DefaultSounds.AmbientFX01, DefaultSounds.AmbientFX02]), false);

    public static DefaultSounds GetRandomSfx(DefaultSounds[] list) => list.Random();

    public static string GetSoundTrackName(DefaultSounds sfxName) => SoundTrackNameMapping.GetValueOrDefault(sfxName, "");

    /// <returns>Its length in seconds; 0 when it does not begin.</returns>
    public static float Play(DefaultSounds sfxName, bool loop)
    {
        if (SoundTrackNameMapping.TryGetValue(sfxName, out var name)) return Play(name, loop);
        Log.Print($"Track not found for {sfxName}", Event.LogTag);
        return 0;
    }

    public static float Play(string trackName, bool loop) => Tracks is { } tracks ? Play(tracks, trackName, loop) : 0;

    internal static float Play(Jukebox tracks, string trackName, bool loop)
    {
        if (tracks.GetTrack(trackName) is not { } track)
        {
            Log.Print("Track not found: " + trackName, Event.LogTag);
            return 0;
        }
        if (track.Clip is not { } clip)
        {
            Log.Print("Track has no clip: " + trackName, Event.LogTag);
            return 0;
        }
        track.Loop = loop;
        if (loop && track.IsPlaying) return 0;
        track.Play();
        return (float)clip.Length;
    }

    public static void Stop(DefaultSounds sfxName) => Tracks?.GetTrack(GetSoundTrackName(sfxName))?.Stop();
}

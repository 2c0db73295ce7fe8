/*
 * Starts one jukebox track on start, on enabling or on call, at once or after a delay, and does
 * nothing while the jukebox or the track is missing.
 */
namespace Source.Components.Common;

/// <summary>Plays one track of a jukebox by itself.</summary>
public class JukeboxPlayer : Component
{
    public Jukebox? jukebox;
    public string soundIndex = "";
    public bool playOnAwake, playOnEnable;
    public float playWithDelay;

    public Jukebox? Jukebox => jukebox;
    public string SoundIndex { get => soundIndex; set => soundIndex = value; }

    public bool IsJukeboxReady() => jukebox.IsAlive() && jukebox.Tracks.ContainsKey(soundIndex);

    protected override void OnEnable()
    {
        if (playOnEnable) Play();
    }

    protected override void OnStart()
    {
        if (playOnAwake) Play();
    }

    public void Play()
    {
        // A delayed play needs the track twice: now, or nothing is scheduled, and when the time is
        // up, as PlayInstant checks again.
        if (playWithDelay <= 0) PlayInstant();
        else if (IsJukeboxReady()) this.DelayAction(PlayInstant, playWithDelay);
    }

    public void PlayInstant()
    {
        if (IsJukeboxReady()) jukebox!.PlayTrack(soundIndex);
    }
}

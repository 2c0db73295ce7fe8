namespace Source.Events.TreasureQuest.Components;

/// <summary>The sounds of the board, by the names of their files.</summary>
public sealed class AudioController : Jukebox
{
    private const string Folder = "treasurequest/audio/";

    /// <summary>Steps and calm apes have three voices each.</summary>
    private const int Voices = 3;

    private const string CalmApe = "chimpchill";

    private AudioSource? _ambient;

    public void Play(string name)
    {
        if (name == CalmApe) PlayAny(name);
        else PlayTrack(Folder + name);
    }

    public void PlayAny(string name) => PlayTrack($"{Folder}{name}{Random.Shared.Next(Voices) + 1}");

    /// <summary>For popups, which may be open without the board.</summary>
    public static void PlayOneShot(string name) => _ = PlayOneShot(Folder + name, AudioManager.Channel.SFX, 1, 1);

    /// <summary>One at a time; neighbours with the same sound do not begin it anew.</summary>
    public void PlayLoop(string name)
    {
        var next = name == "" ? null : GetAudioSource(Folder + name);
        if (next == _ambient) return;
        _ambient?.Stop();
        _ambient = next;
        next?.Play();
    }
}

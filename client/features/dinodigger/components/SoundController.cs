namespace Source.Events.DinoDigger.Components;

/// <summary>The sounds of the dig, by the last part of their addresses.</summary>
public enum SfxList
{
    collect_button_press = 0,
    collect_layer_item_popup = 1,
    detector01 = 2,
    empty_field01 = 3,
    empty_field02 = 4,
    intro = 5,
    item_dino_field01 = 6,
    item_dino_field02 = 7,
    item_field01 = 8,
    item_joker_field01 = 9,
    move_to_field = 10,
    open_collect_layer = 11,
    random_ambient01 = 12,
    random_ambient02 = 13,
    shovel01 = 14,
    shovel02 = 15,
    shovel03 = 16,
    shovel04 = 17,
    shovel_opponent = 18,
}

/// <summary>Plays the sounds of the dig for all its screens.</summary>
public static class SoundController
{
    public const string BaseAddress = "dinodigger/Sounds/";

    private static Jukebox? _jukebox;

    /// <summary>The newest panel brings the sounds; those of an older one are gone with it.</summary>
    public static void Initialize(Jukebox? jukebox) => _jukebox = jukebox;

    public static void Play(SfxList sfxName, bool loop = false)
    {
        if (Find(sfxName) is not { } track) return;
        track.Loop = loop;
        if (!loop || !track.IsPlaying) track.Play();
    }

    public static void Stop(SfxList sfxName) => Find(sfxName)?.Stop();

    public static void PlayRandomShovel() => Play(GetRandomSfx([SfxList.shovel01, SfxList.shovel02, SfxList.shovel03, SfxList.shovel04]));
    public static void PlayRandomEmptyField() => Play(GetRandomSfx([SfxList.empty_field01, SfxList.empty_field02]));
    public static void PlayRandomItemDinoField() => Play(GetRandomSfx([SfxList.item_dino_field01, SfxList.item_dino_field02]));

    public static SfxList GetRandomSfx(IReadOnlyList<SfxList> sfxCollection) => sfxCollection is { Count: > 0 }
        ? sfxCollection[Random.Shared.Next(sfxCollection.Count)]
        : throw new ArgumentException("sfx collection must be not null");

    private static AudioSource? Find(SfxList sfxName) => _jukebox.IsAlive() ? _jukebox!.GetTrack(BaseAddress + sfxName) : null;
}

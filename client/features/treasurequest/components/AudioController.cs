using Source.Events.TreasureQuest.Scenes;

namespace Source.Events.TreasureQuest.Components.Audio;

/// <summary>The sounds of the board, by the last part of their addresses.</summary>
public enum SfxNames
{
    None = 0,
    boardgamefaq = 1,
    boardgameriverfall = 2,
    boardgamerock = 3,
    boardIntro = 4,
    chimpchill = 5,
    chimprage = 6,
    dice_shake = 7,
    dice_throw = 8,
    dice_to_cup = 9,
    fail1 = 10,
    goardgame_monkey2 = 11,
    introtitle = 12,
    treasureOpen = 13,
    treasureOpenNewRound = 14,
    tree1 = 15,
    waterloop = 16,
    jungleambienceloop = 17,
}

/// <summary>What the token steps on.</summary>
public enum WalkSfx { None = 0, Jungle = 1, Temple = 2, Water = 3 }

/// <summary>Plays them on the open board; without it nothing is heard.</summary>
public static class AudioController
{
    public const string BaseAddress = "treasurequest/Audio";

    /// <summary>Steps and calm apes have three voices each; this is the first number without one.</summary>
    private const int Voices = 4;

    private static SfxNames _lastLoop;

    public static void Play(SfxNames sfxName)
    {
        if (sfxName == SfxNames.None) return;
        GameScene.JBox?.PlayTrack(sfxName == SfxNames.chimpchill ? GetRandomSfx($"{sfxName}", Voices) : AddressOf(sfxName));
    }

    public static void PlayRandomWalk(WalkSfx walkPlace)
    {
        if (walkPlace != WalkSfx.None) GameScene.JBox?.PlayTrack(GetRandomSfx($"{walkPlace}walk".ToLowerInvariant(), Voices));
    }

    /// <summary>One at a time; neighbours with the same sound do not begin it anew.</summary>
    public static void PlayLoop(SfxNames sfxName)
    {
        if (sfxName == _lastLoop) return;
        StopLoop();
        _lastLoop = sfxName;
        Play(sfxName);
    }

    public static void StopLoop()
    {
        Stop(_lastLoop);
        _lastLoop = SfxNames.None;
    }

    public static void Stop(SfxNames sfxName)
    {
        if (sfxName != SfxNames.None) GameScene.JBox?.StopTrack(AddressOf(sfxName));
    }

    public static void PlayMusicBackground() => Play(SfxNames.boardIntro);
    public static void StopMusicBackground() => Stop(SfxNames.boardIntro);

    /// <summary>For popups, which may be open without the board, and close before it ends.</summary>
    public static void PlayOneShot(string name) => _ = Jukebox.PlayOneShot($"{BaseAddress}/{name}");

    /// <param name="count">One more than there are.</param>
    public static string GetRandomSfx(string prefix, int count) => $"{BaseAddress}/{prefix}{Random.Shared.Next(1, count)}";

    private static string AddressOf(SfxNames sfxName) => $"{BaseAddress}/{sfxName}";
}

/*
 * Plays the theme's sounds through static methods, so that callers need no reference to the
 * component. They all go through the one living instance and its Jukebox; while there is none,
 * playing returns 0 and stopping does nothing. On start an intro is chosen at random, and the
 * looping ambient follows it.
 */
using Source.Events.DailyBonusCalendar.Components;

namespace Source.Events.DailyBonusCalendar.Themes.Egypt;

/// <summary>The sounds of the tomb. Whether they are heard at all is the calendar's own affair.</summary>
[Requires(typeof(Jukebox))]
public sealed class EgyptSoundController : Component
{
    public enum SoundsList
    {
        /// <summary>
        /// Each name is appended to the base address as it is written, so renaming a member changes
        /// which sound is looked up.
        /// </summary>
        ambient, click, collect, intro_1, intro_2, intro_3, intro_4, new_door, popup_1, popup_2, showReward_1, showReward_2, zoom_long, zoom_short,
    }

    private const string BaseSfxAddress = "dailybonuscalendaregypt/sounds/dbcEgyptSfx/";

    private static EgyptSoundController? _instance;

    private static Jukebox? Tracks => _instance.IsAlive() ? _instance!.GetComponent<Jukebox>() : null;

    protected override void OnCreate() => _instance = this;

    protected override void OnStart() => this.DelayAction(Intro, 0.2);

    protected override void OnDestroy()
    {
        // A newer instance may have taken the place already, and must not be cleared by the old
        // one's end.
        if (_instance == this) _instance = null;
    }

    /// <returns>Its length in seconds; 0 when it does not begin.</returns>
    public static float Play(SoundsList sfx, bool loop) => Tracks is { } tracks ? SoundController.Play(tracks, BaseSfxAddress + sfx, loop) : 0;

    public static void Stop(SoundsList sfx) => Tracks?.GetTrack(BaseSfxAddress + sfx)?.Stop();

    public static SoundsList GetRandomSfx(IReadOnlyList<SoundsList> list) => list.Random();

    public static void Click() => Play(SoundsList.click, false);
    public static void PopUp() => Play(GetRandomSfx([SoundsList.popup_1, SoundsList.popup_2]), false);
    public static void ShowReward() => Play(GetRandomSfx([SoundsList.showReward_1, SoundsList.showReward_2]), false);
    public static void NewDoor() => Play(SoundsList.new_door, false);
    public static void ZoomIn() => Play(SoundsList.zoom_short, false);
    public static void Collect() => Play(SoundsList.collect, false);
    public static void PlayAmbient() => Play(SoundsList.ambient, true);
    public static void StopAmbient() => Stop(SoundsList.ambient);

    public static void Intro()
    {
        float length = Play(GetRandomSfx([SoundsList.intro_1, SoundsList.intro_2, SoundsList.intro_3, SoundsList.intro_4]), false);
        // The ambient sets in during the last third of the intro: after 6 seconds of 9. An intro
        // that does not begin has length 0, so the ambient follows without a wait.
        if (_instance.IsAlive()) _instance!.DelayAction(PlayAmbient, length * 2 / 3);
    }

    public static void UpdateSoundStatus(bool isMute) => Event.Instance.SoundEnabled = isMute;
}

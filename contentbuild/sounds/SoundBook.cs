/*
 * Renders the client's sound effects and music to WAV files during the content build. A table maps
 * each address to a recipe, and Build runs them all in parallel unless a stamp file shows that the
 * same compiled code has done so before. A recipe creates its own track, plays voices into it,
 * adds the room and sets the level last. Run and Chord are the building blocks that the larger
 * fanfares share.
 */
using static ContentBuild.Sounds.Instruments;

namespace ContentBuild.Sounds;

/// <summary>All sounds of the client, played by our own instruments while the content is built.</summary>
public static class SoundBook
{
    /// <summary>Address and recipe of every sound. Loudness is set here, so that one volume fits all.</summary>
    private static readonly Dictionary<string, Func<Track>> Recipes = new()
    {
        ["sounds/sfx/click_button"] = Click,
        ["sounds/sfx/button_game"] = OpenGame,
        ["sounds/sfx/toggle_on"] = () => Toggle(79, 84),
        ["sounds/sfx/toggle_off"] = () => Toggle(79, 74),
        ["sounds/sfx/popup_open"] = () => Popup(opens: true),
        ["sounds/sfx/popup_close"] = () => Popup(opens: false),
        ["sounds/sfx/chip"] = OneChip,
        ["sounds/sfx/chips_count"] = CountChips,
        ["sounds/sfx/slot_pling"] = Pling,
        ["sounds/sfx/win_small"] = SmallWin,
        ["sounds/sfx/win_good"] = GoodWin,
        ["sounds/sfx/win_big"] = BigWin,
        ["sounds/sfx/level_up"] = LevelUp,
        ["sounds/sfx/refused"] = Refused,
        ["sounds/sfx/notification"] = Notification,
        ["sounds/music/lobby"] = Music.Lobby,
        ["sounds/music/game"] = Music.Game,
    };

    public static IReadOnlyCollection<string> Addresses => Recipes.Keys;

    /// <summary>Writes every sound as "&lt;address&gt;.wav" below the folder; nothing happens while the recipes are unchanged.</summary>
    /// <returns>The addresses of all sounds.</returns>
    public static IReadOnlyCollection<string> Build(string outputFolder)
    {
        var stamp = Path.Combine(outputFolder, "sounds", ".recipes");
        // The id belongs to the compiled module, so a change to an instrument or to the mixing
        // counts as well as one to a recipe. Deleting the stamp forces a new rendering.
        var version = typeof(SoundBook).Module.ModuleVersionId.ToString();
        if (!File.Exists(stamp) || File.ReadAllText(stamp) != version)
        {
            // Recipes run at the same time, so each must keep to its own track and its own random
            // numbers. Save creates the folders, among them the one that the stamp goes into.
            Parallel.ForEach(Recipes, recipe => recipe.Value().Save(Path.Combine(outputFolder, recipe.Key + ".wav")));
            // Written last: if a recipe or a file fails, the exception leaves the old stamp or
            // none, and the next build tries again.
            File.WriteAllText(stamp, version);
        }
        return Recipes.Keys;
    }

    /// <summary>
    /// Level scales the finished mix to a fixed peak, so the gains in a recipe only weigh its
    /// voices against each other: here the chip is a quiet edge on a tone that falls by an octave.
    /// </summary>
    private static Track Click()
    {
        var track = new Track(0.16);
        track.Play(0, Drop(91, 79, 0.09));
        track.Play(0, Chip(0.7), 0.3);
        return track.Reverb(0.06, 0.4).Level(-9);
    }

    private static Track OpenGame()
    {
        var track = new Track(1.7);
        // The breath is loudest at 0.6 of its half second, at 0.3 seconds, just before the last of
        // the five notes enters at 0.34.
        track.Play(0, Air(62, 92, 0.5, 0.6), 0.35, -0.3);
        double[] keys = [65, 72, 76, 79, 84];
        for (var i = 0; i < keys.Length; i++)
        {
            track.Play(0.08 + i * 0.065, Marimba(keys[i], 0.6), 0.5, -0.4 + i * 0.2);
            track.Play(0.08 + i * 0.065, Bell(keys[i] + 12, 1.1), 0.16, -0.4 + i * 0.2);
        }
        return track.Reverb(0.3).Level(-6);
    }

    /// <summary>
    /// The second note starts while the first still sounds. Both switches begin on key 79, and only
    /// the direction, up to 84 or down to 74, tells on from off.
    /// </summary>
    private static Track Toggle(double first, double second)
    {
        var track = new Track(0.3);
        track.Play(0, Marimba(first, 0.14), 0.8);
        track.Play(0.06, Marimba(second, 0.2));
        return track.Reverb(0.08, 0.5).Level(-10);
    }

    /// <summary>
    /// Opening rises and rings longer; closing falls, is shorter and peaks 3 decibels lower. The
    /// track length must cover the second bell, which starts at 0.12 seconds: 0.92 of 1.0 when
    /// opening, 0.52 of 0.6 when closing.
    /// </summary>
    private static Track Popup(bool opens)
    {
        var track = new Track(opens ? 1.0 : 0.6);
        track.Play(0, opens ? Air(64, 86, 0.34) : Air(84, 62, 0.28, 0.25), 0.3);
        double[] keys = opens ? [72, 79] : [76, 69];
        for (var i = 0; i < 2; i++)
            track.Play(0.05 + i * 0.07, Bell(keys[i], opens ? 0.8 : 0.4), opens ? 0.35 : 0.22, i * 0.4 - 0.2);
        return track.Reverb(0.25, 0.7).Level(opens ? -10 : -13);
    }

    private static Track OneChip()
    {
        var track = new Track(0.22);
        track.Play(0, Chip());
        track.Play(0.028, Chip(1.12), 0.5, 0.2);
        return track.Reverb(0.08, 0.5).Level(-10);
    }

    // A handful of chips falling on a pile, a little faster towards the end.
    private static Track CountChips()
    {
        var track = new Track(1.5);
        var chance = new Random(7);
        // The gap shrinks by 4.5 percent per chip down to 0.042 seconds: chips fall at 0, 0.085,
        // about 0.166 and so on. The lower limit keeps them apart as single clicks.
        for (double at = 0, step = 0.085; at < 1.15; at += step, step = Math.Max(0.042, step * 0.955))
        {
            // The seed is fixed, so the order of these draws (delay, brightness, gain, pan)
            // decides the result; another draw in between changes all chips after it.
            track.Play(at + chance.NextDouble() * 0.012, Chip(0.85 + at * 0.25 + chance.NextDouble() * 0.12), 0.55 + chance.NextDouble() * 0.4, chance.NextDouble() - 0.5);
            // The bell climbs one key every eighth of a second: at 0.5 seconds it is 84 + 4 = 88.
            track.Play(at, Bell(84 + Math.Floor(at * 8), 0.25), 0.07, 0.2);
        }
        return track.Reverb(0.14, 0.6).Level(-9);
    }

    private static Track Pling()
    {
        var track = new Track(0.9);
        track.Play(0, Bell(88, 0.8));
        return track.Reverb(0.2).Level(-11);
    }

    private static Track SmallWin()
    {
        var track = new Track(1.5);
        Run(track, 0, 0.075, [77, 81, 84, 89], 0.5);
        return track.Reverb(0.25).Level(-8);
    }

    private static Track GoodWin()
    {
        var track = new Track(2.6);
        Run(track, 0, 0.075, [72, 77, 81, 84, 89], 0.45);
        // Run, run and chord start 0.46 seconds apart, so the chord at 0.92 lands on the pulse
        // that the runs have set.
        Run(track, 0.46, 0.075, [74, 79, 82, 86, 91], 0.45);
        Chord(track, 0.92, [65, 72, 77, 81, 84], 1.5, 0.3);
        track.Play(0.92, Bell(96, 1.4), 0.2, 0.3);
        return track.Reverb(0.3).Level(-6);
    }

    private static Track BigWin()
    {
        var track = new Track(5.4);
        track.Play(0, Air(50, 90, 0.9, 0.85), 0.4);
        double[][] steps = [[65, 72, 77, 81], [67, 74, 79, 82], [69, 76, 81, 84], [70, 77, 82, 86]];
        for (var i = 0; i < steps.Length; i++)
        {
            Chord(track, 0.3 + i * 0.36, steps[i], 0.6, 0.3);
            // The run repeats the chord's keys an octave higher, while the bass below takes the
            // lowest key two octaves down: 65 becomes 41.
            Run(track, 0.3 + i * 0.36, 0.06, [.. steps[i].Select(key => key + 12)], 0.3);
            track.Play(0.3 + i * 0.36, Bass(steps[i][0] - 24, 0.5), 0.5);
        }
        Chord(track, 1.8, [60, 65, 69, 72, 77, 81, 84], 2.8, 0.3);
        track.Play(1.8, Bass(41, 2.4), 0.6);
        var chance = new Random(3);
        double[] rain = [84, 86, 89, 91, 93, 96, 98, 101];
        // The rain thins out in loudness: gain falls from 0.16 at 1.9 seconds to about 0.02 near
        // 4. Taking 4.3 rather than 4 keeps it above zero to the last bell.
        for (var at = 1.9; at < 4; at += 0.09)
            track.Play(at, Bell(rain[chance.Next(rain.Length)], 0.9), 0.16 * (4.3 - at) / 2.4, chance.NextDouble() * 1.6 - 0.8);
        return track.Reverb(0.34, 0.82).Level(-4);
    }

    private static Track LevelUp()
    {
        var track = new Track(3.8);
        track.Play(0, Air(55, 88, 0.6, 0.8), 0.3);
        Run(track, 0.1, 0.09, [67, 72, 76, 79], 0.5);
        Chord(track, 0.52, [65, 69, 72, 77], 0.5, 0.32);
        Chord(track, 0.94, [67, 71, 74, 79], 0.5, 0.32);
        Chord(track, 1.36, [60, 67, 72, 76, 79, 84], 2, 0.32);
        // The three bass notes share their start times with the three chords above; move them
        // together.
        track.Play(0.52, Bass(41, 0.4), 0.5);
        track.Play(0.94, Bass(43, 0.4), 0.5);
        track.Play(1.36, Bass(36, 1.8), 0.6);
        Run(track, 1.42, 0.07, [84, 88, 91, 96, 100], 0.22);
        return track.Reverb(0.34, 0.8).Level(-5);
    }

    // Two soft knocks downwards: it says no without scolding.
    private static Track Refused()
    {
        var track = new Track(0.5);
        track.Play(0, Marimba(58, 0.2));
        track.Play(0.11, Marimba(53, 0.3), 0.95);
        return track.Reverb(0.08, 0.5).Level(-8);
    }

    private static Track Notification()
    {
        var track = new Track(1.7);
        track.Play(0, Bell(81, 1.1), 0.8, -0.2);
        track.Play(0.14, Bell(88, 1.4), 0.7, 0.2);
        return track.Reverb(0.3).Level(-10);
    }

    /// <summary>
    /// Spreads the notes from left (-0.5) to right (0.5); five keys lie 0.25 apart. A single key
    /// goes to the middle, where the division would otherwise be zero by zero. Each bell rings for
    /// a second over a short wooden note an octave lower, so quick notes pile up into a chord.
    /// </summary>
    private static void Run(Track track, double at, double step, double[] keys, double gain)
    {
        for (var i = 0; i < keys.Length; i++)
        {
            var pan = keys.Length > 1 ? i * 1.0 / (keys.Length - 1) - 0.5 : 0;
            track.Play(at + i * step, Bell(keys[i], 1), gain, pan);
            track.Play(at + i * step, Marimba(keys[i] - 12, 0.3), gain * 0.6, pan);
        }
    }

    /// <summary>
    /// Needs at least two keys, as the spread divides by their number minus one. The piano is
    /// strummed, 12 milliseconds per key, while the strings start together and are mirrored, so
    /// that each key sounds from both sides.
    /// </summary>
    private static void Chord(Track track, double at, double[] keys, double seconds, double gain)
    {
        for (var i = 0; i < keys.Length; i++)
        {
            var pan = i * 1.0 / (keys.Length - 1) - 0.5;
            track.Play(at + i * 0.012, Piano(keys[i], seconds), gain, pan);
            track.Play(at, Strings(keys[i], seconds), gain * 0.5, -pan);
        }
    }
}

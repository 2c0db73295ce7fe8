/*
 * Composes two looping background pieces out of note tables and computed instruments. Each method
 * walks sixteen bars, turns bar, beat and chord into seconds and keys, and lays the voices into a
 * track somewhat longer than the piece. Both draw on the same table of chords and finish in the
 * same order: the room first, then the loop, which folds the ringing tail over the start, and the
 * level last, because folding can raise the peak.
 */
using static ContentBuild.Sounds.Instruments;

namespace ContentBuild.Sounds;

/// <summary>The two pieces that run under the client, both made to be heard for hours.</summary>
internal static class Music
{
    /// <summary>A bar: the bass key, and the chord above it.</summary>
    private sealed record Bar(double Bass, params double[] Chord);

    /// <summary>
    /// Each chord has four keys in rising order. Game depends on the four: it picks notes by index
    /// modulo 4 and asks for the third and fourth directly.
    /// </summary>
    private static readonly Bar
        F = new(41, 57, 60, 64, 67), Am = new(45, 55, 60, 64, 67), Dm = new(38, 53, 57, 60, 64), Gm = new(43, 53, 58, 62, 65),
        Bb = new(46, 57, 60, 62, 65), C = new(36, 58, 62, 65, 67), Eb = new(39, 55, 58, 62, 65);

    /// <summary>A slow evening: electric piano, strings, brushes and now and then a few bells. 48 seconds.</summary>
    public static Track Lobby()
    {
        const double beat = 0.75, bar = 4 * beat;
        Bar[] bars = [F, Am, Dm, Gm, Bb, C, F, C, Dm, Am, Bb, F, Gm, C, Eb, C];
        // The four spare seconds catch notes and echoes that outlast the last bar; without them
        // Play would cut these off and Loop would have nothing to fold.
        var track = new Track(bars.Length * bar + 4);
        var chance = new Random(11);

        for (var i = 0; i < bars.Length; i++)
        {
            var (at, now) = (i * bar, bars[i]);
            track.Play(at, Bass(now.Bass, beat * 2.2), 0.5);
            // Seven keys above the bass on even bars, twelve on odd ones: the first bar answers 41
            // with 48.
            track.Play(at + beat * 2.5, Bass(now.Bass + (i % 2 == 0 ? 7 : 12), beat * 1.3), 0.3);
            for (var k = 0; k < now.Chord.Length; k++)
            {
                var pan = k * 0.3 - 0.45;
                track.Play(at + k * 0.018, Piano(now.Chord[k], beat * 2.4), 0.2, pan);
                track.Play(at + beat * 2.5 + k * 0.012, Piano(now.Chord[k], beat * 1.4), 0.13, pan);
                // Strings last 1.2 seconds into the next bar, so one chord fades while the next
                // swells.
                track.Play(at, Strings(now.Chord[k], bar + 1.2), 0.05, -pan);
            }
            for (var half = 0; half < 8; half++)
                track.Play(at + half * beat / 2, Air(112, 108, 0.07, 0.1, 1.2, half), half % 2 == 0 ? 0.03 : 0.05 + chance.NextDouble() * 0.02, 0.35);
            track.Play(at + beat, Air(96, 90, 0.16, 0.08, 1.4, 5), 0.07, -0.3);
            track.Play(at + beat * 3, Air(96, 90, 0.2, 0.08, 1.4, 6), 0.08, -0.3);
        }

        // The tune: bar, beat within it, key. It leaves every other phrase to the listener.
        (int Bar, double Beat, double Key)[] tune =
        [
            (0, 1, 84), (0, 1.5, 81), (0, 2.5, 79), (1, 0, 76), (2, 1, 77), (2, 1.5, 81), (2, 2.5, 84), (3, 0, 82), (3, 2, 81),
            (6, 1, 79), (6, 1.5, 81), (6, 2, 84), (7, 0.5, 86), (7, 2, 82),
            (8, 1, 81), (8, 2, 77), (9, 0, 76), (10, 1, 77), (10, 1.5, 79), (10, 2.5, 81), (11, 0, 84), (12, 2, 82), (12, 2.5, 81), (13, 0, 79), (14, 1, 82), (14, 2.5, 79), (15, 0.5, 77), (15, 2, 74),
        ];
        foreach (var note in tune)
            track.Play(note.Bar * bar + note.Beat * beat, Bell(note.Key, 1.8), 0.1, 0.25);
        return track.Reverb(0.3, 0.8).Loop(bars.Length * bar).Level(-7);
    }

    /// <summary>Lighter on its feet: wooden bars over a walking bass. 37 seconds.</summary>
    public static Track Game()
    {
        const double beat = 60.0 / 104, bar = 4 * beat;
        Bar[] bars = [Dm, Dm, Gm, C, F, Bb, Gm, C, Dm, Am, Bb, F, Gm, Dm, Eb, C];
        // Which note of the chord each eighth plays; 4 to 7 are the same an octave higher, -1 rests.
        int[][] patterns = [[0, 2, 3, 2, 5, 3, 2, -1], [0, 2, 3, 5, -1, 3, 2, 1], [1, 3, 4, 3, 6, -1, 3, 2]];
        var track = new Track(bars.Length * bar + 4);

        for (var i = 0; i < bars.Length; i++)
        {
            var (at, now) = (i * bar, bars[i]);
            // Four bars use patterns 0, 1, 0, 2, so every fourth bar ends the phrase differently.
            var pattern = patterns[i % 4 == 3 ? 2 : i % 2];
            for (var step = 0; step < 8; step++)
            {
                // Every second eighth comes 14 percent of an eighth late, about 0.04 seconds,
                // which makes the rhythm swing.
                var time = at + (step + (step % 2 == 1 ? 0.14 : 0)) * beat / 2;
                // Example: 5 on Dm is chord note 5 % 4 = 1, key 57, plus 12 for the upper octave
                // and 12 that all notes get: 81.
                if (pattern[step] >= 0)
                    track.Play(time, Marimba(now.Chord[pattern[step] % 4] + 12 * (pattern[step] / 4) + 12, 0.42), step % 4 == 0 ? 0.3 : 0.22, step * 0.14 - 0.5);
                track.Play(time, Air(114, 110, 0.05, 0.1, 1.2, step), step % 2 == 0 ? 0.04 : 0.07, 0.4);
            }
            double[] walk = [0, 7, 12, 7];
            for (var step = 0; step < 4; step++)
                track.Play(at + step * beat, Bass(now.Bass + walk[step], beat * 0.85), step == 0 ? 0.5 : 0.32);
            // Pan follows pitch: key 53 sits at -0.5, key 67 at 0.5.
            foreach (var key in now.Chord)
                track.Play(at, Strings(key, bar + 0.8), 0.045, (key - 60) / 14);
            track.Play(at + beat * 1.5, Piano(now.Chord[2], beat), 0.13, -0.3);
            track.Play(at + beat * 1.5, Piano(now.Chord[3], beat), 0.13, -0.2);
            if (i % 4 == 3)
                track.Play(at + beat * 3, Bell(now.Chord[3] + 24, 1.4), 0.07, 0.5);
        }
        return track.Reverb(0.24, 0.75).Loop(bars.Length * bar).Level(-7);
    }
}

namespace ContentBuild.Sounds;

/// <summary>The instruments of the house: soft attacks, round tones, nothing shrill. Pitches are key numbers (60 = middle C).</summary>
internal static class Instruments
{
    public static double Pitch(double key) => 440 * Math.Pow(2, (key - 69) / 12);

    /// <summary>Struck glass: a pure tone with a quickly fading shimmer above it.</summary>
    public static Voice Bell(double key, double seconds = 1.6)
    {
        var f = Pitch(key);
        return new(seconds, t => Attack(t, 0.002) * Math.Exp(-t * 4.2 / seconds) * Sine(f * t + 0.22 * Math.Exp(-t * 9) * Sine(3.5 * f * t)));
    }

    /// <summary>A wooden bar.</summary>
    public static Voice Marimba(double key, double seconds = 0.5)
    {
        var f = Pitch(key);
        return new(seconds, t => Attack(t, 0.002) * (Math.Exp(-t * 5 / seconds) * Sine(f * t) + 0.22 * Math.Exp(-t * 40) * Sine(3.93 * f * t)));
    }

    /// <summary>An electric piano with a slow tremble.</summary>
    public static Voice Piano(double key, double seconds)
    {
        var f = Pitch(key);
        return new(seconds, t => Attack(t, 0.006) * Release(t, seconds, 0.25) * Math.Exp(-t * 0.9) * (1 + 0.08 * Sine(4.6 * t))
            * Sine(f * t + 0.13 * Math.Exp(-t * 3.2) * Sine(f * t) + 0.02 * Math.Exp(-t * 14) * Sine(7 * f * t)));
    }

    /// <summary>Three slightly detuned voices that swell and fade.</summary>
    public static Voice Strings(double key, double seconds)
    {
        var f = Pitch(key);
        double Tone(double phase) => Sine(phase) + 0.28 * Sine(2 * phase) + 0.09 * Sine(3 * phase);
        return new(seconds, t => Attack(t, seconds * 0.3) * Release(t, seconds, seconds * 0.4) * (Tone(f * t) + Tone(f * 1.0035 * t + 0.3) + Tone(f * 0.9968 * t + 0.7)) / 3);
    }

    public static Voice Bass(double key, double seconds)
    {
        var f = Pitch(key);
        return new(seconds, t => Attack(t, 0.008) * Release(t, seconds, 0.12) * Math.Exp(-t * 1.4) * (Sine(f * t) + 0.25 * Math.Exp(-t * 6) * Sine(2 * f * t) + 0.08 * Math.Exp(-t * 10) * Sine(3 * f * t)));
    }

    /// <summary>A tone that glides from one pitch to another while it fades.</summary>
    public static Voice Drop(double from, double to, double seconds)
    {
        double phase = 0;
        return new(seconds, t =>
        {
            phase += Pitch(to + (from - to) * Math.Exp(-t * 9 / seconds)) / Track.Rate;
            return Attack(t, 0.001) * Math.Exp(-t * 5.5 / seconds) * Sine(phase);
        });
    }

    /// <summary>One clay chip on another: three tones that do not belong together, gone at once.</summary>
    public static Voice Chip(double brightness = 1) => new(0.14, t => Attack(t, 0.0006)
        * (0.5 * Math.Exp(-t * 55) * Sine(2350 * brightness * t) + 0.3 * Math.Exp(-t * 80) * Sine(3710 * brightness * t) + 0.16 * Math.Exp(-t * 120) * Sine(5480 * brightness * t)));

    /// <summary>Breath: noise through a band that moves from one pitch to another, loudest at <paramref name="summit"/> of its length.</summary>
    public static Voice Air(double from, double to, double seconds, double summit = 0.4, double width = 0.5, int seed = 1)
    {
        var noise = new Random(seed);
        double low = 0, band = 0;
        return new(seconds, t =>
        {
            var way = t / seconds;
            var f = 2 * Math.Sin(Math.PI * Pitch(from + (to - from) * way) / Track.Rate);
            low += f * band;
            band += f * (noise.NextDouble() * 2 - 1 - low - width * band);
            var swell = way < summit ? way / summit : (1 - way) / (1 - summit);
            return band * swell * swell;
        });
    }

    private static double Sine(double turns) => Math.Sin(turns * 2 * Math.PI);

    private static double Attack(double t, double length) => t < length ? t / length : 1;

    private static double Release(double t, double seconds, double length) => Math.Clamp((seconds - t) / length, 0, 1);
}

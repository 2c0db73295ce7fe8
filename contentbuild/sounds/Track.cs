using Engine;

namespace ContentBuild.Sounds;

/// <summary>A stereo recording that instruments play into.</summary>
public sealed class Track(double seconds)
{
    public const int Rate = 44100;

    public float[] Left { get; private set; } = new float[(int)(seconds * Rate)];
    public float[] Right { get; private set; } = new float[(int)(seconds * Rate)];

    /// <summary>Adds a voice. <paramref name="pan"/> runs from -1, left, to 1, right; what lies beyond the end is cut.</summary>
    public void Play(double at, Voice voice, double gain = 1, double pan = 0)
    {
        var start = (int)(at * Rate);
        var count = Math.Min((int)(voice.Seconds * Rate), Left.Length - start);
        var (right, left) = Math.SinCos((pan + 1) * Math.PI / 4);
        for (var i = 0; i < count; i++)
        {
            // The last five milliseconds fade, so that no voice ends with a click.
            var sample = voice.Wave(i / (double)Rate) * gain * Math.Min(1, (count - i) / (0.005 * Rate));
            Left[start + i] += (float)(sample * left);
            Right[start + i] += (float)(sample * right);
        }
    }

    /// <summary>Adds a room: parallel echoes of unequal length, blurred by two short delays. Left and right differ a little, which makes it wide.</summary>
    public Track Reverb(double amount, double decay = 0.78)
    {
        Left = Room(Left, amount, decay, 0);
        Right = Room(Right, amount, decay, 23);
        return this;
    }

    /// <summary>Cuts the recording to a length and lays what sounded beyond it over the start, so that it can run round without a seam.</summary>
    public Track Loop(double length)
    {
        Left = Fold(Left, (int)(length * Rate));
        Right = Fold(Right, (int)(length * Rate));
        return this;
    }

    /// <summary>Scales the loudest sample to <paramref name="decibel"/> below full scale.</summary>
    public Track Level(double decibel)
    {
        var peak = Left.Concat(Right).Max(Math.Abs);
        var gain = (float)(Math.Pow(10, decibel / 20) / peak);
        for (var i = 0; i < Left.Length; i++)
        {
            Left[i] *= gain;
            Right[i] *= gain;
        }
        return this;
    }

    /// <summary>Writes 16-bit stereo WAV.</summary>
    public void Save(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var wave = new MemoryStream();
        using (var writer = new BinaryWriter(wave))
        {
            var bytes = Left.Length * 4;
            writer.Write("RIFF"u8);
            writer.Write(36 + bytes);
            writer.Write("WAVEfmt "u8);
            writer.Write(16);
            writer.Write((short)1);
            writer.Write((short)2);
            writer.Write(Rate);
            writer.Write(Rate * 4);
            writer.Write((short)4);
            writer.Write((short)16);
            writer.Write("data"u8);
            writer.Write(bytes);
            for (var i = 0; i < Left.Length; i++)
            {
                writer.Write((short)Math.Round(Left[i] * short.MaxValue));
                writer.Write((short)Math.Round(Right[i] * short.MaxValue));
            }
        }
        DeviceFile.Write(file, wave.ToArray(), lasting: false);
    }

    private static float[] Room(float[] dry, double amount, double decay, int spread)
    {
        var wet = new float[dry.Length];
        foreach (var delay in new[] { 1557, 1617, 1491, 1422, 1277, 1356 })
        {
            var line = new float[delay + spread];
            var soft = 0f;
            for (int i = 0, at = 0; i < dry.Length; i++, at = (at + 1) % line.Length)
            {
                var echo = line[at];
                wet[i] += echo / 6;
                // Every round loses some treble, as between real walls.
                soft += (echo - soft) * 0.6f;
                line[at] = dry[i] + soft * (float)decay;
            }
        }
        foreach (var delay in new[] { 556, 225 })
        {
            var line = new float[delay + spread];
            for (int i = 0, at = 0; i < wet.Length; i++, at = (at + 1) % line.Length)
            {
                var old = line[at];
                line[at] = wet[i] + old * 0.5f;
                wet[i] = old - wet[i] * 0.5f;
            }
        }
        for (var i = 0; i < wet.Length; i++)
            wet[i] = dry[i] + wet[i] * (float)amount;
        return wet;
    }

    private static float[] Fold(float[] samples, int length)
    {
        var loop = samples[..length];
        for (var i = length; i < samples.Length; i++)
            loop[i % length] += samples[i];
        return loop;
    }
}

/// <summary>One sounding note: its wave over time in seconds, and how long it lasts.</summary>
public readonly record struct Voice(double Seconds, Func<double, double> Wave);

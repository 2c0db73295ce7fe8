/*
 * Decodes WAV and Ogg Vorbis bytes into one array of 16-bit samples, which voices read directly
 * while they play. Decode chooses the reader by the first four bytes, and both readers end in the
 * constructor. The file's own sample rate is kept; Voice evens out the difference to the mixer's
 * rate by the size of its steps.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using NVorbis;

namespace Engine;

/// <summary>A sound, decoded and ready to play.</summary>
public sealed class AudioClip : EngineObject
{
    /// <summary>Samples of all channels in turn.</summary>
    internal readonly short[] Samples;

    public AudioClip(string name, short[] samples, int channels, int sampleRate)
    {
        (Name, Samples, Channels, SampleRate) = (name, samples, channels, sampleRate);
        // Counts whole frames only: 7 samples in 2 channels give 3. Channels must not be 0, or the
        // division throws.
        FrameCount = samples.Length / channels;
    }

    public string Name { get; set; }
    public int Channels { get; }
    public int SampleRate { get; }
    internal int FrameCount { get; }

    /// <summary>In seconds.</summary>
    public double Length => (double)FrameCount / SampleRate;

    /// <summary>Reads a WAV or Ogg Vorbis file, on any thread; nothing when it is neither or is broken.</summary>
    public static AudioClip? Decode(string name, byte[] file)
    {
        // The readers throw on broken data and rely on the catch below to turn that into a log
        // entry and null. A RIFF file under 12 bytes, for example, fails in AsSpan with a kind of
        // ArgumentException.
        try
        {
            if (file.AsSpan().StartsWith("OggS"u8)) return DecodeOgg(name, file);
            if (file.AsSpan().StartsWith("RIFF"u8)) return DecodeWav(name, file);
            LogConsole.Error($"The sound '{name}' is neither a WAV nor an Ogg Vorbis file.");
        }
        catch (Exception e) when (e is InvalidDataException or ArgumentException or IOException or InvalidOperationException or IndexOutOfRangeException)
        {
            LogConsole.Error($"The sound '{name}' cannot be read: {e.Message}");
        }
        return null;
    }

    private static AudioClip DecodeOgg(string name, byte[] file)
    {
        using var reader = new VorbisReader(new MemoryStream(file), closeOnDispose: true);
        // At once where they stay: minutes of music are tens of megabytes.
        var samples = new short[(int)Math.Clamp(reader.TotalSamples * reader.Channels, 0, 1 << 28)];
        var buffer = new float[reader.Channels * 4096];
        int count = 0;
        for (int read; (read = reader.ReadSamples(buffer, 0, buffer.Length)) > 0;)
        {
            // The length that the reader tells only sets the first size; if more samples come, the
            // array grows by what is missing.
            if (count + read > samples.Length) Array.Resize(ref samples, count + read);
            for (int i = 0; i < read; i++) samples[count++] = ToShort(buffer[i]);
        }
        // Cuts off the unused end, which would otherwise count as frames and play as silence.
        Array.Resize(ref samples, count);
        return new AudioClip(name, samples, reader.Channels, reader.SampleRate);
    }

    private static AudioClip DecodeWav(string name, byte[] file)
    {
        // Behind the 12 bytes of the header stand chunks, each with four letters, a length in four
        // bytes and a body.
        ReadOnlySpan<byte> rest = file.AsSpan(12), format = default;
        while (rest.Length >= 8)
        {
            // A length that points beyond the file is cut to the bytes that are left, so a sound
            // that breaks off still plays up to there. This also makes the cast to int fit.
            int length = (int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]), (uint)(rest.Length - 8));
            var body = rest.Slice(8, length);
            // The format has to come before the data; a data chunk met without one is passed over
            // like an unknown chunk.
            if (rest.StartsWith("fmt "u8)) format = body;
            else if (rest.StartsWith("data"u8) && format.Length >= 16)
            {
                int kind = BinaryPrimitives.ReadInt16LittleEndian(format), channels = BinaryPrimitives.ReadInt16LittleEndian(format[2..]);
                int rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]), bits = BinaryPrimitives.ReadInt16LittleEndian(format[14..]);
                // The extended form names the real kind further behind.
                if (kind == -2 && format.Length >= 26) kind = BinaryPrimitives.ReadInt16LittleEndian(format[24..]);
                // Checked before the constructor divides by the channels.
                if (channels is < 1 or > 8 || rate <= 0) throw new InvalidDataException($"{channels} channels at {rate} Hz.");
                return new AudioClip(name, ReadSamples(body, kind, bits), channels, rate);
            }
            // Chunks are filled up to an even length: a body of 5 bytes moves on by 8 + 5 + 1 =
            // 14. Min covers a last chunk whose filling byte is missing.
            rest = rest[Math.Min(rest.Length, 8 + length + length % 2)..];
        }
        throw new InvalidDataException("It has no sound data.");
    }

    private static short[] ReadSamples(ReadOnlySpan<byte> data, int kind, int bits)
    {
        const int pcm = 1, floats = 3;
        if (kind == pcm && bits == 16) return MemoryMarshal.Cast<byte, short>(data).ToArray();
        int size = bits / 8;
        // From 0 to 7 bits the size is 0, and the result is empty instead of a division by zero.
        // Bytes that make no whole sample at the end are dropped.
        var samples = new short[size == 0 ? 0 : data.Length / size];
        for (int i = 0; i < samples.Length; i++)
        {
            var at = data.Slice(i * size, size);
            // 8 bits are unsigned around 128, so 0 becomes -32768, 128 becomes 0 and 255 becomes
            // 32512. Of 24 and 32 bits only the upper two bytes are kept, which stand last in
            // little-endian order: for 24 bits from byte 1 on.
            samples[i] = (kind, bits) switch
            {
                (pcm, 8) => (short)((at[0] - 128) << 8),
                (pcm, 24 or 32) => BinaryPrimitives.ReadInt16LittleEndian(at[(size - 2)..]),
                (floats, 32) => ToShort(BinaryPrimitives.ReadSingleLittleEndian(at)),
                _ => throw new InvalidDataException($"Samples of kind {kind} with {bits} bits are not supported."),
            };
        }
        return samples;
    }

    /// <summary>
    /// 1 becomes 32767, -1 becomes -32767 and 0.5 becomes 16383. Decoded sound may go beyond 1, and
    /// without the clamp the cast would not fit a short.
    /// </summary>
    private static short ToShort(float sample) => (short)(Math.Clamp(sample, -1, 1) * short.MaxValue);

    public override string ToString() => Name;
}

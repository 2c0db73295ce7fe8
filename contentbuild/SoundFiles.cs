/*
 * Turns the wave files whose addresses SoundBook.Build returns into Ogg Vorbis assets, several at
 * a time but in the order given. Compress reuses the .ogg beside a .wav while it is not older, and
 * otherwise has Encode make it anew. Encode splits the samples by channel, writes the three Vorbis
 * headers, then feeds the encoder step by step while its packets are gathered into Ogg pages.
 */
using ContentBuild.Sounds;
using Engine;
using OggVorbisEncoder;

namespace ContentBuild;

/// <summary>Brings the sounds into the format in which they travel, a tenth of their size.</summary>
internal static class SoundFiles
{
    private const int WaveHeader = 44, Rate = 44100, Step = 1024;

    public static IEnumerable<RawAsset> Read(string workFolder) =>
        SoundBook.Build(workFolder).AsParallel().AsOrdered()
            .Select(address => new RawAsset("", address, "sound", [], Compress(Path.Combine(workFolder, address))));

    private static byte[] Compress(string path)
    {
        var (wave, ogg) = (new FileInfo(path + ".wav"), new FileInfo(path + ".ogg"));
        // Equal times count as up to date. A changed encoder setting therefore shows only once the
        // wave is written again or the .ogg is gone.
        if (!ogg.Exists || ogg.LastWriteTimeUtc < wave.LastWriteTimeUtc)
            DeviceFile.Write(ogg.FullName, Encode(File.ReadAllBytes(wave.FullName)), lasting: false);
        return File.ReadAllBytes(ogg.FullName);
    }

    /// <param name="wave">16-bit stereo, as our own instruments write it.</param>
    private static byte[] Encode(byte[] wave)
    {
        var samples = new float[2][];
        for (var channel = 0; channel < 2; channel++)
        {
            // Four bytes hold one left and one right sample: a wave of 444 bytes gives (444 - 44)
            // / 4 = 100 samples per channel.
            samples[channel] = new float[(wave.Length - WaveHeader) / 4];
            for (var i = 0; i < samples[channel].Length; i++)
                samples[channel][i] = BitConverter.ToInt16(wave, WaveHeader + i * 4 + channel * 2) / 32768f;
        }

        using var file = new MemoryStream();
        var info = VorbisInfo.InitVariableBitRate(2, Rate, 0.5f);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        // Ogg Vorbis wants the audio to begin on a fresh page, so the headers are forced out
        // before it.
        WritePages(force: true);

        var encoder = ProcessingState.Create(info);
        for (var at = 0; at < samples[0].Length; at += Step)
        {
            encoder.WriteData(samples, Math.Min(Step, samples[0].Length - at), at);
            WritePackets();
        }
        // Makes the encoder give up the packets it still holds back; without it the end of the
        // sound would be missing.
        encoder.WriteEndOfStream();
        WritePackets();
        WritePages(force: true);
        return file.ToArray();

        void WritePackets()
        {
            while (!stream.Finished && encoder.PacketOut(out var packet))
            {
                stream.PacketIn(packet);
                WritePages(force: false);
            }
        }

        void WritePages(bool force)
        {
            while (stream.PageOut(out var page, force))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}

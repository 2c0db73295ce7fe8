using ContentBuild.Sounds;
using Engine;
using OggVorbisEncoder;

namespace ContentBuild;

/// <summary>A sound that is played only when its bundle is packed, and kept in the format in which it travels.</summary>
/// <param name="Library">Where the sounds are kept once they were played.</param>
internal sealed record SoundAsset(string Address, string Library) : RawAsset("", Address, "sound", [], [])
{
    private const int Step = 1024;

    /// <summary>The encoder swallows as many samples at the start: without silence in front, every sound loses its attack and every loop its seam.</summary>
    private const int Swallowed = 1024;

    public static IEnumerable<RawAsset> ReadAll(string library) => SoundBook.Addresses.Select(address => new SoundAsset(address, library));

    public override string Hash { get; } =
        Catalogue.HashOf(System.Text.Encoding.UTF8.GetBytes(SoundBook.VersionOf(Address) + SourceText.HashOf("SoundAsset") + typeof(VorbisInfo).Module.ModuleVersionId));

    /// <summary>Several bundles, and several builds on this machine, may want the same sound at once: it is played once.</summary>
    public override byte[] Read()
    {
        using var turn = new Turn($"{Library}/{Address}");
        var file = new FileInfo(Path.Combine(Library, $"{Address}-{Hash[..8]}.ogg"));
        if (file.Exists) return File.ReadAllBytes(file.FullName);
        file.Directory!.Create();
        foreach (var older in file.Directory.EnumerateFiles(Path.GetFileName(Address) + "-????????.ogg")) older.Delete();
        var bytes = Encode(SoundBook.Play(Address));
        OutputFile.Write(file.FullName, bytes);
        return bytes;
    }

    private static byte[] Encode(Track track)
    {
        using var file = new MemoryStream();
        var info = VorbisInfo.InitVariableBitRate(2, Track.Rate, 0.5f);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        WritePages(force: true);

        var encoder = ProcessingState.Create(info);
        float[][] samples = [[.. new float[Swallowed], .. track.Left], [.. new float[Swallowed], .. track.Right]];
        for (var at = 0; at < samples[0].Length; at += Step)
        {
            encoder.WriteData(samples, Math.Min(Step, samples[0].Length - at), at);
            WritePackets();
        }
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

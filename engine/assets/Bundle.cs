using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text.Json;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>An open bundle: an index, followed by the bytes of its assets. Any thread may read it.</summary>
/// <remarks>File: "PLB1", length of the index, the index as JSON, everything that its slices point to, and a digest of all that.</remarks>
public sealed class Bundle
{
    private const int HeadLength = 8, DigestLength = 16;
    private static ReadOnlySpan<byte> Mark => "PLB1"u8;

    /// <summary>Stays open as long as a picture may have to be read again, and closes with the last one.</summary>
    private readonly SafeFileHandle? _file;
    private readonly byte[]? _bytes;
    private readonly long _start;
    private readonly Dictionary<string, Entry> _entries = [];

    /// <summary>Checks the bytes of a file, then reads from the file only what is asked for.</summary>
    private Bundle(SafeFileHandle file, byte[] bytes) : this(bytes) => (_file, _bytes) = (file, null);

    /// <summary>Keeps the whole bundle in memory, for want of a file.</summary>
    /// <exception cref="InvalidDataException">It is damaged.</exception>
    internal Bundle(byte[] bytes)
    {
        _bytes = bytes;
        if (bytes.Length < HeadLength + DigestLength || !bytes.AsSpan().StartsWith(Mark))
            throw new InvalidDataException("This is no bundle.");
        var digest = DigestOf(bytes.AsSpan(..^DigestLength));
        if (!digest.SequenceEqual(bytes.AsSpan(^DigestLength..))) throw new InvalidDataException("The bundle is damaged.");
        Edition = Convert.ToHexStringLower(digest);
        int length = BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(4));
        using var index = JsonDocument.Parse(bytes.AsMemory(HeadLength, length));
        Resolution = index.RootElement.GetProperty("resolution").GetInt32();
        if (index.RootElement.TryGetProperty("edition", out var named) && named.GetString() is { } edition) Edition = edition;
        Entries = index.RootElement.List("entries", ReadEntry);
        _start = HeadLength + length;
        foreach (var entry in Entries) _entries[KeyOf(entry.Address, entry.Kind)] = entry;
    }

    /// <summary>Opens a file, or gives nothing when it is missing, locked or damaged.</summary>
    internal static Bundle? TryOpen(string path)
    {
        if (!File.Exists(path)) return null;
        SafeFileHandle? file = null;
        try
        {
            file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
            var bytes = new byte[RandomAccess.GetLength(file)];
            RandomAccess.Read(file, bytes, 0);
            return new Bundle(file, bytes);
        }
        catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            file?.Dispose();
            return null;
        }
    }

    internal static ReadOnlySpan<byte> DigestOf(ReadOnlySpan<byte> bytes) => SHA256.HashData(bytes).AsSpan(..DigestLength);

    /// <summary>
    /// The file's name ends with it: a digest of what the bundle was made from, so that it can be named before it is made, or
    /// else of its bytes.
    /// </summary>
    public string Edition { get; }

    /// <summary>Pixels a point of its pictures.</summary>
    public int Resolution { get; }
    public IReadOnlyList<Entry> Entries { get; }

    public Entry? Find(string address, string kind) => _entries.GetValueOrDefault(KeyOf(address, kind));

    private static string KeyOf(string address, string kind) => $"{kind}:{address}";

    private static Entry ReadEntry(JsonElement entry) => new(entry.Text("address"), entry.Text("kind"), ReadSlice(entry.GetProperty("data")),
        entry.GetProperty("sprites").ValueKind == JsonValueKind.Null ? null : entry.List("sprites", ReadSprite));

    private static SpriteEntry ReadSprite(JsonElement sprite) => new(
        sprite.Text("name"), ReadSlice(sprite.GetProperty("page")), sprite.List("area", static length => length.GetInt32()),
        sprite.GetProperty("cut").ValueKind == JsonValueKind.Null ? null : sprite.List("cut", static length => length.GetSingle()));

    private static Slice ReadSlice(JsonElement slice) => new(slice.GetProperty("offset").GetInt64(), slice.GetProperty("length").GetInt32());

    public byte[] Read(Slice slice)
    {
        if (_bytes != null) return _bytes.AsSpan(checked((int)(_start + slice.Offset)), slice.Length).ToArray();
        var bytes = new byte[slice.Length];
        for (int read = 0; read < bytes.Length;)
        {
            int more = RandomAccess.Read(_file!, bytes.AsSpan(read), _start + slice.Offset + read);
            if (more == 0) throw new EndOfStreamException("The bundle was cut while it was in use.");
            read += more;
        }
        return bytes;
    }

    /// <summary>Decodes a page of pictures.</summary>
    internal Texture ReadPage(Slice page) =>
        Texture.Decode(() => Read(page)) ?? throw new InvalidDataException("A page of the bundle is no picture.");

    internal Sprite[] CutSprites(Entry entry, Func<Slice, Texture> pageOf) => Array.ConvertAll(entry.Sprites!, sprite =>
    {
        var area = new Rect(sprite.Area[0], sprite.Area[1], sprite.Area[2], sprite.Area[3]);
        var border = sprite.Cut is [var left, var top, var right, var bottom] ? new Edges(left, top, right, bottom) : default;
        return new Sprite(sprite.Name == "" ? entry.Address : sprite.Name, pageOf(sprite.Page), area, Resolution, border);
    });

    /// <summary>Where some bytes lie behind the index.</summary>
    public readonly record struct Slice(long Offset, int Length);

    /// <summary>One asset: its bytes, or for pictures its sprites, which are cut out of pages.</summary>
    public sealed record Entry(string Address, string Kind, Slice Data, SpriteEntry[]? Sprites = null);

    /// <param name="Area">Left, top, width and height on the page, in pixels.</param>
    /// <param name="Cut">Edges that keep their size when the picture is stretched: left, top, right, bottom, in points.</param>
    public sealed record SpriteEntry(string Name, Slice Page, int[] Area, float[]? Cut);

    /// <summary>Puts a bundle together.</summary>
    public sealed class Writer(int resolution, string? edition = null)
    {
        private readonly MemoryStream _data = new();
        private readonly List<Entry> _entries = [];
        private readonly Dictionary<string, Slice> _known = [];

        /// <summary>Adds bytes, unless the bundle already holds the same ones.</summary>
        public Slice Add(byte[] bytes)
        {
            var hash = Catalogue.HashOf(bytes);
            if (_known.TryGetValue(hash, out var slice)) return slice;
            _known[hash] = slice = new Slice(_data.Length, bytes.Length);
            _data.Write(bytes);
            return slice;
        }

        public void Add(Entry entry) => _entries.Add(entry);

        public byte[] ToArray()
        {
            var index = JsonSerializer.SerializeToUtf8Bytes(new { resolution, edition, entries = _entries }, JsonSerializerOptions.Web);
            var bytes = new byte[HeadLength + index.Length + _data.Length + DigestLength];
            Mark.CopyTo(bytes);
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), index.Length);
            index.CopyTo(bytes, HeadLength);
            _data.ToArray().CopyTo(bytes, HeadLength + index.Length);
            DigestOf(bytes.AsSpan(..^DigestLength)).CopyTo(bytes.AsSpan(^DigestLength..));
            return bytes;
        }
    }
}

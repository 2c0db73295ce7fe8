using System.Buffers;
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text.Json;
using Microsoft.Win32.SafeHandles;
using SkiaSharp;

namespace Engine;

/// <summary>An open bundle: an index, followed by the bytes of its assets. Any thread may read it.</summary>
/// <remarks>File: "PLB1", length of the index, the index as JSON, everything that its slices point to, and a digest of all that.</remarks>
public sealed class Bundle
{
    private const int HeadLength = 8, DigestLength = 16, PartLength = 1 << 16;

    /// <summary>How every bundle begins. Another way of packing has another number.</summary>
    public static ReadOnlySpan<byte> Format => "PLB1"u8;

    /// <summary>Stays open as long as a picture may have to be read again, and closes with the last one.</summary>
    private readonly SafeFileHandle? _file;
    private readonly byte[]? _bytes;
    private readonly long _start;
    private readonly Dictionary<string, Entry> _entries = [];

    /// <summary>Checks the whole file piece by piece, so that it never lies in memory, and keeps its index.</summary>
    /// <exception cref="InvalidDataException">It is damaged.</exception>
    private Bundle(SafeFileHandle file)
    {
        _file = file;
        long end = RandomAccess.GetLength(file) - DigestLength;
        var part = ArrayPool<byte>.Shared.Rent(PartLength);
        byte[] index = [];
        try
        {
            if (end < HeadLength) throw new InvalidDataException("This is no bundle.");
            ReadFully(part.AsSpan(..HeadLength), 0);
            int length = IndexLength(part);
            if (length < 0 || length > end - HeadLength) throw new InvalidDataException("The bundle is damaged.");
            index = ArrayPool<byte>.Shared.Rent(length);
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            for (long at = 0; at < end;)
            {
                var next = part.AsSpan(..(int)Math.Min(PartLength, end - at));
                ReadFully(next, at);
                hash.AppendData(next);
                at += next.Length;
            }
            ReadFully(part.AsSpan(..DigestLength), end);
            var digest = hash.GetHashAndReset().AsSpan(..DigestLength);
            if (!digest.SequenceEqual(part.AsSpan(..DigestLength))) throw new InvalidDataException("The bundle is damaged.");
            ReadFully(index.AsSpan(..length), HeadLength);
            (Edition, Resolution, Entries) = ReadIndex(digest, index.AsMemory(..length));
            _start = HeadLength + length;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(part);
            if (index.Length > 0) ArrayPool<byte>.Shared.Return(index);
        }
        foreach (var entry in Entries) _entries[KeyOf(entry.Address, entry.Kind)] = entry;
    }

    /// <summary>Keeps the whole bundle in memory, for want of a file.</summary>
    /// <exception cref="InvalidDataException">It is damaged.</exception>
    internal Bundle(byte[] bytes)
    {
        _bytes = bytes;
        if (bytes.Length < HeadLength + DigestLength) throw new InvalidDataException("This is no bundle.");
        int length = IndexLength(bytes);
        var digest = DigestOf(bytes.AsSpan(..^DigestLength));
        if (!digest.SequenceEqual(bytes.AsSpan(^DigestLength..))) throw new InvalidDataException("The bundle is damaged.");
        (Edition, Resolution, Entries) = ReadIndex(digest, bytes.AsMemory(HeadLength, length));
        _start = HeadLength + length;
        foreach (var entry in Entries) _entries[KeyOf(entry.Address, entry.Kind)] = entry;
    }

    private static int IndexLength(ReadOnlySpan<byte> head) =>
        head.StartsWith(Format) ? BinaryPrimitives.ReadInt32LittleEndian(head[4..]) : throw new InvalidDataException("This is no bundle.");

    private static (string Edition, int Resolution, IReadOnlyList<Entry> Entries) ReadIndex(ReadOnlySpan<byte> digest, ReadOnlyMemory<byte> json)
    {
        using var index = JsonDocument.Parse(json);
        var edition = index.RootElement.TryGetProperty("edition", out var named) ? named.GetString() : null;
        return (edition ?? Convert.ToHexStringLower(digest), index.RootElement.GetProperty("resolution").GetInt32(), index.RootElement.List("entries", ReadEntry));
    }

    /// <summary>Opens a file, or gives nothing when it is missing, locked or damaged.</summary>
    internal static Bundle? TryOpen(string path)
    {
        if (!File.Exists(path)) return null;
        SafeFileHandle? file = null;
        try
        {
            file = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
            return new Bundle(file);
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
        ReadFully(bytes, _start + slice.Offset);
        return bytes;
    }

    /// <summary>A picture's file, outside the garbage collector's memory: there each one would leave a large hole.</summary>
    private SKData ReadData(Slice slice)
    {
        var data = SKData.Create(slice.Length);
        if (_bytes != null) _bytes.AsSpan(checked((int)(_start + slice.Offset)), slice.Length).CopyTo(data.Span);
        else ReadFully(data.Span, _start + slice.Offset);
        return data;
    }

    private void ReadFully(Span<byte> into, long at)
    {
        while (into.Length > 0)
        {
            int more = RandomAccess.Read(_file!, into, at);
            if (more == 0) throw new EndOfStreamException("The bundle was cut while it was in use.");
            into = into[more..];
            at += more;
        }
    }

    /// <summary>Decodes a page of pictures.</summary>
    internal Texture ReadPage(Slice page) =>
        Texture.Decode(() => ReadData(page)) ?? throw new InvalidDataException("A page of the bundle is no picture.");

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
            Format.CopyTo(bytes);
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), index.Length);
            index.CopyTo(bytes, HeadLength);
            _data.ToArray().CopyTo(bytes, HeadLength + index.Length);
            DigestOf(bytes.AsSpan(..^DigestLength)).CopyTo(bytes.AsSpan(^DigestLength..));
            return bytes;
        }
    }
}

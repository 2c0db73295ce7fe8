using System.Text.Json;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>The list of everything that can be loaded, and of the bundles that hold it.</summary>
public sealed partial class Catalogue
{
    public const string FileName = "catalogue.json", HashFileName = "catalogue.hash", BundleFolder = "bundles";

    private Catalogue(string hash, BundleInfo[] bundles, IReadOnlyList<AssetLocation> locations) =>
        (Hash, Bundles, Locations) = (hash, bundles, locations);

    /// <summary>Names this edition: the digest of the file.</summary>
    public string Hash { get; }
    public IReadOnlyList<BundleInfo> Bundles { get; }
    public IReadOnlyList<AssetLocation> Locations { get; }

    /// <summary>Reads a catalogue file. What it says becomes file names on this device, so nothing odd passes.</summary>
    public static Catalogue Read(byte[] bytes)
    {
        using var json = JsonDocument.Parse(bytes);
        var bundles = json.RootElement.List("bundles", static bundle => new BundleInfo(
            bundle.Text("name"), bundle.List("files", static file => new BundleFile(file.Text("name"), file.GetProperty("size").GetInt64())),
            bundle.GetProperty("essential").GetBoolean()));
        var assets = json.RootElement.List("assets", static asset => new AssetEntry(
            asset.Text("address"), asset.Text("kind"), asset.List("labels", static label => label.GetString()!), asset.List("bundles", static index => index.GetInt32())));
        if (assets.Length == 0) throw new InvalidDataException("The catalogue lists nothing.");
        foreach (var file in bundles.SelectMany(bundle => bundle.Files))
            if (!BundleFileName().IsMatch(file.Name) || file.Size < 0)
                throw new InvalidDataException($"The catalogue names a strange file: '{file.Name}'.");

        var locations = new List<AssetLocation>(assets.Length);
        foreach (var asset in assets)
            // A kind that this program does not know yet belongs to a newer one.
            if (AssetKind.Find(asset.Kind) is { } kind)
            {
                var needed = Array.ConvertAll(asset.Bundles, index => bundles[index]);
                locations.Add(new AssetLocation(asset.Address, kind, asset.Labels, needed));
            }
        return new Catalogue(HashOf(bytes), bundles, locations);
    }

    public static byte[] Write(IReadOnlyList<BundleInfo> bundles, IEnumerable<AssetEntry> assets) =>
        JsonSerializer.SerializeToUtf8Bytes(new { bundles, assets }, JsonSerializerOptions.Web);

    /// <summary>The digest that file names and checks carry.</summary>
    public static string HashOf(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(Bundle.DigestOf(bytes));

    /// <param name="Bundles">Places in the list of bundles: first the one that holds the asset, then others that it needs.</param>
    public sealed record AssetEntry(string Address, string Kind, string[] Labels, int[] Bundles);

    [GeneratedRegex("^[a-z0-9_.-]+-[0-9a-f]{32}$")]
    private static partial Regex BundleFileName();
}

/// <summary>One asset that can be loaded. Several kinds may share an address.</summary>
public sealed class AssetLocation(string address, AssetKind kind, string[] labels, BundleInfo[] bundles)
{
    public string Address { get; } = address;
    public AssetKind Kind { get; } = kind;
    public Type Type => Kind.Type;

    /// <summary>The skin that it belongs to, and what else it is marked with.</summary>
    public IReadOnlyList<string> Labels { get; } = labels;

    /// <summary>The bundle that holds it, followed by those that it refers to.</summary>
    public IReadOnlyList<BundleInfo> Bundles { get; } = bundles;

    public override string ToString() => $"{Address} ({Kind.Name})";
}

/// <summary>Assets that are delivered together.</summary>
/// <param name="Files">The bundle for normal resolution and, when it holds pictures, the one for double resolution.</param>
/// <param name="Essential">Needed to start and to tell of trouble; it comes with the program and is always on the device.</param>
public sealed record BundleInfo(string Name, BundleFile[] Files, bool Essential = false)
{
    public BundleFile FileFor(int resolution) => Files[Math.Min(resolution, Files.Length) - 1];
}

/// <summary>A file on the content host. Its name ends with the bundle's edition, so it never changes.</summary>
/// <param name="Size">In bytes; 0 while the file is still to be made.</param>
public sealed record BundleFile(string Name, long Size)
{
    /// <summary>Whether the folder has it, and not just a part of it.</summary>
    public bool IsIn(string folder) => new FileInfo(Path.Combine(folder, Name)) is { Exists: true } found && (Size == 0 || found.Length == Size);
}

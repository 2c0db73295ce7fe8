using System.Text.Json;
using System.Xml.Linq;
using ContentBuild.Art;
using Engine;

namespace ContentBuild;

/// <summary>Turns the content folder into what the content host serves and what comes with the program.</summary>
/// <param name="output">Gets "content" (the host's files), "shipped" (the program's) and "contentbuild" (what spares work the next time).</param>
public sealed class Builder(string content, string output)
{
    /// <summary>The skin that all content outside of content/skins belongs to.</summary>
    public const string MainSkin = "pellora";

    /// <summary>Marks what is fetched before the lobby opens.</summary>
    private const string StartLabel = "base";

    private readonly string _work = Path.Combine(output, "contentbuild");
    private readonly string _production = Path.Combine(output, "content", "app_production");
    private readonly string _shipped = Path.Combine(output, "shipped");

    /// <summary>Mistakes in the content, one sentence each. With any of them nothing new is delivered.</summary>
    public List<string> Problems { get; } = [];

    /// <summary>How many bundles and games had changed.</summary>
    public int Changed { get; private set; }

    public void Run()
    {
        var bundleFolder = Path.Combine(_production, Catalogue.BundleFolder);
        var (fonts, stamps) = (Path.Combine(_work, "fonts"), Path.Combine(_work, "stamps"));
        // The pages of games are written in the same letters.
        var webFonts = Path.Combine(output, "content", "fonts");
        foreach (var folder in new[] { bundleFolder, stamps, webFonts }) Directory.CreateDirectory(folder);
        foreach (var font in Fonts.Fetch(fonts)) File.Copy(font, Path.Combine(webFonts, Path.GetFileName(font)), overwrite: true);

        var delivery = new Delivery(Path.Combine(content, "delivery.xml"), Problems);
        var sources = ReadSources(fonts);
        Texts.Write(content, Path.Combine(output, "content", "localization"), Problems);
        if (Problems.Count > 0) return;

        var packer = new BundlePacker(bundleFolder, stamps, fonts);
        var bundles = new List<BundleInfo>();
        var placed = new List<(RawAsset Source, int Bundle)>();
        foreach (var group in sources.GroupBy(source => (source.Skin, source.Folder)).OrderBy(group => group.Key))
        {
            var (skin, folder) = group.Key;
            placed.AddRange(group.Select(source => (source, bundles.Count)));
            bundles.Add(new BundleInfo(skin == "" ? folder : $"{skin}.{folder}", packer.Pack(skin == "" ? folder : $"{skin}.{folder}", [.. group]), delivery.IsShipped(folder)));
        }

        var catalogue = Catalogue.Write(bundles, Entries(placed, delivery));
        File.WriteAllBytes(Path.Combine(_production, Catalogue.FileName), catalogue);
        File.WriteAllText(Path.Combine(_production, Catalogue.HashFileName), Catalogue.HashOf(catalogue));
        Keep(bundleFolder, bundles.SelectMany(bundle => bundle.Files));
        Ship(bundleFolder, catalogue, [.. bundles.Where(bundle => bundle.Essential).SelectMany(bundle => bundle.Files)]);
        WriteSeparateCatalogue();
        Changed = packer.Packed + GameArt.Build(content, fonts, Path.Combine(_production, "games-live"));
        WriteVersions();
    }

    private List<RawAsset> ReadSources(string fonts)
    {
        var sources = PictureBook.Read(content, Problems).GroupBy(picture => (picture.Skin, picture.Address)).Select(RawAsset.Of).ToList();
        sources.AddRange(SoundFiles.Read(_work));
        var skins = Path.Combine(content, "skins");
        foreach (var (root, skin) in (Directory.Exists(skins) ? Directory.GetDirectories(skins) : []).Select(folder => (folder, Path.GetFileName(folder))).Prepend((content, "")))
        {
            sources.AddRange(Styles.Read(root, skin, fonts, Problems));
            sources.AddRange(ReadLayouts(root, skin));
        }
        foreach (var twice in sources.GroupBy(source => (source.Skin, source.Address, source.Kind)).Where(group => group.Count() > 1))
            Problems.Add($"There are several assets of the kind {twice.Key.Kind} at \"{twice.Key.Address}\".");
        return sources;
    }

    private IEnumerable<RawAsset> ReadLayouts(string root, string skin)
    {
        string[] others = ["pictures.xml", "colors.xml", "fonts.xml", "delivery.xml"];
        foreach (var file in Directory.EnumerateFiles(root, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var path = Path.GetRelativePath(root, file).Replace('\\', '/');
            if (others.Contains(Path.GetFileName(file)) || path.EndsWith(".samples.xml", StringComparison.Ordinal) || skin == "" && path.StartsWith("skins/", StringComparison.Ordinal)) continue;
            if (path != path.ToLowerInvariant()) Problems.Add($"{file}: addresses are lower case; rename the file.");
            string kind;
            try
            {
                kind = XDocument.Load(file).Root!.Name.LocalName;
            }
            catch (System.Xml.XmlException broken)
            {
                Problems.Add($"{file}: {broken.Message}");
                continue;
            }
            yield return new RawAsset(skin, path[..^".xml".Length], kind is "scene" or "template" ? kind : "settings", [], File.ReadAllBytes(file));
        }
    }

    /// <summary>Lists every asset with the bundles that it will ask for, so that a screen's whole download is known before it opens.</summary>
    private static IEnumerable<Catalogue.AssetEntry> Entries(List<(RawAsset Source, int Bundle)> placed, Delivery delivery)
    {
        var byAddress = placed.Where(place => place.Source.Skin == "").ToLookup(place => place.Source.Address);
        foreach (var (source, bundle) in placed)
        {
            var (needed, seen, open) = (new List<int> { bundle }, new HashSet<string>(), new Queue<RawAsset>([source]));
            while (open.TryDequeue(out var next))
                foreach (var (mentioned, other) in next.Mentions.Where(seen.Add).SelectMany(address => byAddress[address]))
                {
                    if (!needed.Contains(other)) needed.Add(other);
                    if (mentioned.Kind == "template") open.Enqueue(mentioned);
                }
            var skin = source.Skin == "" ? MainSkin : source.Skin;
            yield return new Catalogue.AssetEntry(source.Address, source.Kind, delivery.IsNeededAtStart(source.Folder) ? [skin, StartLabel] : [skin], [.. needed]);
        }
    }

    private static void Keep(string folder, IEnumerable<BundleFile> files)
    {
        var names = files.Select(file => file.Name).ToHashSet();
        foreach (var path in Directory.EnumerateFiles(folder))
            if (!names.Contains(Path.GetFileName(path))) File.Delete(path);
    }

    private void Ship(string bundleFolder, byte[] catalogue, BundleFile[] files)
    {
        Directory.CreateDirectory(_shipped);
        Keep(_shipped, files.Append(new BundleFile(Catalogue.FileName, 0)));
        foreach (var file in files.Where(file => !File.Exists(Path.Combine(_shipped, file.Name))))
            File.Copy(Path.Combine(bundleFolder, file.Name), Path.Combine(_shipped, file.Name));
        // An unchanged catalogue keeps its date: the client trusts the newest that it finds.
        var path = Path.Combine(_shipped, Catalogue.FileName);
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(catalogue)) File.WriteAllBytes(path, catalogue);
    }

    /// <summary>Bundles that are delivered apart from the catalogue. There are none yet, but every start asks for the list.</summary>
    private void WriteSeparateCatalogue()
    {
        var folder = Directory.CreateDirectory(Path.Combine(_production, "dlc"));
        File.WriteAllText(Path.Combine(folder.FullName, "Catalog.json"), """{"bundles":[]}""");
    }

    /// <summary>Lists the version of every file, so that clients keep what they have until it changes.</summary>
    private void WriteVersions()
    {
        var root = Path.GetDirectoryName(_production)!;
        var versions = Directory.EnumerateFiles(_production, "*", SearchOption.AllDirectories)
            .Where(file => Path.GetFileName(file) is not ("cv.json" or ['.', ..])).Order(StringComparer.Ordinal).AsParallel().AsOrdered()
            .Select(file => (Path: Path.GetRelativePath(root, file).Replace('\\', '/'), Version: Catalogue.HashOf(File.ReadAllBytes(file))[..8]));
        File.WriteAllBytes(Path.Combine(_production, "cv.json"), JsonSerializer.SerializeToUtf8Bytes(versions.ToDictionary(file => file.Path, file => file.Version)));
    }
}

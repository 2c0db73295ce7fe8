using ContentBuild.Art;
using Engine;
using Newtonsoft.Json;
using Source.AssetManagement.DLC;

namespace ContentBuild;

/// <summary>Turns the content folder into what the content host serves and what comes with the program.</summary>
/// <param name="output">Gets "content" (the host's files), "shipped" (the program's) and "contentbuild" (what spares work later).</param>
/// <param name="library">Where fonts and sounds are kept once they were made, by default in the output.</param>
public sealed class Builder(string content, string output, string? library = null)
{
    /// <summary>The skin that all content outside of content/skins belongs to.</summary>
    public const string MainSkin = "pellora";

    /// <summary>Marks what is fetched before the lobby opens.</summary>
    private const string StartLabel = "base";

    private const string SeparateFolder = "dlc/";
    private static readonly Version SeparateVersion = new(1, 0, 0);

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
        var (fonts, stamps) = (Path.Combine(library ?? output, "fonts"), Path.Combine(_work, "stamps"));
        // The pages of games are written in the same letters.
        var webFonts = Path.Combine(output, "content", "fonts");
        foreach (var folder in new[] { bundleFolder, stamps, webFonts }) Directory.CreateDirectory(folder);
        foreach (var font in Fonts.Fetch(fonts)) File.Copy(font, Path.Combine(webFonts, Path.GetFileName(font)), overwrite: true);

        var delivery = new Delivery(Path.Combine(content, "delivery.xml"), Problems);
        var sources = ReadSources(fonts);
        Texts.Write(content, Path.Combine(output, "content", "localization"), Problems);
        if (Problems.Count > 0) return;

        var apart = sources.Where(source => source.Address.StartsWith(SeparateFolder, StringComparison.Ordinal)).ToList();
        sources.RemoveAll(apart.Contains);
        var packer = new BundlePacker(bundleFolder, stamps, fonts);
        string NameOf((string Skin, string Folder) group) => group.Skin == "" ? group.Folder : $"{group.Skin}.{group.Folder}";
        var groups = sources.GroupBy(source => (source.Skin, source.Folder)).OrderBy(group => group.Key).ToArray();
        // One bundle has few large pictures, another many small ones: only side by side do they keep all cores busy.
        var bundles = groups.AsParallel().AsOrdered()
            .Select(group => new BundleInfo(NameOf(group.Key), packer.Pack(NameOf(group.Key), [.. group]), delivery.IsShipped(group.Key.Folder))).ToList();
        var placed = groups.SelectMany((group, place) => group.Select(source => (Source: source, Bundle: place))).ToList();

        var catalogue = Catalogue.Write(bundles, Entries(placed, delivery));
        File.WriteAllBytes(Path.Combine(_production, Catalogue.FileName), catalogue);
        File.WriteAllText(Path.Combine(_production, Catalogue.HashFileName), Catalogue.HashOf(catalogue));
        Keep(bundleFolder, bundles.SelectMany(bundle => bundle.Files));
        Ship(bundleFolder, catalogue, [.. bundles.Where(bundle => bundle.Essential).SelectMany(bundle => bundle.Files)]);
        var separate = new BundlePacker(Directory.CreateDirectory(Path.Combine(_work, "dlc")).FullName, stamps, fonts);
        PackSeparately(apart, separate);
        Changed = packer.Packed + separate.Packed;
        if (File.Exists(Path.Combine(content, "games", "games.json")))
        {
            Changed += GameArt.Build(content, fonts, Path.Combine(_production, "games-live"));
            Changed += Portraits.Build(content, Path.Combine(_production, "portraits"));
        }
        WriteVersions();
    }

    private List<RawAsset> ReadSources(string fonts)
    {
        var sources = PictureBook.Read(content, Problems).GroupBy(picture => (picture.Skin, picture.Address)).Select(RawAsset.Of).ToList();
        sources.AddRange(SoundFiles.Read(library ?? output));
        ReadSkin(content, "");
        var skins = new DirectoryInfo(Path.Combine(content, "skins"));
        foreach (var folder in skins.Exists ? skins.GetDirectories() : []) ReadSkin(folder.FullName, folder.Name);
        foreach (var twice in sources.GroupBy(source => (source.Skin, source.Address, source.Kind)).Where(group => group.Count() > 1))
            Problems.Add($"There are several assets of the kind {twice.Key.Kind} at \"{twice.Key.Address}\".");
        return sources;

        void ReadSkin(string root, string skin)
        {
            sources.AddRange(Styles.Read(root, skin, fonts, Problems));
            sources.AddRange(ReadLayouts(root, skin));
        }
    }

    private IEnumerable<RawAsset> ReadLayouts(string root, string skin)
    {
        string[] others = ["pictures.xml", "colors.xml", "fonts.xml", "delivery.xml"];
        foreach (var file in Directory.EnumerateFiles(root, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var path = Path.GetRelativePath(root, file).Replace('\\', '/');
            if (others.Contains(Path.GetFileName(file)) || path.EndsWith(".samples.xml", StringComparison.Ordinal)) continue;
            if (skin == "" && path.StartsWith("skins/", StringComparison.Ordinal)) continue;
            if (path != path.ToLowerInvariant()) Problems.Add($"{file}: addresses are lower case; rename the file.");
            if (ContentFile.Read(file, Problems) is not { } element) continue;
            var kind = element.Name.LocalName is "scene" or "template" ? element.Name.LocalName : "settings";
            yield return new RawAsset(skin, path[..^".xml".Length], kind, [], File.ReadAllBytes(file));
        }
    }

    /// <summary>Lists every asset with all bundles that it will ask for: a screen's whole download is known before it opens.</summary>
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
            // Scenes and templates have come with the program; what they mention is fetched when they open.
            string[] labels = !source.IsLayout && delivery.IsNeededAtStart(source.Folder) ? [skin, StartLabel] : [skin];
            yield return new Catalogue.AssetEntry(source.Address, source.Kind, labels, [.. needed]);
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
        foreach (var file in files.Where(file => !file.IsIn(_shipped)))
            File.Copy(Path.Combine(bundleFolder, file.Name), Path.Combine(_shipped, file.Name), overwrite: true);
        // An unchanged catalogue keeps its date: the client trusts the newest that it finds.
        var path = Path.Combine(_shipped, Catalogue.FileName);
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(catalogue)) File.WriteAllBytes(path, catalogue);
    }

    /// <summary>
    /// Makes a bundle of every folder below content/dlc. The client asks for these by name and only when a feature needs them;
    /// each application version could get another build, and so far there is one.
    /// </summary>
    private void PackSeparately(IEnumerable<RawAsset> assets, BundlePacker packer)
    {
        var root = Path.Combine(_production, "dlc");
        var infos = new List<DLCManager.BundleCatalog.BundleInfo>();
        var kept = new HashSet<string>();
        foreach (var group in assets.GroupBy(asset => asset.Address[SeparateFolder.Length..asset.Address.LastIndexOf('/')]))
        {
            var named = group.Select(asset => asset with { Address = asset.Address[SeparateFolder.Length..] }).ToList();
            var file = packer.Pack("dlc." + group.Key.Replace('/', '.'), named, 2)[0];
            var digest = file.Name[(file.Name.LastIndexOf('-') + 1)..];
            var target = Path.Combine(root, SeparateVersion.ToString().Replace('.', '-'), DLCManager.PlatformToBuildTarget, group.Key);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(Path.Combine(_work, "dlc", file.Name), target, overwrite: true);
            kept.Add(target);
            infos.Add(new(group.Key, digest, SeparateVersion, Convert.ToUInt32(digest[..8], 16)));
        }
        Directory.CreateDirectory(root);
        foreach (var path in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
            if (!kept.Contains(path)) File.Delete(path);
        var catalogue = new DLCManager.BundleCatalog { bundles = [.. infos] };
        File.WriteAllText(Path.Combine(root, DLCManager.CatalogName), JsonConvert.SerializeObject(catalogue));
    }

    /// <summary>Lists the version of every file, so that clients keep what they have until it changes.</summary>
    private void WriteVersions()
    {
        var root = Path.GetDirectoryName(_production)!;
        var files = Directory.EnumerateFiles(_production, "*", SearchOption.AllDirectories)
            .Where(file => Path.GetFileName(file) is not ("cv.json" or ['.', ..])).AsParallel();
        var versions = files.ToDictionary(
            file => Path.GetRelativePath(root, file).Replace('\\', '/'), file => Catalogue.HashOf(File.ReadAllBytes(file))[..8]);
        File.WriteAllText(Path.Combine(_production, "cv.json"), JsonConvert.SerializeObject(versions));
    }
}

using ContentBuild.Art;
using Engine;
using Newtonsoft.Json;
using SkiaSharp;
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

    private const string FirstScreen = "lobby/scenes/lobby";

    private const string IconFile = "icon.png";
    private const int IconSize = 256;

    private const string SeparateFolder = "dlc/";
    private static readonly Version SeparateVersion = new(1, 0, 0);

    private readonly string _work = Path.Combine(output, "contentbuild");
    private readonly string _production = Path.Combine(output, "content", "app_production");
    private readonly string _shipped = Path.Combine(output, "shipped");

    /// <summary>Mistakes in the content, one sentence each. With any of them nothing new is delivered.</summary>
    public List<string> Problems { get; } = [];

    /// <summary>How many files had to be made.</summary>
    public int Changed { get; private set; }

    /// <summary>How many were left for later.</summary>
    public int Postponed { get; private set; }

    /// <param name="onlyFirst">
    /// Makes only what start and lobby show. The rest is promised to clients all the same: it follows with the next run, and what
    /// somebody asks for meanwhile comes first.
    /// </param>
    public void Run(bool onlyFirst = false)
    {
        var bundleFolder = Path.Combine(_production, Catalogue.BundleFolder);
        var fonts = Path.Combine(library ?? output, "fonts");
        // The pages of games are written in the same letters.
        var webFonts = Path.Combine(output, "content", "fonts");
        foreach (var folder in new[] { bundleFolder, webFonts }) Directory.CreateDirectory(folder);
        foreach (var font in Fonts.Fetch(fonts)) OutputFile.Copy(font, Path.Combine(webFonts, Path.GetFileName(font)));

        var delivery = new Delivery(Path.Combine(content, "delivery.xml"), Problems);
        var sources = ReadSources(fonts);
        Texts.Write(content, Path.Combine(output, "content", "localization"), Problems);
        if (Problems.Count > 0) return;

        var apart = sources.Where(source => source.Address.StartsWith(SeparateFolder, StringComparison.Ordinal)).ToList();
        sources.RemoveAll(apart.Contains);
        var packer = new BundlePacker(bundleFolder, fonts);
        string NameOf((string Skin, string Folder) group) => group.Skin == "" ? group.Folder : $"{group.Skin}.{group.Folder}";
        var groups = sources.GroupBy(source => (source.Skin, source.Folder)).OrderBy(group => group.Key).ToArray();
        var plans = groups.AsParallel().AsOrdered().Select(group => packer.Plan(NameOf(group.Key), [.. group])).ToArray();
        var entries = Entries([.. groups.SelectMany((group, place) => group.Select(source => (Source: source, Bundle: place)))], delivery).ToList();

        var lobby = entries.Find(entry => entry.Address == FirstScreen)?.Bundles ?? [];
        bool IsFirst(int bundle) => lobby.Contains(bundle) || delivery.IsMadeEarly(groups[bundle].Key.Folder);
        var games = Path.Combine(content, "games", "games.json");
        var pictures = File.Exists(games) ? GameArt.Plan(content, fonts, Path.Combine(_production, "games-live")) : [];
        var portraits = pictures.Length > 0 ? Portraits.Plan(content, Path.Combine(_production, "portraits")) : [];
        PendingFile[] all = [.. plans.SelectMany(files => files), .. pictures, .. portraits, .. PlanSeparately(apart, fonts)];
        // A usual window starts with pictures of normal resolution, which are drawn in a quarter of the time; the fine ones are next.
        var start = plans.Where((_, bundle) => IsFirst(bundle)).ToList();
        var shownFirst = start.Select(files => files[0]).Concat(pictures.Where(GameArt.IsInLobby)).ToHashSet();
        var missing = all.OrderByDescending(start.SelectMany(files => files).ToHashSet().Contains).Where(file => !file.Exists).ToLookup(shownFirst.Contains);
        var (first, rest) = (missing[true].ToList(), missing[false].ToList());

        // A client may be running already: it waits for what it wants instead of learning that there is none.
        foreach (var file in missing.SelectMany(static files => files)) file.Postpone();
        PendingFile.MakeAll(first, static () => false);
        Changed = first.Count;
        if (onlyFirst) Postponed = rest.Count;
        else if (rest.Count > 0)
        {
            // Another run that began later knows better what is wanted.
            var before = ReadEdition();
            PendingFile.MakeAll(rest, () => ReadEdition() != before);
            if (ReadEdition() != before) return;
            Changed += rest.Count;
        }

        var bundles = groups.Zip(plans, (group, files) => new BundleInfo(
            NameOf(group.Key), Array.ConvertAll(files, static file => Describe(file.Path)), delivery.IsShipped(group.Key.Folder))).ToList();
        var catalogue = Catalogue.Write(bundles, entries);
        Ship(bundleFolder, catalogue, [.. bundles.Where(bundle => bundle.Essential).SelectMany(bundle => bundle.Files)]);
        OutputFile.Write(Path.Combine(_production, Catalogue.FileName), catalogue);
        OutputFile.Write(EditionFile, Catalogue.HashOf(catalogue));
        Keep(bundleFolder, bundles.SelectMany(bundle => bundle.Files));
        WriteVersions(all);
    }

    private string EditionFile => Path.Combine(_production, Catalogue.HashFileName);

    private string ReadEdition() => File.Exists(EditionFile) ? File.ReadAllText(EditionFile) : "";

    private static BundleFile Describe(string path) =>
        new(Path.GetFileName(path), new FileInfo(path) is { Exists: true } file ? file.Length : 0);

    private List<RawAsset> ReadSources(string fonts)
    {
        var sources = PictureBook.Read(content, Problems).GroupBy(picture => (picture.Skin, picture.Address)).Select(RawAsset.Of).ToList();
        sources.AddRange(SoundAsset.ReadAll(Path.Combine(library ?? output, "sounds")));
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
            if (!names.Contains(Path.GetFileName(path).Replace(PendingFile.Placeholder, ""))) File.Delete(path);
    }

    private void Ship(string bundleFolder, byte[] catalogue, BundleFile[] files)
    {
        Directory.CreateDirectory(_shipped);
        Keep(_shipped, files.Append(new BundleFile(Catalogue.FileName, 0)).Append(new BundleFile(IconFile, 0)));
        DrawIcon();
        foreach (var file in files.Where(file => file.Size > 0 && !file.IsIn(_shipped)))
            OutputFile.Copy(Path.Combine(bundleFolder, file.Name), Path.Combine(_shipped, file.Name));
        // An unchanged catalogue keeps its date: the client trusts the newest that it finds.
        var path = Path.Combine(_shipped, Catalogue.FileName);
        if (!File.Exists(path) || !File.ReadAllBytes(path).AsSpan().SequenceEqual(catalogue)) OutputFile.Write(path, catalogue);
    }

    /// <summary>The picture by which the desktop knows the program.</summary>
    private void DrawIcon()
    {
        var (drawing, icon) = (new FileInfo(Path.Combine(content, "appicon.svg")), new FileInfo(Path.Combine(_shipped, IconFile)));
        if (!drawing.Exists || icon.Exists && icon.LastWriteTimeUtc > drawing.LastWriteTimeUtc) return;
        using var surface = SKSurface.Create(new SKImageInfo(IconSize, IconSize));
        surface.Canvas.Draw(drawing.FullName, SKRect.Create(IconSize, IconSize));
        using var picture = surface.Snapshot();
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        OutputFile.Write(icon.FullName, data.ToArray());
    }

    /// <summary>
    /// Makes a bundle of every folder below content/dlc. The client asks for these by name and only when a feature needs them;
    /// each application version could get another build, and so far there is one.
    /// </summary>
    private List<PendingFile> PlanSeparately(IEnumerable<RawAsset> assets, string fonts)
    {
        var root = Path.Combine(_production, "dlc");
        var packer = new BundlePacker(Directory.CreateDirectory(Path.Combine(_work, "dlc")).FullName, fonts);
        var infos = new List<DLCManager.BundleCatalog.BundleInfo>();
        var files = new List<PendingFile>();
        foreach (var group in assets.GroupBy(asset => asset.Address[SeparateFolder.Length..asset.Address.LastIndexOf('/')]))
        {
            var named = group.Select(asset => asset with { Address = asset.Address[SeparateFolder.Length..] }).ToList();
            var file = packer.Plan("dlc." + group.Key.Replace('/', '.'), named, 2)[0];
            // Written as the folder's own list writes it below.
            var place = group.Key.Replace('/', Path.DirectorySeparatorChar);
            var target = Path.Combine(root, SeparateVersion.ToString().Replace('.', '-'), DLCManager.PlatformToBuildTarget, place);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            // These keep their names when they change.
            if (!file.Exists) File.Delete(target);
            files.Add(new PendingFile(target, file.Version, () =>
            {
                if (!file.Exists) file.Make();
                OutputFile.Copy(file.Path, target);
            }));
            infos.Add(new(group.Key, file.Version, SeparateVersion, Convert.ToUInt32(file.Version[..8], 16)));
        }
        Directory.CreateDirectory(root);
        var list = Path.Combine(root, DLCManager.CatalogName);
        var kept = files.Select(file => file.Path).Append(list).ToHashSet();
        foreach (var path in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
            if (!kept.Contains(path.Replace(PendingFile.Placeholder, ""))) File.Delete(path);
        var catalogue = new DLCManager.BundleCatalog { bundles = [.. infos] };
        OutputFile.Write(list, JsonConvert.SerializeObject(catalogue));
        return files;
    }

    /// <summary>Lists the version of every file, so that clients keep what they have until it changes.</summary>
    private void WriteVersions(IEnumerable<PendingFile> files)
    {
        var lists = new[] { Catalogue.FileName, Catalogue.HashFileName, "dlc/" + DLCManager.CatalogName }.Select(name => Path.Combine(_production, name));
        var versions = files.Select(file => (file.Path, file.Version)).Concat(lists.Select(list => (list, Catalogue.HashOf(File.ReadAllBytes(list)))))
            .ToDictionary(file => Path.GetRelativePath(Path.GetDirectoryName(_production)!, file.Item1).Replace('\\', '/'), file => file.Item2[..8]);
        OutputFile.Write(Path.Combine(_production, "cv.json"), JsonConvert.SerializeObject(versions));
    }
}

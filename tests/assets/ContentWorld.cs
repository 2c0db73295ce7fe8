/*
 * Runs a local backend over a temporary folder and points the client's asset code at it, so that
 * tests load content through real requests. The Put methods only gather assets in memory; Publish
 * writes them as bundles and a catalogue into the host's folder, Start initialises the client, and
 * Wait and LoadSprite run frames until a task is done. The constructor sets static state of the
 * engine and the asset code, so two worlds must not live at once, and Dispose must follow.
 */
using System.Text;
using Backend.Core;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Source.Utils;

namespace Tests.Assets;

/// <summary>A client whose content comes from a real host; tests put content there and take it away.</summary>
public sealed class ContentWorld : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-content-").FullName;
    private readonly string _storageBefore = LocalStorage.Root;
    private readonly Func<int, Task> _waitBefore = AssetManager.WaitAfterFailure;
    private readonly Dictionary<string, (string Label, Bundle.Writer Writer, List<(string Address, string Kind)> Assets)> _bundles = [];
    private readonly List<string> _requests = [], _lines = [];

    public ContentWorld()
    {
        Loop.Reset();
        MainThread.Claim();
        // DeviceFolder is built from this root, so the root must be set before CacheFolder is.
        LocalStorage.Root = _folder + "/player";
        TestLog.LineWritten += Listen;
        // Publish writes its files without making folders, so they must exist by then.
        Directory.CreateDirectory(HostFolder + "/app_production/bundles");
        var options = new BackendOptions { DataFolder = _folder + "/backend", ContentFolder = HostFolder, Arrived = NoteRequest };
        // Away from the main thread, which cannot wait for its own turn.
        Host = Task.Run(() => LocalBackend.StartAsync(options)).GetAwaiter().GetResult();
        // The slash at the end matters: without it, a relative address would replace
        // app_production instead of going below it.
        AssetSystem.Host = new Uri(Host.Address, "app_production/");
        (AssetSystem.ShippedFolder, AssetSystem.CacheFolder) = (null, DeviceFolder);
        AssetManager.WaitAfterFailure = failures =>
        {
            Waits.Add(failures);
            return Task.CompletedTask;
        };
        AssetManager.Forget();
        UseSkins("velvet", "plain");
    }

    public LocalBackend Host { get; }
    public string HostFolder => _folder + "/host";
    public static string DeviceFolder => LocalStorage.Root + "/Cache/Content";

    /// <summary>All that was logged so far, each line with its level.</summary>
    public string[] Lines
    {
        get
        {
            // A copy, so that a test can go through it while Listen adds lines.
            lock (_lines) return [.. _lines];
        }
    }

    /// <summary>The pauses between attempts, in seconds; they take no time here.</summary>
    public List<int> Waits { get; } = [];

    /// <summary>The bundles that were fetched since the last look, by name.</summary>
    public string[] TakeFetched()
    {
        lock (_requests)
        {
            // A line with "/bundles/ui-1x-3f" gives "ui". The names are sorted, not in the order
            // of the requests, and a bundle fetched twice is named twice.
            var names = _requests.Where(line => line.Contains("/bundles/"))
                .Select(line => line.Split("/bundles/")[1].Split("-1x-")[0]).Order().ToArray();
            // Requests for other files go too.
            _requests.Clear();
            return names;
        }
    }

    private void Listen(LogLevel level, string line, object? about)
    {
        lock (_lines) _lines.Add($"{level}: {line}");
    }

    private void NoteRequest(string line)
    {
        lock (_requests) _requests.Add(line);
    }

    public static void UseSkins(string active, string fallback) =>
        new SkinManager { activeSkin = active, fallbackSkin = fallback }.Enable();

    // ---- what the host offers

    public ContentWorld Put(string skin, string bundle, string address, string kind, byte[] bytes)
    {
        var (_, writer, assets) = Bundle(skin, bundle);
        writer.Add(new Bundle.Entry(address, kind, writer.Add(bytes)));
        assets.Add((address, kind));
        return this;
    }

    /// <summary>
    /// The kind is what stands between the first "&lt;" and the first "&gt;", so the root element
    /// must bear no attributes: "&lt;Panel&gt;..." gives "Panel". The ending ".layouts" is what
    /// Publish looks for when it sets the bundle's last flag.
    /// </summary>
    public ContentWorld PutText(string skin, string address, string xml) =>
        Put(skin, skin + ".layouts", address, xml[1..xml.IndexOf('>')], Encoding.UTF8.GetBytes(xml));

    /// <summary>A picture of one colour, or a sheet of several.</summary>
    public ContentWorld PutPicture(string skin, string bundle, string address, SKColor color, params string[] sprites)
    {
        // The sprites lie side by side on one page, 8 by 8 pixels each: three names make a page of
        // 24 by 8, with the third at x = 16. Without names there is one sprite with an empty name.
        var (_, writer, assets) = Bundle(skin, bundle);
        if (sprites.Length == 0) sprites = [""];
        var page = writer.Add(Png(color, 8 * sprites.Length, 8));
        var places = sprites.Select((name, i) => new Bundle.SpriteEntry(name, page, [i * 8, 0, 8, 8], null));
        writer.Add(new Bundle.Entry(address, "sprite", default, [.. places]));
        assets.Add((address, "sprite"));
        return this;
    }

    public static byte[] Png(SKColor color, int width, int height)
    {
        using var bitmap = new SKBitmap(width, height);
        bitmap.Erase(color);
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    /// <summary>What a sprite shows near its upper left corner.</summary>
    public static SKColor ColorOf(Sprite sprite)
    {
        using var pixels = SKBitmap.FromImage(sprite.Texture.Image);
        // Four pixels in is the middle of a sprite made by PutPicture, away from its neighbours:
        // the second on a sheet is read at (12, 4).
        return pixels.GetPixel((int)sprite.Source.X + 4, (int)sprite.Source.Y + 4);
    }

    private (string Label, Bundle.Writer Writer, List<(string Address, string Kind)> Assets) Bundle(string skin, string name)
    {
        // Bundles are found by name alone. The first call settles the skin as the label; a later
        // one with another skin gets the same bundle under the old label.
        if (!_bundles.TryGetValue(name, out var bundle)) _bundles[name] = bundle = (skin, new Bundle.Writer(1), []);
        return bundle;
    }

    /// <summary>
    /// Takes effect with the next Publish, whose catalogue no longer lists the bundle; files
    /// already on the host stay there.
    /// </summary>
    public void Forget(string bundle) => _bundles.Remove(bundle);

    /// <summary>Puts everything on the host, as a content build does.</summary>
    public ContentWorld Publish()
    {
        var infos = new List<BundleInfo>();
        var entries = new List<Catalogue.AssetEntry>();
        foreach (var (name, (label, writer, assets)) in _bundles)
        {
            var bytes = writer.ToArray();
            // The name carries the edition read from the bytes.
            var file = new BundleFile($"{name}-1x-{new Bundle(bytes).Edition}", bytes.Length);
            File.WriteAllBytes($"{HostFolder}/app_production/bundles/{file.Name}", bytes);
            // Assets refer to their bundle by its place in the list. The count is that place only
            // until the bundle is added below, so this must come first: 0 for the first bundle, 1
            // for the second.
            entries.AddRange(assets.Select(asset => new Catalogue.AssetEntry(asset.Address, asset.Kind, [label], [infos.Count])));
            infos.Add(new BundleInfo(name, [file], name.EndsWith(".layouts", StringComparison.Ordinal)));
        }
        var catalogue = Catalogue.Write(infos, entries);
        File.WriteAllBytes($"{HostFolder}/app_production/{Catalogue.FileName}", catalogue);
        // Taken from the same bytes that were written as the catalogue, so the two files agree.
        File.WriteAllText($"{HostFolder}/app_production/{Catalogue.HashFileName}", Catalogue.HashOf(catalogue));
        return this;
    }

    // ---- the client

    /// <summary>What every start of the application does.</summary>
    public void Start()
    {
        // The test runner puts a context of its own around each test, and waits for all that is posted there.
        MainThread.Claim();
        AssetSystem.Reset();
        Wait(AssetManager.Initialize(true));
    }

    /// <summary>
    /// Blocking here would hold up a task that needs the loop to go on, so frames are run until it
    /// has ended.
    /// </summary>
    public static void Wait(Task task)
    {
        RunUntil(() => task.IsCompleted);
        // Throws the task's own exception if it failed, not one wrapped in an AggregateException.
        task.GetAwaiter().GetResult();
    }

    public static T Wait<T>(Task<T> task)
    {
        Wait((Task)task);
        return task.Result;
    }

    /// <summary>
    /// A condition that already holds costs no frame. Otherwise each round sleeps a moment and runs
    /// one frame, until the 60 seconds of patience, which last longer on a busy machine, are used
    /// up.
    /// </summary>
    public static void RunUntil(Func<bool> condition)
    {
        for (var patience = new Patience(); !condition();)
        {
            if (!patience.Wait()) throw new TimeoutException("It never came true.");
            Loop.RunFrame(0.01);
        }
    }

    public Sprite? LoadSprite(string address) => Wait(AssetManager.LoadSkinnedAssetAsync<Sprite>(address, true, null)).Asset;

    public void Dispose()
    {
        // The event is static and would otherwise keep this world alive and listening.
        TestLog.LineWritten -= Listen;
        Loop.Reset();
        Task.Run(() => Host.DisposeAsync().AsTask()).GetAwaiter().GetResult();
        SynchronizationContext.SetSynchronizationContext(null);
        LocalStorage.Root = _storageBefore;
        AssetManager.WaitAfterFailure = _waitBefore;
        AssetManager.Forget();
        // Comes after the host has been stopped, since the host works in this folder.
        Directory.Delete(_folder, recursive: true);
    }
}

/*
 * Checks how DLCManager chooses, downloads, shares and releases bundles that have a catalogue of
 * their own. Start comes first in each test: it writes the catalogue and one bundle file per
 * version into the host's folder, sets the application's version and the address, and has the
 * catalogue read. GetAssetBundleAsync then gives a bundle to one more user and ReleaseBundle takes
 * it back, while PreloadAssetBundleAsync only tells whether the bundle can be had. DLCManager is
 * static, so what it holds outlasts the world of a single test.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json;
using SkiaSharp;
using Source.AssetManagement.DLC;
using BundleInfo = Source.AssetManagement.DLC.DLCManager.BundleCatalog.BundleInfo;

namespace Tests.Assets;

public sealed class SeparateBundleTests : IDisposable
{
    private const string Address = "jackpotjourney/desert";

    private readonly ContentWorld _world = new();

    public void Dispose() => _world.Dispose();

    private void Start(params string[] versions)
    {
        MainThread.Claim();
        var builds = versions.Select(version => new BundleInfo.VersionRevision { version = version, revision = 7 }).ToArray();
        var bundles = new[] { new BundleInfo { address = Address, versions = builds } };
        var folder = Directory.CreateDirectory(_world.HostFolder + "/app_production/dlc");
        var catalogue = new DLCManager.BundleCatalog { bundles = bundles };
        File.WriteAllText(folder.FullName + "/Catalog.json", JsonConvert.SerializeObject(catalogue));
        foreach (var version in versions)
        {
            // The version's dots become dashes: 1.5.0 lies in
            // dlc/1-5-0/WSAPlayer/jackpotjourney/desert. The address contains a slash, so its
            // folder has to be created too.
            var path = $"{folder.FullName}/{version.Replace('.', '-')}/WSAPlayer/{Address}";
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, MakeBundle());
        }
        // The application counts as 1.5.0, and the versions expected below rest on that.
        DLCManager.GetAppVersion = () => new Version(1, 5, 0);
        DLCManager.SetRemoteUrl(_world.Host.Address.ToString());
        ContentWorld.Wait(DLCManager.CheckForUpdatesAsync());
    }

    /// <summary>With one picture, "map".</summary>
    private static byte[] MakeBundle()
    {
        // The size matches the sprite's rectangle of 3 by 2 below, and a later test knows the
        // picture again by its width of 3.
        using var pixels = new SKBitmap(3, 2);
        var bundle = new Bundle.Writer(1);
        // The picture goes in first, because the sprite's entry refers to it by the number that
        // Add returns.
        var page = bundle.Add(pixels.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        bundle.Add(new Bundle.Entry(Address + "/map", "sprite", page, [new Bundle.SpriteEntry("", page, [0, 0, 3, 2], null)]));
        return bundle.ToArray();
    }

    /// <summary>
    /// Versions are compared part by part: 1.10.0 is newer than 1.5.0 and so out of reach, though
    /// as text it would sort before it. Of 1.4.9 and 1.4 the former wins. If there is only 1.6.0,
    /// nothing is chosen and the preload fails.
    /// </summary>
    [Theory]
    [InlineData("1.5.0", "1.4.0", "1.5.0", "1.6.0")]
    [InlineData("1.4.9", "1.4.9", "1.4", "1.10.0")]
    [InlineData(null, "1.6.0")]
    public void TheNewestBuildThatTheApplicationCanUseIsChosen(string? expected, params string[] versions)
    {
        Start(versions);
        Assert.Equal(expected, DLCManager.GetNewestCompatibleBundleVersion(Address).Version?.ToString());
        Assert.Equal(expected != null, ContentWorld.Wait(DLCManager.PreloadAssetBundleAsync(Address)));
    }

    [Fact]
    public void AListThatArrivesCutLeavesTheFormerOneInForce()
    {
        // With this setting the cut list raises no exception when it is read, so the manager must
        // notice by other means that it is incomplete.
        Start("1.5.0");
        // As in the running client, which reads the answers of servers with tolerance.
        JsonConvert.DefaultSettings = static () => new JsonSerializerSettings { Error = static (_, error) => error.ErrorContext.Handled = true };
        File.WriteAllText(_world.HostFolder + "/app_production/dlc/Catalog.json", """{"bundles":[{"addr""");
        ContentWorld.Wait(DLCManager.CheckForUpdatesAsync());
        // The setting is global. It goes before the assertion, so that a failure there cannot
        // leave it behind.
        JsonConvert.DefaultSettings = null;
        Assert.Equal("1.5.0", DLCManager.GetNewestCompatibleBundleVersion(Address).Version?.ToString());
    }

    [Fact]
    public void UsersShareOneDownloadAndTheLastOneEndsTheBundle()
    {
        Start("1.5.0");
        // Both ask before it fails: who asks later tries again.
        using var asked = new ManualResetEventSlim();
        // The answer is held back until both requests are made and is then empty. Times is 1, so a
        // second download would have succeeded; two nulls show that both shared the first.
        _world.Host.Faults.Add(new Fault("*")
        {
            Times = 1,
            Spoil = _ =>
            {
                asked.Wait();
                return "";
            },
        });
        var refused = Enumerable.Range(0, 2).Select(_ => DLCManager.GetAssetBundleAsync(Address)).ToArray();
        asked.Set();
        Assert.All(refused, load => Assert.Null(ContentWorld.Wait(load)));

        var loads = Enumerable.Range(0, 3).Select(_ => DLCManager.GetAssetBundleAsync(Address)).ToArray();
        var bundle = ContentWorld.Wait(loads[0])!;
        Assert.All(loads, load => Assert.Same(bundle, ContentWorld.Wait(load)));
        // Three users, three releases: two by address and one by the bundle, which draw on the
        // same count. The fourth one below finds nothing loaded.
        for (int i = 0; i < 2; i++) DLCManager.ReleaseBundle(Address);
        DLCManager.ReleaseBundle(bundle);
        Assert.DoesNotContain(_world.Lines, line => line.Contains("Failed to release"));
        DLCManager.ReleaseBundle(Address);
        Assert.Contains($"Error: Failed to release '{Address}'! This bundle is not loaded.", _world.Lines);

        // Who has one while the game restarts gives it back later.
        var old = ContentWorld.Wait(DLCManager.GetAssetBundleAsync(Address))!;
        ContentWorld.Wait(DLCManager.CheckForUpdatesAsync());
        // The error provoked above is already among the lines, so only those after this point are
        // examined.
        var lines = _world.Lines.Length;
        DLCManager.ReleaseBundle(old);
        Assert.DoesNotContain(_world.Lines.Skip(lines), line => line.Contains("Failed to release"));

        // It is on the device now.
        _world.Host.Faults.Add(new Fault("*") { Status = 500 });
        Assert.True(ContentWorld.Wait(DLCManager.PreloadAssetBundleAsync(Address)));
    }

    [Fact]
    public void APictureThatRestsComesBackWhenItsBundleIsLongUnloaded()
    {
        Start("1.5.0");
        Assert.True(ContentWorld.Wait(DLCManager.PreloadAssetBundleAsync(Address))); // from now on it is read from its file
        // The entry is stored as jackpotjourney/desert/map but is asked for by its last part.
        var picture = ContentWorld.Wait(DLCManager.GetAssetBundleAsync(Address))!.LoadAsset<Sprite>("map")!.Texture;
        DLCManager.ReleaseBundle(Address);
        for (int i = 0; i < 10; i++) BakedPicture.NextFrame();
        picture.Rest();
        Assert.True(picture.Rests);
        // The only user has released the bundle, so reading Image must bring the pixels back
        // without it.
        Assert.Equal(3, picture.Image?.Width);
    }
}

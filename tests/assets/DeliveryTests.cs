/*
 * Checks which content files a client fetches, keeps, replaces and does without, by running the
 * asset system against a small host. The constructor publishes one picture in each of two bundles,
 * icons and shop. A test then calls Start for each new run of the client, loads by address and
 * compares what was fetched, waited for or logged. PutPicture and Publish change what the host
 * offers between two starts. The device folder and the settings of AssetManager and AssetSystem
 * are static, so they last from one Start to the next.
 */
using Backend.Core;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;

namespace Tests.Assets;

public sealed class DeliveryTests : IDisposable
{
    private readonly ContentWorld _world = new();

    /// <summary>
    /// Each picture gets a bundle of its own, so the names of the fetched bundles tell which
    /// picture caused a download.
    /// </summary>
    public DeliveryTests() => _world
        .PutPicture("velvet", "icons", "icons/star", SKColors.Red).PutPicture("velvet", "shop", "shop/bag", SKColors.Blue).Publish();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ContentIsFetchedOnceAndOfAChangeOnlyItsBundle()
    {
        _world.Start();
        // The picture was put as icons/star, so the lookup must ignore case.
        Assert.Equal(8, _world.LoadSprite("icons/STAR")!.Source.Width);
        Assert.NotNull(_world.LoadSprite("shop/bag"));
        // TakeFetched also empties its list, so the next check sees only what was fetched after
        // this one.
        Assert.Equal(["icons", "shop"], _world.TakeFetched());

        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
        Assert.NotNull(_world.LoadSprite("shop/bag"));
        Assert.Empty(_world.TakeFetched());

        // Only shop gets new content. The new catalogue must not make the client fetch icons
        // again.
        _world.Forget("shop");
        _world.PutPicture("velvet", "shop", "shop/bag", SKColors.Green).Publish();
        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
        Assert.NotNull(_world.LoadSprite("shop/bag"));
        Assert.Equal(["shop"], _world.TakeFetched());
        // One file is left, so the bundle of the former build was deleted when its successor came.
        Assert.Single(Directory.GetFiles(ContentWorld.DeviceFolder, "shop-*"));
    }

    [Fact]
    public void AStartThatWasGivenUpDoesNotDisturbTheNext()
    {
        MainThread.Claim();
        // The task is dropped and the loop reset straight after, so the next Start meets an
        // initialisation that never came to its end.
        _ = AssetManager.Initialize(true);
        Loop.Reset();
        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
    }

    [Fact]
    public void ANewProgramThatBringsItsCatalogueLeavesNoOldBundles()
    {
        _world.Start();
        _world.LoadSprite("shop/bag");
        _world.Forget("shop");
        _world.PutPicture("velvet", "shop", "shop/bag", SKColors.Green).Publish();
        // The folder that the host serves doubles as the shipped one, so the new catalogue is at
        // hand without a download.
        AssetSystem.ShippedFolder = _world.HostFolder + "/app_production";
        _world.Start();
        // Nobody asked for shop/bag after the second start, so the old bundle must go because the
        // catalogue changed and not because a new file replaced it.
        Assert.Empty(Directory.GetFiles(ContentWorld.DeviceFolder, "shop-*"));
    }

    [Theory]
    [InlineData("icons-*", "cut")]
    [InlineData("icons-*", "emptied")]
    [InlineData("icons-*", "altered")]
    [InlineData("catalogue.json", "cut")]
    [InlineData("catalogue.json", "emptied")]
    [InlineData("catalogue.json", "altered")]
    public void DamagedFilesOnTheDeviceAreFetchedAfresh(string file, string damage)
    {
        _world.Start();
        _world.LoadSprite("icons/star");
        var path = Directory.GetFiles(ContentWorld.DeviceFolder, file).Single();
        var bytes = File.ReadAllBytes(path);
        // Flips one bit in the middle and keeps the length, so only a check of the contents can
        // notice it.
        if (damage == "altered") bytes[bytes.Length / 2] ^= 4;
        File.WriteAllBytes(path, damage switch { "cut" => bytes[..(bytes.Length / 2)], "emptied" => [], _ => bytes });

        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
        // The host's file has the same name. Comparing the bytes shows that the copy itself was
        // replaced, not merely that a picture appeared.
        var original = Directory.GetFiles(_world.HostFolder, Path.GetFileName(path), SearchOption.AllDirectories).Single();
        Assert.Equal(File.ReadAllBytes(original), File.ReadAllBytes(path));
    }

    [Fact]
    public void AFailedLoadIsTriedAgainThreeTimesAndAnUnknownAddressIsNot()
    {
        _world.Start();
        _world.Host.Faults.Add(new Fault("*") { Status = 503, Times = 3 });
        // Each attempt asks twice: once to download, once to load.
        Assert.NotNull(_world.LoadSprite("icons/star"));
        // The first attempt uses up two of the three faults. The second loses its download to the
        // third, but its load succeeds, so there is one wait.
        Assert.Equal([1], _world.Waits);

        _world.Waits.Clear();
        // Without Times the fault stays until it is cleared. The answer arrives, but what it holds
        // is no bundle.
        _world.Host.Faults.Add(new Fault("*") { Body = "no bundle" });
        Assert.Null(_world.LoadSprite("shop/bag"));
        // Three waits, each longer than the last, mean four attempts in all.
        Assert.Equal([1, 2, 3], _world.Waits);
        Assert.Contains(_world.Lines, line => line.Contains("could not be loaded/download! Address: 'shop/bag' Skin: 'velvet'"));
        // A load that was given up must leave no trace among the running downloads.
        Assert.Empty(AssetManager.CurrentlyDownloadingBundleNames);
        Assert.Empty(AssetManager.ActiveDownloadHandles);

        _world.Host.Faults.Clear();
        Assert.NotNull(_world.LoadSprite("shop/bag"));
        _world.Waits.Clear();
        // The catalogue settles this without the host, so there is nothing to wait for.
        Assert.Null(_world.LoadSprite("shop/bags"));
        Assert.Empty(_world.Waits);
        Assert.Contains("Error: Addressable does not exist in ResourceLocationDatabase: shop/bags", _world.Lines);
    }

    [Fact]
    public void WithoutRoomOnTheDiskContentIsShownAllTheSame()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(ContentWorld.DeviceFolder)!);
        // A file now has the name of the device folder, so that folder cannot be created.
        File.WriteAllText(ContentWorld.DeviceFolder, "in the way");
        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
        Assert.Contains(_world.Lines, line => line.StartsWith("Error: There is no room for downloaded content"));
    }

    [Fact]
    public void WithoutTheHostTheShippedContentOpens()
    {
        _world.Start();
        _world.LoadSprite("icons/star");
        var shipped = Directory.CreateDirectory(_world.HostFolder + "/../shipped").FullName;
        // Moves everything, which leaves the device bare. Only the bundle loaded above is in the
        // shipped folder, so only its picture can be asked for below.
        foreach (var file in Directory.GetFiles(ContentWorld.DeviceFolder)) File.Move(file, Path.Combine(shipped, Path.GetFileName(file)));
        AssetSystem.ShippedFolder = shipped;
        _world.Host.Faults.Add(new Fault("*") { Drop = Drop.BeforeWork });

        _world.Start();
        Assert.NotNull(_world.LoadSprite("icons/star"));
        Assert.Contains("Error: Catalog update loading failed.", _world.Lines);
    }

    [Fact]
    public void LoadsShareADownloadAndAPictureLivesAsLongAsItsLastUser()
    {
        _world.Start();
        var announced = new List<string>();
        void Note(List<AssetDownload> downloads, List<string> names) => announced.AddRange(names);
        AssetManager.AssetsDownloading += Note;
        // ToList starts all three loads at once. Without it Select would start each one only when
        // it is waited for, and none would overlap.
        var loads = Enumerable.Range(0, 3).Select(_ => AssetManager.LoadSkinnedAssetAsync<Sprite>("icons/star", true, null)).ToList();
        var results = loads.ConvertAll(ContentWorld.Wait);
        AssetManager.AssetsDownloading -= Note;
        Assert.Equal(["icons"], announced);
        Assert.Equal(["icons"], _world.TakeFetched());

        var texture = results[0].Asset!.Texture;
        Assert.All(results, result => Assert.Same(texture, result.Asset!.Texture));
        AssetManager.Release(results[0].Handle);
        AssetManager.Release(results[1].Handle);
        // The second release of one handle must not count as that of another user: the texture
        // lives on and a line is logged.
        AssetManager.Release(results[1].Handle);
        Assert.True(texture.IsAlive());
        AssetManager.Release(results[2].Handle);
        Assert.False(texture.IsAlive());
        Assert.Single(_world.Lines, line => line.Contains("You are trying to release an invalid handle! Handle: icons/star"));
    }

    [Fact]
    public void RequestsNameTheListedVersionOnce()
    {
        Source.AssetManagement.SharedProperties.CDNContentVersions = new() { ["app_production/catalogue.hash"] = "7" };
        _world.Start();
        // The list names files by their path below the host's root, app_production included. A
        // file that is not listed, such as catalogue.json, gets no query.
        Assert.Equal("?__cv=7", AssetSystem.RequestHook(new Uri(AssetSystem.Host!, "catalogue.hash")).Query);
        Assert.Equal("", AssetSystem.RequestHook(new Uri(AssetSystem.Host!, "catalogue.json")).Query);
        // The list is static and would otherwise reach the tests that follow.
        Source.AssetManagement.SharedProperties.CDNContentVersions = [];
    }
}

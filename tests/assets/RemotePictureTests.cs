/*
 * Checks how single pictures are loaded by address, kept on the device by version and shown by
 * RemoteImage. NewStart stands for a new run of the client: a fresh RemoteAssets reads the version
 * list cv.json, and Load then asks it for a picture. What connects two runs is the folder
 * LocalStorage.CachedImagesPath. StaticUrlsConfig.Current is global and points to the world's host
 * during a test. The tests of RemoteImage itself use a ClientWorld with its own site, or put their
 * own function in the place of the static LoadPicture.
 */
using System.Net;
using Backend.Core;
using Engine;
using SkiaSharp;
using Source.Components.Common;
using Source.Core;
using Source.Utils;
using Tests.Core;

namespace Tests.Assets;

public sealed class RemotePictureTests : IDisposable
{
    private const string Koi = "games-live/koi/thumbnail.png";

    private readonly ContentWorld _world = new();
    /// <summary>
    /// Field initialisers run before the constructor's body, so this holds the configuration from
    /// before the change.
    /// </summary>
    private readonly StaticUrlsConfig _before = StaticUrlsConfig.Current;

    public RemotePictureTests()
    {
        StaticUrlsConfig.Current = new StaticUrlsConfig { cdnUrl = _world.Host.Address.ToString() };
        PutOnHost(Koi, ContentWorld.Png(SKColors.Orange, 40, 20));
        // The list's key carries app_production/, which the address in Koi does not.
        PutOnHost("cv.json", """{"app_production/games-live/koi/thumbnail.png":4}"""u8.ToArray());
    }

    public void Dispose()
    {
        StaticUrlsConfig.Current = _before;
        _world.Dispose();
    }

    /// <summary>
    /// Replaces a file that is already there, which is how the tests change a picture or the
    /// version list between two starts.
    /// </summary>
    private void PutOnHost(string path, byte[] bytes)
    {
        var file = new FileInfo($"{_world.HostFolder}/app_production/{path}");
        file.Directory!.Create();
        File.WriteAllBytes(file.FullName, bytes);
    }

    /// <summary>
    /// An exception from reading the list passes through to the caller, and the test of the broken
    /// list relies on that.
    /// </summary>
    private static RemoteAssets NewStart()
    {
        var assets = new RemoteAssets();
        ContentWorld.Wait(assets.LoadContentVersionsAsync());
        return assets;
    }

    private static Texture? Load(RemoteAssets assets, string address) => ContentWorld.Wait(assets.LoadAsync(address));

    [Fact]
    public void AListedPictureIsKeptUntilItsVersionChanges()
    {
        // The widths tell the pictures apart: 40 is the first one, 50 its successor.
        Assert.Equal(40, Load(NewStart(), Koi)!.Width);
        // The next start needs no answer of the host.
        PutOnHost(Koi, ContentWorld.Png(SKColors.Orange, 50, 20));
        Assert.Equal(40, Load(NewStart(), Koi)!.Width);
        // A version may be a number or a text. This one looks like a date and must still come back
        // letter for letter.
        PutOnHost("cv.json", """{"app_production/games-live/koi/thumbnail.png":"2026-12-01T08:00:00Z"}"""u8.ToArray());
        Assert.Equal(50, Load(NewStart(), Koi)!.Width);
        Assert.Equal("2026-12-01T08:00:00Z", Assert.Single(NewStart().CachedFileVersions).Value);
        // The copy of version 4 is gone, not merely passed over.
        Assert.Single(Directory.GetFiles(LocalStorage.CachedImagesPath));

        // This picture is not in the list, so no version could tell when a copy is out of date. It
        // is shown but not kept.
        PutOnHost("games-live/loose.png", ContentWorld.Png(SKColors.Orange, 12, 12));
        Assert.NotNull(Load(NewStart(), "games-live/loose.png"));
        Assert.Single(Directory.GetFiles(LocalStorage.CachedImagesPath));
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("emptied")]
    [InlineData("altered")]
    [InlineData("deleted")]
    [InlineData("deleted with its folder")]
    public void ADamagedCopyIsFetchedAfresh(string damage)
    {
        Load(NewStart(), Koi);
        var path = Directory.GetFiles(LocalStorage.CachedImagesPath).Single();
        var bytes = File.ReadAllBytes(path);
        // The changed byte is among the last 30, which "cut" takes off. That case therefore has a
        // faultless beginning and only lacks its end.
        bytes[^20] ^= 4;
        if (damage == "deleted") File.Delete(path);
        else if (damage == "deleted with its folder") LocalStorage.DeleteCachedImages();
        else File.WriteAllBytes(path, damage switch { "cut" => bytes[..^30], "emptied" => [], _ => bytes });
        Assert.Equal(40, Load(NewStart(), Koi)!.Width);
        // Reading the same path shows that the fresh copy took the old name, and after "deleted
        // with its folder" that the folder was made again.
        Assert.Equal(File.ReadAllBytes($"{_world.HostFolder}/app_production/{Koi}"), File.ReadAllBytes(path));
    }

    [Fact]
    public void AVersionListThatIsNoneFailsTheStartOfTheLoaderAndChangesNothing()
    {
        Load(NewStart(), Koi);
        PutOnHost("cv.json", "[1, 2"u8.ToArray());
        // Had the broken list passed for an empty one, the copy would belong to no listed picture.
        // The start must fail instead and leave the file alone.
        Assert.ThrowsAny<Exception>(() => NewStart());
        Assert.Single(Directory.GetFiles(LocalStorage.CachedImagesPath));
    }

    [Fact]
    public void AddressesThatLeadAstrayEndWithoutAPicture()
    {
        // Sends everybody on to the same place, or to a file of this machine.
        using var guide = new HttpListener();
        // A listener's prefix needs a definite port, so this tries 20000 to 20999 until one is
        // free.
        var port = Enumerable.Range(20000, 1000).First(port =>
        {
            try
            {
                // The prefix of a failed try would otherwise be started again along with the next
                // one.
                guide.Prefixes.Clear();
                guide.Prefixes.Add($"http://127.0.0.1:{port}/");
                guide.Start();
                return true;
            }
            catch (HttpListenerException)
            {
                return false;
            }
        });
        var visits = 0;
        // Answers until the guide is disposed at the end of the test. The exception this raises in
        // a pending GetContextAsync stays in the discarded task.
        _ = Task.Run(async () =>
        {
            while (guide.IsListening)
            {
                var visit = await guide.GetContextAsync();
                visits++;
                visit.Response.StatusCode = 302;
                // The target for /koi is escaped as a whole, so it starts with http%3A%2F%2F and
                // the loader must decode it before it can follow. Every address but /koi and /file
                // leads to /round, which leads to itself.
                visit.Response.Headers["Location"] = visit.Request.Url!.AbsolutePath switch
                {
                    "/koi" => Uri.EscapeDataString($"{_world.Host.Address}app_production/{Koi}"),
                    "/file" => "file:///etc/hostname",
                    _ => "/round",
                };
                visit.Response.Close();
            }
        });
        var assets = NewStart();
        Assert.NotNull(Load(assets, $"http://127.0.0.1:{port}/koi"));
        Assert.Null(Load(assets, $"http://127.0.0.1:{port}/file"));
        // The two loads above were counted as well.
        visits = 0;
        Assert.Null(Load(assets, $"http://127.0.0.1:{port}/round"));
        // The first request and five redirections, then the loader gives up.
        Assert.Equal(6, visits);

        PutOnHost("text.png", "no picture"u8.ToArray());
        Assert.Null(Load(assets, "text.png"));
        Assert.Null(Load(assets, "/etc/hostname"));
        Assert.Null(Load(assets, "file:///etc/hostname"));
        // A host that does not answer at all must also end in null and not in an exception.
        _world.Host.Faults.Add(new Fault("*") { Drop = Drop.BeforeWork });
        Assert.Null(Load(assets, "games-live/lost.png"));
    }

    /// <summary>A web site with one picture.</summary>
    private sealed class Site : IFeature
    {
        /// <summary>
        /// Puts only koi.png into the folder, so a request for any other picture, such as carp.png,
        /// finds no file.
        /// </summary>
        public void Register(FeatureHost host)
        {
            var folder = Directory.CreateDirectory(Path.Combine(host.Options.DataFolder, "site")).FullName;
            File.WriteAllBytes(folder + "/koi.png", ContentWorld.Png(SKColors.Orange, 40, 20));
            host.Serve("/site", folder);
        }
    }

    [Fact]
    public void APictureThatNobodyAnsweredForComesLater()
    {
        using var world = new ClientWorld(null, new Site());
        // Returns once the first try has ended, and insists that it failed. It therefore suits
        // only pictures that cannot be had at that moment.
        RemoteImage Show(string picture)
        {
            var image = new SceneObject(picture).AddComponent<RemoteImage>();
            _ = image.LoadUrl($"{world.Backend.Address}site/{picture}.png");
            ClientWorld.RunUntil(() => !image.IsLoading);
            Assert.False(image.IsLoaded);
            return image;
        }
        world.Backend.Faults.Add(new Fault("site/koi.png") { Status = 503 });
        var koi = Show("koi");
        world.Backend.Faults.Clear();
        // Nobody calls LoadUrl again: the image itself must get its picture once the host answers.
        ClientWorld.RunUntil(() => koi.IsLoaded);
        Assert.Equal(1, koi.Color.A);
        // Where the answer is that there is none, nobody asks again.
        Assert.False(App.Instance.RemoteAssets.MayComeLater(Show("carp").Url));
    }

    /// <summary>
    /// Whatever follows the last underscore gives way to the language and .png; without an
    /// underscore only the ending does. The underscore counts wherever it stands: in
    /// my_folder/banner.png it is in the folder's name, so just "my" is kept.
    /// </summary>
    [Theory]
    [InlineData("teasers/summer.png", "teasers/summer_de.png")]
    [InlineData("teasers/summer_en.png", "teasers/summer_de.png")]
    [InlineData("teasers/summer_de.png", "teasers/summer_de.png")]
    [InlineData("teasers/summer", "teasers/summer_de.png")]
    [InlineData("my_folder/banner.png", "my_de.png")]
    public void TheLanguageStandsBehindTheLastUnderscore(string address, string expected) =>
        Assert.Equal(expected, RemoteImage.GetLocalizedAddress(address, "de"));

    [Fact]
    public void ALatePictureReplacesNoNewerOneAndAFailureNoPicture()
    {
        MainThread.Claim();
        // The cache is static. A texture left in it would answer an address without a call to
        // LoadPicture.
        RemoteImage.ClearTextureCache();
        var loads = new List<(string Address, TaskCompletionSource<Texture?> Answer)>();
        var before = RemoteImage.LoadPicture;
        // Notes each request and hands out a task that the test completes itself, so answers can
        // come in any order.
        RemoteImage.LoadPicture = address =>
        {
            loads.Add((address, new TaskCompletionSource<Texture?>()));
            return loads[^1].Answer.Task;
        };
        var (image, twin) = (new SceneObject("image").AddComponent<RemoteImage>(), new SceneObject("twin").AddComponent<RemoteImage>());
        var shown = new List<bool>();
        image.OnLoaded += shown.Add;
        _ = image.LoadUrl("first.png");
        _ = image.LoadUrl("second.png");
        // Nothing has been answered yet, so the twin asks for the same address itself. The
        // requests are now 0 for first.png, 1 for second.png and 2 for the twin.
        _ = twin.LoadUrl("second.png");
        Assert.Equal(0, image.Color.A);
        var (first, second) = (Texture.Create(20, 20), Texture.Create(30, 30));
        // The newer request is answered first. The late answer to first.png must then change
        // nothing, and the twin, whose own answer is null, must take the texture that the image
        // received for the same address.
        loads[1].Answer.SetResult(second);
        loads[0].Answer.SetResult(first);
        loads[2].Answer.SetResult(null);
        ContentWorld.RunUntil(() => twin.IsLoaded);
        Assert.Same(second, image.Texture);
        Assert.Same(second, twin.Texture);
        // One report for two requests: the one that was overtaken stays silent.
        Assert.Equal([true], shown);

        _ = image.LoadUrl("tiny.png");
        // A texture of 8 by 8 counts as a failure, although the load itself succeeded.
        loads[3].Answer.SetResult(Texture.Create(8, 8));
        ContentWorld.RunUntil(() => shown.Count == 2);
        Assert.False(shown[1] || image.IsLoaded);
        RemoteImage.ClearTextureCache();
        RemoteImage.LoadPicture = before;
    }
}

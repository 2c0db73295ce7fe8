/*
 * Runs the content builder and the scene check over small made-up sources and compares what comes
 * out with what the game's own code reads. Write puts files below a temporary folder, and Build
 * turns the content folder in it into an output. The tests then look at the reported problems, at
 * the files made, or at what a ContentWorld or a TestBackend hands out from them. SceneCheck needs
 * no build and reads the temporary folder itself.
 */
using ContentBuild;
using Engine;
using Source.AssetManagement.Assets;
using Source.AssetManagement.DLC;
using Source.Core.Localization;
using Source.Utils;
using Tests.Assets;
using Tests.Backend;

namespace Tests.ContentBuild;

public sealed class BuilderTests : IDisposable
{
    private static readonly string Library = Path.Combine(Repository.Root, "artifacts");

    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-build-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private void Write(string file, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName($"{_folder}/{file}")!);
        File.WriteAllText($"{_folder}/{file}", text);
    }

    /// <summary>
    /// The path fills the whole view box, so a sample taken anywhere in the picture gives the same
    /// color.
    /// </summary>
    private static string Svg(int size, string color) =>
        $"<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 {size} {size}'><path fill='{color}' d='M0 0H{size}V{size}H0Z'/></svg>";

    private Builder Build(string output, bool onlyFirst = false)
    {
        var builder = new Builder($"{_folder}/content", output, Library);
        builder.Run(onlyFirst);
        return builder;
    }

    /// <summary>
    /// The star exists twice: 32 wide and red, and 40 wide and blue for the skin velvet. The client
    /// has to show the blue one at the plain one's size of 32, with the border of 3 from
    /// pictures.xml.
    /// </summary>
    [Fact]
    public void WhatIsBuiltIsWhatTheClientLoads()
    {
        Write("content/icons/star.svg", Svg(32, "#FF0000"));
        Write("content/icons/large.svg", Svg(600, "#FF0000"));
        Write("content/skins/velvet/icons/star.svg", Svg(40, "#0000FF"));
        Write("content/pictures.xml", "<pictures><picture path='icons/star' cut='3' /></pictures>");
        Write("content/colors.xml", "<colors><color name='gold' value='#FF8000' /></colors>");
        Write("content/dlc/nativeoffers/gift_red/bg.svg", Svg(20, "#00FF00"));
        Write("content/dlc/nativeoffers/gift_red/offer_prefab.xml",
            "<template><image name='offer' sprite='nativeoffers/gift_red/bg' /></template>");
        using var world = new ContentWorld();
        Assert.Empty(Build(_folder + "/built").Problems);
        Assert.Equal(0, Build(_folder + "/built").Changed);
        // Directory.Move throws if its target exists, so the host's own folder has to go first.
        Directory.Delete(world.HostFolder, recursive: true);
        Directory.Move(_folder + "/built/content", world.HostFolder);

        ContentWorld.UseSkins("velvet", "pellora");
        world.Start();
        var star = world.LoadSprite("icons/star")!;
        Assert.Equal((32, 3), (star.Size.X, star.Border.Left));
        Assert.Equal(SkiaSharp.SKColors.Blue, ContentWorld.ColorOf(star));
        Assert.Equal(600, world.LoadSprite("icons/large")!.Texture.Width);
        Assert.NotNull(ContentWorld.Wait(AssetManager.LoadSkinnedAssetAsync<AudioClip>("sounds/sfx/click_button", true, null)).Asset);

        // DLCManager is static: it gets the version and the address before it looks for updates,
        // and the bundle is asked for after that.
        DLCManager.GetAppVersion = () => new Version(1, 0, 0);
        DLCManager.SetRemoteUrl(world.Host.Address.ToString());
        ContentWorld.Wait(DLCManager.CheckForUpdatesAsync());
        var bundle = ContentWorld.Wait(DLCManager.GetAssetBundleAsync("nativeoffers/gift_red"))!;
        Assert.Equal(20, bundle.LoadAsset<Sprite>("bg")!.Size.X);
        Assert.Equal(20, bundle.LoadAsset<SceneObject>("offer_prefab")!.Copy().GetComponent<Image>()!.Sprite!.Size.X);
        DLCManager.ReleaseBundle(bundle);
    }

    /// <summary>
    /// The delivery list names icons as shipped and says nothing of shop. After a build with
    /// onlyFirst, icons must be finished, while shop may still be a file that ends in .later.
    /// </summary>
    [Fact]
    public async Task WhatIsLeftForLaterReachesWhoeverAsksForIt()
    {
        Write("content/delivery.xml", "<delivery><folder path='icons' when='shipped' /></delivery>");
        Write("content/icons/star.svg", Svg(32, "#FF0000"));
        Write("content/shop/bag.svg", Svg(32, "#0000FF"));
        var output = _folder + "/built";
        Build(output, onlyFirst: true);
        string[] Made(string name) => Directory.GetFiles(output + "/content/app_production/bundles", name + "-1x-*");
        Assert.DoesNotContain(Made("icons"), file => file.EndsWith(".later"));

        var bag = Path.GetFileNameWithoutExtension(Assert.Single(Made("shop")));
        await using var backend = await TestBackend.Start(options => options with { ContentFolder = output + "/content" });
        // Not awaited here, because the bundle it asks for is made by the next build. The answer
        // must then hold the finished bytes.
        var request = backend.Get("app_production/bundles/" + bag);
        Build(output);
        using var answer = await request;
        Assert.Equal(File.ReadAllBytes(Assert.Single(Made("shop"))), await answer.Content.ReadAsByteArrayAsync());
    }

    /// <summary>
    /// Two names share the English word Open but differ in German, so the English text alone cannot
    /// tell them apart. A name leads through textmapping.ini to a key, and the key to the text in
    /// either language. shop.price adds quotation marks and a placeholder that must come through
    /// unchanged.
    /// </summary>
    [Fact]
    public void TextsOfBothLanguagesComeFromOneFile()
    {
        Write("content/shop/texts.ini", """
            ; the shop
            shop.open = Open | Geöffnet
            shop.enter = Open | Öffnen
            shop.price = "{{price}}" only | Nur „{{price}}“
            """);
        Assert.Empty(Build(_folder + "/built").Problems);
        var names = IniReader.Read(File.ReadAllText(_folder + "/built/content/localization/textmapping.ini"));
        var german = LocalizationManager.LoadLanguage(File.ReadAllText(_folder + "/built/content/localization/de_DE/default.po"));
        var english = LocalizationManager.LoadLanguage(File.ReadAllText(_folder + "/built/content/localization/en_GB/default.po"));
        var asked = new[] { "shop.open", "shop.enter", "shop.price" };
        Assert.Equal(["Geöffnet", "Öffnen", "Nur „{{price}}“"], asked.Select(name => german[names[name]]));
        Assert.Equal(["Open", "Open", "\"{{price}}\" only"], asked.Select(name => english[names[name]]));
    }

    [Theory]
    [InlineData("texts.ini", "shop.open = Open", "texts.ini(1): write name = English | German.")]
    [InlineData("texts.ini", "a = b | c\na = d | e", "texts.ini(2): \"a\" is there already.")]
    [InlineData("fonts.xml", "<fonts>\n<font name='title' file='Nobody' /></fonts>", "fonts.xml(2): there is no font file \"Nobody\".")]
    [InlineData("delivery.xml", "<delivery><folder path='icons' when='soon' /></delivery>", "\"icons\" comes \"soon\"")]
    [InlineData("shop/Scenes/Shop.xml", "<scene />", "addresses are lower case")]
    [InlineData("shop/shop.xml", "<scene>", "shop.xml: ")]
    public void MistakesAreToldAndNothingIsDelivered(string file, string text, string expected)
    {
        Write("content/" + file, text);
        // Assert.Single also fails if one mistake is told twice or drags others along with it.
        Assert.Contains(expected, Assert.Single(Build(_folder + "/built").Problems));
        Assert.False(File.Exists(_folder + "/built/content/app_production/catalogue.json"));
    }

    /// <summary>
    /// joker has both a picture and a name and stays unreported. pearl_x2 has a picture but no
    /// name, which is looked up without the _x2. ticket has a name but no picture.
    /// </summary>
    [Fact]
    public void ARewardWithoutPictureOrNameIsReported()
    {
        Write("rewards/pictures.xml", "<pictures>\n  <picture path='joker' of='cap' />\n  <picture path=\"pearl_x2\" of='cap' />\n</pictures>");
        Write("cap.svg", Svg(32, "#FF0000"));
        Write("rewards/texts.ini", "rewards.joker = Jokers | Joker\nrewards.ticket = Ticket | Los\n");
        Assert.Equal(
            [
                "rewards/pictures.xml(3,1): The reward \"pearl\" has no name. Write rewards.pearl = English | German in rewards/texts.ini.",
                "rewards/texts.ini(2,1): The reward \"ticket\" has no picture. Add it to rewards/pictures.xml.",
            ], SceneCheck.Run(_folder).Select(mistake => mistake.ToString()));
    }

    /// <summary>
    /// The fontSize of 13 passes, since 13 itself is still allowed. Column 23 is where minFontSize
    /// begins, counted from 1 and with the indent.
    /// </summary>
    [Fact]
    public void LettersThatNobodyCanReadAreReported()
    {
        Write("note.xml", "<template>\n  <text fontSize=\"13\" minFontSize=\"9\">Hello</text>\n</template>");
        Assert.Equal("note.xml(2,23): minFontSize=\"9\": nobody can read letters below 13.", Assert.Single(SceneCheck.Run(_folder)).ToString());
    }

    /// <summary>
    /// The comment, the placeholder and the English half hold the word too, but just the German
    /// Spins at column 41 is told. 25% is matched from its last digit, hence "5%" at column 25.
    /// Spin-Cup passes.
    /// </summary>
    [Fact]
    public void AnotherWordForTheSameThingIsReported()
    {
        Write("shop/texts.ini", "; spins are never Spins\nshop.left = {{spins}} spins | {{spins}} Spins\nshop.more = 25% more | 25% mehr\nshop.cup = Spin cup | Spin-Cup\n");
        Assert.Equal(
            [
                "shop/texts.ini(2,41): Players read \"Dreh, Drehs\" elsewhere, not \"Spins\".",
                "shop/texts.ini(3,25): Players read \"25 %\" elsewhere, not \"5%\".",
            ], SceneCheck.Run(_folder).Select(mistake => mistake.ToString()));
    }
}

/*
 * Checks how skinned components find, show and replace their content, and what they do while loads
 * are slow, fail or are overtaken. The skin plain holds all of the shared content and velvet only
 * a blue star, so colours tell which skin supplied a picture. Content must be put before Publish,
 * and Publish must come before Start. After that a test opens a scene or creates a component, and
 * ContentWorld.RunUntil runs the loop until the component reports what is awaited.
 */
using System.Globalization;
using Backend.Core;
using Engine;
using SkiaSharp;
using Source.AssetManagement.Assets;
using Source.AssetManagement.Assets.Skinable;

namespace Tests.Assets;

public sealed class SkinTests : IDisposable
{
    /// <summary>
    /// The preloader sits above all pictures. The one named later is in a switched-off box and so
    /// belongs to the inactive ones, which the preloader reports separately.
    /// </summary>
    private const string Screen = """
        <scene>
          <box name="root">
            <AssetPreloader />
            <box name="content">
              <skinableImage name="star" address="icons/star" />
              <skinableImage name="bag" address="shop/bag" colorAddress="colors/gold" />
              <box name="hidden" active="false"><skinableImage name="later" address="icons/star" /></box>
            </box>
          </box>
        </scene>
        """;

    private readonly ContentWorld _world = new();

    /// <summary>
    /// Does not publish yet, so that each test can add its own content first.
    /// </summary>
    public SkinTests() => _world
        .PutText("plain", "shop/scenes/shop", Screen)
        .PutPicture("plain", "plain.icons", "icons/star", SKColors.Red).PutPicture("plain", "plain.shop", "shop/bag", SKColors.Red)
        .Put("plain", "plain.colors", "colors/gold", "color", """{"value":"#FF8000","top":"#FFFFFF","bottom":"#804000"}"""u8.ToArray())
        .PutPicture("velvet", "velvet.icons", "icons/star", SKColors.Blue);

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Returns as soon as the scene itself is there. Its pictures may still be loading, which some
    /// tests make use of.
    /// </summary>
    private static SceneLoad Open(string address)
    {
        var load = AssetManager.LoadScene(address)!;
        ContentWorld.RunUntil(() => load.IsDone);
        Assert.Null(load.Exception);
        return load;
    }

    /// <summary>
    /// Finds components in switched-off boxes too, and fails unless exactly one has the name.
    /// </summary>
    private static T Get<T>(SceneLoad load, string name) where T : Component =>
        load.Scene!.FindAll<T>().Single(found => found.SceneObject.Name == name);

    [Theory]
    [InlineData("velvet", "blue")]
    [InlineData("plain", "red")]
    public void AScreenShowsTheActiveSkinFillsItsGapsAndAppearsWhole(string skin, string expected)
    {
        // The skin is named in capitals and the scene below in mixed case, and neither may matter.
        // The second skin fills what the first one lacks.
        ContentWorld.UseSkins(skin.ToUpperInvariant(), "plain");
        _world.Publish().Start();
        var screen = Open("shop/Scenes/Shop");
        var preloader = Get<AssetPreloader>(screen, "root");
        var (star, bag) = (Get<SkinableImage>(screen, "star"), Get<SkinableImage>(screen, "bag"));
        // Runs the frames by hand, because the star must be hidden in each one until all active
        // pictures are there. The short sleep leaves time for loads on other threads.
        while (!preloader.ActiveSkinablesPreloaded)
        {
            Assert.False(star.SceneObject.ActiveInHierarchy);
            Loop.RunFrame(0.01);
            Thread.Sleep(1);
        }
        Assert.True(star.SceneObject.ActiveInHierarchy);
        Assert.True(star.IsSkinned && bag.IsSkinned);
        // Velvet has its own star, but no bag: that one is red under either skin.
        Assert.Equal(expected == "blue" ? SKColors.Blue : SKColors.Red, ContentWorld.ColorOf(star.Sprite!));
        Assert.Equal(SKColors.Red, ContentWorld.ColorOf(bag.Sprite!));
        // The gold is #FF8000, and hexadecimal 80 is 128.
        Assert.Equal(new Color(1, 128 / 255f, 0), bag.Color);
        ContentWorld.RunUntil(() => preloader.InactiveSkinablesPreloaded);
        Assert.True(Get<SkinableImage>(screen, "later").IsSkinned);
    }

    [Fact]
    public void AScreenOpensWhateverBecomesOfItsPictures()
    {
        // No skin has shop/nothing, so the bag is bound to fail.
        _world.PutText("plain", "shop/scenes/broken", Screen.Replace("shop/bag", "shop/nothing")).Publish().Start();
        var screen = Open("shop/scenes/broken");
        // Its load is under way: the picture must not keep the screen waiting.
        var star = Get<SkinableImage>(screen, "star");
        Assert.True(star.IsLoading);
        // The preloader counts on this picture. If a destroyed one never finished, the screen
        // would stay hidden for good.
        star.SceneObject.Destroy();
        var preloader = Get<AssetPreloader>(screen, "root");
        ContentWorld.RunUntil(() => preloader.ActiveSkinablesPreloaded);
        ContentWorld.RunUntil(() => star.HasFinishedLoading);
        Assert.True(Get<SkinableImage>(screen, "bag").HasErrorLoading);
        // Without a picture it must be invisible and not a plain white panel.
        Assert.Equal(0, Get<SkinableImage>(screen, "bag").Alpha);
    }

    [Fact]
    public void PicturesThatCannotBeHadLeaveTheirPlacesEmptyUntilTheyCome()
    {
        _world.PutText("plain", "shop/scenes/bare", """
            <scene>
              <box name="row" size="100 20"><HorizontalLayoutGroup controlWidth="true" /><image name="star" sprite="icons/star" /></box>
              <skinableImage name="bag" address="shop/bag" color="#FF000080" />
            </scene>
            """).Publish().Start();
        // Empties the list, so that the check below sees only what opening the scene fetches.
        _world.TakeFetched();
        _world.Host.Faults.Add(new Fault("*") { Status = 503 });
        var (pause, wait) = (new TaskCompletionSource(), AssetManager.WaitAfterFailure);
        // Holds every retry until the test completes the task, so the scene has to open while its
        // pictures are still missing.
        AssetManager.WaitAfterFailure = _ => pause.Task;
        var screen = Open("shop/scenes/bare");
        var (star, bag) = (Get<Image>(screen, "star"), Get<SkinableImage>(screen, "bag"));
        Assert.Equal(1, star.Sprite!.Size.X);
        // Only while the scene is read: the game must not stand still for it.
        Assert.Single(_world.TakeFetched(), "velvet.icons");

        // Put back before the task is completed, so that the following retries wait as usual and
        // come to an end.
        AssetManager.WaitAfterFailure = wait;
        pause.SetResult();
        // The host still refuses, so the bag runs out of retries first. Only then do the faults
        // go, and both pictures must come without being asked for again.
        ContentWorld.RunUntil(() => bag.HasErrorLoading);
        Assert.Equal(0, bag.Alpha);
        _world.Host.Faults.Clear();
        // The layout group sets the width from the sprite, so 8 shows that the row was laid out
        // anew when the picture came.
        ContentWorld.RunUntil(() => star.Box.Size.X == 8 && bag is { IsSkinned: true, IsLoading: false });
        Assert.Equal(SKColors.Blue, ContentWorld.ColorOf(star.Sprite));
        // The half transparency given in the scene returns after the time at alpha 0.
        Assert.Equal("#FF000080", bag.Color.ToString());
    }

    [Fact]
    public void AnAddressBelongsToOneSkinAlone()
    {
        // Plain now has a sound under an address that velvet has as a sprite. Velvet comes first
        // and owns the address, so the request for a sound fails and does not fall through to
        // plain.
        _world.Put("plain", "plain.icons", "icons/star", "sound", [1]).Publish().Start();
        Assert.Null(ContentWorld.Wait(AssetManager.LoadSkinnedAssetAsync<AudioClip>("icons/star", true, null)).Asset);
        Assert.Contains(_world.Lines, line => line.EndsWith("Type requested: Engine.AudioClip – Types found: [Engine.Sprite, ]"));
    }

    /// <summary>
    /// The full culture is tried first, then its language, then English: pt-BR has a picture of its
    /// own, de-DE gets offer_de, and fr-FR finds neither and gets offer_en. The language that the
    /// address itself names does not matter.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "offer_en", "offer_de")]
    [InlineData("pt-BR", "offer_en", "offer_pt-br")]
    [InlineData("fr-FR", "offer_de", "offer_en")]
    public void ALocalisedPictureFollowsTheLanguage(string culture, string address, string expected)
    {
        foreach (var name in new[] { "offer_en", "offer_de", "offer_pt-br" }) _world.PutPicture("plain", "plain.shop", name, SKColors.Red);
        _world.Publish().Start();
        // The first load happens in English, so the change of Locale below has to reach an image
        // that is already showing something.
        AssetManager.Locale = CultureInfo.GetCultureInfo("en-GB");
        var image = new SceneObject("image").AddComponent<SkinableImage>();
        (image.localized, image.address) = (true, address);
        ContentWorld.RunUntil(() => image is { HasFinishedLoading: true, IsLoading: false });
        AssetManager.Locale = CultureInfo.GetCultureInfo(culture);
        // The flags may still be those of the first load right after the change, so the sprite's
        // name is awaited as well.
        ContentWorld.RunUntil(() => image is { HasFinishedLoading: true, IsLoading: false } && image.Sprite!.Name == expected);
        Assert.Equal(expected, image.Address);
    }

    [Fact]
    public void AnAddressSetDuringALoadIsShownAfterIt()
    {
        _world.Publish().Start();
        var image = new SceneObject("image").AddComponent<SkinableImage>();
        image.Color = Color.Clear;
        image.Address = "icons/star";
        // The first load is still running. The new address is kept and served after it, with a
        // warning.
        image.Address = "shop/bag";
        Assert.Contains("Warning: [asset-manager] You are trying to set the skin of an already loading Skinable.", _world.Lines);
        ContentWorld.RunUntil(() => image.Sprite?.Name == "shop/bag" && !image.IsLoading);
        // The image was set to clear above, yet once its picture is there it is white and so
        // visible.
        Assert.Equal(Color.White, image.Color);
    }

    [Fact]
    public void TextsShareTheLettersOfAFontAndAMaterial()
    {
        // The same font goes under two addresses, so only the address can keep their materials
        // apart.
        var font = Drawing.Fonts.Read();
        _world.Put("plain", "plain.fonts", "fonts/main-regular", "font", FontPack.Write(font, null, []))
            .Put("plain", "plain.fonts", "fonts/title", "font", FontPack.Write(font, null, []))
            .Put("plain", "plain.fonts", "fonts/materials/ink", "material", """{"edge":"1 0 #000000"}"""u8.ToArray()).Publish().Start();
        SkinableText Make(string fontAddress)
        {
            var text = new SceneObject("text").AddComponent<SkinableText>();
            (text.fontAddress, text.materialAddress, text.colorAddress) = (fontAddress, "fonts/materials/ink", "colors/gold");
            ContentWorld.RunUntil(() => text.HasFinishedLoading);
            return text;
        }
        var (one, two, other) = (Make("fonts/main-regular"), Make("fonts/main-regular"), Make("fonts/title"));
        // One material serves each pair of font and ink; another font needs its own even with the
        // same ink.
        Assert.Same(one.Material, two.Material);
        Assert.NotSame(one.Material, other.Material);
        Assert.Equal(("#FF8000FF", "#804000FF"), (one.Color.ToString(), one.Gradient!.bottomLeft.ToString()));
        // The gradients are equal but separate objects, so a change to one text's gradient does
        // not reach the other.
        Assert.NotSame(one.Gradient, two.Gradient);
    }

    [Fact]
    public void ASheetPlaysInTheOrderOfItsNumbersAndTellsItsEnd()
    {
        // The frames are stored out of order. Sorted as text, coin_10 would come before coin_2;
        // their numbers must decide.
        _world.PutPicture("plain", "plain.icons", "coins/sheet", SKColors.Red, "coin_2", "coin_10", "coin_1").Publish().Start();
        var animator = new SceneObject("coins").AddComponent<SkinableSpriteSheetAnimator>();
        animator.IsLooping = false;
        // There are no frames yet, so the wish has to be remembered until the sheet is loaded.
        animator.ShowLastFrame();
        animator.Address = "coins/sheet";
        ContentWorld.RunUntil(() => animator.HasFinishedLoading);
        Assert.Equal("coin_10", animator.Img.Sprite!.Name);

        var ended = false;
        animator.onAnimationFinished.Add(() => ended = true);
        animator.Fps = 10;
        var shown = new List<string>();
        // At 10 frames a second each picture lasts 0.1 seconds and the loop advances by 0.05, so a
        // picture is seen several times in a row. Only changes are noted. The callback ends the
        // loop.
        for (animator.Animate(); !ended; Loop.RunFrame(0.05))
            if (shown.LastOrDefault() != animator.Img.Sprite!.Name) shown.Add(animator.Img.Sprite.Name);
        Assert.Equal(["coin_1", "coin_2", "coin_10"], shown);
        Assert.False(animator.IsPlaying);
    }

    [Fact]
    public void ATemplateIsPlacedSkinnedAndReplaced()
    {
        const string row = """<template><box name="row"><skinableImage name="star" address="icons/star" /></box></template>""";
        _world.PutText("plain", "shop/row", row)
            .PutText("plain", "shop/column", """<template><box name="column" /></template>""").Publish().Start();
        var owner = new SceneObject("owner").AddComponent<SkinablePrefab>();
        owner.Address = "shop/row";
        ContentWorld.RunUntil(() => owner.HasFinishedLoading);
        var placed = owner.TemplateInstance!;
        Assert.Equal("[shop/row]", placed.Name);
        // The template's own pictures load separately, so the star may still lack its skin when
        // the owner has finished.
        var star = placed.GetComponentInChildren<SkinableImage>()!;
        ContentWorld.RunUntil(() => star.IsSkinned);

        owner.Address = "shop/column";
        ContentWorld.Wait(owner.SetSkinAsync(true));
        // The former instance is destroyed when its successor is placed; two would lie on top of
        // each other.
        Assert.False(placed.IsAlive());
        Assert.Equal(["[shop/column]"], owner.SceneObject.Children.Select(child => child.Name));
        // The instance belongs to the owner and goes with it.
        owner.SceneObject.Destroy();
        Assert.False(owner.TemplateInstance.IsAlive());
    }

    [Fact]
    public void ATemplateWhosePlaceHasGoneMeanwhileIsNoError()
    {
        _world.PutText("plain", "shop/row", """<template><box name="row" /></template>""").Publish().Start();
        var place = new SceneObject("place");
        var load = AssetManager.InstantiateSkinnedAssetAsync("shop/row", place);
        // The load has begun but was not waited for. With its place gone it must end in null and
        // log no error.
        place.Destroy();
        Assert.Null(ContentWorld.Wait(load));
        Assert.DoesNotContain(_world.Lines, line => line.StartsWith("Error"));
    }

    [Fact]
    public void APoolGivesRestingObjectsFirstAndElseTheOldestInUse()
    {
        _world.PutText("plain", "effects/chip", """<template><box name="chip" /></template>""").Publish().Start();
        var pooler = new SceneObject("pooler").AddComponent<AddressableObjectPooler>();
        // No skin has this template. The pool comes first in the list, so its failure must not
        // stop the next one from being filled.
        pooler.pools.Add(new AddressableObjectPooler.Pool { tag = "lost", address = "effects/none", size = 1 });
        pooler.pools.Add(new AddressableObjectPooler.Pool { tag = "chip", address = "effects/chip", size = 2 });
        ContentWorld.Wait(pooler.Initialize());
        SceneObject Spawn() => pooler.Spawn("chip", new(5, 6, 0), default)!;
        var (first, second) = (Spawn(), Spawn());
        Assert.Equal(5, first.Transform.Position.X);
        // Both objects are in use, so the one that was given out first is taken back and given
        // again.
        Assert.Same(first, Spawn());
        second.SetActive(false);
        Assert.Same(second, Spawn());

        // The pool grows from 2 to 4 while in use. The new objects load their template first, so
        // they arrive some frames later.
        pooler.pools[1].Size = 4;
        var all = pooler.SceneObject.Find("chip")!.Children;
        ContentWorld.RunUntil(() => all.Count == 4);
        var (third, fourth) = (all[2], all[3]);
        third.Destroy();
        // The third object was destroyed, so the pool must pass over it and give the next one at
        // rest.
        Assert.Same(fourth, Spawn());
        first.Destroy();
        second.SetActive(false);
        Assert.Same(second, Spawn());
        Assert.Null(pooler.Spawn("dice", default, default));
        // Two pooled objects were destroyed above, but just one line tells of it.
        Assert.Single(_world.Lines, line => line.Contains("You are destroying a pooled object!"));
        // While the first pooler lives, a second one does not stay on its object.
        Assert.Null(new SceneObject("another").AddComponent<AddressableObjectPooler>().SceneObject.GetComponent<AddressableObjectPooler>());
    }

    [Fact]
    public void ALoopingSheetPlaysAlthoughItsFramesComeLater()
    {
        _world.PutPicture("plain", "plain.icons", "coins/sheet", SKColors.Red, "coin_1", "coin_2").Publish().Start();
        var animator = new SceneObject("coins").AddComponent<SkinableSpriteSheetAnimator>();
        // Lets the animator run a frame without any pictures. It must start playing by itself once
        // they come, as nobody calls Animate here.
        Loop.RunFrame(0.05);
        animator.Address = "coins/sheet";
        ContentWorld.RunUntil(() => animator.HasFinishedLoading);
        var shown = new HashSet<string>();
        // Ten steps of 0.05 seconds are long enough to see both pictures, and a looping sheet must
        // still be playing after them.
        for (int i = 0; i < 10; i++, Loop.RunFrame(0.05)) shown.Add(animator.Img.Sprite!.Name);
        Assert.Equal((2, true), (shown.Count, animator.IsPlaying));
    }
}

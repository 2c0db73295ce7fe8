/*
 * Plays through the profile's wardrobe, the upload of an avatar picture and the count of unread
 * support messages, with a client running against a test backend. Requests are answered while
 * frames run, so the tests act, then run frames until the expected state shows, and only then
 * assert. The two wardrobe tests share OpenWardrobe, which returns the list only once it is
 * filled.
 */
using Engine;
using SkiaSharp;
using Source.Core;
using Source.Core.Frameworks;
using Source.Features.Profile.Components;
using Source.Features.Profile.Scenes;
using Source.Features.SupportChat.Network;
using Source.Network.Endpoints.CosmeticItems;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class ProfileTests
{
    [Fact]
    public void WhatIsTriedOnIsBoughtOnceAndWorn()
    {
        using var world = new PlayWorld();
        var list = OpenWardrobe();
        var shop = list.avatarPreviewShop!;
        void Choose(string slug) => list.SelectCosmetic(list.CosmeticsData.Single(item => item.ItemSlug == slug));

        // Ten jokers: the crown is too dear, and nothing is sent.
        Choose("crown");
        shop.BuyCosmetics();
        // The other scene opening marks the end of the attempt; only then does a count of zero
        // requests mean something.
        ClientWorld.RunUntil(() => App.Instance.Scenes.IsSceneOpen("jokerbailout/scenes/JokerBailout"));
        Assert.Equal(0, world.Client.CountRequests("cosmetic-items/buy"));

        Choose("chef");
        Choose("clovers");
        shop.BuyCosmetics();
        // The second call comes before a frame has run, as with a double click, and must not cost
        // anything more.
        shop.BuyCosmetics();
        ClientWorld.RunUntil(() => App.Instance.Data.User.EquippedCosmetics.Length == 2);
        ClientWorld.RunUntil(() => App.Instance.Data.User.WalletJoker == 3);
        // Sends the same purchase past the shop's own checks. The wallet staying at 3 shows that
        // the backend does not charge for owned items again.
        ClientWorld.Await(new AvatarItemsBuyRequest(["chef", "clovers"]).RequestAsync());
        ClientWorld.RunFrame();
        Assert.Equal(3, App.Instance.Data.User.WalletJoker);
        Assert.True(shop.saveButton!.SceneObject.ActiveSelf);
    }

    [Fact]
    public void ANewPictureLeavesTheMirrorDressed()
    {
        using var world = new PlayWorld();
        var list = OpenWardrobe();
        list.SelectCosmetic(list.CosmeticsData.Single(item => item.ItemSlug == "chef"));

        var file = Path.GetTempFileName();
        using (var picture = new SKBitmap(300, 200)) File.WriteAllBytes(file, picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        // The hook is static, so it is reset in the finally block; otherwise later tests would get
        // this file too.
        FileDialog.Choose = () => Task.FromResult<string?>(file);
        try
        {
            AvatarImageUpload.SelectCropUpload(185);
            ClientWorld.RunUntil(() => ClientWorld.FindScreen<CropScene>() is { IsClosing: false });
            ClientWorld.FindScreen<CropScene>()!.Save();
            ClientWorld.RunUntil(() => App.Instance.Data.User.Avatar is { Length: > 0 } && !App.Instance.Scenes.IsSceneOpen("profile/scenes/crop"));
        }
        finally
        {
            FileDialog.Choose = null;
        }
        ClientWorld.RunFrame();
        // The chef was only tried on, not bought, so the preview must keep it through the change
        // of the avatar.
        Assert.Equal(["chef"], list.avatarPreviewShop!.previewAvatar!.AvatarCosmetics!.Select(item => item.ItemSlug));
    }

    private static CosmeticsList OpenWardrobe()
    {
        App.Instance.Scenes.ShowOverlayScene("profile/scenes/Profile");
        // Waits for all 30 items, as the callers look them up with Single, which throws on a
        // missing slug. The pattern also fails quietly while the screen, the list or its data is
        // null.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<Profile>()?.SceneObject.GetComponentInChildren<CosmeticsList>() is { CosmeticsData.Length: 30 });
        return ClientWorld.FindScreen<Profile>()!.SceneObject.GetComponentInChildren<CosmeticsList>()!;
    }

    [Fact]
    public void AnUnreadAnswerIsCountedUntilItIsRead()
    {
        using var world = ClientWorld.WithFeatures();
        int Unread()
        {
            // The bars of two screens ask at once.
            int? count = null, same = null;
            FrameworkManager.Instance.FreshChat!.GetUnreadMessageCount(found => count = found, null);
            FrameworkManager.Instance.FreshChat!.GetUnreadMessageCount(found => same = found, null);
            ClientWorld.RunUntil(() => count != null && same != null);
            Assert.Equal(count, same);
            return count!.Value;
        }
        Assert.Equal(0, Unread());
        ClientWorld.Await(new WriteRequest("I hear no sound").RequestAsync());
        // The answer only counts once the backend's clock has moved on; reading the messages then
        // brings the count back to 0.
        world.Clock.Advance(TimeSpan.FromSeconds(5));
        Assert.Equal(1, Unread());
        Assert.Equal("support.sound_answer", ClientWorld.Await(new ReadRequest().RequestAsync())!.Messages[^1].Slug);
        Assert.Equal(0, Unread());
    }
}

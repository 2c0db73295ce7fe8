/*
 * Checks how an Avatar wears cosmetics and shows a player's data, and how AvatarDataCache fetches
 * that data for many at once. The first test writes a catalog and bundles to disk and needs no
 * backend; the others run a client world, where counted requests and added faults show when the
 * server is asked. MakeAvatar builds the object and Worn reads back what hangs on it. Loading goes
 * on over several frames, so the tests run frames until a condition holds before they compare.
 */
using System.Text;
using Backend.Core;
using Engine;
using Newtonsoft.Json;
using Source.AssetManagement.DLC;
using Source.Components.Common;
using Source.Core;
using Source.Data;
using Source.Network.Endpoints.CosmeticItems;
using Source.Network.Endpoints.User;
using Tests.Assets;
using Tests.Core;
using BundleInfo = Source.AssetManagement.DLC.DLCManager.BundleCatalog.BundleInfo;
using GroupType = Source.Network.Endpoints.CosmeticItems.AvatarCosmeticData.GroupType;

namespace Tests.Framework;

public class AvatarTests
{
    /// <summary>
    /// The object is inactive while its fields are filled, so the avatar comes to life with its
    /// picture, fallback and three anchors in place.
    /// </summary>
    private static Avatar MakeAvatar(bool userAvatar = false)
    {
        var thing = new SceneObject("avatar");
        thing.SetActive(false);
        var avatar = thing.AddComponent<Avatar>();
        avatar.userAvatar = userAvatar;
        avatar.remoteImg = new SceneObject("picture", thing).AddComponent<RemoteImage>();
        avatar.fallbackAvatar = new Sprite("nobody", Texture.Create(20, 20));
        (avatar.hat, avatar.frame, avatar.effect) = (new SceneObject("hat", thing).Box, new SceneObject("frame", thing).Box, new SceneObject("effect", thing).Box);
        thing.SetActive(true);
        return avatar;
    }

    /// <summary>
    /// Lists what is worn in the order hat, frame, effect, whatever the order in which it was
    /// loaded. The part after the first slash counts, so avatar-cosmetics/bowler gives bowler, and
    /// a name without a slash would throw.
    /// </summary>
    private static string Worn(Avatar avatar) => string.Join(' ', new[] { avatar.hat, avatar.frame, avatar.effect }
        .SelectMany(anchor => anchor!.SceneObject.Children).Select(worn => worn.Name.Split('/')[1]));

    private static AvatarCosmeticData Item(string slug, GroupType group) => new() { ItemSlug = slug, Group = group };

    [Fact]
    public void TheNewestCosmeticsWinAndABrokenOneHarmsNoOther()
    {
        using var world = new ContentWorld();
        world.PutText("plain", "some/box", "<template><box /></template>").Publish().Start();
        string[] items = ["bowler", "crown", "pearls", "broken"];
        var folder = Directory.CreateDirectory(world.HostFolder + "/app_production/dlc").FullName;
        File.WriteAllText(folder + "/Catalog.json", JsonConvert.SerializeObject(new DLCManager.BundleCatalog
        {
            bundles = [.. items.Select(item => new BundleInfo { address = "avatar-cosmetics/" + item, versions = [new() { version = "1.0", revision = 1 }] })],
        }));
        foreach (var item in items)
        {
            var file = $"{folder}/1-0/WSAPlayer/avatar-cosmetics/{item}";
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            var writer = new Bundle.Writer(1);
            // The inner Add runs first and stores the bytes; the entry is made from what it
            // returns.
            writer.Add(new Bundle.Entry($"avatar-cosmetics/{item}/cosmetic", "template", writer.Add(Encoding.UTF8.GetBytes("<template><box /></template>"))));
            // The catalog lists broken like the others, but its file holds three bytes, so it is
            // found and fails only when it is read.
            File.WriteAllBytes(file, item == "broken" ? [1, 2, 3] : writer.ToArray());
        }
        DLCManager.GetAppVersion = () => new Version(1, 5, 0);
        DLCManager.SetRemoteUrl(world.Host.Address.ToString());
        ContentWorld.Wait(DLCManager.CheckForUpdatesAsync());
        // Runs a hundred frames with a real pause of 2 ms after each, so work beside the frames
        // can finish too. It serves where waiting for a condition proves nothing because the
        // condition may hold already.
        void Settle()
        {
            for (int i = 0; i < 100; i++, Thread.Sleep(2)) Loop.RunFrame(0.01);
        }

        var avatar = MakeAvatar();
        avatar.AvatarCosmetics = [Item("bowler", GroupType.Hat), Item("pearls", GroupType.Frame)];
        ContentWorld.RunUntil(() => Worn(avatar) == "bowler pearls");
        // The new list replaces the old one as a whole: the pearls go as well, although the crown
        // is only a hat.
        avatar.AvatarCosmetics = [Item("crown", GroupType.Hat)];
        ContentWorld.RunUntil(() => Worn(avatar) == "crown");

        // The second comes while the first is still loading.
        avatar.AvatarCosmetics = [Item("bowler", GroupType.Hat), Item("pearls", GroupType.Frame)];
        avatar.AvatarCosmetics = [Item("crown", GroupType.Hat)];
        // The crown may be on before the first load ends. Without these frames a late bowler or
        // pearls would go unseen.
        Settle();
        ContentWorld.RunUntil(() => Worn(avatar) == "crown");

        // The broken hat leaves its anchor empty, and the frame from the same list still has to
        // appear.
        avatar.AvatarCosmetics = [Item("broken", GroupType.Hat), Item("pearls", GroupType.Frame)];
        ContentWorld.RunUntil(() => Worn(avatar) == "pearls");
        var data = new List<Avatar.AvatarData?>();
        // Added just before Reset, so the single null in the list can only come from there.
        avatar.AvatarDataChanged += data.Add;
        avatar.Reset();
        Settle();
        Assert.Equal(("", null), (Worn(avatar), Assert.Single(data)));
        // Asked for directly, the broken item still gives an object with a name and does not
        // throw.
        Assert.NotEmpty(ContentWorld.Wait(Avatar.InstantiateCosmeticAsync(Item("broken", GroupType.Hat), avatar.SceneObject)).Name);
    }

    [Fact]
    public void ThirtyAvatarsComeWithOneRequestAndTheUnknownKeepsTheFallbackPicture()
    {
        using var world = ClientWorld.WithFeatures();
        // 28 companions and the signed-in player are known; with the unknown one that makes thirty
        // avatars.
        var known = Enumerable.Range(0, 28).Select(i => $"companion-{i:000}").Append(App.Instance.UserId).ToArray();
        // ToArray makes them all ask before a frame runs. A lazy query would create the avatars
        // only when it is read, and again at each reading.
        var avatars = known.Append("nobody-knows-him").Select(id =>
        {
            var avatar = MakeAvatar();
            avatar.ShowPlayer(id);
            return avatar;
        }).ToArray();
        ClientWorld.RunUntil(() => known.All(id => AvatarDataCache.TryGet(id, out _)));
        Assert.Equal(1, world.CountRequests("users/avatar-data/get"));
        Assert.Equal(known, avatars[..^1].Select(avatar => avatar.CurrentAvatarData?.Id));
        Assert.StartsWith("http", avatars[0].CurrentAvatarData!.AvatarUrl);
        // The test's host has no portraits at all.
        ClientWorld.RunUntil(() => avatars.All(avatar => avatar.remoteImg is { IsLoading: false }));
        Assert.All(avatars, avatar => Assert.Same(avatar.fallbackAvatar, avatar.remoteImg!.Sprite));
        // True with null means that the answer has come and holds nobody by this id. False, as
        // after the failed load in the next test, means that nothing is stored.
        Assert.True(AvatarDataCache.TryGet("nobody-knows-him", out var nobody));
        Assert.Null(nobody);
    }

    [Fact]
    public void WhoeverWaitsForPlayersIsCalledAlsoWhenTheyCannotBeHad()
    {
        using var world = ClientWorld.WithFeatures();
        string[] ids = ["companion-101", "companion-102", "companion-103"];
        var calls = new List<string>();
        // Writes down who was called and for how many players there was data, so an id that came
        // back as null does not count.
        Action<Dictionary<string, Avatar.AvatarData?>> Note(string who) => found => calls.Add($"{who}:{found.Values.Count(data => data != null)}");
        world.Backend.Faults.Add(new Fault("users/avatar-data/get") { Status = 503 });
        // The empty and the null id must not keep the callback from coming. After the failure it
        // finds 0 players and the id is not stored, so a later load can ask for it again.
        AvatarDataCache.Load([ids[0], "", null], Note("failed"));
        ClientWorld.RunUntil(() => calls.Count == 1, 0.5);
        Assert.False(AvatarDataCache.TryGet(ids[0], out _));
        world.Backend.Faults.Clear();

        // The failed request is counted already, so only the difference from here on is compared.
        int before = world.CountRequests("users/avatar-data/get");
        // Three loads with overlapping ids begin before a frame runs. Together they cost two
        // requests, and each callback still finds all the players it named: 1, 2 and 2.
        AvatarDataCache.Load([ids[0]], Note("one"));
        AvatarDataCache.Load([ids[0], ids[1]], Note("two"));
        AvatarDataCache.Load([ids[1], ids[0]], Note("three"));
        ClientWorld.RunUntil(() => calls.Count == 4);
        // Both ids are stored by now, so the callback comes within the call; no frame runs before
        // the list is compared.
        AvatarDataCache.Load(ids[..2], Note("known"));
        Assert.Equal(["failed:0", "one:1", "two:2", "three:2", "known:2"], calls);
        Assert.Equal(2, world.CountRequests("users/avatar-data/get") - before);
        // Update also brings the third id, which no load has named before.
        AvatarDataCache.Update(ids, Note("again"));
        ClientWorld.RunUntil(() => calls.Count == 6);
        Assert.Equal("again:3", calls[^1]);

        AvatarDataCache.AddOrReplace("me", new Avatar.AvatarData { AvatarUrl = "faces/me.png" });
        Assert.True(AvatarDataCache.TryGet("me", out var me));
        Assert.Equal("https://www.pellora.example/faces/me.png", me!.AvatarUrl);
        var competition = ClientWorld.Await(new GetAvatarDataCompetition2Request(ids).RequestAsync());
        // Sorted, because a dictionary promises no order; ids is in ascending order already.
        Assert.Equal(ids, competition!.AvatarData!.Keys.Order());
        // Some servers write nobody as a list.
        world.Backend.Faults.Add(new Fault("users/avatar-data/get") { Body = """{"status":200,"avatarData":[]}""" });
        // The empty list has to arrive as an empty dictionary, neither null nor an error.
        Assert.Empty(ClientWorld.Await(new GetAvatarDataRequest(["who"]).RequestAsync())!.AvatarData!);
    }

    [Fact]
    public void WhoRegistersOrDressesLooksSoWhereverHeIsShown()
    {
        using var world = ClientWorld.WithFeatures();
        var avatar = MakeAvatar();
        avatar.ShowPlayer(App.Instance.UserId);
        ClientWorld.RunUntil(() => avatar.CurrentAvatarData != null);
        // The name changes on the backend alone. It reaches the client when the session is loaded
        // again, and then also an avatar that was only given the player's id.
        world.Backend.Change(App.Instance.UserId, player => player.Name = "Greta");
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
        ClientWorld.RunFrame();
        Assert.Equal("Greta", avatar.CurrentAvatarData!.Name);
        App.Instance.Data.User.EquippedCosmetics = [Item("bowler", GroupType.Hat)];
        ClientWorld.RunFrame();
        Assert.Equal("bowler", Assert.Single(avatar.AvatarCosmetics!).ItemSlug);
    }

    [Fact]
    public void TheSignedInPlayersAvatarFollowsHim()
    {
        using var world = ClientWorld.WithFeatures();
        var (avatar, still) = (MakeAvatar(userAvatar: true), MakeAvatar(userAvatar: true));
        // Only the first of the two may take over the new cosmetics; the other keeps its empty
        // array, which is not null.
        still.autoUpdateCosmetics = false;
        App.Instance.Data.User.EquippedCosmetics = [Item("bowler", GroupType.Hat)];
        ClientWorld.RunFrame();
        ClientWorld.RunFrame();
        Assert.Equal(("bowler", 0), (avatar.AvatarCosmetics!.Single().ItemSlug, still.AvatarCosmetics!.Length));
        App.Instance.Data.User.Avatar = "faces/new.png";
        // No frame has run since the picture was set, so this change has to arrive within the
        // assignment.
        Assert.Equal(("faces/new.png", -1), (avatar.CurrentAvatarData!.AvatarUrl, avatar.CurrentAvatarData.League.Division));
    }
}

/*
 * Follows the dig from both sides: the first tests play it through the client's panel, map, shop
 * and reward layer, two feed the map and the service by hand, and the last ones talk to a bare
 * backend. A played round leads to a pending dig, which is being played half a minute later and
 * runs out after some minutes if nobody finishes it. In the client tests the state comes through
 * Data, so a step waits for it before the next one is sent. The backend tests move its clock
 * instead and read chips and jokers from the server.
 */
using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;
using Backend.Core;
using Engine;
using MessagePack;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Events.DinoDigger;
using Source.Events.DinoDigger.Components.GameMap;
using Source.Events.DinoDigger.Network;
using Source.Events.DinoDigger.Network.Responses;
using Source.Events.DinoDigger.Network.Socket;
using Source.Events.DinoDigger.Scenes.GameRewards;
using Source.Events.DinoDigger.Scenes.GameShop;
using Source.Events.DinoDigger.Teasers;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class DinoDiggerTests
{
    private const string Shovel = "dino-digger-shovel";

    /// <summary>
    /// Null until the client has heard of the event, which is why OpenPanel waits for it first.
    /// </summary>
    private static EventData? Data => Event.Instance.Data;

    /// <summary>
    /// Makes the panel from its scene file and activates it by hand, as no game is opened around
    /// it.
    /// </summary>
    private static GameTeaser OpenPanel()
    {
        PlayerWorld.RunUntil(() => Data != null);
        var panel = SceneFiles.Instantiate("dinodigger/teaser/gameview teaser", null).GetComponent<GameTeaser>()!;
        panel.Activate();
        return panel;
    }

    /// <summary>
    /// The round makes the dig pending; half a minute later it may be played. Both states are
    /// waited for, so that the clock doesn't move before the client knows of the round.
    /// </summary>
    private static void Begin(PlayerWorld world)
    {
        world.Bet(1000);
        PlayerWorld.RunUntil(() => Data!.Status == GameStatus.Pending);
        world.Advance(0.5);
        PlayerWorld.RunUntil(() => Data!.Status == GameStatus.Playing);
    }

    /// <summary>A tile is looked at with a bought detector, then all of them are dug up, map by map; what was found is paid once.</summary>
    [Fact]
    public void ADigLeadsThroughThreeMapsToRewardsThatAreCollectedOnce()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = OpenPanel();
        var map = panel.mapController!;
        PlayerWorld.RunUntil(() => panel.inactiveView!.IsActive);
        // Nineteen rounds here and the one in Begin make twenty. The last part of this test plays
        // a single one and finds less.
        for (int i = 1; i < 20; i++) world.Bet(1000);
        Begin(world);
        // Tile (4, 7) is the last of four columns and seven rows, so its data shows that the map
        // is laid out.
        PlayerWorld.RunUntil(() => map.IsActive && map.GetTile(4, 7)!.Data != null);

        // He has no detector yet, so this leads to the shop instead of a search.
        map.SendGameAction(GameActions.Detector, map.GetTile(2, 2)!);
        int jokers = App.Instance.Data.User.WalletJoker;
        var offer = PlayerWorld.Wait<ShopLayer>().items[2];
        offer.OnTapBuy();
        // The first purchase has been answered by now, and the second tap still may not buy again:
        // one detector and two jokers less is what is waited for.
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy, 0);
        offer.OnTapBuy(); // tapped twice
        PlayerWorld.RunUntil(() => Data!.UserData!.DetectorAmount == 1 && App.Instance.Data.User.WalletJoker == jokers - 2);
        PlayerWorld.WaitForEnd<ShopLayer>();
        map.SendGameAction(GameActions.Detector, map.GetTile(2, 2)!);
        // Nine tiles are as many as the square of three by three around tile (2, 2) holds. The one
        // detector is used up with it.
        PlayerWorld.RunUntil(() => Data!.DetectorData!.Tiles!.Count == 9);
        Assert.Equal(0, Data!.UserData!.DetectorAmount);

        // At one shovel a tile, three maps of 28 need 84, so 100 are enough.
        world.Give(new Reward(Shovel, 100));
        PlayerWorld.RunUntil(() => Data.UserData!.ShovelAmount == 100);
        for (int stage = 1; stage <= 3; stage++)
        {
            // The socket may tell of a dig before its request is answered; the same one for the next map would be lost.
            PlayerWorld.RunUntil(() => Data.GameData!.Stages!.Current == stage && map.tiles.Exists(tile => tile.IsHidden) && !App.Instance.Api.IsBusy);
            foreach (var tile in map.tiles.Where(tile => tile.IsHidden)) map.SendGameAction(GameActions.DigUp, tile);
            // A tile goes through two steps: it stops being hidden when the dig is accepted, and
            // is open two seconds later. Both are waited for, as marks and finds are checked on
            // open tiles.
            PlayerWorld.RunUntil(() => map.tiles.TrueForAll(tile => !tile.IsHidden));
            world.Advance(2 / 60.0);
            PlayerWorld.RunUntil(() => map.tiles.TrueForAll(tile => tile.IsOpen));
            Assert.Contains(map.tiles, tile => tile.validMark!.ActiveSelf);
            if (stage == 3) Event.Instance.OpenShopLayer(Data.GameData!.Shop!); // it closes with the dig
            Assert.NotEqual("0", panel.gameHeader!.found!.Value);                                         // it is paid at the end
            // Four more seconds bring the next map, or after the third one the rewards.
            world.Advance(4 / 60.0);
        }

        PlayerWorld.RunUntil(() => panel.rewardView!.IsActive);
        PlayerWorld.WaitForEnd<ShopLayer>();
        var rewards = Data.LastGameData!.Rewards!;
        // Amounts come as text and are parsed. The chips he has are read before collecting, so
        // that the sum at the end shows one payment only.
        long chips = rewards.Where(reward => reward.Type == "chips").Sum(reward => long.Parse(reward.Amount!)), before = world.Chips;
        Assert.Equal(21_000, chips);
        panel.rewardView!.OnTapCollectReward();
        var layer = PlayerWorld.Wait<RewardLayer>();
        Assert.Equal(2, layer.rewardsHolder!.Children.Count);
        layer.OnTapCollect();
        // Asks a second time, past the layer; the chips below must not grow by it.
        Event.Instance.Service!.SendCollectCommand();
        PlayerWorld.RunUntil(() => !panel.rewardView.rewardBtn!.SceneObject.ActiveSelf);
        world.Advance(5 / 60.0);
        PlayerWorld.RunUntil(() => panel.inactiveView!.IsActive);
        Assert.Equal(before + chips, world.Chips);

        // Who plays a single round for the next dig finds less there.
        world.Give(new Reward(Shovel, 28));
        Begin(world);
        PlayerWorld.RunUntil(() => map.tiles.TrueForAll(tile => tile.IsHidden) && !App.Instance.Api.IsBusy);
        foreach (var tile in map.tiles) map.SendGameAction(GameActions.DigUp, tile);
        PlayerWorld.RunUntil(() => map.tiles.TrueForAll(tile => !tile.IsHidden));
        world.Advance(2 / 60.0);
        // A single round is worth 250 chips on the first map. The backend tests below count on the
        // same number.
        PlayerWorld.RunUntil(() => Data.GameData!.Found!.Where(reward => reward.Type == "chips").Sum(reward => long.Parse(reward.Amount!)) == 250);
    }

    [Fact]
    public void AfterABrokenConnectionThePanelShowsWhatIsTrueThen()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = OpenPanel();
        Begin(world);
        PlayerWorld.RunUntil(() => panel.mapController!.IsActive);
        world.Client.Backend.CutSockets();
        // Eight minutes are longer than a dig lasts. Nothing was dug up, so the panel goes to the
        // inactive view and not to the rewards.
        world.Advance(8);
        PlayerWorld.RunUntil(() => panel.inactiveView!.IsActive);

        // The dig is followed without a panel, too, and to the end of the event only.
        panel.SceneObject.Destroy();
        world.Bet(1000);
        PlayerWorld.RunUntil(() => Data!.Status == GameStatus.Pending);
        // Kept in a variable, as the event is over further down and the socket of this very
        // service is checked then.
        var service = Event.Instance.Service!;
        // Both layers are opened with made-up content, only to see that the end of the event
        // closes them.
        Event.Instance.OpenShopLayer([new(), new(), new(), new()]);
        PlayerWorld.Wait<ShopLayer>();
        Event.Instance.OpenRewardLayer([new() { Type = "chips", Amount = "5" }]);
        PlayerWorld.Wait<RewardLayer>();
        // The heartbeat no longer names this event, which to the client means that it is over.
        world.Faults.Add(new Fault("heartbeat") { Spoil = text => text.Replace("competitions3", "over") });
        world.Refresh();
        PlayerWorld.RunUntil(() => !Event.Instance.IsActive);
        PlayerWorld.WaitForEnd<ShopLayer>();
        PlayerWorld.WaitForEnd<RewardLayer>();
        Assert.Equal(PushState.Closed, service.SocketState);

        // When nobody says where the next one is, the next heartbeat asks again.
        world.Faults.Clear();
        // This answer has a status but no data, so it doesn't say where the socket is. It is given
        // once, and the second refresh gets a real one.
        world.Faults.Add(new Fault("competitions3/initData") { Body = """{"status":1}""", Times = 1 });
        // Counted before the refresh, so that the wait below sees the new request and not an older
        // one.
        int asked = world.Client.CountRequests("competitions3/initData");
        world.Refresh();
        PlayerWorld.RunUntil(() => world.Client.CountRequests("competitions3/initData") > asked && !App.Instance.Api.IsBusy);
        world.Refresh();
        PlayerWorld.RunUntil(() => Event.Instance.Service is { SocketState: PushState.Open });
    }

    /// <summary>Digs begin by themselves, one after the other. Who doesn't look sees his new level at once.</summary>
    [Fact]
    public void OnlyWhoDigsIsLeftInPeace()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = OpenPanel();
        Begin(world);
        PlayerWorld.RunUntil(() => panel.mapController!.IsActive);
        var scenes = App.Instance.Scenes;
        scenes.Conductor.Suggest(Unasked.Rise, Event.InfoLayerPath);
        // Five seconds in which the suggested layer would have time to open, if the panel with the
        // running dig did not hold it back.
        for (int i = 0; i < 10; i++) ClientWorld.RunFrame(0.5);
        Assert.False(scenes.IsSceneOpen(Event.InfoLayerPath));
        panel.SceneObject.Destroy();
        PlayerWorld.RunUntil(() => scenes.IsSceneOpen(Event.InfoLayerPath));
        // The dig is still on, so it was the panel's end that let the layer in, not the end of the
        // dig.
        Assert.Equal(GameStatus.Playing, Data!.Status);
    }

    /// <summary>Another game may have begun while nobody listened: on its map the grass is whole again.</summary>
    [Fact]
    public void AMapShowsEachGameAsItIs()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var map = OpenPanel().mapController!;
        map.Activate(true);
        // The shape "2-1" has two parts and only the first is open, so no mark is shown yet. Tile
        // (9, 9) lies outside the four by seven tiles and must not disturb the others.
        map.UpdateView(Map(1, ("open", "2-1", 1, 1), ("hidden", null, 2, 1), ("hidden", null, 9, 9)));
        var (left, right) = (map.GetTile(1, 1)!, map.GetTile(2, 1)!);
        Assert.Equal((true, true, false), (left.IsOpen, right.IsHidden, left.validMark!.ActiveSelf));
        map.UpdateView(Map(1, ("open", "2-1", 1, 1), ("open", "2-1", 2, 1)));
        // With both parts open the find is complete, and the mark stands on one of its tiles only,
        // here the right one.
        Assert.Equal((false, true), (left.validMark.ActiveSelf, right.validMark!.ActiveSelf));
        // The left tile is hidden again while the stage stays 1: the mark goes, and no new round
        // is announced, as that takes another stage number.
        map.UpdateView(Map(1, ("hidden", null, 1, 1), ("open", "2-1", 2, 1)));
        Assert.Equal((true, false), (left.IsHidden, right.validMark.ActiveSelf));
        Assert.Equal(0, map.newRound!.Alpha);
        map.UpdateView(Map(2, ("hidden", null, 1, 1), ("hidden", null, 2, 1)));
        ClientWorld.RunFrame();
        // The sign for the new round fades in, so it gets a second before its alpha is compared.
        ClientWorld.RunFrame(1);
        Assert.Equal((true, 1), (right.IsHidden, map.newRound.Alpha));

        // Builds the data of one map. Parts are numbered in the order of the arguments, so the
        // first tile is part "0" and the second part "1".
        static GameData Map(int stage, params (string Status, string? Shape, int X, int Y)[] tiles) => new()
        {
            Stages = new StageData
            {
                Current = stage,
                Map = [[.. tiles.Select((tile, part) => new TileData
                {
                    Status = Enum.Parse<TileStatus>(tile.Status, true), Shape = tile.Shape, Part = $"{part}", X = tile.X, Y = tile.Y,
                })]],
            },
        };
    }

    [Fact]
    public void UnreadableMessagesCostOnlyThemselves()
    {
        // Nothing is ever connected to this address: the messages are handed to Receive directly.
        var service = new Service("ws://nowhere");
        var (told, tiles, seen, shovels) = (new List<GameStatus>(), 0, new List<TileData>(), 0);
        service.OnDetectorDataChanged += data => seen = data.Tiles!;
        service.OnGameStatusChanged += told.Add;
        service.OnGameDataUpdated += data => tiles = data.Stages!.Tiles.Count();
        service.OnShovelDataChanged += data => shovels = data.Amount;
        // Two messages that are hard to read. The first is also sent cut in half, without its last
        // byte.
        byte[] deep = [.. Enumerable.Repeat((byte)0x91, 200_000), 0xC0], endless = [0xDD, 0xFF, 0xFF, 0xFF, 0xFF, 1];
        // The unreadable ones stand in front, so a reader that gives up on them would never reach
        // the last one. Of the map in that one only {"x":2} and {"status":"dig"} have nothing
        // damaged in them, and two tiles are counted.
        Receive([0xC1], deep[..100_000], deep, endless, new byte[1 << 20], Pack("5"), Pack("""{"status":"pending"}""")[..5],
            Pack("""{"status":"playing","gameData":{"stages":{"map":[[{"status":"melting","x":1},{"x":2},null],5,[{"status":"open","y":"south"},{"status":"dig"}]]}},"lastGame":[],"gameUserData":{"shovel":{"amount":3},"xRay":{"tiles":[null,{"x":1}]}}}"""));
        Receive(Pack("""{"status":"playing"}"""), Pack("{}"), Pack("""{"status":"pending"}"""));
        // A count that is no number must leave the last good one, 3, in place, and an unknown
        // status must not be told.
        Receive(Pack("""{"gameUserData":{"shovel":{"amount":"many"}}}"""), Pack("""{"status":"unheard of"}"""));
        // Playing arrives twice but is told once.
        Assert.Equal([GameStatus.Playing, GameStatus.Inactive], told);
        Assert.Equal((2, 1, 3), (tiles, Assert.Single(seen).X, shovels));

        static byte[] Pack(string json) => MessagePackSerializer.ConvertFromJson(json);
        // Packs everything into one event, so a bad attachment shares it with the good ones.
        void Receive(params byte[][] attachments) => service.Receive(new PushEvent("message", [], attachments));
    }

    /// <summary>The player closes the program while his shovel is still in the ground.</summary>
    [Theory]
    [InlineData(0, 18_000)] // and comes back after the event
    [InlineData(1768, 1)] // and the event ends
    [InlineData(0, -86_400)] // and the machine's clock is put back
    public async Task WhatWasStillBeingDugIsPaidAtTheEnd(int before, int after)
    {
        // The arguments are seconds. In the second case 1768 + 31 + 1 make 1800, half an hour
        // after the start, and one second is too short for a tile to open.
        await using var backend = await Start(options => options with { Events = ["competitions3"], Features = [new Rounds()] });
        var guest = await backend.SignIn();
        backend.Clock.Advance(TimeSpan.FromSeconds(before));
        backend.Server.Change(guest.PlayerId, Rounds.Play);
        backend.Clock.Advance(TimeSpan.FromSeconds(31));
        // Read after the round has been played, so that only the pay for the dig can change it.
        var chips = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // Counts through the map row by row: 0 is tile (1, 1), 5 is (2, 2) and 27 is (4, 7).
        for (int i = 0; i < 28; i++) await backend.Post("competitions3/triggerGameAction", new { guest.SessionId, type = "dig-up", data = new { x = i % 4 + 1, y = i / 4 + 1 } });
        backend.Clock.Advance(TimeSpan.FromSeconds(after));
        // Nobody collects here: 250 chips, the worth of a single round, have to come by
        // themselves, and once.
        Assert.Equal(chips + 250, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    [Fact]
    public async Task FiveShovelsAreForSaleInOneDig()
    {
        await using var backend = await Start(options => options with { Events = ["competitions3"], Features = [new Rounds()] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, Rounds.Play);
        backend.Clock.Advance(TimeSpan.FromSeconds(31));
        await Buy("shovel-5", 4);
        // The five are used up, so one more is refused although he still has six jokers. Detectors
        // don't count towards it.
        Assert.Equal(Refusal.NotAllowed, Code(await Buy("shovel-1", 1)));
        await Buy("detector-1", 2);
        Assert.Equal(10 - 4 - 2, backend.Server.FindPlayer(guest.PlayerId)!.Jokers);

        // The price goes along as the buyer saw it; a price that doesn't fit is refused, as the
        // next test shows.
        Task<JsonNode> Buy(string type, int price) => backend.Post("competitions3/buyGameItem", new { guest.SessionId, type, price });
    }

    /// <summary>Everybody knows a player's id; only the secret in the address says who somebody is.</summary>
    [Fact]
    public async Task AStrangerWithAnotherPlayersIdGetsAndCollectsNothing()
    {
        await using var backend = await Start(options => options with { Events = ["competitions3"], Features = [new Rounds()] });
        var (owner, stranger) = (await backend.SignIn("owner"), await backend.SignIn("stranger"));
        backend.Server.Change(owner.PlayerId, Rounds.Play);
        backend.Clock.Advance(TimeSpan.FromSeconds(31));
        for (int i = 0; i < 28; i++) await Dig(i % 4 + 1, i / 4 + 1);
        // The tile has been dug up already, so the same dig is refused even to its owner.
        Assert.Equal(Refusal.NotAllowed, Code(await Dig(1, 1)));
        // Five shovels cost 4 jokers, so an offer of 1 is a bad request.
        Assert.Equal(Refusal.BadRequest, Code(await Ask(owner, "buyGameItem", new { owner.SessionId, type = "shovel-5", price = 1 })));
        // Seven minutes later the dig is over and its rewards wait to be collected.
        backend.Clock.Advance(TimeSpan.FromMinutes(7));

        var chips = Chips(owner);
        // The stranger uses the address that was given to him, but names the owner's id in it. He
        // is told his own state, "inactive", and the owner's rewards stay where they are.
        var own = (await Ask(stranger, "initData", new { stranger.SessionId }))["data"]!["socket"]!;
        Assert.Equal("inactive", (string?)await Collect($"{own["host"]}{own["path"]}"));
        // An address without a player's secret gets no answer: the server closes the socket.
        Assert.Null(await Collect($"{own["host"]}/socket.io/dino-digger"));
        Assert.Equal((chips, 100_000), (Chips(owner), Chips(stranger)));

        var right = (await Ask(owner, "initData", new { owner.SessionId }))["data"]!["socket"]!;
        Assert.Equal("reward-collected", (string?)await Collect($"{right["host"]}{right["path"]}"));
        var after = Chips(owner);
        Assert.True(after > chips);
        // Asking again is answered in the same way but pays nothing, so a repeated command does no
        // harm.
        Assert.Equal("reward-collected", (string?)await Collect($"{right["host"]}{right["path"]}"));
        Assert.Equal(after, Chips(owner));

        long Chips(Guest guest) => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        Task<JsonNode> Ask(Guest guest, string what, object body) => backend.Post("competitions3/" + what, body);
        Task<JsonNode> Dig(int x, int y) => Ask(owner, "triggerGameAction", new { owner.SessionId, type = "dig-up", data = new { x, y } });

        // Asks for the owner's rewards, and gives the status that the server then tells.
        async Task<JsonNode?> Collect(string address)
        {
            using var socket = new ClientWebSocket();
            await socket.ConnectAsync(new Uri($"{address}/?EIO=4&transport=websocket&userId={owner.PlayerId}"), default);
            // The order matters: in Socket.IO "40" joins the namespace, and "42" then carries an
            // event, here the command.
            foreach (var packet in new[] { "40", """42["command",{"type":"collect"}]""" })
                await socket.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, default);
            var buffer = new byte[1 << 16];
            while (true)
            {
                // Text parts belong to the protocol and are passed over. The first binary one
                // carries the state; it is parsed by itself, so it has to fit into the buffer.
                var part = await socket.ReceiveAsync(buffer, default);
                if (part.MessageType == WebSocketMessageType.Close) return null;
                if (part.MessageType == WebSocketMessageType.Binary) return JsonNode.Parse(MessagePackSerializer.ConvertToJson(buffer.AsMemory(0, part.Count)))!["status"];
            }
        }
    }

    /// <summary>Plays a round and hands out shovels.</summary>
    private sealed class Rounds : IFeature
    {
        /// <summary>
        /// Static, as Play is handed over as a plain method without an instance. A newly started
        /// backend replaces it, so the tests that use it must not run at the same time; xUnit runs
        /// those of one class one after the other.
        /// </summary>
        private static FeatureHost _host = null!;

        public void Register(FeatureHost host) => _host = host;

        public static void Play(Player player)
        {
            _host.TellRound(new SlotRound(player, _host.Feature<global::Backend.Features.Games>().All.First(), 1000));
            // More than the 28 that one map needs, so no test runs out of shovels.
            _host.Goods.Book(player, new Reward(Shovel, 50));
        }
    }
}

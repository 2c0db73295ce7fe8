/*
 * Checks player data that the client derives from answers: countdowns, the inventory and the lobby
 * rows. Each test feeds in JSON, by an altered or planted backend answer or straight into the
 * inventory, and reads the result from App.Instance.Data or the scenes.
 */
using System.Text.RegularExpressions;
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Network.Endpoints.Inventory;

namespace Tests.Core;

public class PlayerTests
{
    [Fact]
    public void Countdowns_follow_the_backends_clock()
    {
        using var world = new ClientWorld();
        // Sets the backend's time 120 seconds back in the init answer, so that its clock and the
        // client's differ by two minutes.
        world.Backend.Faults.Add(new Fault("init") { Spoil = answer => Regex.Replace(answer, "(?<=\"time\":)[0-9]+", time => $"{long.Parse(time.Value) - 120}") });
        ClientWorld.SignIn();
        Assert.Equal(world.Clock.GetLocalNow().DateTime.AddMinutes(-2), App.Instance.Data.ServerTime);

        HeartbeatTests.Beat(world, "\"dailyShopBonus\":{\"nextStepAmountOverall\":7,\"nextBook\":3600}");
        world.Clock.Advance(TimeSpan.FromMinutes(61));
        // 3600 seconds less 61 minutes give minus one: a countdown runs on below zero and is not
        // held there.
        Assert.Equal(TimeSpan.FromMinutes(-1), App.Instance.Data.User.DailyShopBonus.NextBookIn);
    }

    [Fact]
    public void Items_come_one_by_one_under_the_name_of_their_list()
    {
        using var world = new ClientWorld();
        var inventory = App.Instance.Data.User.Inventory;
        // An entry may be a list or a single object. A category that is missing or not known
        // becomes "unknown", but the item is kept.
        inventory.Set(JObject.Parse("""
            {"active":{"pass":[{"category":"plus","id":12},{"category":"league2-leaderboard"}],"boost":{"factor":2}},"available":{"race":3,"none":null}}
            """).ToObject<InventoryResponseData>());
        Assert.Equal(["pass plus", "pass unknown", "boost unknown"], inventory.Active.Select(item => $"{item.Type} {item.Category}"));
        Assert.Equal(12, (int)inventory.GetActiveAs<JObject>("pass")!["id"]!);
        // A null count and a name that is not among the available items both read as 0.
        Assert.Equal((3L, 0L, 0L), (inventory.GetAvailableAs<long>("race"), inventory.GetAvailableAs<long>("none"), inventory.GetAvailableAs<long>("pass")));
        Assert.Single(world.Lines, line => line.Contains("Unknown inventory item"));
    }

    [Fact]
    public void The_lobby_is_drawn_again_when_a_row_has_other_games()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        ClientWorld.Scenes.HasLobby = true;
        // The same games in another order leave the lobby as it is. One game fewer draws it again,
        // and so does the same game under another row name.
        foreach (var (rows, drawn) in new[] { ("""{"top":["a","b"]}""", 1), ("""{"top":["b","a"]}""", 1), ("""{"top":["a"]}""", 2), ("""{"new":["a"]}""", 3) })
        {
            // The planted body has no limit of times, so the one of the round before must go.
            world.Backend.Faults.Clear();
            world.Backend.Faults.Add(new Fault("games/lobbyClusters") { Body = $$"""{"status":200,"lobbyClusters":{{rows}}}""" });
            ClientWorld.Await(App.Instance.Data.ContentControl.ReloadClustersAsync());
            Assert.Equal(drawn, ClientWorld.Scenes.Rebuilds);
        }
    }
}

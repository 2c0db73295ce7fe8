/*
 * Checks which rows the lobby gets and in what order, from the clusters, the client's own
 * settings, the running events and the backend's sorting. The test changes one of these at a time
 * and reads the names of the rows again through Rows.
 */
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Feature;
using Source.Network.Endpoints.Heartbeat.Response;
using Tests.Core;

namespace Tests.Lobby;

public class LobbyRowTests
{
    private sealed class FlashWin() : BaseEvent<FlashWin>("flash-win")
    {
        /// <summary>
        /// The backend's type differs from the name given to the base class, so the match is made
        /// here.
        /// </summary>
        protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "mega-flash-win";
    }

    [Fact]
    public void TheBackendSaysWhichRowsThereAreAndWhereTheyStand()
    {
        using var world = ClientWorld.WithFeatures(typeof(FlashWin));
        var (content, settings) = (App.Instance.Data.ContentControl, App.Instance.Data.RemoteConfig);
        App.Instance.PriorityConfig.lobbyGameCategories =
            [new() { clusterName = "flash" }, new() { clusterName = "new", position = 1 }, new() { clusterName = "vip", position = 2, isHighrollerLobby = true }];
        // Of these seven, favorite never gets a row here, flash and mega-jackpot wait for an
        // event, and vip shows only to high rollers.
        content.SetClusters("magic favorite vip fruits new flash mega-jackpot".Split(' ').ToDictionary(name => name, _ => new List<string> { "koi-garden" }));
        // A cluster without games gives no row.
        content.ClusterData["empty"] = [];
        string Rows(bool isHighroller = false) => string.Join(' ', content.GetCategorizedGames(isHighroller).Select(row => row.Name));

        HeartbeatTests.Beat(world, "\"nothing\":0");
        Assert.Equal("new magic fruits", Rows());
        Assert.Equal("new vip magic fruits", Rows(isHighroller: true));

        // The backend runs another event as well, but this client doesn't know it.
        static string Running(string type) => new RunningEvent(type, DateTimeOffset.UnixEpoch, DateTimeOffset.MaxValue, new { }).ToJson()!.ToJsonString();
        HeartbeatTests.Beat(world, $"\"events\":[{Running("mega-flash-win")},{Running("mega-jackpot")}]");
        Assert.Equal("flash new magic fruits", Rows());

        // The backend's numbers outrank the client's positions: fruits with 0 goes to the front
        // and flash with 20000 to the end.
        settings.ParseRemoteSettings(new() { ["cluster_sorting"] = JObject.Parse("""{"fruits":0,"flash":20000}""") });
        Assert.Equal("fruits new magic flash", Rows());
    }
}

/*
 * Follows a player through the seasons of the league: bets earn points, the end of a season moves
 * him to another division, and a finale scene pays his reward. Most tests bet and let time pass in
 * a PlayerWorld and then check both server and client. One test hands made-up heartbeats to the
 * feature directly, built by HeartbeatWith. OpenLadder serves the tests that need the ladder and
 * returns once its loader has gone, whether the loading succeeded or failed.
 */
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Features.League;
using Source.Features.League.Components;
using Source.Features.League.Network;
using Source.Features.League.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using League = Source.Features.League.Feature;

namespace Tests.Features;

public class LeagueTests
{
    private static League Own => League.Instance;

    private static LeagueScene OpenLadder()
    {
        Own.OpenLeague();
        var scene = Wait<LeagueScene>();
        RunUntil(() => scene.loader is { ActiveSelf: false });
        return scene;
    }

    [Fact]
    public void ABeginnerRisesInHisFirstSeasonAndItsRewardIsPaidOnce()
    {
        using var world = new PlayerWorld(level: 2, typeof(League));
        Assert.Equal((11, 0, true), (Own.Division, Own.LeaguePoints, Own.RewardCollected || Own.PreviousDivision == 0));
        Assert.Equal(League.Progression.Stagnant, Own.RankingProgression);
        // Twelve times ten bets of 100 make 12,000 chips, which the ladder shows as 1200 points,
        // one for ten chips.
        for (int minute = 0; minute < 12; minute++)
        {
            for (int i = 0; i < 10; i++) world.Bet(100);
            world.Advance(1);
        }

        var ladder = OpenLadder();
        // The label goes on with markup after the number, so only the part before the first < is
        // compared.
        Assert.Equal("1200 ", ladder.PlayerRank!.SceneObject.GetComponent<LeagueUser>()!.leaguePoints!.Value.Split('<')[0]);
        ClientWorld.RunFrame(0.1);
        Assert.InRange(ladder.PlayerRank.SceneObject.Parent!.Children.Count, 6, 16);

        // The season ends while he is looking: the result waits.
        world.Advance(20);
        world.Refresh();
        // A lower number is the better division, so going from 11 to 10 is a rise.
        Assert.Equal((10, 11), (Own.Division, Own.PreviousDivision));
        RunUntil(() => ladder.panel!.divisionName!.TranslationSlug == "league.division_10");
        // Gives the finale 30 frames of 0.2 seconds in which it could wrongly open over the
        // ladder.
        for (int i = 0; i < 30; i++) ClientWorld.RunFrame(0.2);
        Assert.Null(ClientWorld.FindScreen<SeasonFinaleScene>());
        ladder.CloseScene();
        var finale = Wait<SeasonFinaleScene>();
        RunUntil(() => finale.collectButton!.ActiveSelf);

        long before = world.Chips;
        // The first collect fails: nothing is paid, and both the button and a way out stay on the
        // screen.
        world.Faults.Add(new Fault(ApiEndpoints.LeagueSeasonRewardCollect) { Status = 503, Times = 1 });
        Button(finale, "collectButton").Ask();
        RunUntil(() => Button(finale, "collectButton").HasTrouble);
        Assert.Equal((before, true, true), (world.Chips, finale.collectButton!.ActiveSelf, finale.wayOut!.ActiveSelf));
        Button(finale, "collectButton").Ask();
        // A second request right behind the first; the reward must still be paid once.
        Button(finale, "collectButton").Ask();
        WaitForEnd<SeasonFinaleScene>();
        world.HearAll();
        // The first pair checks the server's chips against the reward, the second checks that the
        // client's wallet agrees with the server.
        Assert.Equal((before + Own.RankingReward, world.Chips), (world.Chips, App.Instance.Data.User.WalletChips));
        // Sends the request past the button, so that the server alone has to refuse a second
        // payment.
        ClientWorld.Await(new SeasonRewardCollectRequest().RequestAsync());
        Assert.Equal(before + Own.RankingReward, world.Chips);
    }

    [Fact]
    public void AResultThatNobodyHasShownWaitsWhereTheLeagueIs()
    {
        using var world = new PlayerWorld(level: 2, typeof(League));
        for (int i = 0; i < 120; i++) world.Bet(100);
        world.Advance(20);
        world.Refresh();
        Assert.True(Own.HasNotification);
        long before = world.Chips;
        // With a result waiting, opening the league leads to the finale first and to the ladder
        // after it. Closing the ladder must not bring the finale again.
        Own.OpenLeague();
        var finale = Wait<SeasonFinaleScene>();
        RunUntil(() => finale.collectButton!.ActiveSelf);
        Button(finale, "collectButton").Ask();
        Wait<LeagueScene>().CloseScene();
        WaitForEnd<LeagueScene>();
        Assert.Equal((before + Own.RankingReward, false), (world.Chips, Own.HasNotification));
        Assert.Null(ClientWorld.FindScreen<SeasonFinaleScene>());
    }

    [Fact]
    public void AHeartbeatThatWasOnItsWayOffersNoRewardAgain()
    {
        using var world = ClientWorld.WithFeatures(typeof(League));
        void Tell(int started, bool collected) => Own.SetLeagueData(HeartbeatWith($$"""
            { "user": { "division": 5, "rank": 4, "score": 7 }, "seasonCurrent": { "started": {{started}}, "ended": {{started + 1200}} },
              "seasonPrevious": { "division": 6, "rank": 2, "score": 9, "reward": 500, "collected": {{(collected ? "true" : "false")}} } }
            """));
        // RemoveAll returns how many it removed, so each call counts the finales shown since the
        // call before.
        int Finales() => ClientWorld.Scenes.Shown.RemoveAll(shown => shown.Address == "league/scenes/LeagueSeasonFinale");

        int now = (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        Tell(now, collected: false);
        Assert.Equal(1, Finales());
        // Stands for a reward collected while a heartbeat was on its way. The next one still says
        // it isn't, but has the same season start, so the client keeps its own answer.
        Own.RewardCollected = true;
        Tell(now, collected: false);
        Assert.Equal((0, true, false), (Finales(), Own.RewardCollected, Own.HasNotification));
        // A later start means a new season, so a finale is due again. Coming from division 6 to 5
        // counts as better.
        Tell(now + 1200, collected: false);
        Assert.Equal((1, League.Progression.Better), (Finales(), Own.RankingProgression));

        // What makes no sense changes nothing.
        foreach (var league in (string[])["{}", "{ \"user\": {} }", "{ \"user\": { \"division\": \"x\" }, \"seasonCurrent\": {} }"])
            Own.SetLeagueData(HeartbeatWith(league));
        Assert.Equal((5, 4, 6), (Own.Division, Own.Rank, Own.PreviousDivision));
    }

    private static Source.Network.Endpoints.Heartbeat.HeartbeatRequest HeartbeatWith(string league)
    {
        var request = new Source.Network.Endpoints.Heartbeat.HeartbeatRequest();
        // The league data goes in as raw JSON under league2, so the feature reads it as it would
        // read an answer of the server.
        request.SetRawJson(new JObject { ["league2"] = JObject.Parse(league) }.ToString());
        return request;
    }

    [Fact]
    public void WhoIsTooYoungHearsFromWhichLevelItOpensAndAFailedLadderOffersAnotherTry()
    {
        using var world = new PlayerWorld(level: 1, typeof(League));
        Own.OpenLeague();
        Wait<LockedScene>().CloseScene();
        WaitForEnd<LockedScene>();

        // Level 2 is enough to open the league, which was locked at level 1.
        world.Client.Backend.Change(App.Instance.UserId, player => player.Reach(2));
        world.Refresh();
        // Only the first loading fails, so the ladder opens with its message and the Load below
        // can succeed and hide it.
        world.Faults.Add(new Fault(ApiEndpoints.LeagueDivisionGetPath) { Status = 503, Times = 1 });
        var ladder = OpenLadder();
        Assert.True(ladder.failed!.ActiveSelf);
        ladder.Load();
        RunUntil(() => ladder.PlayerRank != null);
        Assert.False(ladder.failed.ActiveSelf);
    }
}

/*
 * Drives the jackpot bar of the real play scene inside a PlayWorld and reads back what its rows
 * show. SetGame puts a game on the bar, then bets, amounts or a club message come in through the
 * game data or ClubsParser, and frames run until the bar follows. Rows looks the rows up anew at
 * each call, because what stands there changes as jackpots take turns.
 */
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Data;
using Source.Features.Clubs.Network;
using Source.Features.Play.Components;
using Tests.Core;

namespace Tests.Play;

public class JackpotBarTests
{
    private static List<JackpotBarRow> Rows(JackpotBar bar) => bar.SceneObject.GetComponentsInChildren<JackpotBarRow>();

    [Fact]
    public void JackpotsTakeTurnsAndShowWhatTheBetIsWorth()
    {
        using var world = new PlayWorld();
        var games = App.Instance.Data.Games;
        PlayWorld.Scene.Loader!.EnableChildren();
        var bar = PlayWorld.Scene.jackpotBar!;
        var game = games.GetGame("dragon-lantern")!;
        bar.SetGame(game, 0);
        List<int> seen = [];
        for (int i = 0; i < 4; i++)
        {
            // Read before the frame runs, so four readings see three changes: 0, 1, 2 and back to
            // 0.
            seen.Add(Assert.Single(Rows(bar)).JackpotIndex);
            ClientWorld.RunFrame(5.1);
        }
        Assert.Equal([0, 1, 2, 0], seen);

        // The loop's fourth frame came after its last reading, so the row is looked up again.
        var row = Assert.Single(Rows(bar));
        var jackpot = row.GetJackpot()!;
        // One chip below the minimum is the closest bet that must still keep the amount hidden.
        games.GameBetReceived(jackpot.MinBetAmount - 1);
        Assert.False(row.amountLabel!.SceneObject.ActiveSelf);
        Assert.EndsWith(jackpot.MinBetAmount.ToChipString(), row.lockedLabel!.Value);
        games.GameBetReceived(jackpot.MinBetAmount);
        games.SetJackpotAmount(jackpot.Slug, 1_234_567);
        Assert.Equal("1 234 567", row.amountLabel.Value);

        // One row at a time, however many games are played.
        for (int i = 0; i < 3; i++)
        {
            bar.SetGame(games.GetGame("midnight-orchard")!, 0);
            ClientWorld.RunUntil(() => Rows(bar).Count == 1);
        }
        bar.SetGame(games.GetGame("koi-garden")!, 0);
        Assert.False(bar.SceneObject.ActiveSelf);
    }

    [Fact]
    public void NobodyIsInvitedToPlayForAClubsJackpotThatRests()
    {
        using var world = new PlayWorld(typeof(Source.Features.Clubs.Feature));
        ClientWorld.RunUntil(() => Source.Features.Clubs.Feature.Instance.AllRanks.Length > 1);
        PlayWorld.Scene.Loader!.EnableChildren();
        var bar = PlayWorld.Scene.jackpotBar!;
        // The pattern wants exactly one jackpot, so no other takes its turn while the amount
        // object below is watched.
        bar.SetGame(App.Instance.Data.Games.Games.First(game => game.Jackpots is [{ Type: JackpotType.ClubJackpot }]), 100_000);
        ClientWorld.RunUntil(() => Rows(bar).Count == 1);
        var amount = Rows(bar)[0].amountLabel!.SceneObject;
        Begin(restsFor: 0);
        Assert.True(amount.ActiveSelf);
        Begin(restsFor: 180);
        Assert.False(amount.ActiveSelf);
        // Nobody tells that it can be won again.
        world.Client.Clock.Advance(TimeSpan.FromMinutes(3));
        ClientWorld.RunUntil(() => amount.ActiveSelf, 10);

        // blockedUntil is counted from the world's own clock, so a rest of 180 ends with the three
        // minutes advanced above, and 0 means no rest.
        void Begin(int restsFor) => new ClubsParser().ParseMessage(JObject.FromObject(new
        {
            payload = new { @event = "jackpot-started", jackpot = new { amount = 20_000, blockedUntil = world.Client.Clock.GetUtcNow().ToUnixTimeSeconds() + restsFor } },
        }));
    }
}

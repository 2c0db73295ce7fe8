using Source.Core;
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
            seen.Add(Assert.Single(Rows(bar)).JackpotIndex);
            ClientWorld.RunFrame(5.1);
        }
        Assert.Equal([0, 1, 2, 0], seen);

        var row = Assert.Single(Rows(bar));
        var jackpot = row.GetJackpot()!;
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
}

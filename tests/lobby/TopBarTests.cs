using Engine;
using Source.Components.TopBar;
using Source.Core;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class TopBarTests
{
    private static void Run(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.01) ClientWorld.RunFrame(0.01);
    }

    [Fact]
    public void TheWalletSwellsBeforeItCountsUpAndCountsDownAtOnce()
    {
        using var world = new PlayWorld();
        var bar = SceneFiles.Instantiate("topbar/topbar", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]);
        ClientWorld.RunUntil(() => bar.GetComponentInChildren<Wallet>() != null);
        var wallet = bar.GetComponentInChildren<Wallet>()!;
        // There are no pictures here for it to play.
        wallet.chipsIcon!.SceneObject.SetActive(false);
        var label = wallet.amountLabel!;
        var user = App.Instance.Data.User;
        ClientWorld.RunFrame();
        Assert.Equal("100 000", label.Value);

        user.WalletChips = 200_000;
        Run(0.2);
        Assert.Equal("100 000", label.Value);
        Assert.True(label.Transform.LocalScale.X > 1);
        // A second win in the meantime: the figure counts once, to the newest balance.
        user.WalletChips = 888_888_888_888_888;
        Run(0.8);
        Assert.NotEqual("100 000", label.Value);
        Run(1);
        Assert.Equal(("888 888 888 888 888", 1), (label.Value, label.Transform.LocalScale.X));

        user.WalletChips = 5;
        Run(0.1);
        Assert.NotEqual("888 888 888 888 888", label.Value);
        Run(0.6);
        Assert.Equal("5", label.Value);

        // The lobby hides the bar for every game.
        bar.SetActive(false);
        bar.SetActive(true);
        ClientWorld.RunFrame();
        Assert.Single(bar.GetComponentsInChildren<Wallet>());
    }
}

/*
 * Checks how the wallet in the top bar counts, how chips fly into it, and which layout the bar
 * picks for the size of the window. The wallet tests put the bar into the lobby scene, wait until
 * its Wallet is loaded, change the user's chips directly and read the label after measured times.
 * Those times belong to the pace of the animation: if the delay or length of a count changes, they
 * have to change too.
 */
using System.Numerics;
using Engine;
using Source.AssetManagement.Assets;
using Source.Components.Misc;
using Source.Components.TopBar;
using Source.Core;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class TopBarTests
{
    private static void Run(double seconds)
    {
        for (int i = 0; i < seconds * 50; i++) ClientWorld.RunFrame(0.02);
    }

    [Fact]
    public void TheWalletCountsToWhatThePlayerOwns()
    {
        using var world = new PlayWorld();
        var user = App.Instance.Data.User;
        user.WalletChips = 1_000;
        var bar = SceneFiles.Instantiate("topbar/topbar", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]);
        ClientWorld.RunUntil(() => bar.GetComponentInChildren<Wallet>() != null);
        var label = bar.GetComponentInChildren<Wallet>()!.amountLabel!;
        Run(0.1);
        Assert.Equal("1000", label.Value);

        user.WalletChips = 5_000;
        // The count starts late: 0.2 s after the change it has not begun, at 0.8 s it is between
        // both amounts, and at 2.8 s it is over.
        Run(0.2);
        Assert.Equal("1000", label.Value);
        Run(0.6);
        Assert.NotEqual("1000", label.Value);
        Assert.NotEqual("5000", label.Value);
        Run(2);
        Assert.Equal("5000", label.Value);

        // Won and spent again before the count began.
        user.WalletChips = 9_000;
        // This is shorter than the delay before a count, so the 9,000 are taken back before the
        // label has moved.
        Run(0.2);
        user.WalletChips = 5_000;
        Run(3);
        Assert.Equal("5000", label.Value);
        user.WalletChips = 200;
        // Going down to 200 has to be finished within one second.
        Run(1);
        Assert.Equal("200", label.Value);
    }

    [Fact]
    public void ChipsFlyOverAPopupIntoTheWalletBehindItWhichCountsWhileTheyLand()
    {
        using var world = new PlayWorld();
        var user = App.Instance.Data.User;
        user.WalletChips = 1_000;
        var bar = SceneFiles.Instantiate("topbar/topbar", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]);
        ClientWorld.RunUntil(() => bar.GetComponentInChildren<Wallet>() != null);
        var wallet = bar.GetComponentInChildren<Wallet>()!;
        // The app's Purse has a wallet of its own, which must be loaded as well before anything
        // flies.
        ClientWorld.RunUntil(() => App.Instance.Purse.SceneObject.GetComponentInChildren<Wallet>() != null);
        Run(0.2);
        App.Instance.Scenes.ShowPopupScene("common/scenes/message");
        ClientWorld.RunUntil(() => App.Instance.Scenes.FrontScreen is { Loader.OrderIndex: 50 });
        var stream = new SceneObject("start", App.Instance.Scenes.FrontScreen!.Canvas!.SceneObject).AddComponent<ChipsStream>();
        var chips = AddressableObjectPooler.Instance!.SceneObject.Find("chip")!.Children;
        // The chips hang on the last canvas, above the popup. Pooled chips are inactive until they
        // fly, hence includeInactive.
        Assert.Equal(Display.Canvases[^1], chips[0].GetComponentInParent<Canvas>(includeInactive: true));
        stream.time = 1;

        user.WalletChips = 5_000;
        stream.MakeItRain();
        Run(0.1);
        // This one chip is followed until it lands.
        var chip = chips.First(one => one.ActiveSelf).Transform;
        // Both lie on canvases that stand elsewhere in the world.
        Assert.InRange(chip.Position.X, -200, 200);
        Run(0.15);
        Assert.Equal("1000", wallet.amountLabel!.Value);
        // A chip that has landed is switched off but keeps its position, so it can still be
        // compared with the goal.
        ClientWorld.RunUntil(() => !chip.SceneObject.ActiveSelf);
        var icon = (Box)wallet.Goal;
        // The centre of the icon in the world, less the centre of the wallet's canvas, is its
        // place relative to that canvas. The chip's position has to match it to within one unit.
        var goal = new Vector3(icon.ToWorld(icon.Rect.Center) - wallet.SceneObject.GetComponentInParent<Canvas>()!.Center, 0);
        Assert.Equal(goal, chip.Position, (a, b) => Vector3.Distance(a, b) < 1);
        Run(0.2);
        // The first chip has landed, so the count has begun but must not be over yet.
        Assert.InRange(long.Parse(wallet.amountLabel.Value), 1_001, 4_999);
        Run(1.5);
        Assert.Equal("5000", wallet.amountLabel.Value);

        // What is held back waits for its flight, also when the turning chip comes to rest.
        user.WalletChips = 9_000;
        Run(0.1);
        stream.HoldBack(4_000);
        wallet.spriteAnimation!.Animate();
        Run(2);
        Assert.Equal("5000", wallet.amountLabel.Value);
        // The screen goes without letting them fly.
        stream.SceneObject.Destroy();
        // With its object destroyed the stream holds nothing back any more, and the missing 4,000
        // are counted.
        Run(2);
        Assert.Equal("9000", wallet.amountLabel.Value);
    }

    [Fact]
    public void ThereIsOneLayoutWhateverHappensToTheWindow()
    {
        using var world = new PlayWorld();
        // The display is shared by all tests, so its size is kept here and restored at the end
        // even after a failure.
        var (width, height) = (Display.PixelWidth, Display.PixelHeight);
        try
        {
            Display.Resize(1280, 720);
            var bar = SceneFiles.Instantiate("topbar/topbar", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]);
            // At a height of 720 the widths go from phone to tablet, to a wider window that is
            // still a tablet, and back to the phone.
            foreach (var (size, layout) in new[] { (1280, "phone(Clone)"), (1000, "tablet(Clone)"), (1224, "tablet(Clone)"), (1280, "phone(Clone)") })
            {
                Display.Resize(size, 720);
                string[] Layouts() => [.. bar.Children.Select(child => child.Name).Where(name => name != "menu")];
                // The pattern asks for exactly one layout, so the wait also covers the removal of
                // the old one.
                ClientWorld.RunUntil(() => Layouts() is [var only] && only == layout);
                // Switching the bar off and on must not build a second layout beside the first.
                bar.SetActive(false);
                bar.SetActive(true);
                Run(0.1);
                Assert.Equal([layout], Layouts());
            }
        }
        finally
        {
            Display.Resize(width, height);
        }
    }
}

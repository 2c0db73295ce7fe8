/*
 * Checks how links opened from outside steer the client. DeepLinkManager splits a link into
 * parameters, ProgramLinks.Open hands one to the client, and the feature's Actions run what
 * app_cmd names. One test follows a link from before the start into its game, another runs the
 * whole action table and the roadmap's jumps directly.
 */
using Engine;
using Source.Core;
using Source.Features.AppCmdActions;
using Source.Utils;
using Tests.Core;
using Tests.Play;
using Road = Source.Features.LevelRoadmap.Feature;

namespace Tests.Features;

public sealed class AppCmdActionsTests : IDisposable
{
    /// <summary>
    /// xUnit calls this after each test, so the static link state does not reach the next one.
    /// </summary>
    public void Dispose() => DeepLinkManager.Deactivate();

    /// <summary>
    /// In the second case b has no equals sign and drops out, a lone "=" stays as an empty pair,
    /// c=2=3 keeps 2, and the first a wins over the later one. In the third, af_dp is unfolded: the
    /// outer app_cmd=register beats the nested coupon, while app_cmd_param=X comes from inside.
    /// </summary>
    [Theory]
    [InlineData("pellora://open", "")]
    [InlineData("pellora://open?a=1&b&=&c=2=3&a=4?d=5", "a=1 = c=2")]
    [InlineData("pellora://open?app_cmd=register&af_dp=pellora%3A%2F%2Fx%3Fapp_cmd%3Dcoupon%26app_cmd_param%3DX", "app_cmd=register app_cmd_param=X")]
    public void ReadsTheParametersOfALink(string link, string expected) =>
        Assert.Equal(expected, string.Join(' ', DeepLinkManager.ParseParameters(link).Select(pair => pair.Key + "=" + pair.Value)));

    [Fact]
    public void ALinkWaitsForThePlayerAndCommandsThatMeanNothingChangeNothing()
    {
        var world = new ClientWorld(PlayWorld.ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby };
        foreach (var feature in AppScene.Features) world.Features.Add(feature);
        using (world)
        {
            DeepLinkManager.Deactivate();
            // Opened before the client starts, so the link has to be kept until the player is
            // there.
            ProgramLinks.Open("pellora://x?app_cmd_param=koi-garden&app_cmd=start_game");
            ClientWorld.Start();
            ClientWorld.RunUntilStarted();
            var scenes = App.Instance.Scenes;
            // Until its page is seen: a world that ends before leaves the browser to the next tests.
            ClientWorld.RunUntil(() => PlayWorld.View != null && scenes.PlayScene?.Game?.Slug == "koi-garden", 0.05);

            var (chips, jokers) = (App.Instance.Data.User.WalletChips, App.Instance.Data.User.WalletJoker);
            foreach (var command in new[]
            {
                "open_booster_shop", "open_orvanta", "coupon&app_cmd_param='); drop table players;--",
                "open_shop&app_cmd_param=../../x", "start_game_with_pluscalendar", "Open_Shop", "", "%00", new string('x', 100_000),
            }) ProgramLinks.Open("pellora://x?app_cmd=" + command);
            ClientWorld.RunFrame();
            Assert.Equal((chips, jokers), (App.Instance.Data.User.WalletChips, App.Instance.Data.User.WalletJoker));
            Assert.Equal("koi-garden", scenes.PlayScene!.Game!.Slug);
            Assert.False(scenes.IsPopUpVisible());

            // Shows that links are still heard after the ignored ones.
            ProgramLinks.Open("pellora://x?app_cmd=register");
            ClientWorld.RunUntil(() => scenes.IsOverlayVisible(), 0.05);
        }
    }

    [Fact]
    public void EveryCommandAndEveryIslandOfTheRoadFindsItsFeature()
    {
        using var world = ClientWorld.WithFeatures([.. AppScene.Features]);
        foreach (var command in Feature.Instance.Actions.Values) command("");
        foreach (var jump in Road.Jumps.Values) jump.Open();
        Assert.Empty(world.Failures);
        Assert.True(Source.Events.PlusCalendar.Event.Instance.IsActive, "Its commands did nothing.");
    }
}

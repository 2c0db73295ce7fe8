/*
 * Plays games from tap to page in a PlayWorld and checks what the player meets when things go
 * wrong: popups, late answers, broken requests, an expired session, a killed browser. Each test
 * builds its own world, often adds a fault to the backend, and then steps the client with Until,
 * since nothing moves unless frames run. The page is questioned through scripts whose results come
 * back as text, hence comparisons with "True" or "0".
 */
using System.Diagnostics;
using Backend.Core;
using Engine;
using Source.Components.Common;
using Source.Components.Misc;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Notifications;
using Source.Features.Play.Components;
using Tests.Core;
using Tests.Web;

namespace Tests.Play;

/// <summary>Real games in the real play scene.</summary>
public class PlaySceneTests
{
    private const string ErrorPopup = "common/scenes/Error";

    /// <summary>
    /// Steps of 0.05 suit most waits; a state that may pass quickly needs a finer step through
    /// ClientWorld.RunUntil itself.
    /// </summary>
    private static void Until(Func<bool> condition) => ClientWorld.RunUntil(condition, 0.05);

    private static ErrorScene? Popup => ClientWorld.FindScreen<ErrorScene>();

    /// <summary>The player reads the popup and goes on.</summary>
    private static void ContinueAfterError()
    {
        Until(() => Popup is { IsActiveAndEnabled: true });
        // Return is pressed anew at each check until the popup is gone, so a press that comes too
        // early does no harm.
        Until(() =>
        {
            ScriptedInput.Press(Key.Return);
            return Popup == null;
        });
    }

    [BrowserFact]
    public void ABetLowersTheChipsAndAPopupHidesTheGameForAWhile()
    {
        using var world = new PlayWorld();
        // What gets lost on its way doesn't cost the game.
        foreach (var file in (string[])["reels.js", "art/fish.svg"]) world.Client.Backend.Faults.Add(new Fault("slot/" + file) { Times = 1, Status = 503 });
        PlayWorld.Play("koi-garden");
        var user = App.Instance.Data.User;
        long before = user.WalletChips, bet = 0;
        // Subscribed before the spin, or the bet could be missed.
        App.Instance.Data.Games.GameRoundBetReceived += chips => bet = chips;
        // The script clicks and then reads the button, so it clicks again at each check until the
        // button is disabled.
        Until(() => PlayWorld.Run("spin.click(), spin.disabled") == "True");
        // Without bet > 0 this would hold at once, as 0 chips are missing before the bet. The fine
        // step keeps a win from changing the wallet between two checks.
        ClientWorld.RunUntil(() => bet > 0 && user.WalletChips == before - bet, 0.001);

        Assert.Equal(30, Loop.TargetFrameRate);
        // Kept in a variable because PlayWorld.View finds active views only: while the popup hides
        // the game, PlayWorld.Page would fail on null.
        var page = PlayWorld.Page;
        App.Instance.ShowError("Hello", null, "");
        Until(() => PlayWorld.View == null);
        Until(() => ClientWorld.Await(page.RunScriptAsync("document.visibilityState")) == "hidden");
        Assert.Equal(60, Loop.TargetFrameRate);
        // Its music goes on, so it still follows the player's switch.
        AudioManager.Instance.Muted = true;
        Until(() => ClientWorld.Await(page.RunScriptAsync("document.querySelector('audio').volume")) == "0");
        AudioManager.Instance.Muted = false;
        // It makes room for that of a screen above it, softly.
        string Volume() => ClientWorld.Await(page.RunScriptAsync("document.querySelector('audio').volume"))!;
        var tune = new SceneObject("tune").AddComponent<AudioSource>();
        (tune.Clip, tune.GroupName, tune.Loop) = (new AudioClip("tune", new short[48000], 1, 48000), "Music", true);
        tune.Play();
        var view = PlayWorld.Scene.SceneObject.Scene!.FindAll<PlaySceneWebView>(includeInactive: true).Single();
        // Stops at the first drop below 1. Being still above 0.8 there shows that the sound fades;
        // a jump to 0 would fail.
        Until(() => view.Volume < 1);
        Assert.True(view.Volume > 0.8);
        Until(() => Volume() == "0");
        tune.SceneObject.Destroy();
        Until(() => Volume() == "1");
        // A banner that comes at this moment doesn't hide it any longer.
        Until(() => Popup is { IsActiveAndEnabled: true });
        App.Instance.Notifications.ShowNotification(new BadInternetNotification());
        // Closed directly, without Return, so that a single frame decides whether the banner keeps
        // the game hidden.
        Popup!.DestroyScene();
        ClientWorld.RunFrame();
        Assert.NotNull(PlayWorld.View);
        // The space bar spins again without a click.
        Assert.Equal(PlayWorld.View.PageBox!.SceneObject, Focus.Current);
        // Takes the focus away from the page on purpose; one frame later the page must have it
        // back.
        Focus.Current = PlayWorld.Scene.SceneObject.GetComponentInChildren<DefaultButton>()!.SceneObject;
        ClientWorld.RunFrame();
        Assert.Equal(PlayWorld.View.PageBox.SceneObject, Focus.Current);
        Until(() => PlayWorld.Run("document.visibilityState") == "visible");
    }

    [BrowserFact]
    public void ALateAnswerNeverOpensInTheNextGame()
    {
        using var world = new PlayWorld();
        var games = App.Instance.Data.Games;
        // The first request asks whether there is a bet to choose, the second one opens the page.
        using (var answer = new HeldAnswer(world.Client.Backend, "play", skip: 1))
        {
            // PlayWorld.Play would wait here for a view that can't come while the answer is held.
            games.Play("koi-garden");
            Until(() => answer.IsMade && App.Instance.Scenes.IsPlaySceneActive);
            PlayWorld.Play("velvet-sevens");
        }
        // The late answer must have been dealt with before the address is checked, else the test
        // could pass too early.
        Until(() => !App.Instance.Api.IsBusy);
        Assert.Contains("game=velvet-sevens", PlayWorld.Page.Address);

        PlayWorld.Scene.ReturnToLobby();
        Until(() => App.Instance.Scenes.IsLobbySceneActive);
        Assert.Empty(PlayWorld.Scene.SceneObject.Scene!.FindAll<NativeWebView>());
    }

    /// <summary>The old game takes half a second to leave, and must not take the new one along.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoChoosesAGameWhileTheLastOneLeavesGetsThere(bool wasOnHisWayHome)
    {
        using var world = new PlayWorld();
        var (scenes, games) = (App.Instance.Scenes, App.Instance.Data.Games);
        scenes.GoToPlayScene(games.GetGame("koi-garden")!, 0);
        Until(() => scenes.IsPlaySceneActive);
        if (wasOnHisWayHome) scenes.GoToLobbyScene();
        else scenes.GoToPlayScene(games.GetGame("velvet-sevens")!, 0);
        // Only 0.1 of the half second has gone, so the next choice falls into the old game's
        // leaving.
        ClientWorld.RunFrame(0.1);
        scenes.GoToPlayScene(games.GetGame("midnight-orchard")!, 0);
        Until(() => scenes.IsPlaySceneActive);
        // Twenty frames of 0.05 make a whole second, long enough for a late end of the old game to
        // show.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Assert.Equal(("midnight-orchard", true), (PlayWorld.Scene.Game!.Slug, PlayWorld.Scene.webViewContainer!.ActiveInHierarchy));
    }

    [BrowserTheory]
    [InlineData("play")]
    [InlineData("slot/page.html")]
    public void AGameThatCannotOpenSaysSoAndLeadsHome(string broken)
    {
        using var world = new PlayWorld();
        // "play" is requested twice, first about the bets, so one request is let through and the
        // opening fails. The page itself fails at its first request.
        world.Client.Backend.Faults.Add(new Fault(broken) { Skip = broken == "play" ? 1 : 0, Status = 500 });
        App.Instance.Data.Games.Play("koi-garden");
        ContinueAfterError();
        Until(() => App.Instance.Scenes.IsLobbySceneActive);
        // A game that never opened must not have cost any chips.
        Assert.Equal(100_000, App.Instance.Data.User.WalletChips);
    }

    [Fact]
    public void AGameThatFoundNoConnectionIsTriedAgain()
    {
        using var world = new PlayWorld();
        // Nothing is expected to answer at this local port, so the request fails without reaching
        // the backend.
        ClientWorld.UseServer(new Uri("http://127.0.0.1:9/"));
        App.Instance.Data.Games.Play("koi-garden");
        Until(() => Popup != null);
        // The server must be back before the popup is closed, because closing it is what leads to
        // the next try; Play isn't called again.
        ClientWorld.UseServer(world.Client.Backend.Address);
        ContinueAfterError();
        Until(() => App.Instance.Scenes.IsPlaySceneActive);
    }

    [Fact]
    public void ATapAfterTheSessionHasExpiredSignsThePlayerInAgain()
    {
        using var world = new PlayWorld();
        // Signing in again replaces App.Instance, so the old one is kept to tell them apart.
        var before = App.Instance;
        world.Client.Backend.ExpireSessions();
        before.Data.Games.Play("koi-garden");
        Until(() => App.Instance != before && App.Instance is { StartUp.IsStarted: true });
        // The first tap went to the old instance, so the game is chosen once more in the new one.
        App.Instance.Data.Games.Play("koi-garden");
        Until(() => App.Instance.Scenes.IsPlaySceneActive);
    }

    [BrowserFact]
    public void AnAnswerThatMakesNoSenseNeverBlocksTheSpinButton()
    {
        using var world = new PlayWorld();
        // Well-formed JSON with a successful status, so only its useless picture and empty win can
        // trip the page.
        world.Client.Backend.Faults.Add(new Fault("slot/spin") { Spoil = static _ => """{"status":200,"r":true,"picture":"none","win":[]}""" });
        PlayWorld.Play("koi-garden");
        Until(() => PlayWorld.Run("spin.click(), spin.disabled") == "True");
        Until(() => PlayWorld.Run("spin.disabled") == "False");
    }

    [BrowserFact]
    public void AKilledBrowserBringsTheGameBack()
    {
        using var world = new PlayWorld();
        PlayWorld.Play("koi-garden");
        // A different process id later proves that a new browser runs, not that the old view is
        // merely still there.
        int before = PlayWorld.Page.ProcessId;
        using (var process = Process.GetProcessById(before)) process.Kill();
        // The order matters: Page goes through View and PageBox, so both are checked first, and
        // the script runs only in the new process.
        Until(() => PlayWorld.View is { PageBox: not null } && PlayWorld.Page.ProcessId != before && PlayWorld.Run("document.getElementById('spin') != null") == "True");
        Assert.Null(Popup);
    }
}

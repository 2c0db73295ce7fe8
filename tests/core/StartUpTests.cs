/*
 * Follows a client from its start to the lobby, and through what can stop, delay or repeat that
 * start. A test sets the Mode, places faults in the backend, calls Start and then runs frames
 * until a condition holds. Popups are read from ClientWorld.Scenes.Shown, while worlds made with
 * PlayWorld.ReadLayouts open real screens such as ErrorScene. The four small features at the end
 * serve the test about features that fail or hang.
 */
using System.Runtime.CompilerServices;
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Feature;
using Source.Core.SceneManagement;
using Tests.Play;

namespace Tests.Core;

public class StartUpTests
{
    private const string ErrorPopup = "common/scenes/Error";

    [Fact]
    public void A_start_reports_its_progress_and_ends_in_a_client_that_stays_fresh()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        var progress = new List<float>();
        App.Instance.StartUp.Progress += step => progress.Add(step.Progress);
        ClientWorld.RunUntilStarted();
        // The handler is attached after Start, so the first step of 0.1 may already be over.
        // Prepending it and then dropping repeats gives the same list whether or not it was heard.
        Assert.Equal([0.1f, 0.5f, 0.6f, 0.65f, 0.9f, 1], progress.Prepend(0.1f).Distinct());
        Assert.Empty(ClientWorld.Scenes.Shown);
        Assert.NotEmpty(App.Instance.Data.Games.Games);
        Assert.Equal(1, StartUp.TotalAppStartsSinceInstall);

        // Requests left over from the start must end first, so that they are not mistaken for the
        // news awaited below.
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        var updates = new List<long>();
        App.Instance.Data.User.Updated += user => updates.Add(user.WalletChips);
        world.Backend.Change(App.Instance.UserId, player => player.Earn(50));
        int heartbeats = world.CountRequests("heartbeat");
        ClientWorld.RunFrame(60);
        // The player had 100,000 chips and earned 50 in the backend only, so 100,050 can reach the
        // client only through what it fetches by itself while running.
        ClientWorld.RunUntil(() => world.CountRequests("heartbeat") > heartbeats && updates.Contains(100_050));
    }

    /// <summary>
    /// The backend can refuse in the body while HTTP says 200, fail by HTTP status, or send JSON
    /// that is cut off. The last column is what ContinueAfterError returns: the backend's own
    /// message for an unfamiliar code, or the client's text for data that did not load.
    /// </summary>
    [Theory]
    [InlineData("init", """{"status":406}""", 200, "Maintenance", "")]
    [InlineData("init", "", 500, "Away\nCheck", "")]
    [InlineData("heartbeat", """{"status":400,"error":{"code":115}}""", 200, "Banned", "")]
    [InlineData("heartbeat", """{"status":400,"error":{"code":3,"message":"Strange"}}""", 200, "Failed", "Strange")]
    [InlineData("games/getAllGames", "", 500, "Failed", "Gamelist could not be loaded")]
    [InlineData("games/lobbyClusters", """{"status":200""", 200, "Failed", "ClusterData not loaded!")]
    public void What_stops_a_start_is_explained_and_continuing_tries_again(string path, string body, int status, string message, string code)
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        // Signing in before the fault is added makes sure that a player exists and that only the
        // following start is disturbed.
        ClientWorld.SignIn();
        world.Backend.Faults.Add(new Fault(path) { Body = body, Status = status });
        ClientWorld.Start();
        // The pattern is also false while there is no App.Instance, so the wait survives the
        // moment between two applications.
        ClientWorld.RunUntil(() => App.Instance is { IsReloading: false } && ClientWorld.Scenes.Shown.Count > 0);
        var popup = Assert.Single(ClientWorld.Scenes.Shown);
        Assert.Equal((ErrorPopup, message), (popup.Address, popup.Parameter!["ErrorMessage"]));

        // The fault has to go before continuing, or the new attempt would stop at the same place.
        world.Backend.Faults.Clear();
        var before = App.Instance;
        Assert.Equal(code, ClientWorld.Scenes.ContinueAfterError());
        ClientWorld.RunUntilStarted();
        // Trying again means a whole new application, not a repeated request in the old one.
        Assert.NotEqual(before, App.Instance);
    }

    [Fact]
    public void A_feature_that_cannot_begin_is_named_and_left_out_and_nobody_waits_for_a_slow_one()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        world.Features.AddRange([typeof(UnmadeFeature), typeof(BrokenFeature), typeof(SoundFeature), typeof(SlowFeature)]);
        // Shortened because SlowFeature never finishes, and the start would wait for it this long.
        StartUp.LongestWait = TimeSpan.FromSeconds(0.1);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        Assert.Empty(ClientWorld.Scenes.Shown);
        Assert.Equal((true, false), (SoundFeature.Instance.IsActive, BrokenFeature.Instance.IsActive));
        // The slow feature stays in the list although it is unfinished; only the two that threw
        // are left out.
        Assert.Equal([SoundFeature.Instance, SlowFeature.Instance], App.Instance.Features);
        Assert.Contains(world.Lines, line => line.Contains("'broken'") && line.Contains("Nothing works"));
        // No object was made that could tell its name, so the log names the type, whereas
        // BrokenFeature appears under the name it gave its base.
        Assert.Contains(world.Lines, line => line.Contains("'UnmadeFeature'") && line.Contains("Not even this"));
    }

    [Fact]
    public void Errors_at_the_same_moment_make_one_popup_and_nobody_waits_for_ever()
    {
        using var world = new ClientWorld(PlayWorld.ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var told = new List<string>();
        App.Instance.ShowError("One", () => told.Add("one"), "");
        App.Instance.ShowError("Two", () => told.Add("two"), "");
        // Matches only when a single popup is open and it is the error, so a second popup for
        // "Two" would keep the wait from ending.
        ClientWorld.RunUntil(() => App.Instance.Scenes.CurrentPopupScenes is [ErrorScene]);
        App.Instance.Scenes.CloseCurrentPopupScene();
        ClientWorld.RunUntil(() => told.Count > 0);
        // Closing the one popup answers both callers, in the order in which they reported.
        Assert.Equal(["one", "two"], told);

        // One that comes while the popup closes is neither lost nor taken for seen.
        App.Instance.ShowError("Three", null, "");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() != null);
        App.Instance.Scenes.CloseCurrentPopupScene();
        App.Instance.ShowError("Four", () => told.Add("four"), "");
        // The popup of "Three" may still be closing, so the wait asks for one that is not closing
        // and shows "Four". Its callback must not have run yet, as nobody has closed that popup.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() is { IsClosing: false, label.Value: "Four" });
        Assert.DoesNotContain("four", told);
    }

    [Fact]
    public void A_hotspot_that_answers_everything_with_its_own_page_leaves_the_texts_alone()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        // The fault answers every path with a web page. Its title contains an equals sign, which a
        // reader of key and value lines could take for a text, yet the message must still be the
        // client's own.
        world.Backend.Faults.Add(new Fault("*") { Body = "<!DOCTYPE html><title>Sign in = surf</title>" });
        ClientWorld.Start();
        ClientWorld.RunUntil(() => App.Instance is { IsReloading: false } && ClientWorld.Scenes.Shown.Count > 0);
        Assert.StartsWith("The game can't be reached", (string)ClientWorld.Scenes.Shown[0].Parameter!["ErrorMessage"]!);
    }

    [Fact]
    public void The_other_address_is_tried_without_a_word()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        // Nothing is expected to listen at the first address, so the start gets through only by
        // way of the fallback, which is the real test backend.
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = "http://127.0.0.1:9", LiveFallbackUrl = world.Backend.Address.ToString() };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        Assert.Empty(ClientWorld.Scenes.Shown);
        Assert.True(App.Instance.Config.UseMapiFallback);
    }

    [Fact]
    public void A_deleted_player_reaches_the_log_in_screen()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.SignIn();
        // The player is removed from the backend while the device still remembers him, so the next
        // start asks for somebody who no longer exists.
        world.Backend.Delete(App.Instance.UserId);
        ClientWorld.Start();
        ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Count > 0);
        Assert.Equal("login/loginscene", ClientWorld.Scenes.Shown[0].Address);
        Assert.Equal(new SceneParameter { ["ReloadOnClose"] = true, ["ShowGuestButton"] = true, ["Reason"] = "login.reason_deleted" }, ClientWorld.Scenes.Shown[0].Parameter);
    }

    [Fact]
    public void A_reload_leaves_nothing_of_the_old_application_behind()
    {
        using var world = new ClientWorld(PlayWorld.ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby };
        var before = Reload();
        // Whatever still refers to the old application after this, such as a static field or an
        // event handler, keeps it alive and fails the test.
        GC.Collect();
        Assert.False(before.IsAlive);
    }

    /// <summary>
    /// Kept out of line so that no local or temporary of the calling method holds the old
    /// application during the collection. Only the weak reference leaves this method.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference Reload()
    {
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var before = new WeakReference(App.Instance);
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        ClientWorld.RunUntilStarted();
        return before;
    }

    [Fact]
    public void A_second_application_object_leaves_the_first_one_alone()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var (first, frames) = (App.Instance, 0);
        // The event is static, so a second application that also ran its updates would raise it
        // too, and one frame would count 2.
        App.OnAppLateUpdate += () => frames++;
        AppScene.Build(Scene.Open("Second"), [typeof(RecordedScenes)]);
        ClientWorld.RunFrame();
        Assert.Equal((first, 1), (App.Instance, frames));
    }
}

/// <summary>
/// Throws from the call itself and does not return a failed task, so whoever begins features must
/// guard the call as well as the waiting.
/// </summary>
public sealed class BrokenFeature() : BaseFeature<BrokenFeature>("broken")
{
    protected override Task InitializeAsync() => throw new InvalidOperationException("Nothing works");
}

/// <summary>
/// Its task never ends, so a start gets past it only by giving up the wait.
/// </summary>
public sealed class SlowFeature() : BaseFeature<SlowFeature>("slow")
{
    protected override Task InitializeAsync() => Task.Delay(Timeout.Infinite);
}

/// <summary>
/// Fails in the constructor, before there is an instance that could be initialized.
/// </summary>
public sealed class UnmadeFeature : BaseFeature<UnmadeFeature>
{
    public UnmadeFeature() => throw new InvalidOperationException("Not even this");
    protected override Task InitializeAsync() => Task.CompletedTask;
}

/// <summary>
/// Succeeds at once and is listed after the two that throw, which shows that their failure does not
/// end the round.
/// </summary>
public sealed class SoundFeature() : BaseFeature<SoundFeature>("sound")
{
    protected override Task InitializeAsync() => Task.CompletedTask;
}

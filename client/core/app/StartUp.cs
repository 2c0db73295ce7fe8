/*
 * Runs the start of the client in a fixed order: remote config, asset versions, sign-in,
 * downloads, then features and the lobby. Start wraps RunAsync, which answers true when the start
 * is complete and false when it has already put up another screen or asked for a reload.
 * Exceptions go to ShowFailureAsync, unless the application object has been destroyed meanwhile.
 * DoneProgress reports the stages and also stops a start whose application is gone. An instance is
 * good for one Start; a retry goes through app.Reload.
 */
using System.Diagnostics;
using Newtonsoft.Json;
using Source.AssetManagement;
using Source.AssetManagement.Assets;
using Source.AssetManagement.DLC;
using Source.Core.Frameworks;
using Source.Core.Network;
using static Source.Core.Session;

namespace Source.Core;

/// <summary>How far the start is, from 0 to 1, and what it is doing.</summary>
public readonly record struct LoadingProgress(float Progress, string Message);

/// <summary>Leads from a fresh application object to the running lobby, or to a screen that tells the player what is wrong.</summary>
public sealed class StartUp(App app)
{
    /// <summary>
    /// Only AutoLoadLobby is asked for here; with either of the others the start ends by taking the
    /// loading screen away.
    /// </summary>
    public enum Mode { AutoLoadLobby, AwakeAfterStartup, SkipStartup }

    /// <summary>What the player sees until the lobby is there.</summary>
    public const string LoadingScene = "common/scenes/Loading";

    private const string Tag = "startup";
    private const string StartsKey = "TotalAppStartsSinceInstall";

    private bool _wasCalled;
    private long _start, _step;

    /// <summary>True from the frame in which the lobby is ready.</summary>
    public bool IsStarted { get; private set; }

    public event Action<LoadingProgress>? Progress;

    /// <summary>
    /// Counts starts that got through sign-in and the downloads; one that ends in an error before
    /// that is not counted.
    /// </summary>
    public static int TotalAppStartsSinceInstall
    {
        get => LocalStorage.GetPlayerPref(StartsKey, 0);
        private set => LocalStorage.SetPlayerPref(StartsKey, value);
    }

    /// <summary>Runs the whole start. The callback runs when everything is ready, and only then.</summary>
    public async Task Start(Action? onStartedUpCallback)
    {
        try
        {
            // Thrown inside the try, so a second call ends in the failure screen and its caller
            // does not see this exception.
            if (_wasCalled) throw new InvalidOperationException("Startup.Start called twice");
            _wasCalled = true;
            Loop.IsInHurry = true;
            if (await RunAsync()) Finish(onStartedUpCallback);
        }
        catch (Exception e)
        {
            // When the application is gone, the exception, such as the one from DoneProgress, is
            // dropped without a log line or a screen.
            if (app.IsAlive()) await ShowFailureAsync(e);
        }
        finally
        {
            Loop.IsInHurry = false;
        }
    }

    /// <summary>Only what a single screen needs.</summary>
    public static async Task StartMinimal(Action? onStartedUpCallback)
    {
        await AssetManager.Initialize(false);
        onStartedUpCallback?.Invoke();
    }

    public void DoneProgress(float by, string message)
    {
        // A reload does not wait for a start that is under way.
        if (!app.IsAlive()) throw new OperationCanceledException();
        Progress?.Invoke(new LoadingProgress(by, $"{app.Config.ApiServer} {app.Config.AppVersion} ({BuildNumber}) {message}"));
        Log.Print(message, Tag);
    }

    private string BuildNumber => app.runtimeFrameworkSettings.buildNumber is { Length: > 0 } own ? own : $"{app.Config.BuildNumber}";

    /// <summary>False when the start ended in another screen.</summary>
    private async Task<bool> RunAsync()
    {
        _start = _step = Stopwatch.GetTimestamp();
        // The first request is on its way while the loading screen opens.
        var config = app.Data.LoadInitialAndRemoteConfigAsync();
        await ShowLoadingSceneAsync();
        DoneProgress(0.1f, "Loading Config");
        var error = await config;
        if (error != null)
        {
            // Initialize(true) comes later and is not reached from here, so what the device has is
            // opened before the player is told.
            await OpenKnownContentAsync();
            await HandleInitErrorAsync(error);
            return false;
        }
        await app.RemoteAssets.LoadContentVersionsAsync();
        SharedProperties.CDNContentVersions = app.RemoteAssets.CDNcontentVersions;
        await AssetManager.Initialize(true);
        app.Scenes.PrepareBaseScenes();

        DoneProgress(0.5f, "Validating Session");
        if (!await SignInAsync()) return false;
        FrameworkManager.Instance.Firebase?.SetUserId(app.UserId);
        LogStep("Login");

        DoneProgress(0.65f, "Downloading Assets");
        // Unlike with a feature, a failure of any of these ends the start in the failure screen,
        // once the rest have finished.
        await Task.WhenAll(
            DLCManager.CheckForUpdatesAsync(),
            AssetManager.DownloadBaseSkinAssetsAsync(),
            app.Localization.LoadAsync(),
            app.Data.ContentControl.InitializeAsync(),
            app.Data.Games.GetAllGamesOnStartUpAsync());
        LogStep("Processing parallelTasks");
        AssetManager.Locale = app.Localization.CultureInfo;
        app.Socket.Connect(false);
        TotalAppStartsSinceInstall++;
        FrameworkManager.Instance.PostStartUpInit();

        DoneProgress(0.9f, "Initializing Features");
        // Whoever takes longer comes later; the lobby does not wait for him.
        await Task.WhenAny(Task.WhenAll(app.Features.Select(InitializeAsync)), Task.Delay(LongestWait));
        LogStep("Initializing features");
        app.Data.TriggerHeartbeatReceived();
        DoneProgress(1, "Complete");
        if (app.StartUpMode == Mode.AutoLoadLobby) await app.Scenes.LoadBaseScenes();
        else TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
        return true;
    }

    internal static TimeSpan LongestWait { get; set; } = TimeSpan.FromSeconds(2);

    /// <summary>A feature that cannot begin is left out: the player has all the others.</summary>
    private async Task InitializeAsync(IFeature feature)
    {
        try
        {
            // IsEnabled is inside the try, so a feature whose check throws is left out like one
            // that fails to begin.
            if (feature.IsEnabled) await feature.InitializeOnStartUpAsync();
        }
        catch (Exception e)
        {
            if (!app.IsAlive()) return;
            app.LeaveOut(feature);
            Log.Error($"Feature '{feature.FeatureName}' could not begin and is left out: {Secrets.Describe(e)}", Tag);
        }
    }

    private void Finish(Action? onStartedUpCallback)
    {
        // An offer without its price is none.
        if (app.Payment.IsInitialized) OfferSoon();
        else app.Payment.Initialized += OfferSoon;
        // Runs before IsStarted turns true and the queue starts; if it throws, neither happens and
        // the failure screen comes.
        onStartedUpCallback?.Invoke();
        IsStarted = true;
        app.Scenes.StartQueue();
        Log.Print($"Startup took: {Stopwatch.GetElapsedTime(_start).TotalSeconds}s", Tag);
    }

    private void OfferSoon() => app.DelayAction(() => app.Offer.Trigger(null, false, "app-start", "finish", null), 10);

    /// <summary>
    /// Measures from the call before; the first, Login, counts from the start of RunAsync and so
    /// includes the config and the loading screen.
    /// </summary>
    private void LogStep(string what)
    {
        Log.Print($"{what} took: {Stopwatch.GetElapsedTime(_step).TotalSeconds}s", Tag);
        _step = Stopwatch.GetTimestamp();
    }

    private static async Task ShowLoadingSceneAsync()
    {
        // Without this option SetResult could run the rest of the start inside the Completed
        // handler.
        var shown = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        SceneLoad.Start(LoadingScene).Completed += load =>
        {
            // A loading screen that fails is only logged; SetResult still follows, or the start
            // would wait for ever.
            if (load.Exception is { } e) Log.Error(e.Message, Tag);
            shown.SetResult();
        };
        await shown.Task;
    }

    // ---- what can go wrong

    private async Task HandleInitErrorAsync(RequestError error)
    {
        // A first failure sets the flag and reloads; the second start uses the other address, and
        // if that fails too the flag is already set and the player gets the error. Maintenance is
        // told at once, without trying the other address.
        var reason = "StartUp: LoadInitialAndRemoteConfigAsync. Error message: " + error.Message;
        if (error.ErrorStatusCode == RequestError.Maintenance)
            await ShowErrorAsync(["login.maintenance_desc"], "", "StartUp, Server Maintenance (406)");
        else if (!app.Config.UseMapiFallback)
        {
            // The other address may answer; the player need not know.
            app.Config.UseMapiFallback = true;
            app.Reload(reason);
        }
        else await ShowErrorAsync(["connection.service_not_available", "connection.check_connection"], "", reason);
    }

    private async Task<bool> SignInAsync()
    {
        var (result, request) = await app.Session.LoadInitialSessionDataAsync(AccountDeleted, SessionExpired, AccountBanned);
        // Tried once: if the new session comes back Expired as well, the switch takes its default
        // branch and shows an error.
        if (result == SessionResultType.Expired)
        {
            DoneProgress(0.6f, "Creating new session");
            (result, request) = await app.Session.CreateSessionAsync();
        }
        Log.Print("Device ID: " + Secrets.Shorten(app.Data.User.DeviceId), Tag);
        Log.Print("Session ID: ******", Tag);
        Log.Print("User ID: " + app.UserId, Tag);
        switch (result)
        {
            case SessionResultType.Loaded:
                return true;
            case SessionResultType.UserLogin or SessionResultType.Deleted:
                // RunAsync loads the regular texts only after sign-in, so the login screen has to
                // use the device's language.
                await app.Localization.LoadDeviceLocaleAsync();
                TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
                app.Scenes.ShowPopupScene("login/loginscene", new SceneParameter
                {
                    ["ReloadOnClose"] = true, ["ShowGuestButton"] = true,
                    ["Reason"] = result == SessionResultType.Deleted ? "login.reason_deleted" : "login.reason_expired",
                });
                return false;
            case SessionResultType.Banned:
                await ShowErrorAsync(["login.error_banned_title"], "", "User Banned.");
                return false;
            default:
                DoneProgress(0.6f, "Error while login");
                await ShowErrorAsync(["login.server_error_init"], request?.Error?.Message ?? "", $"Error while login. Result: {result}");
                return false;
        }
    }

    /// <summary>Tells the player in his device's language. Continuing begins anew.</summary>
    private async Task ShowErrorAsync(string[] slugs, string code, string reloadReason)
    {
        await app.Localization.LoadDeviceLocaleAsync();
        var text = string.Join('\n', slugs.Select(slug => app.Localization.GetTranslatedText(slug)));
        app.ShowError(text, () => app.Reload(reloadReason), code);
    }

    private async Task ShowFailureAsync(Exception e)
    {
        // Newtonsoft messages can quote the text being parsed, so these go through
        // Secrets.Describe before they reach the screen and the reload reason.
        var message = e is JsonException ? Secrets.Describe(e) : e.Message;
        Log.Error("Error while app startup: " + Secrets.Describe(e), Tag);
        DoneProgress(1, message);
        await OpenKnownContentAsync();
        const string Failed = "login.server_error_init";
        // Texts that are already there stay, so a late failure is told in the language loaded
        // before.
        if (app.IsAlive() && !app.Localization.KeyExists(Failed)) await app.Localization.LoadDeviceLocaleAsync();
        // Asked again because the application may have been destroyed during the awaits.
        if (!app.IsAlive()) return;
        var text = app.Localization.GetTranslatedText(Failed);
        app.ShowError(text, () => app.Reload("StartUp Error: " + message), message);
    }

    /// <summary>What is on the device must do for telling the player. The error screen itself comes with the program.</summary>
    private static async Task OpenKnownContentAsync()
    {
        // Nothing may escape: ShowFailureAsync calls this from Start's catch block, and an
        // exception here would reach Start's caller and leave the player without a message.
        try
        {
            await AssetManager.Initialize(false);
        }
        catch (Exception e)
        {
            Log.Error(Secrets.Describe(e), Tag);
        }
    }
}

using Plugins.NativeLibrary;

// The advertising library of a desktop. The client knows its classes by their platform names only, and hears of everything on the
// library's own thread, as it would from any other.
namespace Source.Features.LocalAds;

/// <summary>Where ads appear: in the client's own window.</summary>
[PlatformName("engine.Player")]
public static class Player
{
    public static readonly object CurrentActivity = new();
}

/// <summary>The thread on which the library reports, in the order in which things happened.</summary>
internal static class LibraryThread
{
    private static readonly Lock Gate = new();
    private static Task _last = Task.CompletedTask;

    public static void Post(Action action)
    {
        lock (Gate) _last = _last.ContinueWith(_ => Run(action), CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
    }

    private static void Run(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            LogConsole.Error(e);
        }
    }
}

[PlatformName("com.vastrel.sdk.ads.VastrelAds")]
public static class Library
{
    /// <summary>Clips of the house need no consent and no test mode: they know nobody and cost nothing.</summary>
    public static void Initialize(object activity, Settings? settings, PlatformProxy listener) =>
        LibraryThread.Post(() => listener.Tell("onInitializationCompleted", new InitializationStatus()));
}

[PlatformName("com.vastrel.sdk.ads.utils.settings.Settings")]
public sealed class Settings
{
    public void SetWithUserConsent(bool value) { }
    public void SetGdprConsentString(string value) { }
    public void SetCoppaCompliant(bool value) { }
    public void SetTestModeEnabled(bool value) { }
    public void SetDebugModeEnabled(bool value) { }
}

/// <summary>The one network that there is here.</summary>
public sealed class InitializationStatus
{
    public NetworkMap GetAdNetworkStatusMap() => new(new() { ["localads"] = new AdNetworkStatus() });
}

public sealed class NetworkMap(Dictionary<string, AdNetworkStatus> networks)
{
    public NetworkNames KeySet() => new(networks.Keys);
    public int Size() => networks.Count;
    public AdNetworkStatus? Get(string name) => networks.GetValueOrDefault(name);
}

public sealed class NetworkNames(IEnumerable<string> names)
{
    public string[] ToArray(string[] into)
    {
        foreach (var (i, name) in names.Index()) into[i] = name;
        return into;
    }
}

public sealed class AdNetworkStatus
{
    public string GetName() => "House clips";
    public string GetDescription() => "Clips of the lobby's own games";
    public NetworkState GetState() => NetworkState.Ready;
}

[PlatformName("com.vastrel.sdk.ads.initialization.AdNetworkStatus$State")]
public sealed class NetworkState
{
    public static readonly NetworkState Ready = new();
}

/// <summary>Why there is no ad.</summary>
public sealed class AdError(string code, string message, string context)
{
    public ErrorCode GetErrorCodes() => new(code);
    public string GetMessage() => message;
    public string GetErrorContext() => context;
}

public sealed class ErrorCode(string name)
{
    public string GetName() => name;
}

public sealed class RewardedItem
{
    public int GetAmount() => 1;
}

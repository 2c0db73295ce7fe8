using Source.Core.Network;

namespace Source.Core.Frameworks;

/// <summary>
/// Owns the clients of the outside services and says when each of them starts. It outlives every reload; the clients of a player's
/// services are made anew.
/// </summary>
/// <remarks>
/// The room of an advertising or support service adds its own part of this class: the property with its client, and the body of
/// the hook that makes it.
/// </remarks>
public sealed partial class FrameworkManager
{
    private const string Tag = "startup";

    private FrameworkManager() { }

    public static FrameworkManager Instance { get; } = new();

    /// <summary>Crashes and errors; the same for the life of the program.</summary>
    public Bugsnag.Bugsnag? Bugsnag { get; private set; }

    /// <summary>Analytics and the crash log.</summary>
    public Firebase.Firebase? Firebase { get; private set; }

    /// <summary>Attribution.</summary>
    public AppsFlyer.AppsFlyer? AppsFlyer { get; private set; }

    /// <summary>Customer engagement; none until the player is known.</summary>
    public Braze.Braze? Braze { get; private set; }

    /// <summary>Before all else, so that every later failure is reported.</summary>
    public void InitBugsnag() => Try(() => Bugsnag = new Bugsnag.Bugsnag());

    /// <summary>With each application object, before its services.</summary>
    public void PreStartUpInit()
    {
        if (Bugsnag == null) InitBugsnag();
        Try(() => Firebase = new Firebase.Firebase());
        Try(() => AppsFlyer = new AppsFlyer.AppsFlyer());
    }

    /// <summary>Once the player is known and his messages arrive: these services are told who he is.</summary>
    public void PostStartUpInit()
    {
        Try(() => InitVastrelAds());
        Try(() => InitFreshChat());
        Try(() => Braze = new Braze.Braze());
    }

    /// <summary>Sets "VastrelAds" to a new advertising client.</summary>
    partial void InitVastrelAds();

    /// <summary>Sets "FreshChat" to a new support chat client.</summary>
    partial void InitFreshChat();

    /// <summary>The game goes on without a service that cannot start.</summary>
    private static void Try(Action start)
    {
        try
        {
            start();
        }
        catch (Exception e)
        {
            Log.Error($"An outside service could not start: {Secrets.Describe(e)}", Tag);
        }
    }
}

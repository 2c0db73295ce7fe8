namespace Source.Core;

/// <summary>
/// Turns links into parameters that features listen to. What arrives before the client is ready, or while the player is away,
/// waits until he can see what it does.
/// </summary>
public static class DeepLinkManager
{
    private static readonly OrderedDictionary<string, string> Parked = [];

    static DeepLinkManager()
    {
        ProgramLinks.Opened += OnLink;
        Window.FocusChanged += hasFocus => Active &= hasFocus;
        if (ProgramLinks.Launch != "") OnLink(ProgramLinks.Launch);
    }

    /// <summary>One parameter of a link: its key and value.</summary>
    public static event Action<string, string>? DeepLinkActivated;

    /// <summary>A link has come that has to wait.</summary>
    public static event Action? LinkParked;

    /// <summary>Links are delivered at once.</summary>
    public static bool Active { get; private set; }

    /// <summary>All parameters of the link that is being delivered, for listeners that need more than one.</summary>
    public static IReadOnlyDictionary<string, string> LastSendDeepLinkParameter { get; private set; } = new Dictionary<string, string>();

    /// <summary>The client is ready, or the player is back.</summary>
    public static void Activate()
    {
        if (Active) return;
        Active = true;
        var waiting = new OrderedDictionary<string, string>(Parked);
        // Emptied first: a link that cannot be followed must not come again.
        Parked.Clear();
        Deliver(waiting);
    }

    public static void Deactivate() => Active = false;

    /// <summary>Takes a parameter out of what waits, for a screen that can use it before the client is ready.</summary>
    public static string? Take(string key) => Parked.Remove(key, out var value) ? value : null;

    /// <summary>Tries a command without a link.</summary>
    public static void InvokeTest(string appCmdAction) => DeepLinkActivated?.Invoke("app_cmd", appCmdAction);

    /// <summary>What stands behind the question mark, in its order. Of two equal keys the first counts.</summary>
    public static OrderedDictionary<string, string> ParseParameters(string url)
    {
        var found = new OrderedDictionary<string, string>();
        if (url.Split('?') is not [_, var query, ..]) return found;
        foreach (var pair in query.Split('&'))
        {
            if (pair.Split('=') is not [var key, var value, ..]) continue;
            if (key != "af_dp") found.TryAdd(key, value);
            else foreach (var (innerKey, innerValue) in ParseParameters(Uri.UnescapeDataString(value))) found.TryAdd(innerKey, innerValue);
        }
        return found;
    }

    private static void OnLink(string url)
    {
        // Only where it leads: its parameters may hold a mail address or a code.
        Log.Breadcrumb($"OnDeepLinkActivated: '{url.Split('?')[0]}'");
        var parameters = ParseParameters(url);
        if (Active)
        {
            Deliver(parameters);
            return;
        }
        foreach (var (key, value) in parameters) Parked[key] = value;
        LinkParked?.Invoke();
    }

    private static void Deliver(IReadOnlyDictionary<string, string> parameters)
    {
        LastSendDeepLinkParameter = parameters;
        foreach (var (key, value) in parameters) DeepLinkActivated?.Invoke(key, value);
    }
}

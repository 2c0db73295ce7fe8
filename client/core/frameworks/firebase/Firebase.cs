using Source.Core.Network;

namespace Source.Core.Frameworks.Firebase;

/// <summary>The client of the analytics service and its crash log. It hears every error and breadcrumb of the log once it is ready.</summary>
public sealed class Firebase
{
    private readonly IAnalyticsService _service = OutsideServices.Analytics;

    public Firebase()
    {
        Log.CrashlyticsTraceImpl = LogCrashlyticsException;
        _ = StartAsync();
    }

    /// <summary>Once, when events can be sent.</summary>
    public event Action? Initialized;

    public bool FinishedInitializing { get; private set; }
    public bool UserIdAlreadySetInSession { get; private set; }

    private async Task StartAsync()
    {
        try
        {
            if (!await _service.StartAsync()) return;
        }
        catch (Exception e)
        {
            Log.Error($"The analytics service does not start: {Secrets.Describe(e)}", "kpi");
            return;
        }
        Log.Print("Firebase dependencies loaded!");
        FinishedInitializing = true;
        Initialized.InvokeEach();
    }

    /// <summary>Texts, whole and floating numbers; other values are left out.</summary>
    public void Track(string eventName, Dictionary<string, object> parameters)
    {
        var known = new Dictionary<string, object>();
        foreach (var (name, value) in parameters)
        {
            if (value is int or long or float or double or string) known.Add(name, value);
            else Log.Error($"Cannot convert provided Firebase Analytics parameter {name}, {value}", "kpi");
        }
        _service.LogEvent(eventName, known);
    }

    /// <summary>The first id holds for the life of this client.</summary>
    public void SetUserId(string userId)
    {
        if (UserIdAlreadySetInSession) return;
        UserIdAlreadySetInSession = true;
        _service.SetUserId(userId);
    }

    /// <summary>The crash log's ear for errors.</summary>
    public void LogCrashlyticsException(string message, string description)
    {
        if (FinishedInitializing) _service.RecordException(new CrashlyticsCustomException(message));
    }

    internal void LogLine(string line)
    {
        if (FinishedInitializing) _service.LogLine(line);
    }
}

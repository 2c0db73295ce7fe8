namespace Source.Core.Frameworks;

/// <summary>The services that hear what players do and what broke. A build with real ones sets them before the first scene.</summary>
public static class OutsideServices
{
    public static IErrorReportService ErrorReports { get; set; } = new LocalErrorReports();
    public static IAnalyticsService Analytics { get; set; } = new LocalAnalytics();
    public static IAttributionService Attribution { get; set; } = new LocalAttribution();
    public static IEngagementService Engagement { get; set; } = new LocalEngagement();
}

/// <summary>Collects crashes and the steps that led to them.</summary>
public interface IErrorReportService
{
    /// <summary>From here on it reports by itself what nobody caught, and runs that ended without a farewell.</summary>
    /// <param name="status">Asked for each report, on the thread of the error.</param>
    void Start(Func<Dictionary<string, string>> status);

    /// <param name="groupingHash">Reports with the same one are the same trouble.</param>
    void Notify(Exception error, string context, string groupingHash);

    void LeaveBreadcrumb(string message, Dictionary<string, object?>? metadata);
    void SetUser(string id, string email, string name);
}

/// <summary>Counts what players do, and keeps a log for crashes.</summary>
public interface IAnalyticsService
{
    /// <summary>False when it cannot work on this device.</summary>
    Task<bool> StartAsync();

    void LogEvent(string name, Dictionary<string, object> parameters);
    void SetUserId(string id);

    /// <summary>One line of the crash log.</summary>
    void LogLine(string line);

    /// <summary>An error after which the game went on.</summary>
    void RecordException(Exception error);
}

/// <summary>Tells which advertisement a player came from, and what he was worth.</summary>
public interface IAttributionService
{
    void Start(string developerKey);
    void SetCustomerUserId(string id);
    void SendEvent(string name, Dictionary<string, string> parameters);
}

/// <summary>Writes to players, chosen by what it knows about them.</summary>
public interface IEngagementService
{
    void ChangeUser(string id);
    void SetEmail(string address);

    /// <param name="value">A text, a number or a flag.</param>
    void SetAttribute(string name, object value);
}

/*
 * Writes what the analytics, attribution and engagement services are told to local files. The
 * three classes share LocalAnalytics.Events, so their lines stand in one file, and the first word
 * of a line tells the service. The crash log is a second file that LocalAnalytics alone writes.
 */
using System.Globalization;

namespace Source.Core.Frameworks;

/// <summary>Ready a frame after its start. Events go to "events.log", the crash log to "errors.log".</summary>
internal sealed class LocalAnalytics : IAnalyticsService
{
    /// <summary>
    /// Static, so that all three services write through one ServiceFile.
    /// </summary>
    internal static readonly ServiceFile Events = new("events");
    private readonly ServiceFile _crashLog = new("errors");

    public async Task<bool> StartAsync()
    {
        // Without this the task would be complete at once, and Firebase would raise Initialized
        // inside its own constructor, before anyone could subscribe.
        await Task.Yield();
        return true;
    }

    public void LogEvent(string name, Dictionary<string, object> parameters) => Events.Write("analytics " + name, parameters);

    public void SetUserId(string id)
    {
        // Written to both files, so that each shows by itself whose lines follow.
        Events.Write("analytics user " + id);
        _crashLog.Write("user " + id);
    }

    public void LogLine(string line) => _crashLog.Write("· " + line);
    /// <summary>
    /// Takes the message alone, without the stack trace.
    /// </summary>
    public void RecordException(Exception error) => _crashLog.Write("ERROR " + error.Message, joinsRepeats: true);
}

/// <summary>Writes to "events.log".</summary>
internal sealed class LocalAttribution : IAttributionService
{
    /// <summary>
    /// The key is left out of the line.
    /// </summary>
    public void Start(string developerKey) => LocalAnalytics.Events.Write("attribution starts");

    /// <summary>Each event's line names the player already.</summary>
    public void SetCustomerUserId(string id) { }

    public void SendEvent(string name, Dictionary<string, string> parameters) => LocalAnalytics.Events.Write("attribution " + name, parameters);
}

/// <summary>Writes to "events.log".</summary>
internal sealed class LocalEngagement : IEngagementService
{
    public void ChangeUser(string id) => LocalAnalytics.Events.Write("engagement user " + id);
    /// <summary>
    /// Tells that an address was set, but not which.
    /// </summary>
    public void SetEmail(string address) => LocalAnalytics.Events.Write("engagement e-mail address ******");

    /// <summary>
    /// The invariant culture keeps a decimal point in numbers on any device: 12.5 stays "12.5".
    /// </summary>
    public void SetAttribute(string name, object value) =>
        LocalAnalytics.Events.Write(string.Create(CultureInfo.InvariantCulture, $"engagement {name} = {value}"));
}

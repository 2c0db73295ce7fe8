/*
 * Holds the switches by which Log drops or diverts lines; errors pass whatever is set here, and
 * forceShowAll overrides the mode, the tags and the diversion.
 */
namespace TavoNative;

/// <summary>Which log lines of a build reach the console.</summary>
public class LogSettings : SettingsAsset
{
    public enum LogMode
    {
        PrintsWarningsErrors = 0,
        WarningsErrors = 1,
        Errors = 2,
    }

    public List<string> tags = [];
    public LogMode logTypeMode = LogMode.PrintsWarningsErrors;
    public bool showUntaggedLogs = true;
    public bool forceShowAll;
    /// <summary>
    /// Information lines then go to Log.Breadcrumb, even in a mode that hides them from the
    /// console.
    /// </summary>
    public bool printsToBreadcrumbs;

    public bool HasTag(string tag) => tags.Contains(tag, StringComparer.OrdinalIgnoreCase);
}

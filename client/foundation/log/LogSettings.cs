namespace TavoNative;

/// <summary>Which log lines of a build reach the console.</summary>
public class LogSettings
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
    public bool printsToBreadcrumbs;

    public int Count => tags.Count;

    public bool HasTag(string tag) => tags.Contains(tag, StringComparer.OrdinalIgnoreCase);

    public IEnumerable<string> GetTags() => tags;

    public string GetAtIndex(int index) => tags[index];

    public void Rename(int index, string tagName) => tags[index] = tagName;

    public void RemoveNonExistingTags(IEnumerable<LogTag> logTags)
    {
        var known = logTags.Select(tag => tag.name).ToHashSet(StringComparer.OrdinalIgnoreCase);
        tags.RemoveAll(tag => !known.Contains(tag));
    }
}

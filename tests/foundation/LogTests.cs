using TavoNative;
using static TavoNative.LogSettings.LogMode;

namespace Tests.Foundation;

public class LogTests : IDisposable
{
    private readonly LogSettings _settings = Log.LogSettings;
    private readonly Action<string, string, object?> _writeLine = Log.WriteLine;
    private readonly List<string> _seen = [];

    public LogTests()
    {
        Log.WriteLine = (level, text, _) => _seen.Add($"{level}: {text}");
        Log.BreadcrumbTraceImpl = (message, _) => _seen.Add("breadcrumb: " + message);
        Log.CrashlyticsTraceImpl = (type, description) => _seen.Add($"crash: {type}|{description}");
        Log.BugsnagTraceImpl = (type, description) => _seen.Add($"report: {type}|{description}");
    }

    public void Dispose()
    {
        (Log.LogSettings, Log.WriteLine) = (_settings, _writeLine);
        (Log.BreadcrumbTraceImpl, Log.CrashlyticsTraceImpl, Log.BugsnagTraceImpl) = (null, null, null);
    }

    private static LogSettings Settings(LogSettings.LogMode mode, bool untagged = true, bool all = false, bool breadcrumbs = false) => new()
    {
        tags = ["SESSION"],
        logTypeMode = mode,
        showUntaggedLogs = untagged,
        forceShowAll = all,
        printsToBreadcrumbs = breadcrumbs,
    };

    public static TheoryData<string, LogSettings, string, string> Routes => new()
    {
        { "a listed tag in any case", Settings(PrintsWarningsErrors), "Session", "information: [session] hi" },
        { "a known tag that is not listed", Settings(PrintsWarningsErrors), "lobby", "" },
        { "an unknown tag", Settings(PrintsWarningsErrors), "nobody", "information: hi" },
        { "an unknown tag when those are hidden", Settings(PrintsWarningsErrors, untagged: false), "nobody", "" },
        { "information switched off", Settings(WarningsErrors), "session", "" },
        { "breadcrumbs whatever the mode", Settings(Errors, breadcrumbs: true), "session", "breadcrumb: [session] hi" },
        { "everything forced to the console", Settings(Errors, all: true, breadcrumbs: true), "lobby", "information: [lobby] hi" },
    };

    [Theory, MemberData(nameof(Routes))]
    public void Information_goes_where_the_settings_say(string why, LogSettings settings, string tag, string expected)
    {
        Log.LogSettings = settings;
        Log.Print("hi", tag);
        Assert.True(expected == string.Join(";", _seen), $"{why}: {string.Join(";", _seen)}");
    }

    [Fact]
    public void Errors_and_traces_are_never_lost()
    {
        Log.LogSettings = Settings(Errors, untagged: false);
        Log.Warning("hidden", "session");
        Log.Error("broken", "lobby");
        Log.Error(null);
        Log.Trace("type", "text");
        Log.Trace("same", "same", "session");
        Log.Trace("type", "text", "session");
        Assert.Equal(
            ["error: [lobby] broken", "crash: broken|broken", "error: ", "crash: |", "report: type|text",
                "error: [session] same", "report: same|same", "error: [session] type - text", "report: type|text"],
            _seen);
    }

    [Fact]
    public void Rich_lines_carry_colour_and_weight()
    {
        var tag = new LogTag { name = "shop", prefix = "Shop!", prefixColor = new(1, 0.5f, 0, 1) };
        Assert.Equal("<b><color=#FF8000FF>[Shop!]</color></b>", tag.GetPrefixString(true));
        Assert.Matches("^<color=#[0-9A-F]{6}>x</color>$", Log.RndCol("x"));
    }
}

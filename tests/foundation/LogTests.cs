/*
 * Routes log calls through different settings and collects in _seen, in order, what each output
 * receives: console lines through TestLog.LineWritten, and breadcrumbs, crashes and reports
 * through the three delegates of Log. Each entry starts with its output or level, so one
 * comparison shows both where a message went and that it went nowhere else. The settings, the
 * delegates and the event are static, so Dispose restores or clears them.
 */
using System.Reflection;
using Engine;
using TavoNative;
using static TavoNative.LogSettings.LogMode;

namespace Tests.Foundation;

public class LogTests : IDisposable
{
    /// <summary>
    /// Taken before a test installs its own settings, so that Dispose can put it back.
    /// </summary>
    private readonly LogSettings _settings = Log.LogSettings;
    private readonly List<string> _seen = [];

    public LogTests()
    {
        TestLog.LineWritten += Hear;
        Log.BreadcrumbTraceImpl = (message, _) => _seen.Add("breadcrumb: " + message);
        Log.CrashlyticsTraceImpl = (type, description) => _seen.Add($"crash: {type}|{description}");
        Log.BugsnagTraceImpl = (type, description) => _seen.Add($"report: {type}|{description}");
    }

    public void Dispose()
    {
        TestLog.LineWritten -= Hear;
        Log.LogSettings = _settings;
        (Log.BreadcrumbTraceImpl, Log.CrashlyticsTraceImpl, Log.BugsnagTraceImpl) = (null, null, null);
    }

    private void Hear(LogLevel level, string text, object? about) => _seen.Add($"{level}: {text}");

    /// <summary>
    /// Only SESSION is listed, in capitals, while the tests pass other spellings to show that case
    /// does not matter.
    /// </summary>
    private static LogSettings Settings(LogSettings.LogMode mode, bool untagged = true, bool all = false, bool breadcrumbs = false) => new()
    {
        tags = ["SESSION"],
        logTypeMode = mode,
        showUntaggedLogs = untagged,
        forceShowAll = all,
        printsToBreadcrumbs = breadcrumbs,
    };

    /// <summary>
    /// Each row holds the reason, the settings, the tag and all expected output. An empty text
    /// means that nothing may come out. An unknown tag is printed without a prefix and follows
    /// showUntaggedLogs. In the last row forceShowAll sends the line to the console and no
    /// breadcrumb follows, although breadcrumbs are on.
    /// </summary>
    public static TheoryData<string, LogSettings, string, string> Routes => new()
    {
        { "a listed tag in any case", Settings(PrintsWarningsErrors), "Session", "Information: [session] hi" },
        { "a known tag that is not listed", Settings(PrintsWarningsErrors), "lobby", "" },
        { "an unknown tag", Settings(PrintsWarningsErrors), "nobody", "Information: hi" },
        { "an unknown tag when those are hidden", Settings(PrintsWarningsErrors, untagged: false), "nobody", "" },
        { "information switched off", Settings(WarningsErrors), "session", "" },
        { "breadcrumbs whatever the mode", Settings(Errors, breadcrumbs: true), "session", "breadcrumb: [session] hi" },
        { "everything forced to the console", Settings(Errors, all: true, breadcrumbs: true), "lobby", "Information: [lobby] hi" },
    };

    [Theory, MemberData(nameof(Routes))]
    public void InformationGoesWhereTheSettingsSay(string why, LogSettings settings, string tag, string expected)
    {
        Log.LogSettings = settings;
        Log.Print("hi", tag);
        // Joining the whole list makes a surplus line on another output fail too, and the message
        // names the row.
        Assert.True(expected == string.Join(";", _seen), $"{why}: {string.Join(";", _seen)}");
    }

    [Fact]
    public void EveryChannelOfTheClientHasAName()
    {
        // Collects the constants called LogTag from the types of the client's assembly. Raw
        // constant values are read from metadata, so no static constructor has to run.
        var channels = typeof(Source.Core.App).Assembly.GetTypes()
            .SelectMany(type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            .Where(field => field is { IsLiteral: true, Name: "LogTag" }).Select(field => (string)field.GetRawConstantValue()!).ToList();
        // Without this an empty list would let the next check pass.
        Assert.NotEmpty(channels);
        Assert.DoesNotContain(channels, channel => !Log.DoesLogTagExist(channel));
    }

    [Fact]
    public void ErrorsAndTracesAreNeverLost()
    {
        // The strictest settings: the warning is dropped although its tag is listed, but the error
        // passes with an unlisted tag and also reaches the crash output. A null error becomes
        // empty text. A trace without a tag only goes to the report, one with a tag also writes an
        // error line, and equal type and text are written once.
        Log.LogSettings = Settings(Errors, untagged: false);
        Log.Warning("hidden", "session");
        Log.Error("broken", "lobby");
        Log.Error(null);
        Log.Trace("type", "text");
        Log.Trace("same", "same", "session");
        Log.Trace("type", "text", "session");
        Assert.Equal(
            ["Error: [lobby] broken", "crash: broken|broken", "Error: ", "crash: |", "report: type|text",
                "Error: [session] same", "report: same|same", "Error: [session] type - text", "report: type|text"],
            _seen);
    }

    [Fact]
    public void RichLinesCarryColourAndWeight()
    {
        // 0.5 * 255 is 127.5, which rounds to 128 or hex 80. The prefix is shown in place of the
        // name.
        var tag = new LogTag { name = "shop", prefix = "Shop!", prefixColor = new(1, 0.5f, 0, 1) };
        Assert.Equal("<b><color=#FF8000FF>[Shop!]</color></b>", tag.GetPrefixString(true));
        // The colour of RndCol is left open; only its six digits without alpha are checked.
        Assert.Matches("^<color=#[0-9A-F]{6}>x</color>$", Log.RndCol("x"));
    }
}

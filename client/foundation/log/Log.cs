using Newtonsoft.Json;

namespace TavoNative;

/// <summary>The one log facility of the client: tagged console lines, breadcrumbs and crash reports.</summary>
/// <remarks>Texts pass unchanged, so callers mask passwords, tokens and e-mail addresses before they log.</remarks>
public static class Log
{
    public static LogSettings LogSettings { get; set; } = new();

    /// <summary>Crash log: message type and description.</summary>
    public static Action<string, string>? CrashlyticsTraceImpl { get; set; }

    /// <summary>Error reports: message type and description.</summary>
    public static Action<string, string>? BugsnagTraceImpl { get; set; }

    /// <summary>Breadcrumbs: message and metadata.</summary>
    public static Action<string, Dictionary<string, object?>?>? BreadcrumbTraceImpl { get; set; }

    /// <summary>Breadcrumbs, and reports that the console doesn't show: message and metadata. Beside the services above, whichever there are.</summary>
    public static event Action<string, Dictionary<string, object?>?>? Noted;

    public static LogTag[] LogTags => LogTag.Known;

    /// <summary>Plain lines for builds; else lines carry colours and bold text for a console that shows them.</summary>
    public static bool IsBuild { get; set; } = true;

    public static string UnicornPrefix { get; } = string.Concat("[UNICORN]".Select(letter => RndCol(letter.ToString())));

    public static void Print(object? message, string? tag = null) => Print(message, null, tag);

    public static void Print(object? message, object? context, string? tag)
    {
        if (WantsInformation(tag)) Inform(FormatMessage(message, tag), context);
    }

    public static void PrintJson(object? obj, string? tag = null)
    {
        if (WantsInformation(tag)) Print(JsonConvert.SerializeObject(obj, Formatting.Indented), tag);
    }

    public static void Unicorn(object? message, string? tag = null) => Unicorn(message, null, tag);

    public static void Unicorn(object? message, object? context, string? tag)
    {
        if (!WantsInformation(tag)) return;
        var line = IsBuild ? $"[UNICORN] {message}" : $"<b>{UnicornPrefix} {message}</b>";
        Inform(GoesToBreadcrumbs ? FormatMessage(line, tag) : line, context);
    }

    public static void Warning(object? message, string? tag = null) => Warning(message, null, tag);

    public static void Warning(object? message, object? context, string? tag)
    {
        if (LogSettings.forceShowAll || LogSettings.logTypeMode != LogSettings.LogMode.Errors)
            Write(LogLevel.Warning, FormatMessage(message, tag), context);
    }

    public static void Error(object? message, string? tag = null) => Error(message, null, tag);

    public static void Error(object? message, object? context, string? tag)
    {
        Write(LogLevel.Error, FormatMessage(message, tag), context);
        var text = message?.ToString() ?? "";
        TraceCrashlytics(text, text);
    }

    /// <summary>Sends an error report; the console shows it only when a tag is given.</summary>
    public static void Trace(string? messageType, string? messageDescription, string? tag = null, object? context = null)
    {
        messageType ??= "";
        messageDescription ??= "";
        if (tag != null)
        {
            var line = messageType == messageDescription ? messageDescription : $"{messageType} - {messageDescription}";
            Write(LogLevel.Error, FormatMessage(line, tag), context);
        }
        else Noted?.Invoke($"{messageType} - {messageDescription}", null);
        BugsnagTraceImpl?.Invoke(messageType, messageDescription);
    }

    public static void TraceCrashlytics(string? messageType, string? messageDescription) =>
        CrashlyticsTraceImpl?.Invoke(messageType ?? "", messageDescription ?? "");

    public static void Breadcrumb(string? messageType, Dictionary<string, object?>? metadata = null)
    {
        BreadcrumbTraceImpl?.Invoke(messageType ?? "", metadata);
        Noted?.Invoke(messageType ?? "", metadata);
    }

    public static bool DoesLogTagExist(string? tag) => GetLogTag(tag) != null;

    public static LogTag? GetLogTag(string? tag) =>
        tag == null ? null : Array.Find(LogTags, known => known.name.Equals(tag, StringComparison.OrdinalIgnoreCase));

    public static bool ShouldLogTagDisplay(string? tag) =>
        tag != null && DoesLogTagExist(tag) ? LogSettings.HasTag(tag) : LogSettings.showUntaggedLogs;

    public static object FormatMessage(object? message, string? tag)
    {
        message ??= "";
        if (GetLogTag(tag) is not { } known) return message;
        if (IsBuild) return $"{known.GetPrefixString(false)} {message}";
        var line = $"{known.GetPrefixString(true)} {message}";
        return known.allBold ? $"<b>{line}</b>" : line;
    }

    /// <summary>Wraps a text in a random bright colour.</summary>
    public static string RndCol(string text)
    {
        var hue = Random.Shared.NextSingle() * 6;
        float Part(float offset) => Math.Clamp(MathF.Abs((hue + offset) % 6 - 3) - 1, 0, 1);
        return $"<color={new Color(Part(0), Part(4), Part(2)).ToString()[..7]}>{text}</color>";
    }

    // Asked first, so that a hidden line costs no text.
    private static bool WantsInformation(string? tag) =>
        LogSettings.forceShowAll
        || (LogSettings.printsToBreadcrumbs || LogSettings.logTypeMode == LogSettings.LogMode.PrintsWarningsErrors)
            && ShouldLogTagDisplay(tag);

    private static bool GoesToBreadcrumbs => LogSettings.printsToBreadcrumbs && !LogSettings.forceShowAll;

    private static void Inform(object line, object? context)
    {
        if (GoesToBreadcrumbs) Breadcrumb(line.ToString());
        else Write(LogLevel.Information, line, context);
    }

    private static void Write(LogLevel level, object line, object? context) => LogConsole.Write(level, line.ToString() ?? "", context);
}

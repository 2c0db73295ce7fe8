/*
 * Keeps a crash log on the device. Start takes the function that reads the game's status, looks
 * for an earlier run that never ended, and listens for caught errors, unhandled ones and the end
 * of the process. These errors and those given to Notify go through Report, which adds the player
 * and the status. Breadcrumbs go to the same file and so stand above the error they led to.
 */
using Source.Core.Network;

namespace Source.Core.Frameworks;

/// <summary>Writes reports, and the breadcrumbs that lead to them, to "crashes.log".</summary>
internal sealed class LocalErrorReports : IErrorReportService
{
    private readonly ServiceFile _file = new("crashes");
    private readonly RunMark _mark = new();
    /// <summary>
    /// Yields nothing until Start brings the real one, so a report before that carries no status.
    /// </summary>
    private Func<Dictionary<string, string>> _readStatus = static () => [];
    private string _user = "nobody";
    private bool _isStarted;

    public void Start(Func<Dictionary<string, string>> status)
    {
        _readStatus = status;
        // Begin reads the old mark and sets the new one. It is asked before the line of the new
        // start is written, so that KILLED stands right below the last lines of the lost run. A
        // second Start finds its own process alive and gets null.
        if (_mark.Begin() is { } lost)
            _file.Write($"KILLED The program that began at {lost.Began} ended without a farewell: it was killed, or broke down. Its last lines are above.");
        _file.Write("---- The program starts.");
        // A second Start must not add the handlers again, or each error would be written twice.
        if (_isStarted) return;
        _isStarted = true;
        LogConsole.ExceptionCaught += (error, about) => Report("ERROR", error, about?.ToString() ?? "");
        AppDomain.CurrentDomain.UnhandledException += (_, end) =>
        {
            Report("CRASH", (Exception)end.ExceptionObject, "the end of the program");
            LineFile.WriteAll();
            // The crash is in the log already; a mark left behind would make the next start report
            // this run as killed too.
            _mark.End();
        };
        // A killed process does not raise this event, so its mark stays for the next start to
        // find.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => _mark.End();
    }

    public void Notify(Exception error, string context, string groupingHash) => Report("REPORT", error, context);
    public void LeaveBreadcrumb(string message, Dictionary<string, object?>? metadata) => _file.Write("· " + message, metadata);
    public void SetUser(string id, string email, string name) => _user = $"{id} {name}";

    private void Report(string kind, Exception error, string context)
    {
        var status = ReadStatus();
        // Write adds the braces with the facts only when there are some, so the word "Status" is
        // left out along with them.
        _file.Write($"{kind} {context}: {Secrets.Describe(error)} | player {_user}{(status.Count > 0 ? " | Status" : "")}", status, joinsRepeats: true);
    }

    /// <summary>Errors come from any thread and in any state of the game: a report goes out with what can be read.</summary>
    private Dictionary<string, string> ReadStatus()
    {
        try
        {
            return _readStatus();
        }
        catch (Exception e)
        {
            // The failure itself becomes the one entry of the status, so the error being reported
            // is not lost.
            return new() { ["unreadable"] = e.Message };
        }
    }
}

/*
 * Starts a backend from command-line words and keeps it running until SIGINT or SIGTERM. Settings
 * go into an options record before the start, while session and player changes wait in a list,
 * because they need a running backend. Once started, the backend gets these changes in the order
 * typed, and only then is its address printed. The exit code is 2 for a command line that can't be
 * read, 1 for a failed start and 0 after a signal.
 */
using System.Data.Common;
using System.Runtime.InteropServices;
using Backend.Core;

const string Help = """
    Runs the Pellora backend alone, for any number of clients.

      --port <number>          default 8360; 0 takes any free one
      --address <ip>           default 127.0.0.1; 0.0.0.0 lets other machines in
      --host <name>            a name by which clients call it, where that is not the machine's own
      --data <folder>          where players are kept; default pellora/backend below your application data
      --content <folder>       the built content that clients download
      --games <number>         how many games the lobby offers; default 60
      --day <time>             how long a day lasts, for example 3m; default 24h
      --event <name>           runs this event now, whatever the timetable says; for several say it again
      --level <number>         new players begin at this level, with all that it opens
      --newest <version>       tells older clients of it, for example 1.2.0; with "1.2.0!" they must fetch it
      --fault "<path> <what>"  misbehaves, for example "heartbeat delay=2000 times=1"; see docs/backend.md
      --expire-sessions        ends all sessions
      --ban <player>           by id or name; --pardon lets him back in, --delete removes him
    """;

// DoNotVerify yields the application data path even where that folder does not exist yet; without
// it the result would be empty and the data folder relative.
var options = new BackendOptions
{
    Port = 8360,
    DataFolder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "pellora", "backend"),
    Log = Console.WriteLine,
};
var changes = new List<Action<LocalBackend>>();
try
{
    var words = new Queue<string>(args);
    while (words.TryDequeue(out var word))
    {
        // Each option replaces the record with a changed copy, so of "--port 1 --port 2" the 2
        // stays. Hosts, events and faults are appended to their lists instead, and add up.
        switch (word)
        {
            case "--port": options = options with { Port = Number() }; break;
            case "--address": options = options with { Address = Next() }; break;
            case "--host": options = options with { HostNames = [.. options.HostNames, Next()] }; break;
            case "--data": options = options with { DataFolder = Next() }; break;
            case "--content": options = options with { ContentFolder = Next() }; break;
            case "--games": options = options with { GameCount = Number() }; break;
            case "--day": options = options with { Day = BackendOptions.ReadTime(Next()) }; break;
            case "--event": options = options with { Events = [.. options.Events, Next()] }; break;
            case "--level": options = options with { FirstLevel = Number() }; break;
            case "--newest": options = options with { Newest = BackendOptions.ReadVersion(Next()) }; break;
            case "--fault": options = options with { Faults = [.. options.Faults, Fault.Parse(Next())] }; break;
            case "--expire-sessions": changes.Add(backend => backend.ExpireSessions()); break;
            case "--ban": ChangeStatus(Next(), PlayerStatus.Banned); break;
            case "--pardon": ChangeStatus(Next(), PlayerStatus.Active); break;
            case "--delete": Change(Next(), (backend, player) => backend.Delete(player.Id)); break;
            default: throw new FormatException($"\"{word}\" is unknown.");
        }

        // Takes the following word whatever it looks like: "--data --games" makes "--games" the
        // folder. The message names the option, since word still holds it.
        string Next() => words.TryDequeue(out var value) ? value : throw new FormatException($"{word} needs a value.");
        // Zero passes, as "--port 0" needs; "-1" and "abc" end in the help text.
        int Number() => int.TryParse(Next(), out var number) && number >= 0 ? number : throw new FormatException($"{word} needs a number.");
    }
}
catch (FormatException e)
{
    Console.Error.WriteLine($"{e.Message}\n\n{Help}");
    return 2;
}

LocalBackend backend;
try
{
    backend = await LocalBackend.StartAsync(options);
}
catch (Exception e) when (e is IOException or UnauthorizedAccessException or DbException or FormatException or ArgumentException)
{
    Console.Error.WriteLine($"The backend could not start: {e.Message}");
    return 1;
}
// Disposed last, as usings unwind in reverse: both signal handlers are gone by then, so a second
// Ctrl+C during the shutdown is no longer held back by Stop.
await using var _ = backend;
foreach (var change in changes) change(backend);
Console.WriteLine($"The backend runs at {backend.Address} until Ctrl+C.");

var end = new TaskCompletionSource();
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
await end.Task;
return 0;

void Stop(PosixSignalContext signal)
{
    signal.Cancel = true; // the end is ours: first the server, then the program
    // A second signal may come before the handlers are gone; SetResult would throw then.
    end.TrySetResult();
}

void ChangeStatus(string name, PlayerStatus status) =>
    Change(name, (backend, player) => backend.Change(player.Id, changed => changed.Status = status));

// The name is looked up when the change runs, not when it is read. An unknown one is only
// reported, and the backend runs on.
void Change(string name, Action<LocalBackend, Player> change) => changes.Add(backend =>
{
    if (backend.FindPlayer(name) is { } player) change(backend, player);
    else Console.Error.WriteLine($"There is no player \"{name}\".");
});

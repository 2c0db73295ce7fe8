using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;
using System.IO.Pipes;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>One running browser with a profile of its own, which goes with it. No port is opened: commands go through pipes.</summary>
internal sealed partial class BrowserProcess
{
    private const string ProfileName = "pageview-";

    /// <summary>The path of a socket has 107 letters at most. The name of a profile takes 29 of them, and the browser adds 45.</summary>
    private const int LongestHome = 107 - 29 - 45;

    /// <summary>Marks of the lines in which a browser says why it can't run. Its other errors, such as that of a missing bus, don't stop it.</summary>
    private static readonly string[] Reasons = [":FATAL:", "No usable sandbox", "error while loading shared libraries"];
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3), PatienceWithHelpers = TimeSpan.FromMinutes(1);
    private static readonly ConcurrentDictionary<BrowserProcess, bool> Running = new();
    private static readonly Lock Door = new();
    private static bool _isPrepared;

    private readonly Process _process;
    private readonly string _profile;

    /// <summary>Ends with the last helper, which may write for a moment longer than the browser runs; holds the last reason to end that was written.</summary>
    private readonly Task<string> _helpers;
    private readonly Lock _gate = new();
    private Task? _end;

    private BrowserProcess(Process process, string profile, DevTools tools, Task<string> helpers)
    {
        (_process, _profile, Tools, _helpers) = (process, profile, tools, helpers);
        Exited = process.WaitForExitAsync();
        Running[this] = true;
    }

    /// <summary>Whether the program is ending, and all browsers with it.</summary>
    public static bool AreClosed { get; private set; }

    public DevTools Tools { get; }
    public int Id => _process.Id;

    /// <summary>Ends with the process, whatever the reason.</summary>
    public Task Exited { get; }

    /// <summary>The folder of all profiles: the one for temporary files, unless its name is too long for the sockets in a profile.</summary>
    public static string Home => OperatingSystem.IsLinux() && Encoding.UTF8.GetByteCount(Path.GetTempPath()) > LongestHome ? "/tmp" : Path.GetTempPath();

    /// <summary>A folder for everything that one browser writes; it bears the number of the client that made it.</summary>
    public static string MakeProfile()
    {
        if (!_isPrepared)
        {
            _isPrepared = true;
            DeleteOldProfiles();
            AppDomain.CurrentDomain.ProcessExit += (_, _) => EndAll();
        }
        var profile = Path.Combine(Home, $"{ProfileName}{Environment.ProcessId}-{Path.GetRandomFileName()}");
        return WhileOpen(() => (OperatingSystem.IsWindows()
            ? Directory.CreateDirectory(profile)
            : Directory.CreateDirectory(profile, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute)).FullName);
    }

    /// <summary>What begins while the program ends would stay behind.</summary>
    private static T WhileOpen<T>(Func<T> begin)
    {
        lock (Door) return AreClosed ? throw new BrowserException("The program is ending.") : begin();
    }

    public static BrowserProcess Start(string program, string profile, IEnumerable<string> switches, string? waylandDisplay)
    {
        var start = new ProcessStartInfo { UseShellExecute = false };
        // Whatever the page does, no window may open beside the client's.
        start.Environment.Remove("DISPLAY");
        start.Environment.Remove("WAYLAND_DISPLAY");
        if (waylandDisplay != null) start.Environment["WAYLAND_DISPLAY"] = waylandDisplay;
        // It leaves some of its files behind. These go with the profile.
        if (OperatingSystem.IsLinux()) start.Environment["TMPDIR"] = profile;
        string[] all = ["--user-data-dir=" + profile, .. switches];
        return WhileOpen(() => OperatingSystem.IsWindows() ? StartOnWindows(program, profile, all, start) : StartOnUnix(program, profile, all, start));
    }

    /// <summary>
    /// The browser wants its commands at handle 3 and answers at handle 4; a shell moves them there and becomes the browser. Its
    /// helpers share the handle for errors: that closes with the last of them.
    /// </summary>
    private static BrowserProcess StartOnUnix(string program, string profile, string[] switches, ProcessStartInfo start)
    {
        start.FileName = "/bin/sh";
        (start.RedirectStandardInput, start.RedirectStandardOutput, start.RedirectStandardError) = (true, true, true);
        foreach (var argument in (string[])["-c", "exec \"$0\" \"$@\" 3<&0 4>&1 </dev/null >/dev/null", program, "--remote-debugging-pipe", .. switches])
            start.ArgumentList.Add(argument);
        var process = Process.Start(start)!;
        var errors = process.StandardError;
        var helpers = Task.Factory.StartNew(() => ReadReason(errors), TaskCreationOptions.LongRunning);
        return new BrowserProcess(process, profile, new DevTools(process.StandardInput.BaseStream, process.StandardOutput.BaseStream), helpers);
    }

    private static string ReadReason(StreamReader errors)
    {
        string reason = "";
        while (errors.ReadLine() is { } line)
            if (Reasons.Any(line.Contains)) reason = line;
        return reason;
    }

    private static BrowserProcess StartOnWindows(string program, string profile, string[] switches, ProcessStartInfo start)
    {
        var commands = new AnonymousPipeServerStream(PipeDirection.Out, HandleInheritability.Inheritable);
        var answers = new AnonymousPipeServerStream(PipeDirection.In, HandleInheritability.Inheritable);
        start.FileName = program;
        start.ArgumentList.Add("--remote-debugging-pipe");
        start.ArgumentList.Add($"--remote-debugging-io-pipes={commands.GetClientHandleAsString()},{answers.GetClientHandleAsString()}");
        foreach (var argument in switches) start.ArgumentList.Add(argument);
        var process = Process.Start(start)!;
        // Else the pipes stay open when the browser ends.
        commands.DisposeLocalCopyOfClientHandle();
        answers.DisposeLocalCopyOfClientHandle();
        return new BrowserProcess(process, profile, new DevTools(commands, answers), Task.FromResult(""));
    }

    /// <summary>Why it ended by itself, as it says: a library or its sandbox is missing. Nothing while it runs.</summary>
    public async Task<string> ReadComplaintAsync()
    {
        await Task.WhenAny(_helpers, Task.Delay(Patience));
        // In front stand process, time and place in its code.
        return _helpers.IsCompletedSuccessfully ? _helpers.Result[(_helpers.Result.IndexOf("] ", StringComparison.Ordinal) + 1)..].Trim() : "";
    }

    /// <summary>Ends the browser and deletes its profile. Nothing of it is left when the task ends.</summary>
    public Task EndAsync()
    {
        lock (_gate) return _end ??= Task.Run(RunEndAsync);
    }

    private async Task RunEndAsync()
    {
        Tools.Post("Browser.close");
        if (await Task.WhenAny(Exited, Task.Delay(Patience)) != Exited) Kill();
        await Exited;
        Tools.Dispose();
        // What they write later would make the folder anew.
        await Task.WhenAny(_helpers, Task.Delay(PatienceWithHelpers));
        for (int i = 0; i < 200 && !TryDelete(_profile); i++) await Task.Delay(50);
        _process.Dispose();
        Running.TryRemove(this, out _);
    }

    /// <summary>
    /// Its helpers follow by themselves. Killing them one by one would first freeze the browser, for good if the program ended meanwhile.
    /// </summary>
    private void Kill()
    {
        try
        {
            _process.Kill();
        }
        catch (Exception e) when (e is InvalidOperationException or Win32Exception)
        {
            // It was faster.
        }
    }

    /// <summary>The program ends: nobody stays behind.</summary>
    private static void EndAll()
    {
        lock (Door) AreClosed = true;
        Task.WaitAll([.. Running.Keys.Select(browser => browser.EndAsync())], 2 * Patience);
        DeleteOldProfiles();
    }

    /// <summary>What clients left behind that were killed. Others may be running at this moment.</summary>
    private static void DeleteOldProfiles()
    {
        foreach (var folder in Directory.EnumerateDirectories(Home, ProfileName + "*"))
        {
            var parts = Path.GetFileName(folder).Split('-');
            if (!int.TryParse(parts[1], out int owner) || owner != Environment.ProcessId && IsRunning(owner)) continue;
            TryDelete(folder);
        }
    }

    private static bool IsRunning(int id)
    {
        try
        {
            using var process = Process.GetProcessById(id);
            return !process.HasExited;
        }
        catch (Exception e) when (e is ArgumentException or Win32Exception)
        {
            // Gone; or its number was given anew, and Windows tells nothing about a process of somebody else.
            return false;
        }
    }

    private static bool TryDelete(string folder)
    {
        try
        {
            Directory.Delete(folder, recursive: true);
            return true;
        }
        catch (DirectoryNotFoundException)
        {
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>The system refuses the browser's sandbox to the administrator, and only to him.</summary>
    public static bool MustRunWithoutSandbox => OperatingSystem.IsLinux() && UserId() == 0;

    [LibraryImport("libc", EntryPoint = "geteuid")]
    private static partial uint UserId();
}

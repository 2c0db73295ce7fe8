using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using Xunit.Sdk;

namespace Tests.Run;

/// <summary>
/// Runs tests in several processes at once; each gets the next test when it is done with one. When a process breaks down or
/// hangs, its test has failed and another goes on.
/// </summary>
internal sealed class TestRun
{
    /// <summary>So few tests are not worth another process.</summary>
    private const int TestsPerProcess = 5;

    private const int LongestTest = 300, LongestEnd = 30;

    private static readonly string TimesFile = Path.Combine(AppContext.BaseDirectory, "times.txt");

    /// <summary>Those that took longest the last time stand first.</summary>
    private readonly LinkedList<IXunitTestCase> _waiting;
    private readonly ConcurrentDictionary<string, double> _times = new(ReadTimes());
    /// <summary>Everything that tests, and the programs that they start, write beside their work. What is left there at the end is nobody's.</summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-run-").FullName;
    private int _passed, _failed, _skipped;

    private TestRun(List<IXunitTestCase> tests) => _waiting = new(tests.OrderByDescending(test => _times.GetValueOrDefault(test.DisplayName, double.MaxValue)));

    public static int Start(string[] arguments)
    {
        List<IXunitTestCase> tests;
        try
        {
            tests = arguments switch
            {
                [] => TestCases.Find(),
                ["--filter", var filter] when TestFilter.Read(filter) is var isWanted => TestCases.Find().FindAll(test => isWanted(test)),
                _ => throw new FormatException("./test runs all tests, ./test --filter NAME those whose full name contains that; \"A|B\" chooses both."),
            };
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        var run = new TestRun(tests);
        if (arguments is []) run.ForgetOldTests(tests);
        return run.Run(tests.Count).GetAwaiter().GetResult();
    }

    private void ForgetOldTests(List<IXunitTestCase> tests)
    {
        foreach (var name in _times.Keys.Except(tests.Select(test => test.DisplayName))) _times.TryRemove(name, out _);
    }

    private async Task<int> Run(int count)
    {
        var clock = Stopwatch.StartNew();
        var most = int.TryParse(Environment.GetEnvironmentVariable("TESTERS"), out var wanted) ? wanted : Environment.ProcessorCount;
        await Task.WhenAll(Enumerable.Range(0, Math.Clamp((count + TestsPerProcess - 1) / TestsPerProcess, 1, Math.Max(1, most))).Select(index => Task.Run(() => Share(takesSlow: index % 2 == 0))));
        WriteTimes();
        ClearUp();
        if (count == 0) Console.WriteLine("No test has such a name.");
        // Where nothing ran, nothing is known to work.
        var isGood = _failed == 0 && _passed > 0;
        Console.WriteLine($"{(isGood ? "Passed" : "Failed")}!  - Failed: {_failed}, Passed: {_passed}, Skipped: {_skipped}, Total: {_failed + _passed + _skipped}, Duration: {clock.Elapsed.TotalSeconds:0} s");
        return isGood ? 0 : 1;
    }

    /// <summary>Every other process begins with the quick ones: else all browsers would start at once. So the last ones are neither, and all end together.</summary>
    private IXunitTestCase? Take(bool slow)
    {
        lock (_waiting)
        {
            if ((slow ? _waiting.First : _waiting.Last) is not { } next) return null;
            _waiting.Remove(next);
            return next.Value;
        }
    }

    private async Task Share(bool takesSlow)
    {
        var test = Take(takesSlow);
        while (test != null)
        {
            var start = new ProcessStartInfo(Environment.ProcessPath!, [typeof(TestRun).Assembly.Location, Tester.Argument]) { RedirectStandardInput = true, RedirectStandardOutput = true };
            foreach (var name in new[] { "TMPDIR", "TMP" }) start.Environment[name] = _folder;
            using var process = Process.Start(start)!;
            var end = process.WaitForExitAsync();
            var (before, isBuried) = ("none", false);
            for (; !isBuried && test != null; test = Take(takesSlow))
            {
                var time = Stopwatch.StartNew();
                var outcome = await Ask(process, end, test);
                Note(test.DisplayName, outcome ?? await Bury(process, end, before), time.Elapsed.TotalSeconds);
                (before, isBuried) = (test.DisplayName, outcome == null);
            }
            if (isBuried) continue;
            process.StandardInput.Close();
            var last = await Bury(process, end, before);
            if (process.ExitCode != 0) Note("the end of a process", last, 0);
        }
    }

    /// <returns>None when the process breaks down or hangs.</returns>
    private static async Task<Outcome?> Ask(Process process, Task end, IXunitTestCase test)
    {
        var answer = Exchange(process, $"{test.TestMethod.TestClass.Class.Name} {test.UniqueID}");
        await WaitFor(Task.WhenAny(answer, end), LongestTest);
        return answer.IsCompleted ? await answer : null;
    }

    private static async Task WaitFor(Task work, int seconds)
    {
        using var over = new CancellationTokenSource();
        await Task.WhenAny(work, new Patience(seconds).EndAsync(over.Token));
        await over.CancelAsync();
    }

    private static async Task<Outcome?> Exchange(Process process, string question)
    {
        try
        {
            await process.StandardInput.WriteLineAsync(question);
            while (await process.StandardOutput.ReadLineAsync() is { } line)
                if (line.IndexOf(Tester.Mark, StringComparison.Ordinal) is >= 0 and var begin) return JsonSerializer.Deserialize<Outcome>(line[(begin + Tester.Mark.Length)..]);
            return null;
        }
        catch (IOException)
        {
            return null; // nobody listens any more
        }
    }

    private static async Task<Outcome> Bury(Process process, Task end, string before)
    {
        // Who has closed his door ends by himself in a moment.
        await WaitFor(end, LongestEnd);
        var isHanging = !end.IsCompleted;
        if (isHanging) process.Kill(entireProcessTree: true);
        await end;
        var how = isHanging ? "It hung" : $"Its process broke down with code {process.ExitCode}";
        return new Outcome(0, 0, [$"{how}. The test before it there: {before}."]);
    }

    private void Note(string name, Outcome outcome, double seconds)
    {
        _times[name] = seconds;
        Interlocked.Add(ref _passed, outcome.Passed);
        Interlocked.Add(ref _skipped, outcome.Skipped);
        if (outcome.Failures.Count == 0) return;
        Interlocked.Increment(ref _failed);
        Console.WriteLine($"Failed {name} [{seconds:0.0} s]\n  {string.Join('\n', outcome.Failures).ReplaceLineEndings("\n  ")}\n");
    }

    private void ClearUp()
    {
        try
        {
            Directory.Delete(_folder, recursive: true);
        }
        catch (IOException)
        {
            // Something that a test has left behind still writes there.
        }
    }

    private static Dictionary<string, double> ReadTimes() => !File.Exists(TimesFile) ? [] : File.ReadLines(TimesFile).Select(line => line.Split(' ', 2))
        .GroupBy(line => line[1], line => double.Parse(line[0], CultureInfo.InvariantCulture)).ToDictionary(line => line.Key, line => line.Last());

    /// <summary>The slowest stand first, for whoever wants to know.</summary>
    private void WriteTimes()
    {
        // Another run may read or write it at this moment.
        var own = $"{TimesFile}.{Environment.ProcessId}";
        File.WriteAllLines(own, _times.OrderByDescending(time => time.Value)
            .Select(time => string.Create(CultureInfo.InvariantCulture, $"{time.Value:0.00} {time.Key.ReplaceLineEndings(" ")}")));
        File.Move(own, TimesFile, overwrite: true);
    }
}

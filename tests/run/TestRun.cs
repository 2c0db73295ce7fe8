using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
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

    private static readonly string TimesFile = Path.Combine(AppContext.BaseDirectory, "times.txt");

    /// <summary>Those that took longest the last time stand first.</summary>
    private readonly LinkedList<IXunitTestCase> _waiting;
    private readonly ConcurrentDictionary<string, double> _times = new(ReadTimes());
    /// <summary>Everything that tests, and the programs that they start, write beside their work. What is left there at the end is nobody's.</summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("pellora-run-").FullName;
    /// <summary>Also the lock for whoever begins a process or tells how a test ended.</summary>
    private readonly HashSet<TesterProcess> _testers = [];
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
                ["--filter", var filter] => Choose(TestFilter.Read(filter)),
                _ => throw new FormatException("./test runs all tests, ./test --filter NAME those whose full name contains that; \"A|B\" chooses both."),
            };
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        if (tests.Count == 0) return 1;
        var run = new TestRun(tests);
        if (arguments is []) run.ForgetOldTests(tests);
        return run.Run(tests.Count).GetAwaiter().GetResult();
    }

    private static List<IXunitTestCase> Choose(List<TestFilter> choices)
    {
        var tests = TestCases.Find();
        // With a slip in one name the others alone would look like all.
        foreach (var choice in choices.Where(choice => !tests.Exists(choice.Fits))) Console.WriteLine($"No test fits \"{choice.Text}\".");
        return tests.FindAll(test => choices.Exists(choice => choice.Fits(test)));
    }

    private void ForgetOldTests(List<IXunitTestCase> tests)
    {
        foreach (var name in _times.Keys.Except(tests.Select(test => test.DisplayName))) _times.TryRemove(name, out _);
    }

    private async Task<int> Run(int count)
    {
        var clock = Stopwatch.StartNew();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
        using var termination = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
        var most = int.TryParse(Environment.GetEnvironmentVariable("TESTERS"), out var wanted) ? wanted : Environment.ProcessorCount;
        await Task.WhenAll(Enumerable.Range(0, Math.Clamp((count + TestsPerProcess - 1) / TestsPerProcess, 1, Math.Max(1, most)))
            .Select(index => Task.Run(() => Share(takesSlow: index % 2 == 0))));
        WriteTimes();
        ClearUp();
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
            using var tester = Begin();
            for (; !tester.IsGone && test != null; test = Take(takesSlow))
            {
                var time = Stopwatch.StartNew();
                Note(test.DisplayName, await tester.Run(test), time.Elapsed.TotalSeconds);
            }
            if (await tester.End() is { } failure) Note("the end of a process", failure, 0);
            lock (_testers) _testers.Remove(tester);
        }
    }

    private TesterProcess Begin()
    {
        lock (_testers)
        {
            var tester = new TesterProcess(_folder);
            _testers.Add(tester);
            return tester;
        }
    }

    /// <summary>Whoever stops the run stops what it has started, too. The lock stays: nothing begins or is told any more.</summary>
    private void Stop(PosixSignalContext signal)
    {
        Monitor.Enter(_testers);
        foreach (var tester in _testers) tester.Kill();
        ClearUp();
        Environment.Exit(128 + (signal.Signal == PosixSignal.SIGINT ? 2 : 15));
    }

    private void Note(string name, Outcome outcome, double seconds)
    {
        _times[name] = seconds;
        lock (_testers)
        {
            _passed += outcome.Passed;
            _skipped += outcome.Skipped;
            if (outcome.Failures.Count == 0) return;
            _failed++;
            Console.WriteLine($"Failed {name} [{seconds:0.0} s]\n  {string.Join('\n', outcome.Failures).ReplaceLineEndings("\n  ")}\n");
        }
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

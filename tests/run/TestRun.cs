using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using Xunit.Sdk;

namespace Tests.Run;

/// <summary>
/// Runs tests in several processes at once; each gets the next test when it is done with one. Those that took longest the last
/// time come first, so that all end together. When a process breaks down or hangs, its test has failed and another goes on.
/// </summary>
internal sealed class TestRun
{
    /// <summary>So few tests are not worth another process.</summary>
    private const int TestsPerProcess = 5;

    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    private static readonly string TimesFile = Path.Combine(AppContext.BaseDirectory, "times.txt");

    private readonly ConcurrentQueue<IXunitTestCase> _waiting;
    private readonly ConcurrentDictionary<string, double> _times = new(ReadTimes());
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
        return new TestRun(tests).Run(tests.Count).GetAwaiter().GetResult();
    }

    private async Task<int> Run(int count)
    {
        var clock = Stopwatch.StartNew();
        var most = int.TryParse(Environment.GetEnvironmentVariable("TESTERS"), out var wanted) ? wanted : Environment.ProcessorCount;
        await Task.WhenAll(Enumerable.Range(0, Math.Clamp((count + TestsPerProcess - 1) / TestsPerProcess, 1, Math.Max(1, most))).Select(_ => Task.Run(Share)));
        WriteTimes();
        if (count == 0) Console.WriteLine("No test has such a name.");
        // Where nothing ran, nothing is known to work.
        var isGood = _failed == 0 && _passed > 0;
        Console.WriteLine($"{(isGood ? "Passed" : "Failed")}!  - Failed: {_failed}, Passed: {_passed}, Skipped: {_skipped}, Total: {_failed + _passed + _skipped}, Duration: {clock.Elapsed.TotalSeconds:0} s");
        return isGood ? 0 : 1;
    }

    private async Task Share()
    {
        while (!_waiting.IsEmpty)
        {
            using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [typeof(TestRun).Assembly.Location, Tester.Argument]) { RedirectStandardInput = true, RedirectStandardOutput = true })!;
            var before = "none";
            while (_waiting.TryDequeue(out var test))
            {
                var time = Stopwatch.StartNew();
                var outcome = await Ask(process, test, before);
                Note(test.DisplayName, outcome, time.Elapsed.TotalSeconds);
                if (process.HasExited) break;
                before = test.DisplayName;
            }
            if (process.HasExited) continue;
            process.StandardInput.Close();
            await process.WaitForExitAsync();
            if (process.ExitCode != 0) Note("the end of a process", new Outcome(0, 0, [$"It broke down with code {process.ExitCode} after {before}."]), 0);
        }
    }

    private static async Task<Outcome> Ask(Process process, IXunitTestCase test, string before)
    {
        var (end, limit) = (process.WaitForExitAsync(), Task.Delay(Patience));
        var answer = Exchange(process, $"{test.TestMethod.TestClass.Class.Name} {test.UniqueID}");
        await Task.WhenAny(answer, end, limit);
        if (answer.IsCompletedSuccessfully && answer.Result is { } outcome) return outcome;
        await Task.WhenAny(end, limit);
        var isHanging = !process.HasExited;
        if (isHanging) process.Kill(entireProcessTree: true);
        await end;
        var how = isHanging ? $"It did not end within {Patience.TotalMinutes} minutes" : $"Its process broke down with code {process.ExitCode}";
        return new Outcome(0, 0, [$"{how}. The test before it there: {before}."]);
    }

    /// <returns>None when the process ends first.</returns>
    private static async Task<Outcome?> Exchange(Process process, string question)
    {
        try
        {
            await process.StandardInput.WriteLineAsync(question);
            return await process.StandardOutput.ReadLineAsync() is { } answer ? JsonSerializer.Deserialize<Outcome>(answer) : null;
        }
        catch (IOException)
        {
            return null; // nobody listens any more
        }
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

    private static Dictionary<string, double> ReadTimes() => !File.Exists(TimesFile) ? [] : File.ReadLines(TimesFile).Select(line => line.Split(' ', 2))
        .GroupBy(line => line[1], line => double.Parse(line[0], CultureInfo.InvariantCulture)).ToDictionary(line => line.Key, line => line.Last());

    /// <summary>The slowest stand first, for whoever wants to know.</summary>
    private void WriteTimes() => File.WriteAllLines(TimesFile, _times.OrderByDescending(time => time.Value)
        .Select(time => string.Create(CultureInfo.InvariantCulture, $"{time.Value:0.00} {time.Key.ReplaceLineEndings(" ")}")));
}

using System.Diagnostics;
using System.Text.Json;
using Xunit.Sdk;

namespace Tests.Run;

/// <summary>A process that runs one test after the other, as the run sees it.</summary>
internal sealed class TesterProcess : IDisposable
{
    private const int UnusualTest = 60, LongestTest = 300, LongestEnd = 30;

    private readonly Process _process;
    private readonly Task _end, _listening;
    private readonly List<string> _lastWords = [];
    private string _before = "none";

    /// <param name="folder">Stands for the system's temporary folder.</param>
    public TesterProcess(string folder)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [typeof(TesterProcess).Assembly.Location, Tester.Argument])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true,
        };
        foreach (var name in new[] { "TMPDIR", "TMP" }) start.Environment[name] = folder;
        // A protection against injected code that makes compiling slower.
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0";
        _process = Process.Start(start)!;
        _end = _process.WaitForExitAsync();
        _listening = Listen();
    }

    /// <summary>It broke down or hung, and runs no more tests.</summary>
    public bool IsGone { get; private set; }

    public async Task<Outcome> Run(IXunitTestCase test)
    {
        var answer = Ask($"{test.TestMethod.TestClass.Class.Name} {test.UniqueID}");
        var isOver = Task.WhenAny(answer, _end);
        await WaitFor(isOver, UnusualTest);
        if (!isOver.IsCompleted)
        {
            Console.WriteLine($"Still running: {test.DisplayName}. After about {LongestTest / 60} minutes it is stopped and has failed.");
            await WaitFor(isOver, LongestTest - UnusualTest);
        }
        var outcome = answer.IsCompleted ? await answer : null;
        IsGone = outcome == null;
        outcome ??= await Bury();
        _before = test.DisplayName;
        return outcome;
    }

    /// <returns>None when it ends as it should.</returns>
    public async Task<Outcome?> End()
    {
        if (IsGone) return null;
        _process.StandardInput.Close();
        var failure = await Bury();
        return _process.ExitCode == 0 ? null : failure;
    }

    public void Kill() => _process.Kill(entireProcessTree: true);

    public void Dispose() => _process.Dispose();

    private static async Task WaitFor(Task work, int seconds)
    {
        using var over = new CancellationTokenSource();
        await Task.WhenAny(work, new Patience(seconds).EndAsync(over.Token));
        await over.CancelAsync();
    }

    private async Task<Outcome?> Ask(string question)
    {
        try
        {
            await _process.StandardInput.WriteLineAsync(question);
            while (await _process.StandardOutput.ReadLineAsync() is { } line)
                if (line.IndexOf(Tester.Mark, StringComparison.Ordinal) is >= 0 and var begin) return JsonSerializer.Deserialize<Outcome>(line[(begin + Tester.Mark.Length)..]);
            return null;
        }
        catch (IOException)
        {
            return null; // nobody listens any more
        }
    }

    /// <summary>The runtime says there why it breaks down. Programs that a test has started may write there, too, and for longer.</summary>
    private async Task Listen()
    {
        while (await _process.StandardError.ReadLineAsync() is { } line)
            lock (_lastWords) _lastWords.Add(line);
    }

    private async Task<Outcome> Bury()
    {
        // Who has closed his door ends by himself in a moment.
        await WaitFor(_end, LongestEnd);
        var isHanging = !_end.IsCompleted;
        if (isHanging) Kill();
        await _end;
        // Who ends without trouble has no last words.
        if (_process.ExitCode != 0) await WaitFor(_listening, 1);
        var how = isHanging ? "It hung" : $"Its process broke down with code {_process.ExitCode}";
        lock (_lastWords) return new Outcome(0, 0, [string.Join('\n', [$"{how}. The test before it there: {_before}.", .. _lastWords.Where(StackTraces.IsTelling)])]);
    }
}

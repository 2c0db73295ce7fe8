using System.Runtime.InteropServices;
using System.Text.Json;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Tests.Run;

/// <summary>How one test ended. Each of its failures has a text.</summary>
internal sealed record Outcome(int Passed, int Skipped, List<string> Failures);

/// <summary>
/// One of the processes that share a run: the world is one per process, so tests can't share one at the same time. It reads
/// the name of a class and the id of a test, runs that, and writes what came of it.
/// </summary>
internal static class Tester
{
    public const string Argument = "--tester";

    /// <summary>Begins an answer. What else comes that way a library or a program has written that a test has started.</summary>
    public const string Mark = "outcome:";

    public static int Serve()
    {
        var answers = Console.Out;
        // What tests say on the side would hide the failures. Why a process broke down the runtime tells all the same.
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
        // Ctrl+C reaches the whole family; the run ends its testers, and tells no failures any more.
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, signal => signal.Cancel = true);
        var known = new Dictionary<string, List<IXunitTestCase>>();
        while (Console.ReadLine()?.Split(' ') is [var type, var id])
        {
            if (!known.TryGetValue(type, out var cases)) known[type] = cases = TestCases.Find(type);
            var outcome = Run(cases.First(test => test.UniqueID == id));
            answers.WriteLine(Mark + JsonSerializer.Serialize(outcome));
        }
        // Threads that a test has left behind must not keep the program.
        Environment.Exit(0);
        return 0;
    }

    private static Outcome Run(IXunitTestCase test)
    {
        var failures = new Failures();
        using var runner = new XunitTestAssemblyRunner(new TestAssembly(TestCases.Assembly), [test], new NullMessageSink(), failures, new TestCases.Options());
        var sum = runner.RunAsync().GetAwaiter().GetResult();
        return new Outcome(sum.Total - sum.Failed - sum.Skipped, sum.Skipped, failures.Texts);
    }

    private sealed class Failures : LongLivedMarshalByRefObject, IMessageSink
    {
        public List<string> Texts { get; } = [];

        public bool OnMessage(IMessageSinkMessage message)
        {
            if (message is IFailureInformation failure)
                Texts.Add(string.Join('\n', failure.Messages.Select((text, i) => $"{failure.ExceptionTypes[i]}: {text}\n{StackTraces.Shorten(failure.StackTraces[i])}")));
            return true;
        }
    }
}

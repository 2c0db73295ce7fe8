using System.Reflection;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Tests.SharedRun", "Tests")]

namespace Tests;

/// <summary>Lets several processes share one run: each takes the next test that nobody has taken yet. The world is one per process, so they cannot share one.</summary>
/// <remarks>They agree through files in the folder that TESTS_TAKEN names; without it one process runs all.</remarks>
public sealed class SharedRun(IMessageSink sink) : XunitTestFramework(sink)
{
    private static readonly string? Taken = Environment.GetEnvironmentVariable("TESTS_TAKEN");

    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) => new Executor(assembly, SourceInformationProvider, DiagnosticMessageSink);

    private static bool Take(IXunitTestCase test)
    {
        if (Taken == null) return true;
        var mark = Path.Combine(Taken, test.UniqueID);
        if (File.Exists(mark)) return false;
        try
        {
            new FileStream(mark, FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException)
        {
            return false; // another was faster
        }
    }

    private sealed class Executor(AssemblyName assembly, ISourceInformationProvider source, IMessageSink sink) : XunitTestFrameworkExecutor(assembly, source, sink)
    {
        protected override async void RunTestCases(IEnumerable<IXunitTestCase> cases, IMessageSink sink, ITestFrameworkExecutionOptions options)
        {
            using var runner = new Runner(TestAssembly, cases, DiagnosticMessageSink, sink, options);
            await runner.RunAsync();
        }
    }

    private sealed class Runner(ITestAssembly assembly, IEnumerable<IXunitTestCase> cases, IMessageSink diagnostics, IMessageSink sink, ITestFrameworkExecutionOptions options)
        : XunitTestAssemblyRunner(assembly, cases, diagnostics, sink, options)
    {
        protected override async Task<RunSummary> RunTestCollectionAsync(IMessageBus bus, ITestCollection collection, IEnumerable<IXunitTestCase> cases, CancellationTokenSource cancel)
        {
            var sum = new RunSummary();
            foreach (var test in cases)
                if (Take(test)) sum.Aggregate(await base.RunTestCollectionAsync(bus, collection, [test], cancel));
            return sum;
        }
    }
}

using System.Reflection;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Tests.Run;

/// <summary>The tests of this program as the test framework finds them; rows of data are tests of their own.</summary>
internal static class TestCases
{
    public static readonly IReflectionAssemblyInfo Assembly = Reflector.Wrap(typeof(TestCases).Assembly);

    public static List<IXunitTestCase> Find(string? type = null)
    {
        using var found = new Finds();
        using var discoverer = new XunitTestFrameworkDiscoverer(Assembly, new NoSources(), new NullMessageSink());
        if (type == null) discoverer.Find(includeSourceInformation: false, found, new Options());
        else discoverer.Find(type, includeSourceInformation: false, found, new Options());
        found.Finished.WaitOne();
        return found.Cases;
    }

    /// <summary>What others call the full name; the data of a row belong to its display name only.</summary>
    public static string FullName(this ITestCase test) => $"{test.TestMethod.TestClass.Class.Name}.{test.TestMethod.Method.Name}";

    private sealed class Finds : LongLivedMarshalByRefObject, IMessageSink, IDisposable
    {
        public List<IXunitTestCase> Cases { get; } = [];
        public ManualResetEvent Finished { get; } = new(false);

        public bool OnMessage(IMessageSinkMessage message)
        {
            if (message is ITestCaseDiscoveryMessage { TestCase: IXunitTestCase test }) Cases.Add(test);
            if (message is IDiscoveryCompleteMessage) Finished.Set();
            return true;
        }

        public void Dispose() => Finished.Dispose();
    }

    private sealed class NoSources : LongLivedMarshalByRefObject, ISourceInformationProvider
    {
        public ISourceInformation? GetSourceInformation(ITestCase test) => null;

        public void Dispose() { }
    }

    /// <summary>The framework's usual ones.</summary>
    public sealed class Options : ITestFrameworkDiscoveryOptions, ITestFrameworkExecutionOptions
    {
        public TValue GetValue<TValue>(string name) => default!;
        public void SetValue<TValue>(string name, TValue value) => throw new NotSupportedException(name);
    }
}

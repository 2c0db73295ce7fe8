/*
 * Becomes a tester when given only Tester.Argument, otherwise starts a run.
 */
namespace Tests.Run;

internal static class Program
{
    private static int Main(string[] arguments) => arguments is [Tester.Argument] ? Tester.Serve() : TestRun.Start(arguments);
}

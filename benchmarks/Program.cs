using System.Reflection;
using Benchmarks;

if (args is [LobbyProgram.Switch, var what]) return LobbyProgram.Run(what);
if (args is [BackendCases.Switch]) return BackendCases.Run();
if (args is [MemoryCases.Switch]) return MemoryCases.Run();

// Arguments choose cases by parts of their names; every class with a list of cases joins by itself.
BenchCase[] all = [.. typeof(BenchCase).Assembly.GetTypes().OrderBy(type => type.Name, StringComparer.Ordinal)
    .Select(type => type.GetField("All", BindingFlags.Public | BindingFlags.Static)?.GetValue(null))
    .OfType<IEnumerable<BenchCase>>().SelectMany(cases => cases)];
bool kept = true;
foreach (var test in all.Where(c => args.Length == 0 || args.Any(a => c.Name.Contains(a, StringComparison.OrdinalIgnoreCase))))
{
    double value = test.Measure();
    bool holds = value <= test.Limit;
    kept &= holds;
    Console.WriteLine($"{(holds ? "ok  " : "SLOW")} {value,8:0.00}  at most {test.Limit,-6:0.##} {test.Name}");
}
return kept ? 0 : 1;
